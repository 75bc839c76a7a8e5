import { normFrobenius, normInfinity, normOne } from '../../../domain/linear-algebra/dense.ts'
import { jacobiSVD } from '../../../domain/linear-algebra/jacobi.ts'
import { ApproxNumber, ExactFraction, type Scalar, sqrtFraction } from '../../../engines/exact/fraction.ts'
import type { FieldMatrix } from './field-matrix.ts'
import { innerProduct } from './vectors.ts'

/** The p-norm of a vector, or the norm that it induces on a matrix; without `p`, Frobenius's. */
export function matrixNorm(A: FieldMatrix, p?: number): Scalar {
  if (p !== undefined && !(p >= 1)) throw new Error('La norma p necesita p ≥ 1 (o inf).')
  const X = A.toNumbers()
  if (A.r === 1 || A.c === 1) return vectorNorm(A, p ?? 2)
  if (p === undefined) return new ApproxNumber(normFrobenius(X))
  if (p === 1) return new ApproxNumber(normOne(X))
  if (p === 2) return new ApproxNumber(jacobiSVD(X).S[0]!)
  if (p === Infinity) return new ApproxNumber(normInfinity(X))
  throw new Error('La norma de una matriz admite p = 1, 2 o inf (sin p, la de Frobenius).')
}

/**
 * κ₁, κ∞ and κ₂; undefined for a singular matrix, which its rank decides. They come from the inverse, which is exact for
 * fractions: the smallest singular value of a Hilbert matrix is lost in rounding, the largest of its inverse is not.
 */
export function conditionNumbers(A: FieldMatrix) {
  if (A.rank() < A.r) return undefined
  const [X, inverse] = [A.toNumbers(), A.inverse().toNumbers()]
  return {
    one: normOne(X) * normOne(inverse),
    infinity: normInfinity(X) * normInfinity(inverse),
    two: jacobiSVD(X).S[0]! * jacobiSVD(inverse).S[0]!,
  }
}

function vectorNorm(A: FieldMatrix, p: number): Scalar {
  const entries = A.a.flat()
  const square = innerProduct(entries, entries)
  if (p === 2 && square instanceof ExactFraction) {
    const { coef, rad } = sqrtFraction(square)
    if (rad === 1n) return coef
  }
  const sizes = entries.map((entry) => Math.abs(entry.toNumber()))
  const largest = Math.max(...sizes)
  if (p === Infinity || largest === 0) return new ApproxNumber(largest)
  return new ApproxNumber(largest * sizes.reduce((sum, size) => sum + (size / largest) ** p, 0) ** (1 / p))
}
