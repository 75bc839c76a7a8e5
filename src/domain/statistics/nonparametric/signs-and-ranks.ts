/*
 * Tests medians and compares two samples through signs and ranks instead of the values themselves.
 * The median tests reduce their input to differences from the proposed median, drop the zeros and
 * throw when nothing is left, while the two-sample test ranks both lists joined together. A rank
 * statistic takes its p from an exact distribution when nothing is tied or dropped and the samples
 * are small or the caller asks for it, and from a normal approximation otherwise. The data are
 * read before the tail and alpha, so a fault in the data is reported first.
 */
import { DiscreteDistributionTable } from '../distributions/discrete.ts'
import { binomialPmf } from '../functions/gamma.ts'
import { normalCdf, normalTail } from '../functions/normal.ts'
import {
  buildTest,
  claimSentence,
  hypothesisPair,
  STANDARD_NORMAL,
  type TestResult,
  tailPValue,
} from '../inference/test-result.ts'
import { decimalDifference, finiteNumbers, listSum, type Numbers, pairedDifferences } from '../lists.ts'
import { readAlpha, readNumber, readTail, type Tail, type TestOptions, type Typed } from '../readers.ts'
import { StatsError } from '../stats-error.ts'
import { exactP, exactRegion, mannWhitneyPmf, signedRankCounts } from './exact-distributions.ts'
import { rankValues } from './ranks.ts'

/** The sign test, Wilcoxon's signed ranks, and Mann and Whitney's comparison of two samples. */

interface MedianOptions extends TestOptions {
  /** The second list of a paired test. */
  y?: readonly unknown[]
  /**
   * The median under H₀, 0 by default. The signed-rank test also subtracts it from paired
   * differences.
   */
  m0?: Typed
}

interface RankOptions {
  /** Asks for the exact distribution, or against it; otherwise the size of the sample decides. */
  exact?: boolean
  /** The continuity correction of the normal approximation. */
  correct?: boolean
}

export function signTest(
  xs: readonly unknown[],
  { y, m0 = 0, ...options }: MedianOptions = {},
): TestResult & { pmf: number[] } {
  const median = readNumber(m0, 'M₀ (mediana)')
  const differences = differencesFrom(xs, y, y ? 0 : median)
  // A value equal to the median has no sign, so it leaves n altogether: differences 1.2, -0.4, 0
  // and 3 give n = 3, two positive signs and one discarded value.
  const n = differences.filter((d) => d !== 0).length
  const positive = differences.filter((d) => d > 0).length
  if (n < 1) {
    throw new StatsError('Todos los datos coinciden con la mediana propuesta: no hay signos que contar.')
  }
  const [tail, alpha] = [readTail(options.tail), readAlpha(options.alpha)]
  const params = { n, p: 0.5 }
  const { cdf, sf } = DiscreteDistributionTable.binomial
  // Index k is the number of positive signs, from 0 to n, hence n + 1 entries.
  const pmf = Array.from({ length: n + 1 }, (_, k) => binomialPmf(k, n, 0.5))
  // In `p`, the upper tail is asked for at one below the count so that it includes the observed
  // value: with n = 3 and 2 positive signs it is P(S ≥ 2) = 4/8.
  const result = buildTest({
    name: y ? 'Prueba de los signos (pareada)' : 'Prueba de los signos para la mediana',
    ...medianTexts(y !== undefined, y ? 0 : median, tail),
    tail,
    alpha,
    statSym: 'S^+',
    stat: positive,
    dist: { id: 'binomial', params },
    p: tailPValue(cdf(positive, params), sf!(positive - 1, params), tail),
    ...exactRegion(pmf, tail, alpha),
    rows: [
      ['n (sin empates con M₀)', n],
      ['S⁺ (signos +)', positive],
      ['S⁻ (signos −)', n - positive],
      ['Descartados (= M₀)', differences.length - n],
    ],
  })
  return { ...result, pmf }
}

/** `pmf` only when the distribution is exact. */
export function signedRankTest(
  xs: readonly unknown[],
  { y, m0 = 0, exact, correct = true, ...options }: MedianOptions & RankOptions = {},
): TestResult & { V: number; pmf?: number[] } {
  const median = readNumber(m0, 'M₀')
  const all = differencesFrom(xs, y, median)
  const differences = all.filter((d) => d !== 0)
  const zeros = all.length - differences.length
  const n = differences.length
  if (n < 1) throw new StatsError('Todas las diferencias son 0: la prueba no se puede hacer.')

  // Ranks come back in the order of their input, so rank i still belongs to difference i when the
  // signs are looked up below.
  const { ranks, ties } = rankValues(differences.map(Math.abs))
  // Differences 1, -2 and 3 have ranks 1, 2 and 3, so V = 1 + 3 = 4 out of a sum of 6, against an
  // expected 3.
  const V = listSum(ranks, (rank, i) => (differences[i]! > 0 ? rank : 0))
  const sum = (n * (n + 1)) / 2
  const [tail, alpha] = [readTail(options.tail), readAlpha(options.alpha)]

  // The exact counts hold for the distinct ranks 1 … n, so ties or dropped zeros force the
  // approximation even when the caller passes `exact: true`.
  const isExact = (exact ?? n < 50) && ties === 0 && zeros === 0
  // Under H₀ each of the 2ⁿ ways to sign the ranks is equally likely, so dividing the counts by 2ⁿ
  // makes them probabilities.
  const pmf = isExact ? signedRankCounts(n).map((count) => count / 2 ** n) : undefined
  // Ties shrink the variance: one pair of equal magnitudes has t³ − t = 6 and takes 6/48 = 0.125
  // from it.
  const sd = Math.sqrt((n * (n + 1) * (2 * n + 1)) / 24 - ties / 48)
  const result = buildTest({
    name: y ? 'Wilcoxon de rangos con signo (pareada)' : 'Wilcoxon de rangos con signo',
    ...medianTexts(y !== undefined, median, tail),
    tail,
    alpha,
    ...rankDecision('V', V, pmf, normalApprox(V - sum / 2, sd, tail, correct), tail, alpha),
    rows: [
      ['n (diferencias no nulas)', n],
      ['V = suma de rangos positivos', V],
      ['Suma de rangos negativos', sum - V],
      ['E[V] = n(n+1)/4', sum / 2],
      ['Método', pmf ? 'exacto' : 'normal'],
    ],
    warnings: [
      ...(zeros ? [`Se descartaron ${zeros} diferencias nulas.`] : []),
      ...(pmf ? [] : [approximationWarning(correct)]),
    ],
  })
  return { ...result, V, ...(pmf && { pmf }) }
}

/** `pmf` only when the distribution is exact. */
export function mannWhitneyTest(
  xs: readonly unknown[],
  ys: readonly unknown[],
  { exact, correct = true, ...options }: TestOptions & RankOptions = {},
): TestResult & { W: number; pmf?: number[] } {
  const [one, two] = [finiteNumbers(xs), finiteNumbers(ys)]
  const [n1, n2] = [one.length, two.length]
  if (!n1 || !n2) throw new StatsError('Cada muestra necesita al menos un dato.')
  // The first sample goes first in the joined list, so the first n1 ranks are its own.
  const { ranks, ties } = rankValues(one.concat(two))
  const rankSum = listSum(ranks.slice(0, n1))
  // Taking away the smallest possible rank sum makes W run from 0 to n1·n2. For [1, 4] against [2,
  // 3] the ranks are 1 and 4, so W = 5 − 3 = 2, half of the maximum 4.
  const W = rankSum - (n1 * (n1 + 1)) / 2
  const [tail, alpha] = [readTail(options.tail), readAlpha(options.alpha)]

  const isExact = (exact ?? (n1 < 50 && n2 < 50)) && ties === 0
  const pmf = isExact ? mannWhitneyPmf(n1, n2) : undefined
  const n = n1 + n2
  // Both samples have a value by now, so n is at least 2 and the tie term does not divide by 0.
  const sd = Math.sqrt(((n1 * n2) / 12) * (n + 1 - ties / (n * (n - 1))))
  const [h1, claim] = {
    two: [
      '\\text{una tiende a dar valores distintos que la otra}',
      'las dos poblaciones difieren en posición',
    ] as const,
    less: [
      'X \\text{ tiende a ser menor que } Y',
      'la primera población tiende a dar valores menores',
    ] as const,
    greater: [
      'X \\text{ tiende a ser mayor que } Y',
      'la primera población tiende a dar valores mayores',
    ] as const,
  }[tail]
  const result = buildTest({
    name: 'Mann–Whitney U (Wilcoxon de suma de rangos)',
    h0: '\\text{las dos poblaciones tienen la misma distribución}',
    h1,
    claim,
    tail,
    alpha,
    ...rankDecision('W', W, pmf, normalApprox(W - (n1 * n2) / 2, sd, tail, correct), tail, alpha),
    rows: [
      ['n₁', n1],
      ['n₂', n2],
      ['R₁ (suma de rangos de la 1.ª)', rankSum],
      ['W = U₁ = R₁ − n₁(n₁+1)/2', W],
      ['U₂ = n₁n₂ − U₁', n1 * n2 - W],
      ['Método', pmf ? 'exacto' : 'normal'],
    ],
    warnings: pmf ? [] : [approximationWarning(correct)],
  })
  return { ...result, W, ...(pmf && { pmf }) }
}

/** z and p of a rank statistic by its distance from the mean; the correction moves it half a rank towards 0. */
function normalApprox(difference: number, sd: number, tail: Tail, correct: boolean) {
  // A two-sided difference of 3 becomes 2.5, and one of 0 stays 0. The one-sided shifts keep their
  // sign wherever the statistic falls: for `less`, -3 becomes -2.5 but 3 becomes 3.5.
  const half = { two: Math.sign(difference) * 0.5, less: -0.5, greater: 0.5 }[tail]
  const z = (difference - (correct ? half : 0)) / sd
  return { z, p: tailPValue(normalCdf(z), normalTail(z), tail) }
}

/**
 * With a `pmf` the test reports the statistic itself and a region taken from that distribution;
 * without one it reports z against the standard normal. Callers compute the approximation in both
 * cases.
 */
function rankDecision(
  symbol: string,
  value: number,
  pmf: Numbers | undefined,
  approximation: { z: number; p: number },
  tail: Tail,
  alpha: number,
) {
  return pmf
    ? { statSym: symbol, stat: value, p: exactP(pmf, value, tail), ...exactRegion(pmf, tail, alpha) }
    : { statSym: 'z', stat: approximation.z, p: approximation.p, dist: STANDARD_NORMAL }
}

/**
 * Both texts mention ties because the two `sd` formulas include the tie term whatever `correct`
 * says.
 */
function approximationWarning(correct: boolean): string {
  return correct
    ? 'Valor p por aproximación normal (con corrección de continuidad y de empates).'
    : 'Valor p por aproximación normal (con corrección de empates).'
}

/**
 * The proposed median is subtracted here, so the callers need only compare the results with 0.
 */
function differencesFrom(xs: readonly unknown[], ys: readonly unknown[] | undefined, m0: number): number[] {
  return (ys ? pairedDifferences(xs, ys) : finiteNumbers(xs)).map((x) => decimalDifference(x, m0))
}

function medianTexts(isPaired: boolean, m0: number, tail: Tail) {
  const subject = isPaired ? 'la mediana de las diferencias' : 'la mediana poblacional'
  return { ...hypothesisPair(isPaired ? 'M_d' : 'M', m0, tail), claim: claimSentence(subject, m0, tail) }
}
