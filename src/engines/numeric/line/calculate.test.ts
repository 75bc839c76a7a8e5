import { expect, test } from 'vitest'
import NumericEngine from '../engine.ts'

const evaluate = (text: string) => new NumericEngine().evaluate(text)

/** Values from mpmath. The large ones would never end if they went through the library's series. */
test.each([
  ['sinh(-3)', '-10.0178749274'],
  ['cosh(-3)', '10.0676619958'],
  ['tanh(-3)', '-0.995054753687'],
  ['coth(3)', '1.00496982331'],
  ['sech(-3)', '0.0993279274194'],
  ['csch(-3)', '-0.0998215696688'],
  ['tanh(1000000)', '1'],
  ['coth(-10^9)', '-1'],
  ['ln(cosh(10^6))', '999999.306853'],
  ['[3,4]!', '[6, 24]'],
])('%s is %s', async (text, value) => {
  expect(await evaluate(text)).toMatchObject({ ok: true, text: value })
})

test.each([
  'cosh(10^6)',
  'cosh(1e300)+1',
  '[10^9]!',
  '(10^(10^15))!',
  'asinh(10^(10^6))',
  'lcm(10^(10^6),7)',
])('%s is refused, and at once', async (text) => {
  expect(await evaluate(text)).toMatchObject({ ok: false })
})

test.each(['ln(2,5)', 'sen(0,5)', 'floor(2,5)', 'round(2,5)', 'factorial(2,5)', 'norm(3,4)', 'log(2,5,10)'])(
  'the comma of %s is not dropped',
  async (text) => {
    expect(await evaluate(text)).toMatchObject({ error: expect.stringContaining('decimales con punto') })
  },
)

test('a logarithm that may hold a decimal comma says how it was read', async () => {
  expect(await evaluate('log(2,5)')).toMatchObject({ warnings: [expect.stringContaining('en base 5')] })
  expect(await evaluate('log((2),(5))')).toMatchObject({ warnings: [] })
})
