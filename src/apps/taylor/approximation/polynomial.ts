import { solveLinearSystem } from '../../../domain/linear-algebra/lu.ts'
import { ExactFraction, fractionOne, fractionZero } from '../../../engines/exact/fraction.ts'
import { plainFraction } from '../numbers.ts'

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

/** The quotient of degrees L and M at most that agrees with the series up to the degree L + M; null when there is none. */
export function padeApproximant(c: readonly number[], L: number, M: number): PadeApproximant | null {
  if (c.length < L + M + 1 || !c.slice(0, L + M + 1).every(Number.isFinite)) return null
  const exact = exactPade(c.slice(0, L + M + 1), L, M)
  if (exact !== undefined) return exact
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

/**
 * Of a series whose coefficients are fractions, but for a common factor: in doubles their digits would be lost.
 * Of several quotients, such as those of 1/(1 − x), the one without common factors.
 */
function exactPade(c: readonly number[], L: number, M: number): PadeApproximant | null | undefined {
  const unit = c.find(Boolean) ?? 1
  const series: ExactFraction[] = []
  for (let [k, factorial] = [0, 1]; k < c.length; factorial *= ++k) {
    const ratio = Math.abs(c[k]! / unit)
    const [direct, derivative] = [plainFraction(ratio), plainFraction(ratio * factorial)]
    const [p, q] = direct ?? derivative ?? []
    if (ratio && (!p || !q)) return undefined
    const size = ratio ? new ExactFraction(p!, q!).div(direct ? 1 : BigInt(factorial)) : fractionZero
    series.push(c[k]! / unit < 0 ? size.neg() : size)
  }
  const at = (k: number) => series[k] ?? fractionZero
  const rows = Array.from({ length: M }, (_, i) =>
    Array.from({ length: M + 1 }, (_, j) => (j < M ? at(L + i - j) : at(L + i + 1).neg())),
  )
  const pivots: number[] = []
  for (let column = 0; column < M; column++) {
    const k = pivots.length
    const pivot = rows.findIndex((row, i) => i >= k && !row[column]!.isZero())
    if (pivot < 0) continue
    pivots.push(column)
    ;[rows[k], rows[pivot]] = [rows[pivot]!, rows[k]!]
    const top = rows[k]!.map((entry) => entry.div(rows[k]![column]!))
    rows[k] = top
    for (const [i, row] of rows.entries()) {
      if (i !== k && !row[column]!.isZero())
        rows[i] = row.map((entry, j) => entry.sub(top[j]!.mul(row[column]!)))
    }
  }
  if (rows.slice(pivots.length).some((row) => !row[M]!.isZero())) return null
  const q = [fractionOne, ...Array<ExactFraction>(M).fill(fractionZero)]
  for (const [i, column] of pivots.entries()) q[column + 1] = rows[i]![M]!
  const p = Array.from({ length: L + 1 }, (_, k) =>
    q.reduce((sum, weight, j) => sum.add(weight.mul(at(k - j))), fractionZero),
  )
  return { p: p.map((x) => unit * x.toNumber()), q: q.map((x) => x.toNumber()) }
}

export const padeValue = ({ p, q }: PadeApproximant, a: number, x: number) =>
  evalTaylorPolynomial(p, a, x) / evalTaylorPolynomial(q, a, x)
