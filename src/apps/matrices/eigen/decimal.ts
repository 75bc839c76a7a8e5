import { type Dense, largestEntry, transpose } from '../../../domain/linear-algebra/dense.ts'
import { jacobiEigen, jacobiSVD } from '../../../domain/linear-algebra/jacobi.ts'
import { type Eigenvalue, realSchur } from '../../../domain/linear-algebra/schur.ts'
import { ApproxNumber } from '../../../engines/exact/fraction.ts'
import type { FieldMatrix } from '../algebra/field-matrix.ts'

export type ComplexVector = Eigenvalue[]

/**
 * The eigenvalues in decimals, increasing, each with a unit eigenvector. `isDoubtful`: some lie so close that they may
 * be one repeated value, which rounding spreads far more than it moves a simple one, or are tiny beside the matrix.
 */
export function decimalEigen(A: FieldMatrix): {
  values: (Eigenvalue & { vector: ComplexVector })[]
  isDoubtful: boolean
} {
  if (!A.square) throw new Error('Los valores propios solo existen para matrices cuadradas.')
  const X = A.toNumbers()
  const scale = largestEntry(X)
  const isSingular = A.map((cell) => ApproxNumber.of(cell)).rank() < A.r
  // A regular matrix has no eigenvalue 0, however small one is.
  const clean = ({ re, im }: Eigenvalue) => {
    const [x, y] = [re, im].map((part) => (Math.abs(part) <= 1e-14 * scale ? 0 : part)) as [number, number]
    return x || y || isSingular ? { re: x, im: y } : { re, im }
  }
  const isSymmetric = A.isSymmetric()
  const pairs = isSymmetric
    ? symmetricPairs(X)
    : realSchur(X).values.map((value) => ({ value, vector: unitEigenvector(X, clean(value)) }))
  const values = pairs
    .map(({ value, vector }) => ({ ...clean(value), vector }))
    .sort((a, b) => a.re - b.re || a.im - b.im)
  const isTiny = values.some(({ re, im }) => (re || im) && Math.hypot(re, im) < 1e-10 * scale)
  const areClose = values.some((a, i) =>
    values.slice(0, i).some((b) => Math.hypot(a.re - b.re, a.im - b.im) <= 1e-3 * scale),
  )
  return { values, isDoubtful: isTiny || (areClose && !isSymmetric) }
}

/** The direction that X − λI shrinks most, turned so that its largest entry is real and positive. */
export function unitEigenvector(X: Dense, { re, im }: Eigenvalue): ComplexVector {
  const n = X.length
  const M = X.map((row, i) => row.with(i, row[i]! - re))
  // (M − i·im)(u + iv) = 0 as a real system in u and v.
  const beside = (i: number, entry: number) => M.map((_, j) => (i === j ? entry : 0))
  const system = im
    ? [...M.map((row, i) => [...row, ...beside(i, im)]), ...M.map((row, i) => [...beside(i, -im), ...row])]
    : M
  const found = jacobiSVD(system).V.map((row) => row.at(-1)!)
  return turned(M.map((_, k) => ({ re: found[k]!, im: found[n + k] ?? 0 })))
}

function symmetricPairs(X: Dense) {
  const { values, vectors } = jacobiEigen(X)
  return transpose(vectors).map((vector, k) => ({
    value: { re: values[k]!, im: 0 },
    vector: turned(vector.map((re) => ({ re, im: 0 }))),
  }))
}

function turned(unit: ComplexVector): ComplexVector {
  const size = ({ re, im }: Eigenvalue) => Math.hypot(re, im)
  const top = unit.reduce((best, entry) => (size(entry) > size(best) + 1e-9 ? entry : best))
  const [cos, sin] = [top.re / size(top), top.im / size(top)]
  const clean = (x: number) => (Math.abs(x) < 1e-13 ? 0 : x)
  return unit.map(({ re, im }) => ({ re: clean(re * cos + im * sin), im: clean(im * cos - re * sin) }))
}
