/*
 * Checks that roundingAt separates values that are only rounding left over from cancelled terms
 * from values that are truly small. The last column says whether |f(x)| should fall below half of
 * what it returns.
 */
import { expect, test } from 'vitest'
import { roundingAt } from './rounding.ts'

test.each<[string, (x: number) => number, number, boolean]>([
  ['sin x at π', Math.sin, Math.PI, true],
  ['sin x at 1000π', Math.sin, 1000 * Math.PI, true],
  ['x² − 2 at √2', (x) => x * x - 2, Math.SQRT2, true],
  ['x + 0.1 + 0.2 − 0.3 at 0', (x) => x + 0.1 + 0.2 - 0.3, 0, true],
  ['sin 2x − 2 sin x cos x', (x) => Math.sin(2 * x) - 2 * Math.sin(x) * Math.cos(x), 0.7, true],
  ['a charge times x', (x) => 1.6e-19 * x, 0.001, false],
  ['a charge added to x', (x) => x + 1.6e-19, 0, false],
  ['gravity far away', (x) => 6.67e-11 / x ** 2, 1e5, false],
  ['x⁵⁰', (x) => x ** 50, 0.01, false],
  ['e^(−x²)', (x) => Math.exp(-x * x), 20, false],
  ['tan x beside its pole', Math.tan, Math.PI / 2, false],
  ['the upper side of a jump', (x) => (x <= 0 ? x + 1 : x), 0, false],
  ['(−2)^x, which has values at whole x only,', (x) => (-2) ** x, 3, false],
  ['(−1)^x far out', (x) => (-1) ** x, 2 ** 22, false],
  ['x − 10⁹ + 0.001', (x) => x - 1e9 + 0.001, 1e9, false],
])('%s: nothing but rounding?', (_, f, x, isRounding) => {
  // For sin x at π, the value is about 1.2e-16, while f climbs about 4e-15 over the neighbouring
  // samples, so it counts as rounding.
  expect(Math.abs(f(x)) < roundingAt(f, x) / 2).toBe(isRounding)
})
