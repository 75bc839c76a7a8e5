import { largestEntry, transpose } from '../../../domain/linear-algebra/dense.ts'
import { jacobiEigen, jacobiSVD } from '../../../domain/linear-algebra/jacobi.ts'
import { type Eigenvalue, realSchur } from '../../../domain/linear-algebra/schur.ts'
import type { FieldMatrix } from '../algebra/field-matrix.ts'

/**
 * The eigenvalues in decimals, increasing, with a unit eigenvector for each real one. `isDoubtful`: some lie so close
 * that they may be one repeated value, which rounding spreads far more than it moves a simple one.
 */
export function decimalEigen(A: FieldMatrix): {
  values: (Eigenvalue & { vector?: number[] })[]
  isDoubtful: boolean
} {
  if (!A.square) throw new Error('Los valores propios solo existen para matrices cuadradas.')
  const X = A.toNumbers()
  const scale = largestEntry(X)
  const clean = (x: number) => (Math.abs(x) <= 1e-14 * scale ? 0 : x)
  if (A.isSymmetric()) {
    const { values, vectors } = jacobiEigen(X)
    const pairs = transpose(vectors).map((vector, k) => ({ re: clean(values[k]!), im: 0, vector }))
    return { values: pairs.reverse(), isDoubtful: false }
  }
  const values = realSchur(X)
    .values.map(({ re, im }) => ({ re: clean(re), im: clean(im) }))
    .sort((a, b) => a.re - b.re || a.im - b.im)
    .map(({ re, im }) => {
      if (im) return { re, im }
      const { V } = jacobiSVD(X.map((row, i) => row.with(i, row[i]! - re)))
      return { re, im, vector: V.map((row) => row.at(-1)!) }
    })
  const isDoubtful = values.some((a, i) =>
    values.slice(0, i).some((b) => Math.hypot(a.re - b.re, a.im - b.im) <= 1e-3 * scale),
  )
  return { values, isDoubtful }
}
