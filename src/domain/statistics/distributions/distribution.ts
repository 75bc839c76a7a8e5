import { checkNumber, type NumberBounds, typedNumber, typedWhole } from '../readers.ts'
import { StatsError } from '../stats-error.ts'

/** What every distribution knows of itself, and the questions that can be asked of any of them. */

export interface DistributionParam<Key extends string = string> extends NumberBounds {
  key: Key
  /** Shown beside the input, and in the messages about it. */
  label: string
  /** The default. */
  value: number
}

export type DistributionParams<Key extends string = string> = Readonly<Record<Key, number>>

/** One distribution. Methods, so that a row for its own keys serves wherever any distribution does. */
export interface DistributionSpec<Key extends string = string> {
  id: string
  name: string
  kind: 'discrete' | 'continuous'
  params: readonly DistributionParam<Key>[]
  /** The probability function as LaTeX. */
  latex: string
  /** The probability of x, or the density there. */
  pdf(x: number, params: DistributionParams<Key>): number
  /** P(X ≤ x). */
  cdf(x: number, params: DistributionParams<Key>): number
  /** P(X > x), where it is more than 1 − cdf. */
  sf?(x: number, params: DistributionParams<Key>): number
  mean(params: DistributionParams<Key>): number
  variance(params: DistributionParams<Key>): number
  support(params: DistributionParams<Key>): [low: number, high: number]
  /** Says what is wrong with values that do not fit together. */
  check?(params: DistributionParams<Key>): string | null
  /** Continuous distributions only. */
  quantile?(q: number, params: DistributionParams<Key>): number
}

export type ProbabilityType = 'le' | 'lt' | 'ge' | 'gt' | 'eq' | 'between' | 'outside'

/** Reads the parameters as typed: a decimal comma is a point, a missing or blank one takes its default. */
export function validateDistParams(spec: DistributionSpec, raw: Readonly<Record<string, unknown>>) {
  const params: Record<string, number> = {}
  for (const param of spec.params) params[param.key] = readParam(param, raw[param.key])
  const fault = spec.check?.(params)
  if (fault) throw new StatsError(fault)
  return params
}

export function distMoments(spec: DistributionSpec, params: DistributionParams) {
  const variance = spec.variance(params)
  return { mean: spec.mean(params), variance, sd: Math.sqrt(variance) }
}

/** P(X > x). */
export function survivalProbability(spec: DistributionSpec, params: DistributionParams, x: number): number {
  return spec.sf ? spec.sf(x, params) : 1 - spec.cdf(x, params)
}

export function distProbability(
  spec: DistributionSpec,
  params: DistributionParams,
  { type, a, b = Number.NaN }: { type: ProbabilityType; a: number; b?: number },
): number {
  const isDiscrete = spec.kind === 'discrete'
  const upTo = (x: number) => spec.cdf(isDiscrete ? Math.floor(x) : x, params)
  const below = (x: number) => spec.cdf(isDiscrete ? Math.ceil(x) - 1 : x, params)
  const from = (x: number) => survivalProbability(spec, params, isDiscrete ? Math.ceil(x) - 1 : x)
  const above = (x: number) => survivalProbability(spec, params, isDiscrete ? Math.floor(x) : x)
  switch (type) {
    case 'le':
      return upTo(a)
    case 'lt':
      return below(a)
    case 'ge':
      return from(a)
    case 'gt':
      return above(a)
    case 'eq':
      return isDiscrete ? spec.pdf(a, params) : 0
    case 'between':
      if (!(b >= a)) throw new StatsError('En P(a ≤ X ≤ b) hace falta que a ≤ b.')
      // The difference of the smaller tails: that of the larger ones cancels.
      return toProbability(below(a) > 0.5 ? from(a) - above(b) : upTo(b) - below(a))
    case 'outside':
      if (!(b >= a)) throw new StatsError('En P(X < a o X > b) hace falta que a ≤ b.')
      return toProbability(below(a) + above(b))
    default:
      throw new StatsError(`Tipo de probabilidad desconocido: ${type}`)
  }
}

/** The x with P(X ≤ x) = q; for a discrete distribution, the least x that reaches q. */
export function distQuantile(spec: DistributionSpec, params: DistributionParams, q: number): number {
  if (!(q > 0 && q < 1)) {
    throw new StatsError('El nivel del cuantil debe estar estrictamente entre 0 y 1.')
  }
  return spec.quantile ? spec.quantile(q, params) : discreteQuantile(spec, params, q)
}

/** The stretch of the line that is worth drawing. */
export function distPlotRange(spec: DistributionSpec, params: DistributionParams): [number, number] {
  const [bottom, top] = spec.support(params)
  const at = (q: number) => distQuantile(spec, params, q)
  if (spec.kind === 'discrete') {
    const low = Math.max(bottom, at(0.0005))
    return [low, Math.max(Math.min(top, at(0.9995)), low + 1)]
  }
  const low = Number.isFinite(bottom) ? bottom : at(0.0005)
  let high = Number.isFinite(top) ? top : at(0.9995)
  if (LONG_TAILED.includes(spec.id)) high = Math.min(high, at(0.995))
  return high > low ? [low, high] : [low, low + 1]
}

export const TOO_EXTREME = 'Con parámetros tan extremos no se puede calcular.'

const LONG_TAILED = ['f', 'lognormal', 'chi2']

const toProbability = (p: number) => Math.min(1, Math.max(0, p))

function readParam({ key, label, value, max, open, ...lower }: DistributionParam, typed: unknown): number {
  const written = String(typed ?? '').trim() || value
  const x = lower.integer ? typedWhole(written) : typedNumber(written)
  checkNumber(x, label, { ...lower, open })
  // An open upper bound is only meant for probabilities: λ of a Poisson distribution may be its largest value.
  return checkNumber(x, label, { max, open: open && key === 'p' })
}

function discreteQuantile(spec: DistributionSpec, params: DistributionParams, q: number): number {
  const [bottom, top] = spec.support(params)
  function reaches(k: number) {
    const p = spec.cdf(k, params)
    if (Number.isNaN(p)) throw new StatsError(TOO_EXTREME)
    return p >= q * (1 - 1e-12)
  }
  const mean = Math.floor(spec.mean(params))
  const start = Number.isFinite(mean) ? Math.min(top, Math.max(bottom, mean)) : bottom

  if (reaches(start)) {
    let k = start
    let step = 1
    for (; k - step >= bottom && reaches(k - step); step *= 2) k -= step
    return firstThat(reaches, Math.max(k - step, bottom - 1), k)
  }
  let failing = start
  for (let step = 1; ; step *= 2) {
    const end = Math.min(top, failing + step)
    if (reaches(end)) return firstThat(reaches, failing, end)
    if (end === top) return top
    failing = end
  }
}

/** The least whole number that passes, between one that fails and one that passes. */
function firstThat(passes: (k: number) => boolean, failing: number, passing: number): number {
  let [lo, hi] = [failing, passing]
  while (hi - lo > 1) {
    const middle = Math.floor(lo + (hi - lo) / 2)
    // Beyond 2⁵³ neighbouring doubles are more than 1 apart.
    if (middle === lo || middle === hi) break
    if (passes(middle)) hi = middle
    else lo = middle
  }
  return hi
}
