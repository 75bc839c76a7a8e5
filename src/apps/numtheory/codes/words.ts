/** Words of a fixed number of bits. */
import { say } from '../arithmetic/writing.ts'
import { digitsOf } from './bases.ts'

/**
 * Ascending, because wordFor takes the first width that serves.
 */
export const WORD_WIDTHS = [8, 16, 32, 64]

/** The word that holds these numbers, with or without a sign: the one of `asked` bits, or a longer one for the `surplus` one. */
export function wordFor(numbers: bigint[], asked: number): { width: number; surplus?: bigint | undefined } {
  // A number fits if either reading gives it back, so 8 bits take −128 to 255.
  const tooLong = (width: number) =>
    numbers.find((n) => n !== BigInt.asUintN(width, n) && n !== BigInt.asIntN(width, n))
  // With 8 bits asked, 300 moves the whole word to 16 and is reported as the surplus.
  const width = WORD_WIDTHS.find((width) => width >= asked && tooLong(width) === undefined)
  if (!width) throw new Error(say`${tooLong(64)!} no cabe en 64 bits.`)
  return { width, surplus: tooLong(asked) }
}

/** The bits of a word, in fours; a negative number wraps round. */
export const wordBits = (n: bigint, width: number): string =>
  digitsOf(BigInt.asUintN(width, n), 2, width).replace(/\B(?=(.{4})+$)/g, ' ')

export function twosComplement(n: bigint, width: number) {
  // Here only the signed range counts: 200 fits an 8-bit word in wordFor but is refused here.
  const max = (1n << BigInt(width - 1)) - 1n
  const min = -max - 1n
  if (n < min || n > max) throw new Error(say`${n} no cabe en ${width} bits con signo [${min}, ${max}].`)
  const unsigned = BigInt.asUintN(width, n)
  const bits = wordBits(n, width)
  // −5 in 8 bits goes 0000 0101, 1111 1010, 1111 1011. The minimum works too: 128 inverts to 0111
  // 1111, and adding 1 restores 1000 0000.
  const steps =
    n < 0n
      ? [
          say`|n| = ${-n} → ${wordBits(-n, width)}`,
          `Invertir bits → ${wordBits(~-n, width)}`,
          `Sumar 1 → ${bits}`,
        ]
      : [`n ≥ 0: binario con ceros a la izquierda → ${bits}`]
  return { bits, hex: digitsOf(unsigned, 16, width / 4), unsigned, min, max, steps }
}

interface BitOperation {
  label: string
  /** b is a word, and not a count of places. */
  isBinary?: true
  /**
   * a comes already cut to an unsigned word, b as given; the result may be negative or too long,
   * since bitwiseOp cuts it.
   */
  apply(a: bigint, b: bigint, width: bigint): bigint
}

/**
 * The keys are also the option values of the operation field. With a = 0xF0 in 8 bits and b = 2,
 * shr gives 60, while sar reads −16 and gives −4, the word 252.
 */
export const BIT_OPERATIONS = {
  and: { label: 'AND', isBinary: true, apply: (a, b) => a & b },
  or: { label: 'OR', isBinary: true, apply: (a, b) => a | b },
  xor: { label: 'XOR', isBinary: true, apply: (a, b) => a ^ b },
  nand: { label: 'NAND', isBinary: true, apply: (a, b) => ~(a & b) },
  nor: { label: 'NOR', isBinary: true, apply: (a, b) => ~(a | b) },
  not: { label: 'NOT a', apply: (a) => ~a },
  shl: { label: 'a << b', apply: (a, b) => a << places(b) },
  shr: { label: 'a >>> b (lógico)', apply: (a, b) => a >> places(b) },
  sar: { label: 'a >> b (aritmético)', apply: (a, b, w) => BigInt.asIntN(Number(w), a) >> places(b) },
  rol: { label: 'rotar izq.', apply: (a, b, w) => rotateLeft(a, places(b) % w, w) },
  ror: { label: 'rotar der.', apply: (a, b, w) => rotateLeft(a, w - (places(b) % w), w) },
} satisfies Record<string, BitOperation>

/**
 * The cast checks nothing: op must be one of the keys above.
 */
const operationOf = (op: string): BitOperation => BIT_OPERATIONS[op as keyof typeof BIT_OPERATIONS]

export const takesTwoWords = (op: string) => Boolean(operationOf(op).isBinary)

export function bitwiseOp(op: string, a: bigint, b: bigint, width: number) {
  const { apply } = operationOf(op)
  const result = apply(BigInt.asUintN(width, a), b, BigInt(width))
  return { unsigned: BigInt.asUintN(width, result), signed: BigInt.asIntN(width, result) }
}

/**
 * The cap keeps a << b from building a huge number; a shift that far has already emptied a word of
 * 64 bits.
 */
const places = (count: bigint): bigint => (count < 0n ? 0n : count > 4096n ? 4096n : count)

/**
 * Needs an unsigned a and 0 ≤ by ≤ width. In 8 bits, 1000 0001 by 1 leaves 1 0000 0011, whose
 * ninth bit the caller drops.
 */
const rotateLeft = (a: bigint, by: bigint, width: bigint): bigint => (a << by) | (a >> (width - by))
