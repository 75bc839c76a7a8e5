/*
 * Tests one mean, paired differences or two means by reducing each case to an estimate, its
 * standard error and a reference distribution. `standardizedTest` turns these into the statistic,
 * p-value, interval and conclusion. Paired data become one sample of differences and run through
 * the one-sample t test. For two means, a given σ₁ leads to z, and otherwise the pooled or Welch
 * error leads to t. The two error functions at the end also serve the confidence intervals, so
 * tests and intervals rest on the same formulas.
 */
import { pairedDifferences, sampleSummary } from '../lists.ts'
import { statNumberText } from '../number-text.ts'
import {
  isBlank,
  readAlpha,
  readNumber,
  readSample,
  readTail,
  requireDeviations,
  type TestOptions,
  type Typed,
  type TypedSample,
} from '../readers.ts'
import { StatsError } from '../stats-error.ts'
import { type ResultRow, STANDARD_NORMAL, standardizedTest, type TestResult } from './test-result.ts'

/** Tests of one mean, of paired differences and of two means. */

export function zTestMean({
  mu0,
  sigma,
  tail,
  alpha,
  ...sample
}: TypedSample & TestOptions & { sigma: Typed; mu0: Typed }): TestResult {
  // Only n and the mean are handed on; the spread comes from σ, not from the sample.
  const { n, mean } = readSample({ n: sample.n, mean: sample.mean })
  const sd = readNumber(sigma, 'σ', { min: 0, open: true })
  // With n = 36, mean 103, σ = 12 and μ₀ = 100, the error is 2 and z = 1.5, a two-sided p of about
  // 0.134.
  const se = sd / Math.sqrt(n)
  return standardizedTest({
    name: 'Prueba z para la media (σ conocida)',
    symbol: '\\mu',
    subject: 'la media poblacional μ',
    estimate: mean,
    value: readNumber(mu0, 'μ₀'),
    se,
    dist: STANDARD_NORMAL,
    tail: readTail(tail),
    alpha: readAlpha(alpha),
    rows: [
      ['n', n],
      ['x̄', mean],
      ['σ', sd],
      ['Error típico σ/√n', se],
    ],
  })
}

/**
 * The second argument only changes wording, so that the paired test can reuse the calculation.
 * Each label has its own default and can be left out alone.
 */
export function tTestMean(
  { mu0, tail, alpha, ...sample }: TypedSample & TestOptions & { mu0: Typed },
  {
    symbol = '\\mu',
    subject = 'la media poblacional μ',
    name = 'Prueba t para la media',
    meanLabel = 'x̄',
    sdLabel = 's',
  } = {},
): TestResult {
  const read = readSample(sample)
  // Checked on the whole object before it is taken apart, so that `sd` counts as a number below.
  requireDeviations(read)
  const { n, mean, sd } = read
  const se = sd / Math.sqrt(n)
  return standardizedTest({
    name,
    symbol,
    subject,
    estimate: mean,
    value: readNumber(mu0, 'μ₀'),
    se,
    dist: { id: 't', params: { nu: n - 1 } },
    tail: readTail(tail),
    alpha: readAlpha(alpha),
    rows: [
      ['n', n],
      [meanLabel, mean],
      [sdLabel, sd],
      ['Error típico s/√n', se],
      ['gl', n - 1],
    ],
  })
}

export function pairedTTest(
  xs: readonly unknown[],
  ys: readonly unknown[],
  { delta0, ...options }: TestOptions & { delta0?: Typed } = {},
): TestResult & { diffs: number[] } {
  const diffs = pairedDifferences(xs, ys)
  // One difference has no spread and would leave 0 degrees of freedom.
  if (diffs.length < 2) throw new StatsError('Hacen falta al menos 2 pares completos (x, y).')
  // The hypothesised mean difference takes the place of μ₀, and a blank one means 0, that is, no
  // change between the pairs.
  const result = tTestMean(
    { ...sampleSummary(diffs), mu0: isBlank(delta0) ? 0 : delta0, ...options },
    {
      symbol: '\\mu_d',
      subject: 'la media de las diferencias μ_d = μ₁ − μ₂',
      name: 'Prueba t para muestras pareadas',
      meanLabel: 'd̄ (media de las diferencias)',
      sdLabel: 's_d',
    },
  )
  return { ...result, diffs }
}

/** z with both σ known; otherwise t, pooled or by Welch. */
export function twoMeansTest({
  a,
  b,
  sigma1,
  sigma2,
  pooled,
  delta0,
  tail,
  alpha,
}: TestOptions & {
  a: TypedSample
  b: TypedSample
  sigma1?: Typed
  sigma2?: Typed
  /**
   * Matters only for t; with σ₁ given it is not looked at.
   */
  pooled?: boolean
  /**
   * The difference claimed by H₀, 0 when blank.
   */
  delta0?: Typed
}): TestResult {
  const [one, two] = [readSample(a, '₁'), readSample(b, '₂')]
  const difference = one.mean - two.mean
  // The hypothesis, the tail and α do not depend on the branch; the name, error, distribution and
  // rows are added below.
  const shared = {
    symbol: '\\mu_1 - \\mu_2',
    subject: 'la diferencia de medias μ₁ − μ₂',
    estimate: difference,
    value: isBlank(delta0) ? 0 : readNumber(delta0, 'Δ₀'),
    tail: readTail(tail),
    alpha: readAlpha(alpha),
  }
  const rows: ResultRow[] = [
    ['n₁', one.n],
    ['x̄₁', one.mean],
    ['n₂', two.n],
    ['x̄₂', two.mean],
    ['x̄₁ − x̄₂', difference],
  ]
  if (!isBlank(sigma1)) {
    const se = knownDifferenceError(one.n, sigma1, two.n, sigma2)
    return standardizedTest({
      ...shared,
      name: 'Prueba z para dos medias (σ conocidas)',
      se,
      dist: STANDARD_NORMAL,
      rows: [...rows, ['Error típico', se]],
    })
  }

  // Needed before the errors and the ratio below, which calculate with both deviations.
  requireDeviations(one, two)
  const { se, nu, sp } = differenceError(one, two, pooled)
  // The larger over the smaller, so never below 1 and independent of the samples' order.
  // Deviations 6 and 2.5 give 2.4 and a warning; exactly 2 gives none. Welch does not assume equal
  // variances and needs no such warning.
  const ratio = Math.max(one.sd, two.sd) / Math.min(one.sd, two.sd)
  return standardizedTest({
    ...shared,
    name: pooled
      ? 'Prueba t para dos medias (varianzas iguales)'
      : 'Prueba t de Welch para dos medias (varianzas distintas)',
    se,
    dist: { id: 't', params: { nu } },
    rows: [
      ...rows,
      ...(pooled ? [['s_p (desviación combinada)', sp] satisfies ResultRow] : []),
      ['s₁', one.sd],
      ['s₂', two.sd],
      ['Error típico', se],
      ['gl', nu],
    ],
    warnings:
      pooled && ratio > 2
        ? [
            `Las desviaciones son muy distintas (cociente ${statNumberText(ratio, 3)}): conviene la versión de Welch.`,
          ]
        : [],
  })
}

/** The standard error of x̄₁ − x̄₂ when both σ are known. */
export function knownDifferenceError(n1: number, sigma1: Typed, n2: number, sigma2: Typed): number {
  // The deviations are read here, so callers pass them as typed, and either one can raise the
  // reader's error under its own label.
  const one = readNumber(sigma1, 'σ₁', { min: 0, open: true })
  const two = readNumber(sigma2, 'σ₂', { min: 0, open: true })
  // Variances of independent means add up: σ₁ = 3 with n₁ = 9 and σ₂ = 4 with n₂ = 16 give √(1 +
  // 1) ≈ 1.414.
  return Math.sqrt((one * one) / n1 + (two * two) / n2)
}

/**
 * Both samples need n of at least 2, since Welch's formula divides by n − 1.
 */
interface Deviation {
  n: number
  sd: number
}

/** The standard error of x̄₁ − x̄₂ from the samples' own deviations, with its degrees of freedom. */
export function differenceError(a: Deviation, b: Deviation, pooled = false) {
  // Weights each variance by its degrees of freedom. With n 10 and 20 and deviations 2 and 3, it
  // is √(207/28) ≈ 2.72. Both branches return it, but callers show it only when pooling.
  const sp = Math.sqrt(((a.n - 1) * a.sd ** 2 + (b.n - 1) * b.sd ** 2) / (a.n + b.n - 2))
  if (pooled) return { se: sp * Math.sqrt(1 / a.n + 1 / b.n), nu: a.n + b.n - 2, sp }
  // For the same samples these are 0.4 and 0.45, so the error is √0.85 ≈ 0.92 with about 25.4
  // degrees of freedom, against 1.05 with 28 when pooled.
  const [v1, v2] = [a.sd ** 2 / a.n, b.sd ** 2 / b.n]
  // Welch and Satterthwaite's degrees of freedom, which need not be whole.
  const nu = (v1 + v2) ** 2 / (v1 ** 2 / (a.n - 1) + v2 ** 2 / (b.n - 1))
  return { se: Math.sqrt(v1 + v2), nu, sp }
}
