/** The first zero of J₁ over π: the dark ring around Airy's disc has sin θ = 1.22·λ/D. */
export const AIRY_ZERO = 1.21967

/** One slit. */
export const sincSquared = (beta: number): number => (beta === 0 ? 1 : (Math.sin(beta) / beta) ** 2)

/** (sin Nφ / N sin φ)², which is 1 at each principal maximum. */
export function gratingFactor(phi: number, N: number): number {
  // Unreduced, a maximum divides one rounding error by another.
  const rest = phi - Math.PI * Math.round(phi / Math.PI)
  return rest === 0 ? 1 : (Math.sin(N * rest) / (N * Math.sin(rest))) ** 2
}

/** (2·J₁(u)/u)², by the polynomials of Abramowitz and Stegun, 9.4.4 and 9.4.6: good to 10⁻⁷, and fast. */
export function airy(u: number): number {
  const x = Math.abs(u)
  if (x < 3) return (2 * polynomial(J1_NEAR, (x / 3) ** 2)) ** 2
  const wave = polynomial(J1_MODULUS, 3 / x) * Math.cos(x + polynomial(J1_PHASE, 3 / x))
  return (4 * wave * wave) / (x * x * x)
}

/** The mean of a factor from one argument up to another, at one cost however many peaks lie between. */
export type MeanFactor = (from: number, to: number) => number

export const meanSincSquared: MeanFactor = (() => {
  const span = 100 * Math.PI
  const near = tabulateIntegral(sincSquared, span, 3200)
  const whole = near(span) + 0.5 / span
  const fromZero = (beta: number) => (beta < span ? near(beta) : whole - 0.5 / beta)
  return meanOf(sincSquared, (beta) => Math.sign(beta) * fromZero(Math.abs(beta)), 0.3)
})()

export function meanGratingFactor(N: number): MeanFactor {
  const factor = (phi: number) => gratingFactor(phi, N)
  const inPeriod = tabulateIntegral(factor, Math.PI, 32 * N)
  function integral(phi: number) {
    const periods = Math.floor(phi / Math.PI)
    return (periods * Math.PI) / N + inPeriod(phi - periods * Math.PI)
  }
  return meanOf(factor, integral, 0.3 / N)
}

/** Between two stars `sep` Rayleigh angles apart: the middle's part of the highest intensity; null when it is the highest. */
export function rayleighDip(sep: number): number | null {
  const half = (sep * AIRY_ZERO * Math.PI) / 2
  const sum = (u: number) => airy(u - half) + airy(u + half)
  let highest = 0
  for (let k = 0; k <= 600; k++) highest = Math.max(highest, sum((1.2 * half * k) / 600))
  return highest > sum(0) * (1 + 1e-6) ? sum(0) / highest : null
}

/** Over less than `narrow` the factor is as good as straight. */
function meanOf(factor: (u: number) => number, integral: (u: number) => number, narrow: number): MeanFactor {
  return (from, to) =>
    to - from < narrow ? factor((from + to) / 2) : (integral(to) - integral(from)) / (to - from)
}

function tabulateIntegral(f: (u: number) => number, span: number, steps: number) {
  const step = span / steps
  const sums = new Float64Array(steps + 2)
  for (let k = 0; k <= steps; k++) sums[k + 1] = sums[k]! + step * f((k + 0.5) * step)
  return (u: number) => {
    const k = Math.max(0, Math.min(steps, Math.floor(u / step)))
    return sums[k]! + (u / step - k) * (sums[k + 1]! - sums[k]!)
  }
}

function polynomial(coefficients: readonly number[], x: number) {
  let sum = 0
  for (let k = coefficients.length - 1; k >= 0; k--) sum = sum * x + coefficients[k]!
  return sum
}

const J1_NEAR = [0.5, -0.56249985, 0.21093573, -0.03954289, 0.00443319, -0.00031761, 0.00001109]
const J1_MODULUS = [0.79788456, 0.00000156, 0.01659667, 0.00017105, -0.00249511, 0.00113653, -0.00020033]
const J1_PHASE = [-2.35619449, 0.12499612, 0.0000565, -0.00637879, 0.00074348, 0.00079824, -0.00029166]
