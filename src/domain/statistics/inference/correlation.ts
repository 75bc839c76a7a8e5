/*
 * Measures how two lists vary together and tests whether their correlation is 0. Pearson's r works
 * on the values, Spearman's on their ranks through the same formula. The test then takes one of
 * two ways: Student's t for Pearson and for longer lists of ranks, or an exact p-value over the
 * permutations for short ones. Only Pearson's gets a confidence interval.
 */
import { normalQuantile } from '../functions/normal.ts'
import { listMean, listSum, type Numbers, pairClean, sumOfSquares } from '../lists.ts'
import { exactP, permutationPmf } from '../nonparametric/exact-distributions.ts'
import { rankValues } from '../nonparametric/ranks.ts'
import { readAlpha, readTail, type Tail, type TestOptions } from '../readers.ts'
import { StatsError } from '../stats-error.ts'
import { buildTest, claimSentence, hypothesisPair, type TestResult } from './test-result.ts'

/** Covariance and correlation of two lists of equal length. */

export function sampleCovariance(xs: Numbers, ys: Numbers): number {
  return crossProduct(xs, ys) / (xs.length - 1)
}

/** Pearson's r; NaN when a list is constant. */
export function pearsonR(xs: Numbers, ys: Numbers): number {
  // Dividing by one root after the other avoids the product of both sums of squares, which could
  // overflow or underflow.
  const r = crossProduct(xs, ys) / Math.sqrt(sumOfSquares(xs)) / Math.sqrt(sumOfSquares(ys))
  // Points on a line are perfectly correlated, also when rounding has moved the last digit.
  return Math.abs(r) > 1 - 1e-15 ? Math.sign(r) : r
}

/** Spearman's coefficient: Pearson's r of the ranks. */
export function spearmanRho(xs: Numbers, ys: Numbers): number {
  return pearsonR(rankValues(xs).ranks, rankValues(ys).ranks)
}

export function correlationTest(
  xs: readonly unknown[],
  ys: readonly unknown[],
  { method = 'pearson', ...options }: TestOptions & { method?: 'pearson' | 'spearman' } = {},
): TestResult & { r: number } {
  const { x, y } = pairClean(xs, ys)
  const n = x.length
  if (n < 3) throw new StatsError('Hacen falta al menos 3 pares (x, y) para contrastar la correlación.')
  const isPearson = method === 'pearson'
  const r = isPearson ? pearsonR(x, y) : spearmanRho(x, y)
  const [tail, alpha] = [readTail(options.tail), readAlpha(options.alpha)]
  // Undefined means that the approximation by t applies; the statistic, its symbol and the rows
  // below depend on it.
  const exact = isPearson || n > MOST_EXACT ? undefined : exactRankP(x, y, tail)
  const subject = isPearson ? 'la correlación poblacional ρ' : 'la correlación de rangos poblacional ρₛ'
  // At r = ±1 the formula for t would divide by 0, so the statistic is set to an infinity of the
  // same sign. The interval needs more than 3 pairs and |r| below 1, else it is null.
  const result = buildTest({
    name: `Correlación de ${isPearson ? 'Pearson' : 'Spearman'}: prueba de significación`,
    ...hypothesisPair(isPearson ? '\\rho' : '\\rho_s', 0, tail),
    claim: claimSentence(subject, 0, tail),
    tail,
    alpha,
    ...(exact === undefined
      ? {
          statSym: 't',
          stat: Math.abs(r) >= 1 ? r * Infinity : r * Math.sqrt((n - 2) / (1 - r) / (1 + r)),
          dist: { id: 't', params: { nu: n - 2 } },
        }
      : { statSym: 'ρₛ', stat: r, p: exact }),
    rows: [
      ['n', n],
      [isPearson ? 'r (Pearson)' : 'ρₛ (Spearman)', r],
      [isPearson ? 'r²' : 'ρₛ²', r * r],
      exact === undefined ? ['gl', n - 2] : ['Método', 'exacto'],
    ],
    ci: isPearson && n > 3 && Math.abs(r) < 1 ? fisherInterval(r, n, alpha) : null,
  })
  return { ...result, r }
}

/** The exact p-value takes twice as long for each further pair; the approximation by Student's t is good by then. */
const MOST_EXACT = 10

function exactRankP(xs: Numbers, ys: Numbers, tail: Tail): number {
  // Shared ranks are halves.
  const [x, y] = [xs, ys].map((values) => rankValues(values).ranks.map((rank) => 2 * rank))
  // While both sets of ranks stay fixed, the coefficient rises with the sum of their products, so
  // this sum can stand in for it. Doubling turns a shared rank of 1.5 into 3 and keeps the sums
  // whole.
  return exactP(
    permutationPmf(x!, y!),
    listSum(x!, (rank, i) => rank * y![i]!),
    tail,
  )
}

function crossProduct(xs: Numbers, ys: Numbers): number {
  const [meanX, meanY] = [listMean(xs), listMean(ys)]
  return listSum(xs, (x, i) => (x - meanX) * (ys[i]! - meanY))
}

function fisherInterval(r: number, n: number, alpha: number) {
  // The quantile of alpha / 2 lies below 0, hence the minus. The interval is two-sided whatever
  // the tail of the test; adding and subtracting on the atanh scale and going back with tanh keeps
  // its ends between −1 and 1.
  const reach = -normalQuantile(alpha / 2) / Math.sqrt(n - 3)
  return {
    lo: Math.tanh(Math.atanh(r) - reach),
    hi: Math.tanh(Math.atanh(r) + reach),
    conf: 1 - alpha,
    note: 'z de Fisher',
  }
}
