import { gaussLegendre10 } from '../../../engines/numeric/special-functions.ts'
import { poissonTerm } from '../functions/gamma.ts'
import { logNormalTail } from '../functions/normal.ts'

/**
 * The noncentral t distribution: (Z + δ) / S, with Z standard normal and S² = χ²/ν.
 * Its probabilities are integrals over S, taken where the integrand lies: they hold for any δ and far into both tails.
 * For ν ≥ 1.
 */

/** P(T ≤ x). */
export function noncentralTCdf(x: number, nu: number, delta: number): number {
  return noncentralTTail(-x, nu, -delta)
}

/** P(T > x). */
export function noncentralTTail(x: number, nu: number, delta: number): number {
  const upper = integrateOverScale(x, nu, delta, (s) => logNormalTail(x * s - delta))
  // Of a tail that is nearly everything, only the other one has the last digits.
  return upper < 0.6 ? upper : 1 - integrateOverScale(x, nu, delta, (s) => logNormalTail(delta - x * s))
}

export function noncentralTDensity(x: number, nu: number, delta: number): number {
  const logBell = (z: number) => -(z * z + Math.log(2 * Math.PI)) / 2
  return integrateOverScale(x, nu, delta, (s) => Math.log(s) + logBell(x * s - delta))
}

/** ∫ e^given(s)·g(s) ds, with g the density of S; the logarithm of the integrand must be concave. */
function integrateOverScale(x: number, nu: number, delta: number, given: (s: number) => number): number {
  // Counted from S = 1: the density's exponent is the difference of two large numbers.
  const exponent = (u: number) => (nu - 1) * Math.log1p(u) - (nu * u * (2 + u)) / 2 + given(1 + u)
  const [lo, hi] = [-1 + 1e-15, 10 + Math.abs(delta)]
  const top = maximum(exponent, lo, hi)
  const least = exponent(top) - 40
  const counts = (u: number) => exponent(u) > least
  const from = edge(counts, top, lo)
  const to = edge(counts, top, hi)

  // Z passes x·S where S is near δ/x: for a large x that is a step, and needs points of its own.
  const inside = (u: number) => Math.min(to, Math.max(from, u || 0))
  const bends = [inside((delta - 8) / x - 1), inside((delta + 8) / x - 1)].sort((a, b) => a - b)
  const stops = [from, ...bends, to]
  let integral = 0
  for (const [i, start] of stops.entries()) {
    const end = stops[i + 1] ?? start
    if (end > start) integral += gaussLegendre10((u) => Math.exp(exponent(u)), start, end, 10)
  }
  const a = nu / 2
  return 2 * a * poissonTerm(a, a) * integral
}

/** Where a concave function is largest, by golden sections. */
function maximum(f: (x: number) => number, from: number, to: number): number {
  const ratio = (Math.sqrt(5) - 1) / 2
  let [a, b] = [from, to]
  let [left, right] = [b - ratio * (b - a), a + ratio * (b - a)]
  let [atLeft, atRight] = [f(left), f(right)]
  for (let round = 0; round < 50; round++) {
    if (atLeft > atRight) {
      ;[b, right, atRight] = [right, left, atLeft]
      left = b - ratio * (b - a)
      atLeft = f(left)
    } else {
      ;[a, left, atLeft] = [left, right, atRight]
      right = a + ratio * (b - a)
      atRight = f(right)
    }
  }
  return (a + b) / 2
}

/** The last point on the way from `inside` to `end` that still counts. */
function edge(counts: (x: number) => boolean, inside: number, end: number): number {
  if (counts(end)) return end
  let [near, far] = [inside, end]
  for (let round = 0; round < 40; round++) {
    const middle = (near + far) / 2
    if (counts(middle)) near = middle
    else far = middle
  }
  return far
}
