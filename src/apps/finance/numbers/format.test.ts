/*
 * Checks how finance numbers are written and how typed ones are read back, including text that
 * must be refused and amounts whose marks are ambiguous.
 */
import { expect, test } from 'vitest'
import { settleAmount } from '../../../engines/tree/number-marks.ts'
import { decimal } from './decimal.ts'
import { fieldText, formatAmount, latexOperand } from './format.ts'
import { parseNumeral } from './numerals.ts'

// −0.004 loses its sign as an amount because it is rounded to zero first, yet a formula keeps its
// digits since two decimals cannot show it.
test.each([
  ['-0.004', '0.00', '(-0.004)'],
  ['-1234567.125', '−1\u202f234\u202f567.13', '(-1234567.13)'],
  ['1199.1', '1199.10', '1199.1'],
  ['1e-12', '0.00', '(1\\times10^{-12})'],
  ['2.5e2000000', '2.5e2000000', '(2.5\\times10^{2000000})'],
])('%s as an amount, in a formula and in a field', (value, amount, latex) => {
  const x = decimal(value)
  expect([formatAmount(x), latexOperand(x, 2)]).toEqual([amount, latex])
  // The field's text must give back exactly the same number, even at 1e-12.
  expect(parseNumeral(fieldText(x))!.eq(x)).toBe(true)
})

test('what is not finite is never written', () => {
  // Dividing by zero gives Infinity in decimal.js rather than throwing, so the error has to come
  // from the writers.
  for (const write of [formatAmount, latexOperand, fieldText])
    expect(() => write(decimal(1).div(0))).toThrow('finito')
})

test.each([
  ['−1,5', '-1.5'],
  ['1 200 000,25', '1200000.25'],
  ['0.1234567890123456789012345', '0.1234567890123456789012345'],
  ['20 00', undefined],
  ['1.000,50', '1000.5'],
  ['1,000.50', '1000.5'],
  ['1.000.000', '1000000'],
  ['-1,000,000', '-1000000'],
  ['6,125', '6.125'],
  ['1.000.00', undefined],
  ['1.00,50', undefined],
  ['0x10', undefined],
])('the numeral «%s»', (text, value) => {
  // Compared as strings, so digits beyond a double's precision count. Refused text gives
  // undefined.
  expect(parseNumeral(text)?.toString()).toBe(value)
})

test.each([
  ['10,000', '10000', 1],
  ['-$ 200.000', '-200000', 1],
  ['98,375', '98375', 1],
  ['1 500,250 €', '1500.25', 0],
  ['0.250', '0.25', 0],
  ['1.500e3', '1500', 0],
  ['1.500.000', '1500000', 0],
  [fieldText(decimal('-121.275')), '-121.275', 0],
])('the amount «%s» is %s, with %d guesses', (written, value, count) => {
  // A lone mark before three digits is a guess, as in 10,000. The last row makes sure that a
  // solved −121.275 is not read as thousands.
  const { text, guesses } = settleAmount(written)
  expect([parseNumeral(text)?.toString(), guesses.length]).toEqual([value, count])
})
