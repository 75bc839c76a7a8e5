import { solveLinearSystem } from '../../../domain/linear-algebra/lu.ts'

/** Σ cₖ(x − a)ᵏ up to the degree n. */
export function evalTaylorPolynomial(c: readonly number[], a: number, x: number, n = c.length - 1): number {
  let sum = 0
  for (let k = n; k >= 0; k--) sum = sum * (x - a) + c[k]!
  return sum
}

/** Numerator and denominator in powers of (x − a), with q₀ = 1. */
export interface PadeApproximant {
  p: number[]
  q: number[]
}

/** The quotient of degrees L and M that agrees with the series up to the degree L + M; null when no single one does. */
export function padeApproximant(c: readonly number[], L: number, M: number): PadeApproximant | null {
  if (c.length < L + M + 1 || !c.slice(0, L + M + 1).every(Number.isFinite)) return null
  const at = (k: number) => c[k] ?? 0
  const rows = Array.from({ length: M }, (_, i) => i + 1)
  const matrix = rows.map((i) => rows.map((j) => at(L + i - j)))
  const solution = M
    ? solveLinearSystem(
        matrix,
        rows.map((i) => -at(L + i)),
      )
    : []
  if (!solution) return null
  const q = [1, ...solution]
  const p = Array.from({ length: L + 1 }, (_, k) => {
    const terms = q.map((weight, j) => weight * at(k - j))
    const sum = terms.reduce((total, term) => total + term)
    return terms.some((term) => Math.abs(sum) < 1e-13 * Math.abs(term)) ? 0 : sum
  })
  return { p, q }
}

export const padeValue = ({ p, q }: PadeApproximant, a: number, x: number) =>
  evalTaylorPolynomial(p, a, x) / evalTaylorPolynomial(q, a, x)
