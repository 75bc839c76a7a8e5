import { gaussLegendreNodes } from './quadrature.ts'

/** Special functions of mathematical physics, at a bounded cost for each call. Outside their domain they are NaN. */

type RealFunction = (x: number) => number

/** Gauss–Legendre with ten points on each of `pieces` equal parts of [a, b]. */
export function gaussLegendre10(f: RealFunction, a: number, b: number, pieces: number): number {
  const half = (b - a) / pieces / 2
  let sum = 0
  for (let piece = 0; piece < pieces; piece++) {
    const center = a + (2 * piece + 1) * half
    for (const [i, t] of TEN_POINTS.t.entries()) sum += TEN_POINTS.w[i]! * f(center + half * t)
  }
  return half * sum
}

/** Jₙ(x), by the trapezoid rule on Bessel's integral, which is periodic and so converges at once. */
export function besselJ(n: number, x: number): number {
  if (!Number.isInteger(n) || !(Math.abs(x) + Math.abs(n) <= LARGEST_ARGUMENT)) return Number.NaN
  if (n < 0) return signOf(n) * besselJ(-n, x)
  const points = Math.max(64, 2 * Math.ceil(Math.abs(x) + n) + 40)
  let sum = 0
  for (let k = 0; k < points; k++) {
    const angle = (2 * Math.PI * k) / points
    sum += Math.cos(n * angle - x * Math.sin(angle))
  }
  return sum / points
}

export function besselY(n: number, x: number): number {
  if (!Number.isInteger(n) || !(x > 0 && x + Math.abs(n) <= LARGEST_ARGUMENT)) return Number.NaN
  if (n < 0) return signOf(n) * besselY(-n, x)
  const oscillating = gaussLegendre10(
    (angle) => Math.sin(x * Math.sin(angle) - n * angle),
    0,
    Math.PI,
    Math.ceil(2 * x) + 10,
  )
  // Where the second integrand has fallen below e^−40.
  let end = Math.asinh(40 / x) + 1
  for (let round = 0; round < 30; round++) end = Math.asinh((40 + n * end) / x) + 0.5
  const decaying = gaussLegendre10(
    (t) => Math.exp(n * t - x * Math.sinh(t)) + signOf(n) * Math.exp(-n * t - x * Math.sinh(t)),
    0,
    end,
    60,
  )
  return (oscillating - decaying) / Math.PI
}

/** The k-th positive zero of Jₙ, by Newton's method. */
export function besselJZero(n: number, k: number): number {
  if (!Number.isInteger(n) || !(k >= 1)) return Number.NaN
  if (n < 0) return besselJZero(-n, k)
  let x = n > 20 ? zeroNear(n, k) : mcMahonZero(n, k)
  for (let round = 0; round < 50; round++) {
    const step = (2 * besselJ(n, x)) / (besselJ(n - 1, x) - besselJ(n + 1, x))
    x -= step
    if (Math.abs(step) < 1e-15 * x) break
  }
  return x
}

export function airyAi(x: number): number {
  if (!Number.isFinite(x)) return Number.NaN
  // The recessive solution is lost in rounding when it is integrated this far.
  if (x > 2) return (Math.sqrt(x / 3) * besselK(1 / 3, (2 / 3) * x ** 1.5)) / Math.PI
  return airy(x, 0.3550280538878172, -0.2588194037928068)
}

export function airyBi(x: number): number {
  if (!Number.isFinite(x) || x > 60) return Number.NaN
  return airy(x, 0.6149266274460007, 0.4482883573538264)
}

/** The normalised Hermite function ψₙ: the n-th state of the harmonic oscillator. */
export function hermiteFunction(n: number, x: number): number {
  if (!(Number.isInteger(n) && n >= 0)) return Number.NaN
  let before = Math.PI ** -0.25 * Math.exp((-x * x) / 2)
  if (n === 0) return before
  let psi = Math.SQRT2 * x * before
  for (let k = 1; k < n; k++) {
    ;[before, psi] = [psi, Math.sqrt(2 / (k + 1)) * x * psi - Math.sqrt(k / (k + 1)) * before]
  }
  return psi
}

/** A bound state: the root `z` of the matching condition, and its energy as a fraction of the depth. */
export interface WellLevel {
  z: number
  parity: 'par' | 'impar'
  E: number
}

/** The bound states of a finite square well of strength `z0`, from the lowest up. */
export function finiteWellLevels(z0: number): WellLevel[] {
  const levels: WellLevel[] = []
  if (!(z0 > 0 && z0 <= LARGEST_ARGUMENT)) return levels
  for (let m = 0; (m * Math.PI) / 2 < z0; m++) {
    const isEven = m % 2 === 0
    const match = (z: number) => {
      const outside = Math.sqrt(Math.max(0, z0 * z0 - z * z))
      return isEven ? z * Math.sin(z) - outside * Math.cos(z) : z * Math.cos(z) + outside * Math.sin(z)
    }
    const z = rootBetween(match, (m * Math.PI) / 2, Math.min(((m + 1) * Math.PI) / 2, z0))
    if (z !== null && z > 0) levels.push({ z, parity: isEven ? 'par' : 'impar', E: (z / z0) ** 2 })
  }
  return levels
}

const LARGEST_ARGUMENT = 1e5

const TEN_POINTS = gaussLegendreNodes(10)

function signOf(n: number): 1 | -1 {
  return n % 2 ? -1 : 1
}

function mcMahonZero(n: number, k: number): number {
  const beta = (k + n / 2 - 0.25) * Math.PI
  const mu = 4 * n * n
  return beta - (mu - 1) / (8 * beta) - (4 * (mu - 1) * (7 * mu - 31)) / (3 * (8 * beta) ** 3)
}

/** Beyond n = 20 McMahon's expansion starts Newton towards another zero: the changes of sign are counted instead. */
function zeroNear(n: number, k: number): number {
  let x = n
  for (let found = 0, sign = 1; found < k; x++) {
    const next = Math.sign(besselJ(n, x + 1))
    if (next !== sign) found++
    sign = next
  }
  return x - 0.5
}

/** The modified Bessel function K_ν(t), as its integral representation. */
function besselK(nu: number, t: number): number {
  const end = Math.acosh(1 + 45 / t) + 1
  const integral = gaussLegendre10((s) => Math.exp(-t * (Math.cosh(s) - 1)) * Math.cosh(nu * s), 0, end, 40)
  return Math.exp(-t) * integral
}

/** Follows y″ = x·y from 0 to x in steps of Taylor series. */
function airy(x: number, y0: number, slope0: number): number {
  const steps = Math.max(1, Math.ceil(Math.abs(x) / 0.25))
  const h = x / steps
  let [y, slope] = [y0, slope0]
  for (let step = 0; step < steps; step++) {
    const at = step * h
    let [previous, current, next] = [0, y, slope]
    let [value, derivative] = [y + slope * h, slope]
    let power = h
    for (let j = 2; j <= 91; j++) {
      // c_j = (x₀·c_{j−2} + c_{j−3}) / (j·(j−1))
      const coefficient = (at * current + previous) / (j * (j - 1))
      ;[previous, current, next] = [current, next, coefficient]
      derivative += j * coefficient * power
      power *= h
      value += coefficient * power
      const isSettled =
        Math.abs(coefficient * power) + Math.abs(current * power) <
        1e-18 * (Math.abs(value) + Math.abs(derivative) + 1e-300)
      if (j >= 9 && isSettled) break
    }
    ;[y, slope] = [value, derivative]
  }
  return y
}

function rootBetween(g: RealFunction, from: number, to: number): number | null {
  let [lo, hi] = [from, to]
  const start = g(lo)
  if (start === 0) return lo
  if (start > 0 === g(hi) > 0) return null
  for (let round = 0; round < 200 && hi - lo > 1e-15 * Math.max(1, hi); round++) {
    const middle = (lo + hi) / 2
    if (g(middle) > 0 === start > 0) lo = middle
    else hi = middle
  }
  return (lo + hi) / 2
}
