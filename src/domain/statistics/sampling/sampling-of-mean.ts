/*
 * Simulates how sample means spread around a population mean and sets them beside the normal
 * approximation with spread σ/√n. The work sits in a generator that checks its input, takes the
 * distribution's moments, turns seeded uniform numbers into values and hands back the result on
 * its last step. A plain call drives the same generator through runAtOnce, so both ways share one
 * calculation. With m of 0 the drawing is skipped and just the theoretical figures are filled in.
 */
import { runAtOnce } from '../../../engines/slices.ts'
import {
  type DistributionParams,
  type DistributionSpec,
  distMoments,
  distQuantile,
  validateDistParams,
} from '../distributions/distribution.ts'
import { getDistribution } from '../distributions/tables.ts'
import { normalCdf, normalTail } from '../functions/normal.ts'
import { listMean, sampleSd } from '../lists.ts'
import { isBlank, type Typed, typedNumber, typedWhole } from '../readers.ts'
import { StatsError } from '../stats-error.ts'
import { seededRandom } from './seeded-random.ts'

/** The central limit theorem at work: how the means of samples from any population spread. */

export interface SamplingResult {
  kind: 'clt'
  name: string
  dist: DistributionSpec
  P: DistributionParams
  n: number
  m: number
  mu: number
  sigma: number
  /** σ/√n. */
  se: number
  /** P(a ≤ X̄ ≤ b) by the normal approximation. */
  prob: { a: number; b: number; p: number } | null
  /**
   * One mean per simulated sample, in the order drawn; empty when m is 0. simMean is then NaN, and
   * simSd is NaN below two samples.
   */
  means: number[]
  simMean: number
  simSd: number
  warnings: string[]
}

export interface SamplingOptions {
  /** The size of each sample. */
  n: Typed
  /** How many samples are simulated. */
  m?: Typed
  seed?: Typed
  a?: Typed
  b?: Typed
}

export function samplingOfMean(
  id: string,
  rawParams: Readonly<Record<string, unknown>>,
  options: SamplingOptions,
): SamplingResult {
  return runAtOnce(samplingSteps(id, rawParams, options))
}

/** The same in steps, to be run in slices. */
export function* samplingSteps(
  id: string,
  rawParams: Readonly<Record<string, unknown>>,
  options: SamplingOptions,
): Generator<void, SamplingResult> {
  const dist = getDistribution(id)
  const P = validateDistParams(dist, rawParams)
  const n = typedWhole(options.n)
  const m = isBlank(options.m) ? 0 : typedWhole(options.m)
  if (!(Number.isInteger(n) && n >= 1 && n <= 10_000)) {
    throw new StatsError('El tamaño de la muestra n debe ser un entero entre 1 y 10 000.')
  }
  if (!(Number.isInteger(m) && m >= 0 && m <= 20_000)) {
    throw new StatsError('El número de muestras simuladas debe ser un entero entre 0 y 20 000.')
  }
  // Each limit alone would still allow 200 million draws. With n = 10 000 the product leaves room
  // for at most 40 samples.
  if (n * m > 400_000) throw new StatsError('Demasiada simulación: n·m debe ser como mucho 400 000.')
  const { mean: mu, sd: sigma } = distMoments(dist, P)
  if (!Number.isFinite(mu) || !Number.isFinite(sigma)) {
    throw new StatsError(
      'Esa población no tiene media o varianza finitas: el teorema central del límite no se aplica.',
    )
  }

  const means: number[] = []
  if (m > 0) {
    // A seed that comes out as 0 or NaN becomes 1, so such runs repeat the same draws.
    const random = seededRandom(Math.round(typedWhole(options.seed)) || 1)
    const draw = sampler(dist, P)
    // One buffer serves all the samples. Every slot is overwritten before listMean reads it, so no
    // value carries over.
    const values = new Array<number>(n).fill(0)
    for (let sample = 0; sample < m; sample++) {
      for (let i = 0; i < n; i++) {
        values[i] = draw(random())
        // Pauses inside a sample as well as after it: n = 250 gives pauses at i = 99 and 199, then
        // one after the mean.
        if (i % 100 === 99) yield
      }
      means.push(listMean(values))
      yield
    }
  }

  const se = sigma / Math.sqrt(n)
  return {
    kind: 'clt',
    name: 'Distribución muestral de la media (TCL)',
    dist,
    P,
    n,
    m,
    mu,
    sigma,
    se,
    prob: meanProbability(typedNumber(options.a), typedNumber(options.b), mu, se),
    means,
    simMean: m ? listMean(means) : Number.NaN,
    simSd: m > 1 ? sampleSd(means) : Number.NaN,
    warnings:
      n < 30 && id !== 'normal'
        ? ['Con n < 30 y una población no normal, la normal de X̄ es solo aproximada.']
        : [],
  }
}

function meanProbability(a: number, b: number, mu: number, se: number): SamplingResult['prob'] {
  // Written as a negation so that a NaN bound also gives null, as do infinite or reversed bounds.
  if (!(b > a && Number.isFinite(a) && Number.isFinite(b))) return null
  const [low, high] = [(a - mu) / se, (b - mu) / se]
  // By the smaller tails, whose difference keeps its digits.
  return { a, b, p: low > 0 ? normalTail(low) - normalTail(high) : normalCdf(high) - normalCdf(low) }
}

/** Turns a uniform number into a value of the distribution. */
function sampler(spec: DistributionSpec, params: DistributionParams): (u: number) => number {
  // Keeps u off 0, which the generator can return, and off 1: an unbounded distribution has
  // infinite quantiles there.
  const clamp = (u: number, least: number) => Math.min(1 - least, Math.max(least, u))
  if (spec.kind === 'continuous') return (u) => distQuantile(spec, params, clamp(u, 1e-15))

  // A table of the distribution function: a quantile of its own for each draw would take seconds.
  const low = distQuantile(spec, params, 1e-12)
  const high = distQuantile(spec, params, 1 - 1e-12)
  // The negation also sends an infinite or NaN range to direct quantiles, before it could size an
  // array.
  if (!(high - low < 1e6)) return (u) => distQuantile(spec, params, clamp(u, 1e-12))
  const cumulative = new Float64Array(high - low + 1)
  let sum = 0
  for (let k = low; k <= high; k++) {
    sum += spec.pdf(k, params)
    cumulative[k - low] = sum
  }
  return (u) => {
    let [from, to] = [0, high - low]
    // Finds the first k whose running sum reaches u. With sums 0.2, 0.5, 1 and u = 0.4 it ends at
    // index 1. A u above the last sum ends at high.
    while (from < to) {
      const middle = (from + to) >> 1
      if (cumulative[middle]! >= u) to = middle
      else from = middle + 1
    }
    return low + from
  }
}
