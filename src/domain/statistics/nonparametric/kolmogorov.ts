/** The distribution of the largest distance between a sample's distribution function and the true one. */

/** P(Dₙ < d), exactly, by the matrix of Marsaglia, Tsang and Wang (2003). */
export function kolmogorovCdf(n: number, d: number): number {
  if (d <= 0) return 0
  if (d >= 1) return 1
  const k = Math.floor(n * d) + 1
  const m = 2 * k - 1
  const h = k - n * d
  const power = raise({ entries: distanceMatrix(m, h), exponent: 0 }, n, m)
  // n!/nⁿ, factor by factor: neither part would fit a number.
  let logScale = power.exponent * Math.LN2
  for (let t = 1; t <= n; t++) logScale += Math.log(t / n)
  return Math.min(1, Math.max(0, power.entries[(k - 1) * m + k - 1]! * Math.exp(logScale)))
}

/** The upper tail at λ = √n·D for large n. */
export function kolmogorovAsymptotic(lambda: number): number {
  if (lambda < 0.2) return 1
  let sum = 0
  for (let k = 1; k <= 100; k++) {
    const term = Math.exp(-2 * (k * lambda) ** 2)
    sum += k % 2 ? term : -term
    if (term < 1e-17 * sum) break
  }
  return Math.min(1, Math.max(0, 2 * sum))
}

/** A square matrix, row by row, times a power of two. */
interface Scaled {
  entries: Float64Array
  exponent: number
}

function distanceMatrix(m: number, h: number): Float64Array {
  const entries = new Float64Array(m * m)
  for (let i = 0; i < m; i++) for (let j = 0; j < m; j++) entries[i * m + j] = i - j + 1 >= 0 ? 1 : 0
  for (let i = 0; i < m; i++) {
    entries[i * m]! -= h ** (i + 1)
    entries[(m - 1) * m + i]! -= h ** (m - i)
  }
  entries[(m - 1) * m]! += Math.max(0, 2 * h - 1) ** m
  for (let i = 0; i < m; i++) {
    for (let j = 0; j < m; j++) for (let g = 1; g <= i - j + 1; g++) entries[i * m + j]! /= g
  }
  return entries
}

function raise(base: Scaled, n: number, m: number): Scaled {
  if (n === 1) return base
  const half = raise(base, Math.floor(n / 2), m)
  const square = multiply(half, half, m)
  return n % 2 ? multiply(base, square, m) : square
}

function multiply(a: Scaled, b: Scaled, m: number): Scaled {
  const entries = new Float64Array(m * m)
  for (let i = 0; i < m; i++) {
    for (let k = 0; k < m; k++) {
      const factor = a.entries[i * m + k]!
      if (factor === 0) continue
      for (let j = 0; j < m; j++) entries[i * m + j]! += factor * b.entries[k * m + j]!
    }
  }
  const center = (m - 1) / 2
  let exponent = a.exponent + b.exponent
  if (entries[center * m + center]! > 2 ** 400) {
    for (let i = 0; i < entries.length; i++) entries[i]! /= 2 ** 400
    exponent += 400
  }
  return { entries, exponent }
}
