/** Quantiles of distributions that have no closed form for them. */

type Probability = (x: number) => number

interface Range {
  lo?: number
  hi?: number
  /** Where to begin; a good one saves half of the work. */
  guess?: number
}

/** The x with cdf(x) = p. With the upper tail `sf` beside it, values of p near 1 keep their digits. */
export function invertCdf(
  cdf: Probability,
  p: number,
  { lo = -Infinity, hi = Infinity, sf, guess }: Range & { sf?: Probability } = {},
): number {
  if (!(p >= 0 && p <= 1)) return Number.NaN
  if (p === 0) return lo
  if (p === 1) return hi
  return sf && p > 0.5
    ? invertTail(sf, 1 - p, 'falls', { lo, hi, guess })
    : invertTail(cdf, p, 'rises', { lo, hi, guess })
}

/**
 * The x where a tail probability takes the value `target`.
 * Secants on the logarithm of the tail, which is nearly straight however small it is, kept inside a bracket.
 */
export function invertTail(
  tail: Probability,
  target: number,
  trend: 'rises' | 'falls',
  { lo = -Infinity, hi = Infinity, guess = Number.NaN }: Range,
): number {
  // On a positive scale the steps are factors: quantiles near 0 may be as small as 1e-300.
  const [scale, unscale] = lo >= 0 ? [Math.log, Math.exp] : [same, same]
  let x = guess > lo && guess < hi ? guess : middle(lo, hi)
  let before: { at: number; excess: number } | null = null
  for (let round = 0; round < 2000; round++) {
    const value = tail(x)
    if (value === target) return x
    if (value < target === (trend === 'rises')) lo = x
    else hi = x
    const at = scale(x)
    const excess = Math.log(value / target)
    let next = x + (x === lo ? 1 : -1) * 1e-3 * (Math.abs(x) || 1)
    if (before) next = unscale(at - (excess * (at - before.at)) / (excess - before.excess))
    const isSettled = Math.abs(next - x) <= 1e-11 * Math.abs(x)
    // Secants that have not met in a hundred rounds never will: halving always ends.
    if (!(next > lo && next < hi) || round > 100) next = middle(lo, hi)
    else if (isSettled && before) return next
    if (next === lo || next === hi) return next
    // A tail that has vanished says nothing of the slope.
    before = Number.isFinite(excess) ? { at, excess } : null
    x = next
  }
  return x
}

const same = (x: number) => x

function middle(lo: number, hi: number): number {
  if (lo === -Infinity) return hi === Infinity ? 0 : 2 * Math.min(hi, 0) - 1
  if (hi === Infinity) return 2 * Math.max(lo, 0) + 1
  if (lo > 0 && hi > 4 * lo) return Math.sqrt(lo) * Math.sqrt(hi)
  return lo === 0 ? hi / 8 : lo + (hi - lo) / 2
}
