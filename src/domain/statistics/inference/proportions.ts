/*
 * Tests one proportion against a fixed value, or two against each other, with a z statistic.
 * Counts are checked and turned into shares first; the error under H₀ then drives the statistic,
 * while a second error from the observed shares drives the interval. Both go to
 * `standardizedTest`, which builds the result. The reading of counts, the unpooled error and the
 * rule of ten also serve the confidence intervals.
 */
import { DiscreteDistributionTable } from '../distributions/discrete.ts'
import { readAlpha, readNumber, readTail, type TestOptions, type Typed } from '../readers.ts'
import { StatsError } from '../stats-error.ts'
import { STANDARD_NORMAL, standardizedTest, type TestResult, tailPValue } from './test-result.ts'

/** Tests of one and two proportions by the normal approximation. */

export function proportionTest(input: TestOptions & { n: Typed; x: Typed; p0: Typed }): TestResult {
  const { n, x, share } = readSuccesses(input.n, input.x, ['n', 'x (éxitos)'])
  const p0 = readNumber(input.p0, 'p₀', { min: 0, max: 1, open: true })
  const tail = readTail(input.tail)
  // Uses p₀, not p̂, because the statistic is judged as if H₀ were true.
  const se = Math.sqrt((p0 * (1 - p0)) / n)
  const { cdf, sf } = DiscreteDistributionTable.binomial
  // Both tails include x itself, hence x − 1 in the upper one. With n = 10, x = 8 and p₀ = 0.5
  // they are about 0.989 and 0.055, so the two-sided value is 0.109. It is only shown as a row;
  // the decision rests on z.
  const exact = tailPValue(cdf(x, { n, p: p0 }), sf!(x - 1, { n, p: p0 }), tail)
  return standardizedTest({
    name: 'Prueba z para una proporción',
    symbol: 'p',
    subject: 'la proporción poblacional p',
    estimate: share,
    value: p0,
    se,
    intervalSe: Math.sqrt((share * (1 - share)) / n),
    range: [0, 1],
    dist: STANDARD_NORMAL,
    tail,
    alpha: readAlpha(input.alpha),
    rows: [
      ['x', x],
      ['n', n],
      ['p̂ = x/n', share],
      ['Error típico bajo H₀', se],
      ['Valor p exacto (binomial)', exact],
    ],
    warnings:
      isBelowTen(n * p0) || isBelowTen(n * (1 - p0))
        ? [
            'n·p₀ o n·(1 − p₀) es menor que 10: la aproximación normal es dudosa; mira el valor p exacto (binomial).',
          ]
        : [],
  })
}

export function twoProportionsTest(
  input: TestOptions & { n1: Typed; x1: Typed; n2: Typed; x2: Typed },
): TestResult {
  const one = readSuccesses(input.n1, input.x1, ['n₁', 'x₁'])
  const two = readSuccesses(input.n2, input.x2, ['n₂', 'x₂'])
  // Under H₀ both samples share one proportion, so their counts are merged: 30 and 45 of 100 each
  // give 0.375, an error of about 0.068 and z ≈ −2.19.
  const pooled = (one.x + two.x) / (one.n + two.n)
  const se = Math.sqrt(pooled * (1 - pooled) * (1 / one.n + 1 / two.n))
  // The error is 0 when there are no successes at all or no failures, and z would divide by it.
  // Written as a negation, the check also catches NaN.
  if (!(se > 0)) throw new StatsError('La proporción combinada es 0 o 1: el estadístico z no está definido.')
  return standardizedTest({
    name: 'Prueba z para dos proporciones',
    symbol: 'p_1 - p_2',
    subject: 'la diferencia de proporciones p₁ − p₂',
    estimate: one.share - two.share,
    value: 0,
    se,
    intervalSe: shareDifferenceError(one, two),
    range: [-1, 1],
    dist: STANDARD_NORMAL,
    tail: readTail(input.tail),
    alpha: readAlpha(input.alpha),
    rows: [
      ['p̂₁', one.share],
      ['p̂₂', two.share],
      ['p̂₁ − p̂₂', one.share - two.share],
      ['p̂ combinada', pooled],
      ['Error típico bajo H₀', se],
    ],
  })
}

/**
 * Holds 0 ≤ x ≤ n and n ≥ 1, so `share` lies in [0, 1].
 */
interface Successes {
  n: number
  x: number
  share: number
}

export function readSuccesses(
  trials: Typed,
  successes: Typed,
  [nLabel, xLabel]: [string, string],
): Successes {
  // n is read first because it is the upper limit for x; being at least 1, it also keeps the
  // division defined.
  const n = readNumber(trials, nLabel, { integer: true, min: 1 })
  const x = readNumber(successes, xLabel, { integer: true, min: 0, max: n })
  return { n, x, share: x / n }
}

/** The standard error of p̂₁ − p̂₂ with each sample's own proportion. */
export function shareDifferenceError(one: Successes, two: Successes): number {
  // Is 0 when each share is 0 or 1, even if the two differ.
  return Math.sqrt((one.share * (1 - one.share)) / one.n + (two.share * (1 - two.share)) / two.n)
}

/** The rule of thumb for normal approximations; 50·0.2 is not below 10, however it was rounded. */
export function isBelowTen(expected: number): boolean {
  // The margin is relative: 100·(1 − 0.9) comes out as 9.999999999999998 and still counts as 10,
  // while 9.99 is below.
  return expected < 10 * (1 - 1e-12)
}
