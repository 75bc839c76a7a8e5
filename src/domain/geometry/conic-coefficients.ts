import { continuedFractionApprox } from '../../engines/numeric/closed-form.ts'
import { netSum } from './cancellation.ts'
import type { GeneralConic } from './conics.ts'

/** A to F, in order. */
export const coefficientsOf = ({ A, B, C, D, E, F }: GeneralConic) => [A, B, C, D, E, F]

export const conicOf = ([A = 0, B = 0, C = 0, D = 0, E = 0, F = 0]: readonly number[]): GeneralConic => ({
  A,
  B,
  C,
  D,
  E,
  F,
})

/** The left side at a point: exactly 0 when the point is on the conic but for rounding. */
export function evalConic({ A, B, C, D, E, F }: GeneralConic, x: number, y: number): number {
  return netSum(A * x * x, B * x * y, C * y * y, D * x, E * y, F)
}

/** The same conic in the smallest whole numbers, the first square positive; unchanged when it has none of modest size. */
export function normalizeConic(q: GeneralConic): GeneralConic {
  const values = coefficientsOf(q)
  const largest = (list: number[]) => Math.max(...list.map(Math.abs))
  const scale = (largest(values.slice(0, 3)) || largest(values) || 1) * (Math.sign(q.A || q.C || q.B) || 1)
  let multiplier = 1
  for (const value of values) {
    const size = Math.abs((value / scale) * multiplier)
    // With longer terms, some fraction would pass for any irrational number.
    const longest = Math.max(1, Math.min(1e7 / multiplier, Math.sqrt(1e10 / size)))
    const fraction = continuedFractionApprox(size, longest, 1e-14 * size)
    if (!fraction) return q
    multiplier *= fraction[1]
  }
  const wholes = values.map((value) => Math.round((value / scale) * multiplier) + 0)
  return largest(wholes) < 1e12 ? conicOf(wholes) : q
}

/** Why a conic is refused when its coefficients, as doubles, no longer say what it is. */
export const TOO_FINE =
  'Los números tienen tamaños demasiado distintos para calcular esta cónica con precisión.'
