/*
 * Holds the distributions to outside reference values and to themselves. Those in the tables are
 * fetched by id, have their parameters validated and then go through the generic functions for
 * tails, quantiles, densities and plot ranges. The noncentral t, the studentized range and the
 * multinomial are called directly with plain numbers. Small results are compared by relative error
 * through `expectDigits`, because the absolute tolerance of `toBeCloseTo` would accept 0 for a
 * tail of 1e-28.
 */
import { expect, test } from 'vitest'
import { expectDigits } from '../expect-digits.ts'
import {
  distMoments,
  distPlotRange,
  distProbability,
  distQuantile,
  type ProbabilityType,
  survivalProbability,
  validateDistParams,
} from './distribution.ts'
import { multinomialProbability } from './multinomial.ts'
import { noncentralTCdf, noncentralTDensity, noncentralTTail } from './noncentral-t.ts'
import { studentizedRangeCdf, studentizedRangeQuantile } from './studentized-range.ts'
import { distributionList, getDistribution } from './tables.ts'

/**
 * Parameters left out take the defaults of the spec, so `named('normal')` is ready for use as it
 * stands.
 */
const named = (id: string, params: Record<string, number> = {}) => {
  const spec = getDistribution(id)
  return { spec, params: validateDistParams(spec, params) }
}

// From R: the upper tail at a point far out, a quantile, and the density at a third point.
test.each([
  ['normal', {}, [10, 7.61985302416053e-24], [1e-12, -7.03448382530113], [1, 0.241970724519143]],
  ['t', { nu: 30 }, [40, 6.86302259720318e-28], [0.975, 2.04227245630124], [1.2, 0.191289764905987]],
  ['chi2', { k: 10 }, [200, 1.61393053369773e-37], [0.01, 2.55821216018721], [2.5, 0.0145723875356135]],
  ['f', { d1: 3, d2: 40 }, [30, 2.50028273786191e-10], [0.95, 2.83874539802064], [0.8, 0.53959839052028]],
  [
    'exponential',
    { lambda: 0.5 },
    [70, 6.30511676014699e-16],
    [0.1, 0.210721031315653],
    [1, 0.303265329856317],
  ],
  ['uniform', { a: 1, b: 5 }, [4.5, 0.125], [0.3, 2.2], [2, 0.25]],
  [
    'lognormal',
    { mu: 0.5, sigma: 0.8 },
    [60, 3.51248245862417e-6],
    [0.25, 0.961181713308348],
    [2, 0.242176774884833],
  ],
  [
    'gamma',
    { k: 2.5, theta: 3 },
    [200, 4.66654986540953e-27],
    [0.9, 13.8545353496717],
    [2, 0.0700770808352351],
  ],
  ['beta', { a: 2, b: 5 }, [0.999, 5.99500000000004e-15], [0.001, 0.00825549278774668], [0.3, 2.1609]],
  [
    'weibull',
    { k: 1.5, lambda: 2 },
    [9, 7.14908172902992e-5],
    [0.5, 1.5664395375493],
    [1, 0.372391688219422],
  ],
  [
    'binomial',
    { n: 1e7, p: 0.5 },
    [5_010_000, 1.26719974090942e-10],
    [0.001, 4_995_114],
    [4_998_000, 0.000113371656061825],
  ],
  [
    'poisson',
    { lambda: 1e8 },
    [1.0005e8, 2.87172264501762e-7],
    [0.975, 100_019_600],
    [100_001_234, 3.95913924914092e-5],
  ],
  ['geometric', { p: 0.3 }, [100, 3.23447650962477e-16], [0.99, 13], [5, 0.07203]],
  ['negbinomial', { r: 3, p: 0.4 }, [43, 1.24446027158819e-7], [0.3, 5], [7, 0.124416]],
  ['hypergeometric', { N: 80, K: 20, n: 12 }, [9, 5.59735235914534e-6], [0.9, 5], [4, 0.205762800248833]],
] as [string, Record<string, number>, [number, number], [number, number], [number, number]][])(
  '%s %o agrees with R',
  (id, values, tail, quantile, density) => {
    const { spec, params } = named(id, values)
    // The default of ten digits applies to each of the three numbers, whatever its size.
    expectDigits(
      [
        survivalProbability(spec, params, tail[0]),
        distQuantile(spec, params, quantile[0]),
        spec.pdf(density[0], params),
      ],
      [tail[1], quantile[1], density[1]],
    )
  },
)

test('every distribution adds up: its range holds nearly everything, and its moments are those of its density', () => {
  for (const spec of distributionList) {
    const params = validateDistParams(spec, {})
    // At most about 0.0002 of the probability lies outside these two quantiles, well within the
    // 0.005 that the check of the total allows.
    const [low, high] = [0.0001, 0.9999].map((q) => distQuantile(spec, params, q)) as [number, number]
    // A discrete distribution gets step 1, so the points are its whole values and the sums are
    // exact; a continuous one is summed over 20,000 narrow strips.
    const count = spec.kind === 'discrete' ? high - low : 20_000
    const step = (high - low) / count
    const points = Array.from({ length: count + 1 }, (_, i) => low + i * step)
    // A density that comes out as NaN counts as 0, or a single such point would turn both sums
    // into NaN.
    const weight = (x: number) => (spec.pdf(x, params) || 0) * step
    const total = points.reduce((sum, x) => sum + weight(x), 0)
    const mean = points.reduce((sum, x) => sum + x * weight(x), 0)
    expect(total, spec.id).toBeCloseTo(1, 2)
    // The tolerance is 2% of the standard deviation, so it means the same for distributions of any
    // scale.
    expect(Math.abs(mean - spec.mean(params)), spec.id).toBeLessThan(0.02 * distMoments(spec, params).sd)
  }
})

// Bounds between whole numbers must round the right way: P(X ≤ 2.7) is P(X ≤ 2) = (1 + 10 +
// 45)/1024 = 0.0546875, and P(X ≥ 2.2) starts at 3. `outside` leaves out both ends, 2 · 56/1024 =
// 0.109375. `b` is NaN where the type has only one bound.
test.each([
  ['le', 2.7, Number.NaN, 0.0546875],
  ['lt', 3, Number.NaN, 0.0546875],
  ['ge', 2.2, Number.NaN, 0.9453125],
  ['gt', 2.2, Number.NaN, 0.9453125],
  ['eq', 2.5, Number.NaN, 0],
  ['between', 5, 5, 0.24609375],
  ['outside', 3, 7, 0.109375],
] as [ProbabilityType, number, number, number][])('P(%s %d, %d) of ten coins', (type, a, b, p) => {
  const { spec, params } = named('binomial', { n: 10, p: 0.5 })
  expect(distProbability(spec, params, { type, a, b })).toBeCloseTo(p, 14)
})

test('a stretch of the upper tail does not cancel', () => {
  const { spec, params } = named('normal')
  // Φ(−9) − Φ(−10), from R.
  const p = distProbability(spec, params, { type: 'between', a: 9, b: 10 })
  // Taken from the lower tails this would be 1 − 1 = 0, since doubles just below 1 lie about 1e-16
  // apart.
  expectDigits([p], [1.1285122074236e-19])
  expect(() => distProbability(spec, params, { type: 'between', a: 3, b: 1 })).toThrow(
    'En P(a ≤ X ≤ b) hace falta que a ≤ b.',
  )
})

// Covers an excluded limit, text that is no number, a fraction where a whole number is needed, a
// maximum, and rules between two parameters. K = 25 is given alone, so it is refused against the
// default N.
test.each([
  ['geometric', { p: '1' }, 'p (éxito) debe ser menor que 1.'],
  ['binomial', { p: 'abc' }, 'p (éxito): escribe un número.'],
  ['binomial', { n: 2.5 }, 'n (ensayos) debe ser un número entero.'],
  ['binomial', { n: 1e8 }, 'n (ensayos) debe ser como mucho 10000000.'],
  ['poisson', { lambda: 0 }, 'λ (media) debe ser mayor que 0.'],
  ['hypergeometric', { K: 25 }, 'K no puede superar a N (no hay más éxitos que elementos).'],
  ['udiscrete', { a: 6, b: 1 }, 'b tiene que ser mayor o igual que a.'],
])('%s refuses %o', (id, raw, message) => {
  expect(() => validateDistParams(getDistribution(id), raw)).toThrow(message)
})

test('parameters are read as typed, and Poisson takes its largest mean', () => {
  // The comma is a decimal sign, and the missing n is filled in with its default of 10.
  expect(validateDistParams(getDistribution('binomial'), { p: '0,25' })).toEqual({ n: 10, p: 0.25 })
  // Here the point groups thousands: read as a decimal sign it would give n = 1.
  expect(validateDistParams(getDistribution('binomial'), { n: '1.000' })).toMatchObject({ n: 1000 })
  expect(validateDistParams(getDistribution('poisson'), { lambda: 1e8 })).toEqual({ lambda: 1e8 })
})

test('quantiles end beyond 2⁵³, and drawing ranges where nothing is left to see', () => {
  // The answer is about 2.3e20, where adding 1 no longer changes a double, so a search in steps of
  // one could not end. The parameters go in directly, without validation.
  expectDigits([distQuantile(getDistribution('geometric'), { p: 1e-20 }, 0.9)], [Math.log(10) * 1e20])
  // Each end lies 5,203 from the mean of 5,000,000, some 3.3 standard deviations of 1,581, rather
  // than at 0 and 1e7. The Bernoulli range below keeps both of its values.
  expect(distPlotRange(getDistribution('binomial'), { n: 1e7, p: 0.5 })).toEqual([4_994_797, 5_005_203])
  expect(distPlotRange(getDistribution('bernoulli'), { p: 0.5 })).toEqual([0, 1])
})

test('the noncentral t distribution holds for any δ, far into both tails', () => {
  // From mpmath, by integration with 30 digits.
  expectDigits(
    [
      noncentralTCdf(0.5, 3, 5),
      noncentralTTail(60, 5, 3),
      noncentralTCdf(1.98, 99, 0.5),
      noncentralTCdf(2.723748750219389, 1e5, 5.775472498618614),
      noncentralTDensity(2.723748750219389, 1e5, 5.775472498618614),
    ],
    [
      4.392243289577031e-6, 2.1141040325648634e-6, 0.9279496734839721, 0.0011378457036174386,
      0.003790433088452808,
    ],
  )
  // Exactly 1, because the other tail is too small to change 1 when subtracted from it.
  expect(noncentralTTail(2, 99, 50)).toBe(1)
})

test('the studentized range agrees with R and with the table for 3 means and 20 degrees of freedom', () => {
  expectDigits(
    [studentizedRangeCdf(3.578, 3, 20), studentizedRangeCdf(5, 6, 12)],
    [0.950004689002753, 0.962841159022971],
  )
  // The table has three decimals: 3.578 gives 0.9500047, so the true quantile is slightly smaller
  // and only three places can agree.
  expect(studentizedRangeQuantile(0.95, 3, 20)).toBeCloseTo(3.578, 3)
})

test('multinomial probabilities', () => {
  // 4!/(2!·1!·1!) · 0.5² · 0.25 · 0.25 = 12/64 = 0.1875.
  expectDigits([multinomialProbability([2, 1, 1], [0.5, 0.25, 0.25])], [0.1875])
  expect(multinomialProbability([1, 0], [0, 1])).toBe(0)
  // The category with count 0 and probability 0 must be skipped, as 0 · ln 0 is NaN; in the line
  // above, ln 0 = −∞ rightly gives 0.
  expect(multinomialProbability([0, 2], [0, 1])).toBe(1)
  expect(() => multinomialProbability([2, 1, 1], [0.5, 0.25, 0.2])).toThrow(
    'Las probabilidades deben sumar 1 (suman 0.95).',
  )
})
