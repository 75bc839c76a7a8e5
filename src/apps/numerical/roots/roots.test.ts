import { expect, test } from 'vitest'
import { runAtOnce } from '../../../engines/slices.ts'
import { canBeSlopeOf, type RealFunction } from '../real-function.ts'
import * as bracketing from './bracketing.ts'
import { CHORDS, rootChart, SECANTS, TANGENTS } from './drawings.ts'
import type { RootOptions, RootResult } from './iteration.ts'
import * as open from './open.ts'

const atOnce =
  <Given extends unknown[]>(method: (...given: Given) => Generator<void, RootResult<unknown>>) =>
  (...given: Given) =>
    runAtOnce(method(...given))
const bisectionMethod = atOnce(bracketing.bisectionMethod)
const falsePositionMethod = atOnce(bracketing.falsePositionMethod)
const brentMethod = atOnce(bracketing.brentMethod)
const fixedPointMethod = atOnce(open.fixedPointMethod)
const newtonMethod = atOnce(open.newtonMethod)
const secantMethod = atOnce(open.secantMethod)
const mullerMethod = atOnce(open.mullerMethod)

const options: RootOptions = { tol: 1e-10, maxIter: 200, criterion: 'abs' }
const { cos, exp, log, tan, sign, cbrt, sqrt } = Math
const cubic = (x: number) => x ** 3 - 2 * x - 5
const CUBIC_ROOT = 2.0945514815423265

const BRACKETING = { bisectionMethod, falsePositionMethod, brentMethod }
for (const [name, method] of Object.entries(BRACKETING)) {
  test.each<[string, RealFunction, number, number, number]>([
    ['ends in the wrong order', cubic, 3, 2, CUBIC_ROOT],
    ['a tiny function', (x) => 1e-200 * cubic(x), 2, 3, CUBIC_ROOT],
    ['a huge function', (x) => 1e200 * cubic(x), 2, 3, CUBIC_ROOT],
    ['an end that is a root', (x) => x * x - 1, 1, 3, 1],
    ['a vertical tangent', (x) => cbrt(x - 0.3), -1, 2, 0.3],
    ['a steep wall', (x) => Math.tanh(1e6 * (x - 0.3)), 0, 1, 0.3],
  ])(`${name} with %s`, (_, f, a, b, root) => {
    expect(method(f, a, b, options)).toMatchObject({ converged: true, root: expect.closeTo(root, 8) })
  })

  test.each<[RealFunction, number, number, RegExp]>([
    [tan, 1, 2, /1\.5707963 por un polo/],
    [(x) => 1 / x, -1, 1, /polo/],
    [(x) => 1 / x, -1, 2, /polo/],
    [(x) => x + sign(x - 0.3), -1, 1, /0\.3 por un salto/],
    [(x) => x * sqrt(x * x - 1), -2, 2, /no está definida/],
    [log, -1, 2, /no está definida en x = -1/],
  ])(`${name} takes no other change of sign for a root: %s`, (f, a, b, reason) => {
    expect(method(f, a, b, options)).toMatchObject({
      converged: false,
      reason: expect.stringMatching(reason),
    })
  })

  test(`${name} needs a change of sign`, () => {
    expect(() => method(cubic, 0, 1, options)).toThrow('No hay cambio de signo en [0, 1]')
  })
}

test.each<[RealFunction, number[][]]>([
  [
    (x) => x * x - 10,
    [
      [3, 4],
      [-4, -3],
    ],
  ],
  [
    (x) => x ** 3 - x,
    [
      [-0.5, 0.5],
      [0.5, 1.5],
      [-1.5, -0.5],
    ],
  ],
  [
    (x) => (x - 0.22) * (x - 0.34),
    [
      [0.2, 0.3],
      [0.3, 0.4],
    ],
  ],
  [(x) => log(x) - 8, [[2000, 3000]]],
  [(x) => log(x) + x, [[0.1, 1]]],
  [(x) => log(1 - x) + 2, [[0, 0.9]]],
  [(x) => 1 / (x - 0.5), []],
  [(x) => (x - 2) ** 2, []],
])('%s crosses 0 in %j', (f, brackets) => {
  expect(runAtOnce(bracketing.findBrackets(f))).toEqual(brackets)
})

test.each<[string, RootResult<unknown>, number]>([
  ['Newton at a double root', newtonMethod((x) => x * x, 0, options), 0],
  ['Newton towards a double root', newtonMethod((x) => (x - 1) ** 2, 3, options), 1],
  ['Newton on a flat line', newtonMethod((x) => 1e-13 * (x - 2), 0, options), 2],
  ['Newton beside a pole', newtonMethod((x) => 1 / x - 1000, 0.0005, options), 0.001],
  ['Newton beside an edge', newtonMethod((x) => log(x) + 9, 0.0001, options), exp(-9)],
  ['the secant', secantMethod(cubic, 2, 3, options), CUBIC_ROOT],
  ['Müller', mullerMethod(cubic, 1, 2, 3, options), CUBIC_ROOT],
  ['a small value', newtonMethod((x) => x ** 3, 1, { ...options, tol: 1e-30, criterion: 'f' }), 0],
  ['a fixed point', fixedPointMethod(cos, 1, options, (x) => cos(x) - x), 0.7390851332151607],
])('%s converges', (_, result, root) => {
  expect(result).toMatchObject({ converged: true, root: expect.closeTo(root, 8) })
})

const decaying = (x: number) => x * exp(-x)
test.each<[RegExp, RootResult<unknown>]>([
  [/estancó/, secantMethod((x) => exp(x) - 2, -4, -3, options)],
  [/estancó/, falsePositionMethod((x) => exp(x) - 2, 0, 30, options)],
  [/estancó/, newtonMethod(decaying, 2, { ...options, criterion: 'f' })],
  [/estancó/, newtonMethod((x) => x / (1 + x * x), 2, { ...options, tol: 1e-8, criterion: 'f' })],
  [/estancó/, newtonMethod((x) => 1 / x, 1, { ...options, tol: 1e-8, criterion: 'f' })],
  [
    /Diverge/,
    newtonMethod(
      (x) => 1 / x,
      1e-12,
      options,
      (x) => -1 / x ** 2,
    ),
  ],
  [/demasiado pequeña/, newtonMethod((x) => exp(-x * x), 0.01, options)],
  [/fuera del dominio/, newtonMethod(log, 3, options)],
  [/tangente horizontal/, newtonMethod(cos, 0, options)],
  [/Máximo de iteraciones/, newtonMethod((x) => x ** 3 - x + 3, 0, { ...options, maxIter: 12 })],
  [/Discriminante negativo/, mullerMethod((x) => x * x + 1, 0, 1, 2, options)],
  [/no es una raíz de f/, fixedPointMethod(cos, 1, options, cubic)],
  [
    /Diverge/,
    fixedPointMethod(
      (x) => x * x,
      2,
      options,
      (x) => x * x - x,
    ),
  ],
])('no root is claimed: %s', (reason, result) => {
  expect(result).toMatchObject({ converged: false, reason: expect.stringMatching(reason) })
})

test.each<[string, RealFunction, RealFunction, number, boolean]>([
  ['its own', cubic, (x) => 3 * x * x - 2, 2, true],
  ['its own with rounded coefficients', (x) => x ** 3 / 7, (x) => 0.4286 * x * x, 2, true],
  ['that of a huge function', (x) => 1e200 * cubic(x), (x) => 1e200 * (3 * x * x - 2), 2, true],
  ['its own beside a pole', (x) => 1 / x, (x) => -1 / x ** 2, 1e-12, true],
  ['its own where only one side is defined', log, (x) => 1 / x, 0.1, true],
  ['the last one', (x) => x * x - 2, (x) => 3 * x * x - 2, 1, false],
  ['the last one, equal at the start', (x) => x * x, (x) => 3 * x * x, 0, false],
  ['one with a slip', cubic, (x) => 3 * x * x - 2 * x, 2, false],
])('%s is told from the derivative of another function', (_, f, claimed, near, can) => {
  expect(canBeSlopeOf(f, claimed, near)).toBe(can)
})

test.each([1e-12, 1e-6, 1, 1e6, 1e12])(
  'a root near %d is found to its own size, however high f is',
  (unit) => {
    for (const height of [1e-12, 1, 1e12]) {
      for (const criterion of ['abs', 'rel', 'f'] as const) {
        const f = (x: number) => height * cubic(x / unit)
        const given = { ...options, criterion, tol: 1e-8 }
        for (const { root, converged } of [
          newtonMethod(f, 3 * unit, given),
          secantMethod(f, 2 * unit, 3 * unit, given),
          brentMethod(f, 2 * unit, 3 * unit, given),
        ])
          expect([converged, root / unit]).toEqual([true, expect.closeTo(CUBIC_ROOT, 6)])
      }
    }
  },
)

test('a zero that rounding has made is not called exact', () => {
  const blurred = (x: number) => x ** 3 - 3 * x * x + 3 * x - 1
  for (const result of [brentMethod(blurred, 0.3, 1.9, options), newtonMethod(blurred, 1.2, options)]) {
    expect(result.reason).not.toContain('exacto')
    expect(result.note).toContain('no se distingue de 0')
  }
  expect(newtonMethod((x) => x * x - 4, 2, options).reason).toContain('exacto')
})

test('a root is found however often it counts', () => {
  const blurred = [1, 2, 3, 4].map((times) => (x: number) => {
    // (x − 1)ⁿ, written out.
    const terms = [
      [-1, 1],
      [1, -2, 1],
      [-1, 3, -3, 1],
      [1, -4, 6, -4, 1],
    ][times - 1]!
    return terms.reduce((sum, term, power) => sum + term * x ** power, 0)
  })
  for (const f of blurred) {
    for (const criterion of ['abs', 'rel', 'f'] as const) {
      for (const x0 of [-2, 0, 0.5, 2.5, 5]) {
        const { converged, root } = newtonMethod(f, x0, { tol: 1e-8, maxIter: 100, criterion })
        expect([converged, root]).toEqual([true, expect.closeTo(1, 1)])
      }
    }
  }
})

test('a slope next to 1 does not say whether a fixed point attracts', () => {
  const result = fixedPointMethod(
    (x) => 1 / x,
    1,
    options,
    (x) => 1 / x - x,
  )
  expect(result).toMatchObject({ converged: true, note: expect.stringContaining('no decide') })
})

test('the tables are those of the books', () => {
  const newton = newtonMethod((x) => x * x - 2, 1, options)
  expect(newton.rows.map((row) => row[4])).toEqual(
    [3 / 2, 17 / 12, 577 / 408, 665857 / 470832, Math.SQRT2].map((x) => expect.closeTo(x, 11)),
  )
  expect(newton.order).toBeCloseTo(2, 2)
  const halves = bisectionMethod((x) => x ** 3 + 4 * x * x - 10, 1, 2, { ...options, tol: 1e-4 })
  expect(halves.rows[12]![3]).toBeCloseTo(1.365112305, 9)
  expect(brentMethod(cubic, 2, 3, options).rows.length).toBeLessThan(10)
  expect(brentMethod((x) => cos(x) - x, 0, 1, { ...options, tol: 1e-6 }).order).toBeGreaterThan(1.2)
  expect(fixedPointMethod(cos, 1, options, (x) => cos(x) - x).note).toContain('0.6736 < 1')
  expect(() => mullerMethod(cubic, 1, 1, 2, options)).toThrow('distintos')
})

test.each<[string, RootResult<unknown>, number, number]>([
  // The interval is halved until half of it is below the tolerance: 1/2⁷ < 0.01.
  ['halves', bisectionMethod(cubic, 2, 3, { ...options, tol: 0.01 }), 7, 2.1015625],
  ['few halves', bisectionMethod((x) => cos(x) - x, 0, 1, { ...options, tol: 0.1 }), 4, 0.6875],
  [
    'secants, by the height of f',
    secantMethod((x) => x * x - 50, 5, 10, { ...options, tol: 0.1, criterion: 'f' }),
    3,
    290 / 41,
  ],
  ['one tangent', newtonMethod((x) => cos(x) - x, 1, { ...options, tol: 0.5 }), 1, 0.750363867840244],
])('a coarse tolerance holds as typed: %s', (_, { rows, root, converged, note }, steps, x) => {
  expect([rows.length, root, converged, note]).toEqual([steps, expect.closeTo(x, 12), true, undefined])
})

test.each([
  [
    'Newton',
    (f: RealFunction) => rootChart(runAtOnce(open.newtonMethod(f, 3, options)), f, TANGENTS),
    exp(3) - 2,
  ],
  ['the secants', (f) => rootChart(runAtOnce(open.secantMethod(f, 3, 2.5, options)), f, SECANTS), exp(3) - 2],
  [
    'the chords',
    (f) => rootChart(runAtOnce(bracketing.falsePositionMethod(f, 0, 3, options)), f, CHORDS),
    exp(3) - 2,
  ],
  [
    'Newton, flung to x = 36,',
    (f) => rootChart(runAtOnce(open.newtonMethod(f, -3, options)), f, TANGENTS),
    0,
  ],
])('%s begins in view on eˣ − 2, which is no flat line there', (_, chartOf, highest) => {
  const [, , low, high] = chartOf((x) => exp(x) - 2).box
  expect([low < -0.9, high >= highest, high < 25]).toEqual([true, true, true])
})
