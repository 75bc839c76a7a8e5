import { type ComplexNumber, complex } from '../../../engines/complex/number.ts'
import { cleanSum } from '../../../kit/complex/functions.ts'

/** A square matrix, by rows. */
export type ComplexMatrix = ComplexNumber[][]

/** PA = LU. */
export interface ComplexLU {
  /** U on and above the diagonal, the multipliers of L below it. */
  LU: ComplexMatrix
  /** For each row, the row of A that it came from. */
  perm: number[]
  sign: 1 | -1
  singular: boolean
}

/**
 * Elimination with partial pivoting. An entry is negligible beside the terms that cancelled in it, not beside the
 * rest of the matrix: diag(1, 1e-15) is regular.
 */
export function complexLU(A: ComplexMatrix): ComplexLU {
  const rows = A.map((row, from) => ({ from, cells: [...row], terms: row.map((z) => z.abs()) }))
  let sign: 1 | -1 = 1
  let singular = false
  for (let k = 0; k < rows.length; k++) {
    let best = k
    for (let r = k + 1; r < rows.length; r++)
      if (rows[r]!.cells[k]!.abs() > rows[best]!.cells[k]!.abs()) best = r
    const top = rows[best]!
    const pivot = top.cells[k]!
    if (pivot.abs() === 0) {
      singular = true
      continue
    }
    if (best !== k) {
      rows[best] = rows[k]!
      rows[k] = top
      sign = sign > 0 ? -1 : 1
    }
    for (const { cells, terms } of rows.slice(k + 1)) {
      const m = cells[k]!.div(pivot)
      const termsOfM = Math.max(terms[k]!, m.abs() * top.terms[k]!) / pivot.abs()
      cells[k] = m
      for (let j = k + 1; j < cells.length; j++) {
        terms[j] = Math.max(terms[j]!, termsOfM * top.cells[j]!.abs(), m.abs() * top.terms[j]!)
        cells[j] = dropBelow(cells[j]!.sub(m.mul(top.cells[j]!)), 1e-14 * terms[j]!)
      }
    }
  }
  return { LU: rows.map(({ cells }) => cells), perm: rows.map(({ from }) => from), sign, singular }
}

export function determinant({ LU, sign, singular }: ComplexLU): ComplexNumber {
  if (singular) return complex(0)
  const product = LU.reduce((total, row, k) => total.mul(row[k]!), complex(sign))
  if (product.abs() === 0 || !product.isFinite()) throw new Error(OUT_OF_RANGE)
  return product
}

/** The x with Ax = b. */
export function solve({ LU, perm, singular }: ComplexLU, b: ComplexNumber[]): ComplexNumber[] {
  if (singular) throw new Error('La matriz es singular: el sistema no tiene solución única.')
  const x = perm.map((from) => b[from]!)
  const eliminate = (r: number, from: number, to: number) => {
    for (let j = from; j < to; j++) x[r] = cleanSum(x[r]!, LU[r]![j]!.mul(x[j]!).neg())
  }
  for (let r = 0; r < x.length; r++) eliminate(r, 0, r)
  for (let r = x.length - 1; r >= 0; r--) {
    eliminate(r, r + 1, x.length)
    x[r] = x[r]!.div(LU[r]![r]!)
  }
  if (!x.every((z) => z.isFinite())) throw new Error(OUT_OF_RANGE)
  return x
}

/** A⁻¹, and the largest modulus in A·A⁻¹ − I. */
export function invert(A: ComplexMatrix): { inverse: ComplexMatrix; residual: number } {
  const lu = complexLU(A)
  if (lu.singular) throw new Error('La matriz es singular: no tiene inversa.')
  const unit = (r: number, c: number) => complex(r === c ? 1 : 0)
  const columns = A.map((_, c) =>
    solve(
      lu,
      A.map((_, r) => unit(r, c)),
    ),
  )
  const misses = A.flatMap((row, r) =>
    columns.map((column, c) => row.reduce((sum, z, j) => sum.add(z.mul(column[j]!)), unit(r, c).neg()).abs()),
  )
  return { inverse: A.map((_, r) => columns.map((column) => column[r]!)), residual: Math.max(...misses) }
}

/** The number without its parts that are smaller than `least`. */
export const dropBelow = ({ re, im }: ComplexNumber, least: number) =>
  complex(Math.abs(re) < least ? 0 : re, Math.abs(im) < least ? 0 : im)

const OUT_OF_RANGE = 'El resultado es demasiado grande o demasiado pequeño para calcularlo.'
