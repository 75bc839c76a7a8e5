/*
 * Runs the walking methods and the interval search on small functions whose answers are known, and
 * checks the verdict, the point reached and how far it can be trusted. The walks are generators,
 * so runAtOnce drives them to their result, while goldenSectionSearch returns its own directly and
 * that result is handed on to findBetterPoint and blindWidth. Expected texts are fragments of the
 * Spanish reasons, so rewording a reason in the methods also means changing it here.
 */
import { expect, test } from 'vitest'
import { runAtOnce } from '../../../engines/slices.ts'
import { type Objective, settledPoint } from './derivatives.ts'
import { gradientDescent, newtonMethod } from './descent.ts'
import { blindWidth, findBetterPoint, goldenSectionSearch } from './golden-section.ts'

const near = (x: number[]) => x.map((value) => expect.closeTo(value, 4))

// On eˣ each step goes about 1 to the left until the gradient falls under 1e-8 near −19. At the
// next point the curvature is only 1/e ≈ 0.37 of what it was, so it is not steady and the verdict
// is inconclusive.
test.each<[string, Objective, number[], string, number[]?]>([
  ['Rosenbrock', (x, y) => 100 * (y - x * x) ** 2 + (1 - x) ** 2, [-1.2, 1], 'minimum', [1, 1]],
  ['x² − y²', (x, y) => x * x - y * y, [1, 2], 'saddle', [0, 0]],
  ['a profit in millions', (x, y) => 4000 * x - x * x - (y - 3) ** 2 * 50, [100, 1], 'maximum', [2000, 3]],
  ['x³', (x) => x ** 3, [1], 'inconclusive'],
  ['eˣ', Math.exp, [0], 'inconclusive'],
  ['a quartic saddle', (x, y) => x ** 4 + y ** 4 - 3 * (x * y) ** 2, [0, 0], 'inconclusive'],
  ['a bowl too flat for the tolerance', (x) => 1e-9 * (x - 2) ** 2, [0], 'inconclusive'],
  ['3x + 1', (x) => 3 * x + 1, [0.7], 'Hessiana singular', [0.7]],
  ['a slanted trough', (x, y) => (x + y) ** 2 + x, [0.3, 0.7], 'Hessiana singular', [0.3, 0.7]],
  ['x ln x, out of its domain', (x) => x * Math.log(x), [3], 'no está definida'],
  ['1/x² at its pole', (x) => 1 / x ** 2, [0], 'no está definida'],
])('Newton on %s', (_, f, start, verdict, end) => {
  const { kind, reason, rows } = runAtOnce(newtonMethod(f, start))
  // Only a converged walk has a kind, so a failed one is judged by its reason. At the pole of 1/x²
  // the value is tested before the refused step, hence the expected text is not the one about the
  // Hessian.
  expect(kind ?? reason).toContain(verdict)
  if (end) expect(rows.at(-1)!.x).toEqual(near(end))
})

const bowl: Objective = (x, y) => x * x + y * y

// On the bowl a fixed step of 0.1 multiplies each coordinate by 1 − 0.2 = 0.8, and maxIter 3 still
// allows three moves: 0.8³ = 0.512. A step of 1.1 multiplies by −1.2, so f grows and the advice is
// a smaller step.
test.each<[Objective, number[], Parameters<typeof gradientDescent>[2], string, number[]?]>([
  [bowl, [1, 1], { momentum: 0.5 }, '‖∇f‖ < 0.000001', [0, 0]],
  [bowl, [1, 1], { step: 1.1 }, 'reduce el paso'],
  [bowl, [1, 1], { armijo: true, sense: 'max' }, 'sin límite'],
  [bowl, [1, 1], { maxIter: 3 }, 'Máximo de iteraciones', [0.512, 0.512]],
  [(x) => x * x - Math.log(x), [2], { armijo: true }, '‖∇f‖', [Math.SQRT1_2]],
  [(x) => x * Math.exp(-x), [0], { armijo: true, sense: 'max' }, '‖∇f‖', [1]],
])('gradient descent %#', (f, start, options, reason, end) => {
  const result = runAtOnce(gradientDescent(f, start, options))
  expect(result.reason).toContain(reason)
  if (end) expect(result.rows.at(-1)!.x).toEqual(near(end))
})

// In the last row the gradient at 0 is −0.04, already under 0.1: the walk ends where it began,
// with none of the way to 2 covered.
test.each<[string, Objective, number[], string]>([
  ['a parabola', (x) => x * x - 4 * x + 5, [0], 'minimum'],
  ['a bowl', (x, y) => x * x + x * y + y * y - 3 * x, [1, 1], 'minimum'],
  ['x³, which has none', (x) => x ** 3, [1], 'inconclusive'],
  ['eˣ, which has none', Math.exp, [0], 'inconclusive'],
  ['a bowl too flat for it', (x) => 0.01 * (x - 2) ** 2, [0], 'inconclusive'],
])('with a tolerance of 0.1, the minimum of %s', (_, f, start, kind) => {
  expect(runAtOnce(gradientDescent(f, start, { tol: 0.1 })).kind).toBe(kind)
})

// For ln on [0, 1] the interval shrinks towards 0, yet f2 − f1 stays at ln 1.618 ≈ 0.48, which is
// how the asymptote shows.
test.each<[(x: number) => number, number, number, 'min' | 'max', number | string]>([
  [(x) => (x - 2) ** 2, 0, 5, 'min', 2],
  [(x) => -1e9 * Math.abs(x - 2), 0, 5, 'max', 2],
  [(x) => x, 1, 5, 'min', 1],
  [(x) => x * x, 5, 0, 'min', 'a ≤ b'],
  [Math.sqrt, -5, 1, 'min', 'no está definida'],
  [(x) => 1 / x, -1, 2, 'max', 'asíntota'],
  [Math.log, 0, 1, 'min', 'asíntota'],
])('golden section %#', (f, a, b, sense, outcome) => {
  const result = goldenSectionSearch(f, a, b, { sense })
  if (typeof outcome === 'string')
    expect(result).toMatchObject({ converged: false, reason: expect.stringContaining(outcome) })
  else {
    expect(result).toMatchObject({ converged: true, x: expect.closeTo(outcome, 5) })
    expect(findBetterPoint(f, result, sense)).toBeUndefined()
    expect(blindWidth(result)).toBe(0)
  }
})

test('a better valley than the one found is noticed', () => {
  // The search settles in the wide valley near 0. The scan has steps of 20/200 = 0.1 and so lands
  // on 9, where f is 81 − 200 = −119.
  const f = (x: number) => x * x - 200 * Math.exp(-9 * (x - 9) ** 2)
  expect(findBetterPoint(f, goldenSectionSearch(f, -10, 10), 'min')).toBeCloseTo(9)
})

test('digits of x that the rounding of f hides are not claimed', () => {
  // Near 1e6 neighbouring doubles are about 1.2e-10 apart, so moving x by less than about 1e-5
  // from 1 leaves f unchanged, long before the tolerance is met.
  const result = goldenSectionSearch((x) => 1e6 + (x - 1) ** 2, 0, 3, { tol: 1e-10 })
  expect(blindWidth(result)).toBeGreaterThan(Math.abs(result.x - 1))
  expect(blindWidth(result)).toBeLessThan(1e-3)
})

test('what is left of a coordinate that vanishes is 0', () => {
  const f = (x: number, y: number) => (x - 1) ** 2 + x * y + 3 * y ** 2 - y
  const { rows } = runAtOnce(newtonMethod(f, [-4, 3], { tol: 1e-6 }))
  expect(settledPoint(f, rows.at(-1)!.x)).toEqual([expect.closeTo(1, 6), 0])
  const valley: Objective = (x, y) => Math.exp(x) + Math.exp(-x) + y * y
  expect(settledPoint(valley, runAtOnce(newtonMethod(valley, [1, 2], { tol: 1e-6 })).rows.at(-1)!.x)).toEqual(
    [0, 0],
  )
})
