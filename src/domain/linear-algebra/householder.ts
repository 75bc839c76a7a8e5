import { type Dense, finiteCopy, identity } from './dense.ts'

/** A = QR, with Q square and orthogonal, and no negative entry on the diagonal of R. */
export function householderQR(A: Dense): { Q: number[][]; R: number[][] } {
  const R = finiteCopy(A)
  const Q = identity(A.length)
  for (let k = 0; k < Math.min(A.length, A[0]!.length); k++) {
    const mirror = reflection(
      R.slice(k).map((row) => row[k]!),
      k,
    )
    mirror.rows(R)
    mirror.columns(Q)
    for (const row of R.slice(k + 1)) row[k] = 0
    if (R[k]![k]! < 0) {
      R[k] = R[k]!.map((entry) => 0 - entry)
      for (const row of Q) row[k] = 0 - row[k]!
    }
  }
  return { Q, R }
}

/**
 * The reflection that takes `x` to a multiple of (1, 0, …, 0), acting on the coordinates from `first` on.
 * `rows` multiplies a matrix by it from the left, `columns` from the right, both in place.
 */
export function reflection(x: readonly number[], first: number) {
  const length = Math.hypot(...x)
  const normal = x.some((entry, i) => i > 0 && entry !== 0)
    ? x.map((entry, i) => (i ? entry : entry + (entry > 0 ? length : -length)))
    : []
  const size = Math.hypot(...normal)
  const v = normal.map((entry) => entry / size)
  return {
    rows(M: number[][]) {
      for (let j = 0; j < M[0]!.length; j++) {
        const twice = 2 * v.reduce((sum, entry, i) => sum + entry * M[first + i]![j]!, 0)
        for (const [i, entry] of v.entries()) M[first + i]![j]! -= twice * entry
      }
    },
    columns(M: number[][]) {
      for (const row of M) {
        const twice = 2 * v.reduce((sum, entry, j) => sum + entry * row[first + j]!, 0)
        for (const [j, entry] of v.entries()) row[first + j]! -= twice * entry
      }
    },
  }
}
