/*
 * Tests the numerical base of the distributions: gamma and beta functions, the normal distribution
 * and the generic inversion of a distribution function. Reference values check the digits, round
 * trips check the inverses, and exact comparisons check the ends of each domain.
 */
import { expect, test } from 'vitest'
import { expectDigits } from '../expect-digits.ts'
import { betaRegularized, binomialPmf, gammaP, gammaQ, logGamma } from './gamma.ts'
import { invertCdf } from './invert-cdf.ts'
import { normalCdf, normalQuantile, normalTail } from './normal.ts'

test('special functions keep their digits in the tails and for large arguments', () => {
  // From mpmath with 40 digits.
  expectDigits(
    [
      logGamma(0.5),
      logGamma(-0.5),
      logGamma(171),
      normalTail(10),
      normalCdf(-37),
      gammaP(5, 0.001),
      gammaQ(0.5, 300),
      betaRegularized(1e-5, 3, 4),
      binomialPmf(5_010_000, 1e7, 0.5),
    ],
    [
      0.5723649429247001, 1.2655121234846454, 706.5730622457874, 7.619853024160525e-24,
      5.725571222524577e-300, 8.326391864211502e-18, 1.674167984691788e-132, 1.999955000359999e-14,
      5.200504668162564e-13,
    ],
    12,
  )
})

test('outside their domain they are undefined, and at its ends exact', () => {
  expect([logGamma(0), logGamma(-3)]).toEqual([Infinity, Infinity])
  // `toEqual` takes NaN as equal to NaN, which `===` would not.
  expect([gammaP(0, 1), gammaP(-1, 1), betaRegularized(0.5, 2, 0), normalQuantile(1.2)]).toEqual(
    new Array(4).fill(Number.NaN),
  )
  expect([gammaP(2, 0), gammaQ(2, 0), gammaP(2, Infinity), betaRegularized(1, 2, 3)]).toEqual([0, 1, 1, 1])
  expect([normalQuantile(0), normalQuantile(0.5), normalQuantile(1)]).toEqual([-Infinity, 0, Infinity])
  // A count that is not whole has probability 0, and p = 0 or p = 1 puts everything on one count.
  expect([binomialPmf(2.5, 10, 0.5), binomialPmf(0, 10, 0), binomialPmf(10, 10, 1)]).toEqual([0, 1, 1])
})

test.each([1e-300, 1e-12, 0.3, 0.975, 1 - 1e-9])('the normal quantile of %d leads back to it', (p) => {
  const z = normalQuantile(p)
  // From 0.5 upwards the upper tail is compared: near p = 1 the lower one would hide errors in z.
  expectDigits([p < 0.5 ? normalCdf(z) : normalTail(z)], [p < 0.5 ? p : 1 - p], 12)
})

// The Cauchy cases have no bounds and start from 0. With `lo` at 0 the search works on logarithms,
// and so reaches 0.001^100 = 1e-300.
test('a distribution function is inverted whatever its range', () => {
  const cauchy = (x: number) => 0.5 + Math.atan(x) / Math.PI
  expectDigits([invertCdf(cauchy, 0.25), invertCdf(cauchy, 0.9)], [-1, Math.tan(0.4 * Math.PI)])
  // A quantile far smaller than the spacing of doubles near 1.
  expectDigits([invertCdf((x) => x ** 0.01, 0.001, { lo: 0, hi: 1 })], [1e-300])
  // p = 0 returns the lower bound itself, here the default −∞.
  expect(invertCdf(cauchy, 0)).toBe(-Infinity)
})
