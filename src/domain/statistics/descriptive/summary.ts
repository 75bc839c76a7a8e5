import {
  finiteNumbers,
  listMean,
  listSum,
  type Numbers,
  requireCount,
  sortedCopy,
  sumOfSquares,
} from '../lists.ts'
import { StatsError } from '../stats-error.ts'
import { type QuartileMethod, sortedQuartiles } from './quartiles.ts'

/** Everything that one list of data says of itself. What needs more data than there are is NaN. */
export interface DescriptiveSummary {
  n: number
  sum: number
  sumSq: number
  mean: number
  /** Null unless every value is positive, as the harmonic mean. */
  geometricMean: number | null
  harmonicMean: number | null
  quadraticMean: number
  median: number
  /** The most frequent values, ascending; none when no value is more frequent than the others. */
  modes: number[]
  /** How often each mode occurs. */
  frequency: number
  min: number
  max: number
  range: number
  q1: number
  q3: number
  iqr: number
  method: QuartileMethod
  meanAbsDev: number
  varianceSample: number
  variancePopulation: number
  sdSample: number
  sdPopulation: number
  cv: number
  sem: number
  skewnessPopulation: number
  skewnessSample: number
  /** Excess over the normal distribution, as `kurtosisSample`. */
  kurtosisPopulation: number
  kurtosisSample: number
  /** The bounds beyond which a value counts as an outlier. */
  fences: [low: number, high: number]
  outliers: number[]
}

/** `freq` runs parallel to the finite numbers of `list`. */
export function summarize(
  list: readonly unknown[],
  { freq, method = 'mitades' }: { freq?: Numbers; method?: QuartileMethod } = {},
): DescriptiveSummary {
  const data = expandFrequencies(finiteNumbers(list), freq)
  requireCount(data, 1, 'el resumen')
  const sorted = sortedCopy(data)
  const n = sorted.length
  const [min, max] = [sorted[0]!, sorted[n - 1]!]

  // 0.1, 0.2 and −0.3 add up to 0, though their doubles do not.
  const rawSum = listSum(sorted)
  const sum =
    Math.abs(rawSum) <= Number.EPSILON * listSum(sorted, Math.abs) && Number.isFinite(rawSum) ? 0 : rawSum
  const sumSq = listSum(sorted, (x) => x * x)
  const mean = sum === 0 ? 0 : listMean(sorted)
  const m2 = sumOfSquares(sorted, mean) / n
  const varianceSample = (m2 * n) / (n - 1)
  const sdSample = Math.sqrt(varianceSample)
  const third = m2 > 0 ? listSum(sorted, (x) => (x - mean) ** 2 * (x - mean)) / n / m2 ** 1.5 : Number.NaN
  const skewness = Math.abs(third) < 1e-12 ? 0 : third
  const kurtosis = m2 > 0 ? listSum(sorted, (x) => ((x - mean) ** 2) ** 2) / n / (m2 * m2) - 3 : Number.NaN

  const { q1, q2, q3 } = sortedQuartiles(sorted, method)
  const fences: [number, number] = [q1 - 1.5 * (q3 - q1), q3 + 1.5 * (q3 - q1)]
  const isPositive = min > 0
  return {
    n,
    sum,
    sumSq,
    mean,
    geometricMean: isPositive ? Math.exp(listSum(sorted, Math.log) / n) : null,
    harmonicMean: isPositive ? n / listSum(sorted, (x) => 1 / x) : null,
    quadraticMean: Math.sqrt(sumSq / n),
    median: q2,
    ...modesOf(sorted),
    min,
    max,
    range: max - min,
    q1,
    q3,
    iqr: q3 - q1,
    method,
    meanAbsDev: listSum(sorted, (x) => Math.abs(x - mean)) / n,
    varianceSample,
    variancePopulation: m2,
    sdSample,
    sdPopulation: Math.sqrt(m2),
    cv: mean === 0 ? Number.NaN : sdSample / Math.abs(mean),
    sem: sdSample / Math.sqrt(n),
    skewnessPopulation: skewness,
    skewnessSample: n > 2 ? (skewness * Math.sqrt(n * (n - 1))) / (n - 2) : Number.NaN,
    kurtosisPopulation: kurtosis,
    kurtosisSample: n > 3 ? (((n + 1) * kurtosis + 6) * (n - 1)) / ((n - 2) * (n - 3)) : Number.NaN,
    fences,
    outliers: sorted.filter((x) => x < fences[0] || x > fences[1]),
  }
}

/** Each value as often as its frequency says. */
export function expandFrequencies(values: Numbers, frequencies?: Numbers): Numbers {
  if (!frequencies) return values
  if (frequencies.length !== values.length) {
    throw new StatsError('La lista de frecuencias debe tener la misma longitud que la de datos.')
  }
  const expanded: number[] = []
  for (const [i, value] of values.entries()) {
    const f = frequencies[i]!
    if (!(Number.isInteger(f) && f >= 0)) {
      throw new StatsError(`Frecuencia no válida en la fila ${i + 1}: deben ser enteros ≥ 0.`)
    }
    if (expanded.length + f > 2_000_000) {
      throw new StatsError('Demasiados datos al expandir las frecuencias (máximo 2 000 000).')
    }
    for (let k = 0; k < f; k++) expanded.push(value)
  }
  return expanded
}

/** Calls `visit` with each distinct value of an ascending list and its count. */
export function forEachRun(sorted: Numbers, visit: (value: number, count: number) => void) {
  for (let start = 0, end = 0; start < sorted.length; start = end) {
    while (end < sorted.length && sorted[end] === sorted[start]) end++
    visit(sorted[start]!, end - start)
  }
}

function modesOf(sorted: Numbers): { modes: number[]; frequency: number } {
  let [frequency, tied, distinct] = [0, 0, 0]
  forEachRun(sorted, (_, count) => {
    distinct++
    tied = count > frequency ? 1 : count === frequency ? tied + 1 : tied
    frequency = Math.max(frequency, count)
  })
  const modes: number[] = []
  const isLevel = tied === distinct && (distinct > 1 || frequency === 1)
  // Gathered only now: of a long list of different values, each one would have been a mode on the way.
  if (isLevel) return { modes, frequency }
  forEachRun(sorted, (value, count) => {
    if (count === frequency) modes.push(value)
  })
  return { modes, frequency }
}
