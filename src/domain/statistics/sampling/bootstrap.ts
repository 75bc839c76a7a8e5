/*
 * Estimates the spread, bias and confidence limits of a statistic by recomputing it on samples
 * drawn with replacement from the data. A generator does the work and pauses after each sample, so
 * a caller can run it in slices or, through the plain function, in one go. The statistic comes
 * from a table or from the caller, and that choice decides whether one list or paired rows are
 * drawn. Samples without a finite value are dropped, and too many of them make the run fail.
 */
import { runAtOnce } from '../../../engines/slices.ts'
import { percentile, sortedQuantile } from '../descriptive/quartiles.ts'
import { pearsonR, spearmanRho } from '../inference/correlation.ts'
import { finiteNumbers, listMean, type Numbers, pairClean, sampleSd, sortedCopy } from '../lists.ts'
import { simpleRegression } from '../regression/least-squares.ts'
import { StatsError } from '../stats-error.ts'
import { seededRandom } from './seeded-random.ts'

/** How a statistic varies from sample to sample, by drawing again from the data themselves. */

export interface BootstrapStatistic {
  name: string
  fn(x: Numbers, y: Numbers): number
  /** It needs two lists, paired row by row. */
  pair?: boolean
}

/**
 * Entries may give NaN or Infinity on some samples, as the coefficient of variation does when the
 * mean is 0; the sampling loop discards those values.
 */
export const BOOTSTRAP_STATISTICS: Readonly<Record<string, BootstrapStatistic>> = {
  median: { name: 'Mediana', fn: (x) => percentile(x, 50) },
  mean: { name: 'Media', fn: (x) => listMean(x) },
  trimmedMean: { name: 'Media recortada (20 %)', fn: trimmedMean },
  sd: { name: 'Desviación típica s', fn: (x) => sampleSd(x) },
  variance: { name: 'Varianza s²', fn: (x) => sampleSd(x) ** 2 },
  cv: { name: 'Coeficiente de variación', fn: (x) => sampleSd(x) / Math.abs(listMean(x)) },
  iqr: { name: 'Rango intercuartílico', fn: interquartileRange },
  pearson: { name: 'Correlación de Pearson r', fn: pearsonR, pair: true },
  spearman: { name: 'Correlación de Spearman ρₛ', fn: spearmanRho, pair: true },
  slope: { name: 'Pendiente de la recta de regresión', fn: (x, y) => simpleRegression(x, y)[1], pair: true },
  meanDifference: {
    name: 'Diferencia de medias (x − y)',
    // Rows are drawn together here too, so any dependence between the two lists carries into the
    // spread of the difference.
    fn: (x, y) => listMean(x) - listMean(y),
    pair: true,
  },
}

export interface BootstrapResult {
  kind: 'boot'
  name: string
  /** The statistic of the data. */
  est: number
  /**
   * The standard deviation of the replicates.
   */
  se: number
  bias: number
  /** By the percentiles of the replicates. */
  ci: [low: number, high: number]
  /** Those percentiles reflected about the estimate. */
  ciBasic: [low: number, high: number]
  conf: number
  /**
   * Samples asked for, after rounding; `reps` is shorter when some were discarded.
   */
  B: number
  n: number
  /** The replicates, ascending. */
  reps: number[]
  warnings: string[]
}

export interface BootstrapOptions {
  /**
   * Makes a function statistic paired; one-list statistics of the table ignore it.
   */
  y?: readonly unknown[]
  B?: number
  conf?: number
  seed?: number
}

/** `statistic` is an id of the table, or a function of one list (two when `y` is given). */
export function bootstrap(
  x: readonly unknown[],
  statistic: string | BootstrapStatistic['fn'],
  options?: BootstrapOptions,
): BootstrapResult {
  return runAtOnce(bootstrapSteps(x, statistic, options))
}

/** The same in steps, to be run in slices: 200 000 samples of a long list take a while. */
export function* bootstrapSteps(
  list: readonly unknown[],
  statistic: string | BootstrapStatistic['fn'],
  options: BootstrapOptions = {},
): Generator<void, BootstrapResult> {
  const { name, fn, pair } = readStatistic(statistic, options.y !== undefined)
  const B = Math.round(options.B ?? 2000)
  // Written as a negation so that NaN is refused as well.
  if (!(B >= 100 && B <= 200_000)) {
    throw new StatsError('El número de remuestras B debe estar entre 100 y 200 000.')
  }
  const conf = options.conf ?? 0.95
  if (!(conf > 0 && conf < 1)) throw new StatsError('El nivel de confianza debe estar entre 0 y 1.')
  if (pair && !options.y) throw new StatsError('Este estadístico necesita dos listas (X e Y).')
  const { x, y } = pair ? pairClean(list, options.y!) : { x: finiteNumbers(list), y: [] }
  const n = x.length
  if (n < 3) throw new StatsError(`Hacen falta al menos 3 datos para el bootstrap; hay ${n}.`)

  // Called directly, unlike the replicates: an error on the data themselves reaches the caller.
  const est = fn(x, y)
  const random = seededRandom(options.seed ?? 20261001)
  // These buffers are refilled for each sample, so a statistic must not keep a reference to them.
  const drawnX = new Array<number>(n).fill(0)
  const drawnY = pair ? new Array<number>(n).fill(0) : []
  const kept: number[] = []
  for (let round = 0; round < B; round++) {
    for (let i = 0; i < n; i++) {
      // One row index serves both lists, which keeps each x with its own y. With n = 5, a draw of
      // 0.73 picks row 3.
      const row = Math.floor(random() * n)
      drawnX[i] = x[row]!
      if (pair) drawnY[i] = y[row]!
    }
    const value = valueOrNaN(fn, drawnX, drawnY)
    if (Number.isFinite(value)) kept.push(value)
    yield
  }
  // With B = 2000, at least 1800 finite replicates are needed.
  if (kept.length < 0.9 * B) {
    throw new StatsError('Demasiadas remuestras degeneradas (¿datos casi constantes?).')
  }

  const reps = sortedCopy(kept)
  const mean = listMean(reps)
  // A level of 0.95 takes the 0.025 and 0.975 quantiles. The basic interval swaps them around the
  // estimate: with an estimate of 10, limits 8 and 13 become 7 and 12.
  const low = sortedQuantile(reps, (1 - conf) / 2)
  const high = sortedQuantile(reps, (1 + conf) / 2)
  const warnings: string[] = []
  if (n < 15) {
    warnings.push('Con muestras pequeñas el bootstrap tiende a dar intervalos demasiado estrechos.')
  }
  if (reps.length < B) warnings.push(`${B - reps.length} remuestras degeneradas se descartaron.`)
  return {
    kind: 'boot',
    name: `Bootstrap: ${name}`,
    est,
    se: sampleSd(reps, mean),
    bias: mean - est,
    ci: [low, high],
    ciBasic: [2 * est - high, 2 * est - low],
    conf,
    B,
    n,
    reps,
    warnings,
  }
}

function readStatistic(statistic: string | BootstrapStatistic['fn'], hasY: boolean): BootstrapStatistic {
  if (typeof statistic === 'function') return { name: 'Estadístico', fn: statistic, pair: hasY }
  // Own keys alone count, so an id such as "toString" is unknown rather than an inherited
  // function.
  const found = Object.hasOwn(BOOTSTRAP_STATISTICS, statistic) && BOOTSTRAP_STATISTICS[statistic]
  if (!found) throw new StatsError(`Estadístico desconocido: ${statistic}`)
  return found
}

/** A statistic may be undefined for some of the drawn samples, and say so. */
function valueOrNaN(fn: BootstrapStatistic['fn'], x: Numbers, y: Numbers): number {
  try {
    return fn(x, y)
  } catch {
    return Number.NaN
  }
}

/** The mean without the lowest and the highest tenth. */
function trimmedMean(x: Numbers): number {
  // Of 25 values, 2 go from each end; below 10 values nothing is cut and this is the plain mean.
  const cut = Math.floor(x.length / 10)
  return listMean(sortedCopy(x).slice(cut, x.length - cut))
}

function interquartileRange(x: Numbers): number {
  const sorted = sortedCopy(x)
  return sortedQuantile(sorted, 0.75) - sortedQuantile(sorted, 0.25)
}
