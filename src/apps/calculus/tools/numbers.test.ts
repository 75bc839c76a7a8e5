/*
 * Checks the plain text and the LaTeX of the same number side by side.
 */
import { expect, test } from 'vitest'
import { calcNumberLatex, formatCalcNumber } from './numbers.ts'

// 0.0001 is still written in full, 1e6 no longer; −0 loses its sign.
test.each([
  [1 / 3, '0.333333', '0.333333'],
  [0.0001, '0.0001', '0.0001'],
  [1e6, '1.00000e+6', '1\\cdot 10^{6}'],
  [-2.5e-5, '−2.50000e−5', '-2.5\\cdot 10^{-5}'],
  [1 / 1307674368000, '7.64716e−13', '7.64716\\cdot 10^{-13}'],
  [-0, '0', '0'],
  [-Infinity, '−∞', '-\\infty'],
])('%d is written %s', (value, text, latex) => {
  expect([formatCalcNumber(value), calcNumberLatex(value)]).toEqual([text, latex])
})
