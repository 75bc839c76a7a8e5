/*
 * Checks that a formula with a gap at one point takes its limit there, or throws if it has none.
 */
import { expect, test } from 'vitest'
import { readFormula } from '../../../engines/numeric/formula.ts'
import { continuedAtNodes } from './holes.ts'

test.each([
  ['sin(x)/x', 0, 1],
  ['(1 - cos(x))/x^2', 0, 0.5],
  ['(x^2 - 1)/(x - 1)', 1, 2],
  ['x*ln(x)', 0, 0],
  ['sqrt(x)*ln(x)', 0, 0],
  ['1/x', 0, null],
  ['ln(x)', 0, null],
  ['|x|/x', 0, null],
  ['atan(1/(x - 1))', 1, null],
  ['1/(1 + e^(1/(x - 1)))', 1, null],
  ['e^(-1/(x - 1)^2)', 1, 0],
  ['sin(1/x)', 0, null],
  ['ln(x)*(e^x - 1)/x', 0, null],
])('%s at %d heads for %s', (text, x, limit) => {
  const formula = readFormula(text)
  if (!formula.ok) throw new Error(formula.error)
  // On this interval x = 0 is approached from one side only, x = 1 from both.
  const { f, filled } = continuedAtNodes(formula, 0, 2)
  if (limit === null) expect(() => f(x)).toThrow('no está definida')
  else expect(f(x)).toBeCloseTo(limit, 12)
  // A refused point must not be recorded either.
  expect([...filled.keys()]).toEqual(limit === null ? [] : [x])
})
