import { bisect } from './bisect.ts'

/** A modulus k with its complement k′ = √(1 − k²). Both are kept: when one rounds to 1, the other has all the digits. */
export type Modulus = readonly [k: number, complement: number]

export const modulusOf = (k: number): Modulus => [k, Math.sqrt((1 - k) * (1 + k))]
export const complementOf = ([k, complement]: Modulus): Modulus => [complement, k]

/** The complete elliptic integral of the first kind for the modulus k, by the arithmetic-geometric mean. */
export function computeEllipticK(k: number, complement = modulusOf(k)[1]): number {
  let [a, b] = [1, complement]
  if (b === 0) return Infinity
  while (Math.abs(a - b) > 1e-15 * a) [a, b] = [(a + b) / 2, Math.sqrt(a * b)]
  return Math.PI / (a + b)
}

/** By the descending Landen transformation (DLMF 22.7), written so that nothing cancels. */
export function jacobiElliptic(u: number, [k, complement]: Modulus): Record<'sn' | 'cn' | 'dn', number> {
  if (complement === 0) return { sn: Math.tanh(u), cn: 1 / Math.cosh(u), dn: 1 / Math.cosh(u) }
  if (Number.isNaN(k + complement)) return { sn: Number.NaN, cn: Number.NaN, dn: Number.NaN }
  if (k < 1e-9) return { sn: Math.sin(u), cn: Math.cos(u), dn: 1 }
  const next = (k / (1 + complement)) ** 2
  const { sn, cn, dn } = jacobiElliptic(u / (1 + next), [
    next,
    (2 * Math.sqrt(complement)) / (1 + complement),
  ])
  const divisor = 1 + next * sn * sn
  return {
    sn: ((1 + next) * sn) / divisor,
    cn: (cn * dn) / divisor,
    dn: (cn * cn + ((2 * complement) / (1 + complement)) * sn * sn) / divisor,
  }
}

/** The u between 0 and K at which sn/cn is `value`. */
export function inverseSc(value: number, modulus: Modulus): number {
  const isPast = (u: number) => {
    const { sn, cn } = jacobiElliptic(u, modulus)
    return sn >= value * cn
  }
  return bisect(isPast, 0, computeEllipticK(...modulus))
}

/** The degree equation: the modulus whose K′/K is n times smaller than that of the given one. */
export function ellipticDegree(n: number, modulus: Modulus): Modulus {
  const ratio = computeEllipticK(...complementOf(modulus)) / (n * computeEllipticK(...modulus))
  return ratio >= 1 ? modulusOfPeriods(ratio) : complementOf(modulusOfPeriods(1 / ratio))
}

/** k = (θ₂/θ₃)² for K′/K ≥ 1. The nome is then below 0.044, and four terms are all that a double holds. */
function modulusOfPeriods(ratio: number): Modulus {
  const q = Math.exp(-Math.PI * ratio)
  return modulusOf(
    4 * Math.sqrt(q) * ((1 + q ** 2 + q ** 6 + q ** 12) / (1 + 2 * (q + q ** 4 + q ** 9))) ** 2,
  )
}
