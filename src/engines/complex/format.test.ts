/*
 * Checks the plain and the LaTeX form of complex numbers, including unit coefficients, a
 * negligible imaginary part, NaN and infinity.
 */
import { expect, test } from 'vitest'
import { formatComplex } from './format.ts'

test.each([
  [3, -2, '3-2i', '3-2i'],
  [0, -1, '-i', '-i'],
  [-1, 1, '-1+i', '-1+i'],
  [0, 1.5e-7, '1.5e-7i', '1.5\\times10^{-7}i'],
  [2, 1e-15, '2', '2'],
  [Number.NaN, 0, 'NaN', '\\text{indefinido}'],
  [Infinity, 0, 'Infinity', '\\tilde{\\infty}'],
])('the complex number %d, %d', (re, im, text, latex) => {
  expect(formatComplex({ re, im })).toEqual({ text, latex })
})
