import { gaussLegendreNodes } from '../../../engines/numeric/quadrature.ts'
import { logGamma } from '../functions/gamma.ts'
import { invertCdf } from '../functions/invert-cdf.ts'
import { normalCdf } from '../functions/normal.ts'
import { StatsError } from '../stats-error.ts'

/**
 * The distribution of the studentized range of `k` means with `nu` degrees of freedom, which Tukey's comparisons need.
 * Algorithm AS 190 as refined by Copenhaver and Holland (1988).
 */
export function studentizedRangeCdf(q: number, k: number, nu: number): number {
  if (!(k >= 2 && nu >= 2)) {
    throw new StatsError('El rango estudentizado necesita k ≥ 2 medias y al menos 2 gl.')
  }
  if (q <= 0) return 0
  if (q === Infinity) return 1
  if (nu > 25000) return rangeCdf(q, k)

  // The normal range, averaged over the distribution of the standard deviation.
  const step = nu <= 100 ? 1 : nu <= 800 ? 0.5 : nu <= 5000 ? 0.25 : 0.125
  const scale = (nu / 2) * Math.log(nu) - nu * Math.LN2 - logGamma(nu / 2) + Math.log(step)
  let total = 0
  for (let i = 1; i <= 50; i++) {
    let sum = 0
    for (const [j, node] of SIXTEEN.t.entries()) {
      const x = (2 * i - 1 + node) * step
      const exponent = scale + (nu / 2 - 1) * Math.log(x) - (x * nu) / 4
      if (exponent >= -30) sum += rangeCdf(q * Math.sqrt(x / 2), k) * SIXTEEN.w[j]! * Math.exp(exponent)
    }
    if (i * step >= 1 && sum <= 1e-14) break
    total += sum
  }
  return Math.min(1, total)
}

/** The q that the range stays below with probability `p`. */
export function studentizedRangeQuantile(p: number, k: number, nu: number): number {
  return invertCdf((q) => studentizedRangeCdf(q, k, nu), p, { lo: 0, guess: 3 })
}

const TWELVE = gaussLegendreNodes(12)
const SIXTEEN = gaussLegendreNodes(16)

/** The probability that k standard normal values span less than w. */
function rangeCdf(w: number, k: number): number {
  const half = w / 2
  if (half >= 8) return 1
  const inner = 2 * normalCdf(half) - 1
  let total = inner >= Math.exp(-50 / k) ? inner ** k : 0
  const pieces = w > 3 ? 2 : 3
  const reach = (8 - half) / pieces / 2
  for (let piece = 0; piece < pieces; piece++) {
    const center = half + (2 * piece + 1) * reach
    let sum = 0
    for (const [j, node] of TWELVE.t.entries()) {
      const a = center + reach * node
      if (a * a > 60) break
      const spanned = normalCdf(a) - normalCdf(a - w)
      if (spanned >= Math.exp(-30 / (k - 1))) {
        sum += TWELVE.w[j]! * Math.exp((-a * a) / 2) * spanned ** (k - 1)
      }
    }
    total += (sum * 2 * reach * k) / Math.sqrt(2 * Math.PI)
  }
  return total <= Math.exp(-30) ? 0 : Math.min(1, total)
}
