/*
 * Checks the quadrature and differentiation rules against integrals and derivatives known in
 * closed form, and their behaviour on input that they refuse or cannot settle. The rules written
 * as generators go through runAtOnce, which gives their final result; the others are called
 * directly.
 */
import { expect, test } from 'vitest'
import { runAtOnce } from '../slices.ts'
import {
  adaptiveSimpson,
  gaussLegendreRule,
  richardsonDerivative,
  rombergIntegrate,
  simpson13,
  simpson38,
  trapezoidRule,
} from './quadrature.ts'

test('each rule is exact up to its degree, and knows how far off it is', () => {
  // With h = 0.5 the sum is 0.25 · (0 + 2 · 0.25 + 1) = 0.375; the coarse rule gives 0.5, and a
  // third of the difference is the estimate.
  expect(runAtOnce(trapezoidRule((x) => x * x, 0, 1, 2))).toMatchObject({ value: 0.375, error: 0.125 / 3 })
  // An odd count cannot be halved into a coarser rule, so there is no estimate.
  expect(runAtOnce(trapezoidRule((x) => x * x, 0, 1, 3)).error).toBeNull()
  expect(runAtOnce(simpson13((x) => x ** 3, 0, 2, 4))).toMatchObject({ value: 4, error: 0 })
  // The fourth derivative of x⁴ is constant, so the estimate matches the true error, about
  // 0.00052.
  expect(runAtOnce(simpson13((x) => x ** 4, 0, 1, 4)).error).toBeCloseTo(
    Math.abs(runAtOnce(simpson13((x) => x ** 4, 0, 1, 4)).value - 0.2),
    5,
  )
  expect(runAtOnce(simpson38((x) => x ** 3, 0, 3, 3)).value).toBe(20.25)
  const gauss = gaussLegendreRule((x) => x ** 3 + x * x, -1, 1, 2)
  expect(gauss.value).toBeCloseTo(2 / 3, 14)
  expect(gauss.note).toBe('Exacta para polinomios de grado ≤ 3.')
  expect(gaussLegendreRule(Math.exp, 0, 1, 64).value).toBeCloseTo(Math.E - 1, 14)
})

// Each call is wrapped in a function so that it throws inside expect. NaN is refused because the
// guard reads `!(n >= 1)`.
test.each([
  [() => runAtOnce(trapezoidRule(Math.sin, 0, 1, Number.NaN)), 'n debe ser ≥ 1.'],
  [() => runAtOnce(simpson13(Math.sin, 0, 1, 3)), 'Simpson 1/3 necesita un número par de subintervalos.'],
  [
    () => runAtOnce(simpson38(Math.sin, 0, 1, 4)),
    'Simpson 3/8 necesita un número de subintervalos múltiplo de 3.',
  ],
  [() => gaussLegendreRule(Math.sin, 0, 1, 65), 'Gauss-Legendre: usa entre 1 y 64 puntos.'],
])('a number of nodes that does not fit is refused', (rule, message) => {
  expect(rule).toThrow(message)
})

test('Romberg stops when it has converged, and says so', () => {
  expect(rombergIntegrate((x) => x ** 3, 0, 1)).toMatchObject({ value: 0.25, converged: true })
  // Convergence is accepted from r = 3 on, hence four rows even for a cubic.
  expect(rombergIntegrate((x) => x ** 3, 0, 1).table).toHaveLength(4)
  expect(rombergIntegrate(Math.sqrt, 0, 1, { levels: 4 }).converged).toBe(false)
})

test.each<[string, (x: number) => number, number, number, number]>([
  ['a smooth function', Math.sin, 0, Math.PI, 2],
  ['a vertical tangent', Math.sqrt, 0, 1, 2 / 3],
  ['values whose rounding exceeds the tolerance', (x) => 1e12 * Math.exp(x), 0, 1, 1e12 * (Math.E - 1)],
])('adaptive Simpson on %s', (_, f, a, b, expected) => {
  const result = runAtOnce(adaptiveSimpson(f, a, b))
  expect(result.ok).toBe(true)
  expect(Math.abs(result.value / expected - 1)).toBeLessThan(1e-8)
})

test('adaptive Simpson ends on functions that never settle', () => {
  // Three samples, one of them infinite at 0, then two more; the difference is NaN, which ends the
  // halving.
  expect(runAtOnce(adaptiveSimpson((x) => 1 / x, -1, 1))).toMatchObject({ ok: false, evaluations: 5 })
  expect(runAtOnce(adaptiveSimpson(Math.sin, 0, 1, { maxDepth: 0 }))).toMatchObject({
    ok: false,
    intervals: [{ a: 0, b: 1 }],
  })
  // A fixed seed makes the noise the same on each run.
  let seed = 1
  const noise = () => {
    seed = (seed * 16807) % 2147483647
    return seed / 2147483647
  }
  const result = runAtOnce(adaptiveSimpson(noise, 0, 1))
  expect(result.ok).toBe(false)
  expect(result.evaluations).toBeLessThan(1.1e6)
})

test('Richardson extrapolation of the first and second derivative', () => {
  // The default step 0.1 is halved four times.
  expect(richardsonDerivative(Math.sin, 0)).toMatchObject({ hs: [0.1, 0.05, 0.025, 0.0125, 0.00625] })
  expect(richardsonDerivative(Math.sin, 0).value).toBeCloseTo(1, 12)
  expect(richardsonDerivative(Math.exp, 1, { order: 2 }).value).toBeCloseTo(Math.E, 9)
})

// sin² is 0 at all multiples of π, where the first halvings land, so the estimates agree on 0.
// Only the check on other nodes exposes this.
test('a function that vanishes at every halving point does not fool the rules that stop by themselves', () => {
  const f = (x: number) => Math.sin(x) ** 2
  expect(runAtOnce(adaptiveSimpson(f, 0, 4 * Math.PI))).toMatchObject({
    ok: true,
    value: expect.closeTo(2 * Math.PI, 7),
  })
  expect(rombergIntegrate(f, 0, 8 * Math.PI, { levels: 14 })).toMatchObject({
    converged: true,
    value: expect.closeTo(4 * Math.PI, 8),
  })
})
