/*
 * Holds the interpolants to known figures: the error on Runge's function, coefficients at very
 * different scales, and a natural spline given unsorted points.
 */
import { expect, test } from 'vitest'
import {
  chebyshevNodes,
  equispacedNodes,
  lagrangeInterpolation,
  maxInterpolationError,
  naturalCubicSpline,
  newtonDividedDifferences,
} from './interpolants.ts'

const runge = (x: number) => 1 / (1 + 25 * x * x)

test.each([
  [equispacedNodes(11, -1, 1), 1.9156],
  [chebyshevNodes(11, -1, 1), 0.10915],
  [chebyshevNodes(60, -1, 1), 1.33e-5],
])("the error for Runge's function %#", (xs, error) => {
  const p = lagrangeInterpolation(xs, xs.map(runge))
  // Dividing by the expected error makes the tolerance relative, so 1.33e-5 is held as tightly as
  // 1.9156.
  expect(maxInterpolationError(runge, p, -1, 1) / error).toBeCloseTo(1, 2)
})

test.each([1, 1e4, 1e-9])('no true term is dropped and no false one kept, with nodes %d apart', (step) => {
  const xs = [0, 1, 2, 3, 4].map((x) => x * step)
  // Multiplying by the step to each power undoes the spacing, so one list serves the three steps.
  const scaledBack = (ys: number[]) =>
    newtonDividedDifferences(xs, ys).coeffs.map((c, power) => c * step ** power)
  expect(scaledBack([1, 2, 0, 2, 3])).toEqual(
    [1, 47 / 6, -21 / 2, 25 / 6, -0.5].map((c) => expect.closeTo(c, 9)),
  )
  // The values are 0.1 + 0.3x², so the other coefficients must be exactly 0.
  expect(scaledBack([0.1, 0.4, 1.3, 2.8, 4.9])).toEqual([0.1, 0, expect.closeTo(0.3, 12), 0, 0])
})

test('the natural spline of eˣ at 0, 1, 2, 3, given in any order', () => {
  const xs = [2, 0, 3, 1]
  const { segments, evaluate } = naturalCubicSpline(xs, xs.map(Math.exp))
  const { b, c, d } = segments[1]!
  expect([b, c, d]).toEqual([2.22285, 0.75685, 1.69107].map((value) => expect.closeTo(value, 4)))
  expect(evaluate(3)).toBeCloseTo(Math.exp(3), 12)
  expect(() => naturalCubicSpline([1, 2, 1], [1, 2, 3])).toThrow('repetido')
})
