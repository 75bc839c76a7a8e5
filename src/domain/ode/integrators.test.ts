/*
 * Checks the integrators and the verdict on a claimed solution against equations whose behaviour
 * is known beforehand. The helpers turn a scalar slope into a one-component system starting at t =
 * 0 and run the generator to its result, whose last point or note is then compared.
 */
import { expect, test } from 'vitest'
import { runAtOnce } from '../../engines/slices.ts'
import { type AdaptiveOptions, integrateAdaptive } from './adaptive.ts'
import { doubtAboutSolution } from './claimed-solution.ts'
import { type FixedStepMethod, integrateFixedStep, OdeMethodTable } from './fixed-step.ts'
import { asSystem } from './runge-kutta.ts'

type Slope = (t: number, y: number) => number
const fixed = (f: Slope, h: number, steps: number, method: FixedStepMethod) =>
  runAtOnce(integrateFixedStep(asSystem(f), 0, [1], h, steps, method))
const adaptive = (f: Slope, y0: number, tEnd: number, options?: AdaptiveOptions) =>
  runAtOnce(integrateAdaptive(asSystem(f), 0, [y0], tEnd, options))

test.each(Object.keys(OdeMethodTable) as FixedStepMethod[])('%s converges with its order', (method) => {
  // The exact solution is e^(sin t), taken at t = 1. Halving h divides an error of order p by
  // about 2^p, so the logarithm yields p.
  const error = (steps: number) =>
    fixed((t, y) => y * Math.cos(t), 1 / steps, steps, method).y.at(-1)![0]! - Math.exp(Math.sin(1))
  expect(Math.log2(error(200) / error(400))).toBeCloseTo(OdeMethodTable[method].order, 0)
})

test('a fixed step stops at an explosion or at the end of the domain, and says which', () => {
  const { t, k, note } = fixed((_, y) => y * y, 0.1, 30, 'rk4')
  // The failed step leaves its slopes but no point, and t also holds the start, so the lengths
  // agree.
  expect([k.length, note]).toEqual([t.length, expect.stringContaining('infinita en t ≈ 1.3')])
  expect(fixed((t) => Math.sqrt(1 - t), 0.3, 9, 'heun').note).toContain('no está definida')
  expect(() => fixed(() => 1, 0, 1, 'euler')).toThrow('distinto de 0')
  expect(() => fixed(() => 1, 1, 200_001, 'euler')).toThrow('entre 1 y 200 000')
})

test.each([10, -10, 1e-15])('the adaptive step follows an oscillator to t = %d', (tEnd) => {
  const oscillator = asSystem((_, y) => -y!)
  const { t, y, note } = runAtOnce(integrateAdaptive(oscillator, 0, [0, 1], tEnd))
  expect([t.at(-1), note]).toEqual([tEnd, undefined])
  // A ratio, because at t = 1e-15 an absolute comparison would accept 0 as well.
  expect(y.at(-1)![0]! / Math.sin(tEnd)).toBeCloseTo(1, 6)
})

test.each([1e-3, 1e-4, 1e-6, 1e-10])('no pole is stepped over at tolerance %d', (tol) => {
  for (const pole of [1, 0.73, 1.234, 1.9]) {
    const { t, note } = adaptive((t) => 1 / (t - pole), 0, 2, { tol })
    expect(t.at(-1)).toBeCloseTo(pole, 6)
    // This solution grows only like a logarithm, too slowly to be reported as infinite, so the
    // wording is left open.
    expect(note).toBeDefined()
  }
  expect(adaptive((_, y) => y * y, 1, 2, { tol }).note).toContain('se hizo infinita')
})

test('a trial outside the domain is only rejected', () => {
  // The first trial, of size 10 / 200 = 0.05, takes y to about -0.54 in an inner stage, where the
  // root is NaN; the step shrinks to a fifth.
  const { y, note } = adaptive((_, y) => 1 - 50 * Math.sqrt(y), 1, 10, { tol: 1e-6 })
  expect(note).toBeUndefined()
  expect(y.at(-1)![0]).toBeCloseTo(1 / 2500, 5)
  expect(() => adaptive(() => 1, 0, 1, { tol: 0 })).toThrow('positiva')
})

// Rows without a fourth entry expect undefined. In the second, errors grow like e^(150t), and only
// the drift between both tolerances excuses them; in the third, the pole at 0.1 ends the runs
// early.
test.each<[string, Slope, (t: number) => number, string?]>([
  ['the true one', (_, y) => -2 * y, (t) => Math.exp(-2 * t)],
  ['one that repels its neighbours', (t, y) => 150 * (y - Math.cos(t)) - Math.sin(t), Math.cos],
  ['one with a pole in the first tenth', (_, y) => 10 * y * y, (t) => 1 / (1 - 10 * t)],
  ['that of another equation', (_, y) => -2 * y, Math.exp, 'no es solución'],
  ['that of another start', (_, y) => y, (t) => 2 * Math.exp(t), 'condición inicial'],
])('a claimed solution: %s', (_, f, claimed, doubt) => {
  expect(runAtOnce(doubtAboutSolution(claimed, asSystem(f), 0, [1], 2))).toEqual(
    doubt && expect.stringContaining(doubt),
  )
})
