/*
 * Pins how quantities are written as text and as LaTeX, at the limits where rounding, prefix or
 * notation changes.
 */
import { expect, test } from 'vitest'
import { formatEngineering, formatTexNumber } from './electric-values.ts'

// A prefix begins at 0.9999 of its size, so 999.94 is already in kA.
test.each([
  [0, '0 A', '0'],
  [-0.0025, '−2,5 mA', '-0{,}0025'],
  [999.96, '1 kA', '999{,}96'],
  [999.94, '0,9999 kA', '999{,}94'],
  [999_996, '1 MA', '9{,}99996\\times10^{5}'],
  [15.625, '15,625 A', '15{,}625'],
  [1e12, '1000 GA', '1\\times10^{12}'],
  [1e-15, '0,001 pA', '1\\times10^{-15}'],
  [3.2e-40, '3,2×10⁻⁴⁰ A', '3{,}2\\times10^{-40}'],
  [NaN, '—', '\\text{—}'],
])('%d is written', (value, text, latex) => {
  expect([formatEngineering(value, 'A'), formatTexNumber(value)]).toEqual([text, latex])
})
