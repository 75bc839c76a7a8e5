/*
 * Checks how numbers are written for display, for formulas and for input fields, and how typed
 * numerals are read back. The amount and the formula are rounded, but the field text must parse to
 * the exact value it came from.
 */
import { expect, test } from 'vitest'
import { decimal } from './decimal.ts'
import { fieldText, formatAmount, latexOperand } from './format.ts'
import { parseNumeral } from './numerals.ts'

test.each([
  ['-0.004', '0.00', '(-0.004)'],
  ['-1234567.125', '−1\u202f234\u202f567.13', '(-1234567.13)'],
  ['1199.1', '1199.10', '1199.1'],
  ['1e-12', '0.00', '(1\\times10^{-12})'],
  ['2.5e2000000', '2.5e2000000', '(2.5\\times10^{2000000})'],
])('%s as an amount, in a formula and in a field', (value, amount, latex) => {
  const x = decimal(value)
  expect([formatAmount(x), latexOperand(x, 2)]).toEqual([amount, latex])
  expect(parseNumeral(fieldText(x))!.eq(x)).toBe(true)
})

test('what is not finite is never written', () => {
  for (const write of [formatAmount, latexOperand, fieldText])
    expect(() => write(decimal(1).div(0))).toThrow('finito')
})

// Undefined means refused: a group of two digits, a point for thousands beside a decimal comma,
// and hexadecimal notation.
test.each([
  ['−1,5', '-1.5'],
  ['1 200 000,25', '1200000.25'],
  ['0.1234567890123456789012345', '0.1234567890123456789012345'],
  ['20 00', undefined],
  ['1.000,50', undefined],
  ['0x10', undefined],
])('the numeral «%s»', (text, value) => {
  expect(parseNumeral(text)?.toString()).toBe(value)
})
