/**
 * Where both sides of a quotient vanish, dividing their series turns rounding into a pole: at 0.1 the twentieth
 * coefficient of sin(x)/x would be in the thousands. So the common factor is first taken out of each side.
 */
import { findLandmarks } from '../analysis/landmarks.ts'

type Side = (x: number, order: number) => number[]

export interface SharedZero {
  at: number
  multiplicity: number
}

/** Among the candidates; without them, among the zeros that the denominator has near the origin. */
export function findSharedZeros(above: Side, below: Side, candidates = zerosOf(below)): SharedZero[] {
  return candidates
    .map((at) => ({ at, multiplicity: Math.min(multiplicity(above, at), multiplicity(below, at)) }))
    .filter((zero) => zero.multiplicity > 0)
}

/** The jet at x of one side, divided by the factors of the nearest zeros. */
export function cancelSharedZeros(side: Side, zeros: SharedZero[], x: number, order: number): number[] {
  const nearest = [...zeros].sort((p, q) => Math.abs(p.at - x) - Math.abs(q.at - x)).slice(0, 4)
  let series = side(x, order + SPARE_TERMS)
  for (const { at, multiplicity } of nearest) {
    for (let round = 0; round < multiplicity; round++) series = deflate(series, at - x)
  }
  return series.slice(0, order + 1)
}

const SPARE_TERMS = 64
const HIGHEST_MULTIPLICITY = 12

/** The origin is always tried: rounding blurs a high zero there, such as that of x − sin x. */
function zerosOf(side: Side): number[] {
  const { roots } = findLandmarks((x) => side(x, 0)[0]!, -20, 20, { samples: 200, maxEvaluations: 20_000 })
  return [0, ...roots.filter((root) => root !== 0)]
}

/** A coefficient counts as 0 when moving the point by its rounding would make it so. */
function multiplicity(side: Side, at: number): number {
  const c = side(at, HIGHEST_MULTIPLICITY)
  const rounding = 1e-14 * Math.abs(at)
  const first = c.findIndex((value, k) => !(value === 0 || Math.abs(value) <= rounding * Math.abs(c[k + 1]!)))
  return first < 0 ? HIGHEST_MULTIPLICITY : first
}

/**
 * The series of u(s)/(s − t). Synthetic division is stable upwards while the terms uₖtᵏ grow and downwards while they
 * fall (Peters and Wilkinson); the way down holds only if the series itself reaches t and vanishes there.
 */
function deflate(u: number[], t: number): number[] {
  if (t === 0) return u.slice(1)
  let [sum, size, largest, peak, power] = [0, 0, 0, 0, 1]
  for (let k = 0; k < u.length; k++, power *= t) {
    const term = u[k]! * power
    sum += term
    size += Math.abs(term) + (k < 4 ? Math.abs(u[k]!) : 0)
    if (Math.abs(term) > largest) [largest, peak] = [Math.abs(term), k]
  }
  const last = u.length - 1
  const vanishes = Math.abs(sum) <= 1e-13 * size && Number.isFinite(size)
  const turn = !vanishes ? last : peak <= 6 ? 0 : peak
  const q: number[] = new Array(last).fill(0)
  for (let k = 0; k < turn; k++) q[k] = ((q[k - 1] ?? 0) - u[k]!) / t
  for (let k = last - 1; k >= turn; k--) q[k] = u[k + 1]! + t * (q[k + 1] ?? 0)
  return q
}
