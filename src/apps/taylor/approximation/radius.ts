import { gcd } from '../../../engines/exact/divisors.ts'

/** The radius of convergence as the last of fifty or a hundred coefficients show it: +∞, or NaN when they have not settled. */
export function estimateRadius(coefficients: readonly number[]): number {
  const overflow = coefficients.findIndex((value) => !Number.isFinite(value))
  const c = overflow < 0 ? coefficients : coefficients.slice(0, overflow)
  if (c.length < 28) return Number.NaN
  const used = [...c.keys()].filter((k) => Math.abs(c[k]!) > 1e-290)
  const last = used.at(-1)
  // The series ends, and not because its terms have become too small for doubles.
  if (last === undefined || (last < c.length / 2 && Math.abs(c[last]!) > 1e-200)) return Infinity

  // An even function, say, is a series in x²: only every second coefficient tells something.
  const tail = used.filter((k) => k > last / 4)
  const stride = tail.reduce((common, k) => gcd(common, last - k), 0) || 1
  const d = c.filter((_, k) => k <= last && (last - k) % stride === 0)
  // A longer list must agree more closely: a slow drift, as for e^(1/(1 − x)), also looks calmer in it.
  const [best] = [byOneSingularity, byTwoSingularities]
    .map((growth) => extrapolate((k) => growth(d, k), d.length - 2))
    .filter(({ spread }) => spread < (c.length > 60 ? 0.005 : 0.012))
    .sort((p, q) => p.spread - q.spread)
  if (best) return best.growth ** (-1 / stride)
  return fallsEverFaster(c.slice(0, last + 1)) ? Infinity : Number.NaN
}

/** 1/R by the ratio test. */
const byOneSingularity = (c: number[], k: number) => Math.abs(c[k + 1]! / c[k]!)

/** Two singularities, such as ±i, make cₖ₊₁ = p·cₖ − q·cₖ₋₁; 1/R is the larger root of z² − pz + q. */
function byTwoSingularities(c: number[], k: number): number {
  const four = c.slice(k - 2, k + 2)
  const size = Math.max(...four.map(Math.abs))
  const [w, x, y, z] = four.map((value) => value / size) as [number, number, number, number]
  const p = (z * w - y * x) / (y * w - x * x)
  const q = (z * x - y * y) / (y * w - x * x)
  return p * p < 4 * q ? Math.sqrt(q) : (Math.abs(p) + Math.sqrt(p * p - 4 * q)) / 2
}

/** The limit of a quantity that moves like 1/k, and how far the limits read at other indices lie from it. */
function extrapolate(growth: (k: number) => number, last: number) {
  const lag = Math.ceil(last / 3)
  const limits = [0, 1, 2, 3, Math.ceil(last / 4)].map((back) => {
    const k = last - back
    return k - lag < 2 ? Number.NaN : (k * growth(k) - (k - lag) * growth(k - lag)) / lag
  })
  const spread = Math.max(...limits.map((limit) => Math.abs(limit / limits[0]! - 1)))
  return {
    growth: limits[0]!,
    spread: limits[0]! > 0 ? spread : Number.NaN,
  }
}

/** The root test on the largest coefficients of three stretches: a radius that keeps growing is infinite. */
function fallsEverFaster(c: readonly number[]): boolean {
  const width = Math.ceil(c.length / 7)
  const peaks = (fall: number) =>
    [0.38, 0.69, 1].map((part) => {
      const from = Math.round(part * c.length) - width
      const logs = c.slice(from, from + width).map((value) => Math.log(Math.abs(value)))
      const levelled = logs.map((log, i) => log + fall * i)
      const i = levelled.indexOf(Math.max(...levelled))
      return { k: from + i, log: logs[i]! }
    })
  // Largest against their general fall: else the first of each stretch would always win.
  const [top, , bottom] = peaks(0)
  const [first, middle, end] = peaks((top!.log - bottom!.log) / (bottom!.k - top!.k))
  const early = Math.exp((first!.log - middle!.log) / (middle!.k - first!.k))
  const late = Math.exp((middle!.log - end!.log) / (end!.k - middle!.k))
  return late > 1.2 * early && late < Infinity
}
