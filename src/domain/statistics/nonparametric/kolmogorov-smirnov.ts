/*
 * Finds the greatest gap between a sample's step function and a reference distribution, or between
 * the step functions of two samples, and turns it into a p-value. Both tests first clean and sort
 * their lists, because the walks along the values rely on ascending order. The one-sample p comes
 * from distanceP, which picks a method by n and D; the two-sample p is counted over all orders of
 * the pooled data, or taken from the limit when the samples are large. Either way buildTest
 * receives a finished p instead of a distribution.
 */
import {
  type DistributionParams,
  type DistributionSpec,
  validateDistParams,
} from '../distributions/distribution.ts'
import { getDistribution } from '../distributions/tables.ts'
import { binomialPmf } from '../functions/gamma.ts'
import { buildTest, type TestResult } from '../inference/test-result.ts'
import { finiteNumbers, type Numbers, sampleSummary, sortedCopy } from '../lists.ts'
import { statNumberText } from '../number-text.ts'
import { readAlpha, readTail, type Tail, type TestOptions } from '../readers.ts'
import { StatsError } from '../stats-error.ts'
import { kolmogorovAsymptotic, kolmogorovCdf } from './kolmogorov.ts'

/** The largest distance between distribution functions: of a sample and a distribution, and of two samples. */

export function ksOneSampleTest(
  list: readonly unknown[],
  {
    dist = 'normal',
    params,
    estimate = false,
    ...options
  }: TestOptions & {
    dist?: string
    params?: Readonly<Record<string, unknown>>
    /** Takes μ and σ of the normal distribution from the data. */
    estimate?: boolean
  } = {},
): TestResult {
  const x = sortedCopy(finiteNumbers(list))
  const n = x.length
  if (n < 2) throw new StatsError('Hacen falta al menos 2 datos.')
  const spec = getDistribution(dist)
  if (spec.kind !== 'continuous') throw new StatsError('Kolmogorov–Smirnov exige una distribución continua.')
  // Only the normal can be estimated: with another `dist` the flag has no effect and `params` are
  // validated as given.
  const isEstimated = estimate && dist === 'normal'
  const reference = isEstimated ? normalOf(x) : validateDistParams(spec, params ?? {})

  // At x[i] the sample's function jumps from i/n to (i + 1)/n, so the gap above is greatest at a
  // value and the gap below just before it. For [0.2, 0.6] against F(x) = x, above is max(0.3,
  // 0.4) = 0.4 and below is max(0.2, 0.1) = 0.2.
  let [above, below] = [0, 0]
  for (const [i, value] of x.entries()) {
    const F = spec.cdf(value, reference)
    above = Math.max(above, (i + 1) / n - F)
    below = Math.max(below, F - i / n)
  }
  const [tail, alpha] = [readTail(options.tail), readAlpha(options.alpha)]
  const D = { two: Math.max(above, below), greater: above, less: below }[tail]
  const { p, method } = distanceP(n, D, tail)

  const warnings: string[] = []
  if (isEstimated) {
    warnings.push(
      'μ y σ se estimaron con los propios datos (caso Lilliefors): el valor p mostrado es conservador; para normalidad usa Shapiro–Wilk.',
    )
  }
  // Sorting has put equal values side by side; the last one is compared with undefined and never
  // matches.
  if (x.some((value, i) => value === x[i + 1])) {
    warnings.push('Hay datos repetidos: con una distribución continua no debería haber empates.')
  }
  const text = describe(spec, reference)
  return buildTest({
    name: 'Kolmogorov–Smirnov (una muestra)',
    h0: `F = F_0\\ \\text{(${spec.name})}`,
    h1: `F ${{ two: '\\neq', less: '<', greater: '>' }[tail]} F_0`,
    claim: `los datos no siguen la distribución ${text}`,
    tail,
    alpha,
    statSym: 'D',
    stat: D,
    p,
    rows: [
      ['n', n],
      ['D⁺', above],
      ['D⁻', below],
      ['Distribución de referencia', text],
      ['Método', method],
    ],
    warnings,
  })
}

export function ksTwoSampleTest(
  xs: readonly unknown[],
  ys: readonly unknown[],
  options: Pick<TestOptions, 'alpha'> = {},
): TestResult {
  const [one, two] = [sortedCopy(finiteNumbers(xs)), sortedCopy(finiteNumbers(ys))]
  const [m, n] = [one.length, two.length]
  if (!m || !n) throw new StatsError('Cada muestra necesita al menos un dato.')

  // In whole steps of 1/(m·n): the exact distribution asks whether they are reached.
  let steps = 0
  // How many data there are up to each value.
  const counts = new Set<number>()
  // Each turn takes the smallest value not yet passed and moves both samples beyond all its copies
  // before comparing, so a shared value opens no false gap. For [1, 2] and [2, 3] the pairs (i, j)
  // are (1, 0), (2, 1), (2, 2) and the steps 2, 2, 0, so D = 2/4. Infinity stands for a finished
  // sample and cannot equal a datum, since only finite numbers are left.
  for (let i = 0, j = 0; i < m || j < n; ) {
    const value = Math.min(one[i] ?? Infinity, two[j] ?? Infinity)
    while (one[i] === value) i++
    while (two[j] === value) j++
    counts.add(i + j)
    steps = Math.max(steps, Math.abs(i * n - j * m))
  }
  const D = steps / m / n
  // The exact count fills (m + 1)(n + 1) cells, so its cost grows with the product of the sizes.
  const isExact = m * n <= 1e6
  const e = Math.sqrt((m * n) / (m + n))
  return buildTest({
    name: 'Kolmogorov–Smirnov (dos muestras)',
    h0: 'F_1 = F_2',
    h1: 'F_1 \\neq F_2',
    claim: 'las dos muestras proceden de distribuciones distintas',
    tail: 'two',
    fixedTail: true,
    alpha: readAlpha(options.alpha),
    statSym: 'D',
    stat: D,
    p: isExact ? reachingShare(m, n, steps, counts) : kolmogorovAsymptotic((e + 0.12 + 0.11 / e) * D),
    rows: [
      ['n₁', m],
      ['n₂', n],
      ['D = máx |F₁ − F₂|', D],
      ['Método', isExact ? 'exacto' : 'asintótico'],
    ],
    warnings: isExact || counts.size === m + n ? [] : ['Hay empates: el valor p es aproximado.'],
  })
}

/** P(D⁺ ≥ d) for samples of n, by Birnbaum and Tingey (1951). */
export function ksOneSidedP(n: number, d: number): number {
  if (d <= 0) return 1
  let sum = 0
  // Terms run while d + j/n stays within 1; the Math.min below catches rounding just past it. For
  // n = 1 and d = 0.3 only j = 0 counts: 0.3 · (0.7 / 0.3) = 0.7.
  for (let j = 0; j <= n * (1 - d); j++) {
    const share = Math.min(1, d + j / n)
    sum += binomialPmf(j, n, share) / share
  }
  return Math.min(1, d * sum)
}

function normalOf(x: Numbers): DistributionParams {
  const { mean, sd } = sampleSummary(x)
  // Written as a negation so that NaN is refused along with 0.
  if (!(sd > 0)) {
    throw new StatsError('Todos los datos son iguales: el estadístico no está definido (s = 0).')
  }
  return { mu: mean, sigma: sd }
}

function distanceP(n: number, D: number, tail: Tail): { p: number; method: string } {
  if (tail !== 'two') return { p: ksOneSidedP(n, D), method: 'exacto' }
  // The matrix behind kolmogorovCdf has 2⌊n·D⌋ + 1 rows: at most 119 below this bound, 121 or more
  // from it on, and multiplying it costs the cube of that.
  if (n * D >= 60) {
    const root = Math.sqrt(n)
    return { p: kolmogorovAsymptotic((root + 0.12 + 0.11 / root) * D), method: 'asintótico (Stephens)' }
  }
  // So far out a sample that strays to both sides has no weight left, and 1 − cdf no digits.
  const p = n * D * D > 6.5 ? 2 * ksOneSidedP(n, D) : 1 - kolmogorovCdf(n, D)
  return { p, method: 'exacto' }
}

function describe(spec: DistributionSpec, params: DistributionParams): string {
  const values = spec.params.map(({ key }) => `${key} = ${statNumberText(params[key]!, 6)}`)
  return `${spec.name} (${values.join(', ')})`
}

/** The share of all orders of two samples where |i·n − j·m| reaches `steps` after some i and j values, i + j one of `counts`. */
function reachingShare(m: number, n: number, steps: number, counts: ReadonlySet<number>): number {
  // Each cell is the share for i and j values. The last of them comes from the first sample with
  // chance i/(i + j), leaving the cell in `row`, or from the second, leaving the one before in
  // `next`. With m = n = 2, no ties and steps = 4, only (0, 2) and (2, 0) reach it; (1, 2) and (2,
  // 1) become 1/3, and so does (2, 2): two orders of six.
  let row: number[] = []
  for (let i = 0; i <= m; i++) {
    const next: number[] = []
    for (let j = 0; j <= n; j++) {
      // Places inside a tie are not in `counts`, so a gap there does not count. Both sides are
      // whole numbers, which makes the comparison exact.
      if (counts.has(i + j) && Math.abs(i * n - j * m) >= steps) next.push(1)
      else if (i + j === 0) next.push(0)
      else next.push((i * (row[j] ?? 0) + j * (next[j - 1] ?? 0)) / (i + j))
    }
    row = next
  }
  return row[n]!
}
