/*
 * Checks the number codes against known values and by round trips: floating-point fields, byte
 * operations, Hamming words and RSA on text. Tables pin the edge cases, while loops sweep whole
 * ranges and compare with the platform or with the data that went in.
 */
import { expect, test } from 'vitest'
import { digitsOf } from './bases.ts'
import { hammingDecode, hammingEncode } from './checks.ts'
import { ieeeFields } from './floats.ts'
import { blocksToText, rsaDecryptCrt, rsaKeys, rsaPower, textToBlocks } from './public-key.ts'
import { bitwiseOp } from './words.ts'

// Only the fields named in a row are compared. The error is the stored value minus the written
// one, hence −1×10⁻⁴⁰⁰ when 1e-400 becomes 0. Ties go to the even significand: 16777219 lies
// midway between 16777218 and 16777220 and takes the latter.
test.each([
  ['0,1', 32, { hex: '3DCCCCCD', exact: '0.100000001490116119384765625', error: '1.49×10⁻⁹' }],
  ['0.1', 64, { hex: '3FB999999999999A', error: '5.551×10⁻¹⁸' }],
  ['-0.1', 64, { error: '−5.551×10⁻¹⁸' }],
  ['1.00000005960464477539062501', 32, { hex: '3F800001' }], // by way of a double it would be a tie
  ['1.000000059604644775390625', 32, { hex: '3F800000' }],
  ['16777219', 32, { exact: '16777220', error: '1' }],
  ['−2.5', 32, { hex: 'C0200000', exact: '-2.5', error: '0' }],
  ['1.1754943e-38', 32, { hex: '00800000', kind: 'Normal' }],
  ['3.4028235e38', 32, { hex: '7F7FFFFF' }],
  ['3.4028236e38', 32, { kind: 'Infinito', error: '—' }],
  ['1e-400', 64, { kind: 'Cero', exact: '0', error: '−1×10⁻⁴⁰⁰' }],
  ['-0', 32, { hex: '80000000' }],
  ['−∞', 64, { hex: 'FFF0000000000000', exact: '−∞' }],
  ['NaN', 32, { hex: '7FC00000', kind: 'NaN' }],
] as const)('%s in binary%d', (text, size, fields) => expect(ieeeFields(text, size)).toMatchObject(fields))

test('binary64 is rounded as the platform rounds, from below the subnormals to beyond the largest', () => {
  const view = new DataView(new ArrayBuffer(8))
  for (let power = -330; power <= 312; power++) {
    // Powers of 7 from 7^30, which has 26 digits, supply 25 varied digits each time; the point
    // goes after the first.
    const text = `${String(7n ** BigInt(power + 360))
      .slice(0, 25)
      .replace(/./, '$&.')}e${power}`
    view.setFloat64(0, Number(text))
    expect(ieeeFields(text, 64).hex, text).toBe(digitsOf(view.getBigUint64(0), 16, 16))
  }
})

// Operands are first reduced to 8 bits, so −1 acts as 255 and −128 as 128. Rotation counts wrap:
// 129 turned left by 9 moves one place and gives 3.
test.each([
  ['not', 12n, 0n, 243n],
  ['nand', -1n, 15n, 240n],
  ['nor', 12n, 10n, 241n],
  ['shl', 129n, 1n, 2n],
  ['shr', -128n, 1n, 64n],
  ['sar', 128n, 1n, 192n],
  ['rol', 129n, 9n, 3n],
  ['ror', 129n, 1n, 192n],
  ['ror', 129n, 8n, 129n],
])('%s of %d and %d in a byte', (op, a, b, word) => expect(bitwiseOp(op, a, b, 8).unsigned).toBe(word))

// Syndrome 0 flips nothing, so the intact word is tested too. 3^40 has 64 binary digits, enough
// for the longest data of 57.
test('a Hamming word of any length survives any one wrong bit', () => {
  for (let length = 1; length <= 57; length++) {
    const data = (3n ** 40n).toString(2).slice(0, length)
    const { code } = hammingEncode(data)
    for (let syndrome = 0; syndrome <= code.length; syndrome++) {
      const received = [...code].map((bit, at) => (at + 1 === syndrome ? 1 - Number(bit) : bit)).join('')
      expect(hammingDecode(received)).toMatchObject({ syndrome, corrected: code, data })
    }
  }
})

test.each([
  [61n, 53n],
  [1000000007n, 2147483647n],
])('a text comes back whole with the primes %d and %d', (p, q) => {
  const keys = rsaKeys(p, q)
  const cipher = textToBlocks('Año ñu 🙂', keys.n).map((block) => rsaPower(block, keys.e, keys.n))
  const plain = cipher.map((block) => rsaDecryptCrt(block, keys).m)
  expect(blocksToText(plain, keys.n)).toBe('Año ñu 🙂')
  // 0xC3 opens a two-byte UTF-8 character and nothing follows it, so there is no text to return.
  expect(blocksToText([0xc3n], keys.n)).toBeUndefined()
  expect(blocksToText([keys.n - 1n], keys.n)).toBeUndefined()
})

test.each([
  [2n, 11n],
  [11n, 2n],
  [5n, 7n],
])('the remainder theorem decrypts every number with the primes %d and %d', (p, q) => {
  // Every residue is tried, multiples of p or q included, and the primes come in either order;
  // only the closing check mark of the last step is examined.
  for (let c = 0n; c < p * q; c++) expect(rsaDecryptCrt(c, rsaKeys(p, q)).steps.at(-1)).toMatch(/✓$/)
})
