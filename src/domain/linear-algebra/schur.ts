import { type Dense, identity, normalized, normFrobenius, scaled } from './dense.ts'
import { reflection } from './householder.ts'

export interface Eigenvalue {
  re: number
  im: number
}

/**
 * A = QTQᵀ, with Q orthogonal and T triangular but for a 2×2 block for each pair of complex eigenvalues.
 * `values` follow the diagonal of T; of a pair, the one above the real axis comes first.
 */
export function realSchur(A: Dense): { Q: number[][]; T: number[][]; values: Eigenvalue[] } {
  const { work: H, unit } = normalized(A)
  const Q = hessenbergReduce(H)
  const values = francisQR(H, Q).map(({ re, im }) => ({ re: re * unit, im: im * unit }))
  return { Q, T: scaled(H, unit), values }
}

/** Clears H below its subdiagonal, in place, and gives the orthogonal matrix that did it. */
function hessenbergReduce(H: number[][]): number[][] {
  const Q = identity(H.length)
  for (let k = 1; k < H.length - 1; k++) clearColumn(H, Q, k, H.length)
  return Q
}

/** Francis's double-shift iteration, in place (Golub and Van Loan, Matrix Computations, §7.5). */
function francisQR(H: number[][], Q: number[][]): Eigenvalue[] {
  const at = (i: number, j: number) => H[i]![j]!
  const norm = normFrobenius(H)
  const values: Eigenvalue[] = []
  let budget = 1000 * H.length
  let tries = 0
  const isNegligible = (i: number) => {
    // Neighbours that are themselves rounding errors set no scale, and the iteration would never get below them.
    const scale = (tries < 30 && Math.abs(at(i - 1, i - 1)) + Math.abs(at(i, i))) || norm
    return Math.abs(at(i, i - 1)) <= Number.EPSILON * scale
  }

  for (let last = H.length - 1; last >= 0; ) {
    let first = last
    while (first > 0 && !isNegligible(first)) first--
    if (first > 0) H[first]![first - 1] = 0
    if (last - first < 2) {
      values.unshift(...(first === last ? [{ re: at(last, last), im: 0 }] : splitBlock(H, Q, first)))
      last = first - 1
      tries = 0
      continue
    }
    if (budget-- === 0) throw new Error('El QR de Francis no convergió.')
    let [x, y] = [at(last, last), at(last - 1, last - 1)]
    let w = at(last, last - 1) * at(last - 1, last)
    if (++tries % 10 === 0) {
      // An exceptional shift breaks the cycles of permutations and the like.
      const s = Math.abs(at(last, last - 1)) + Math.abs(at(last - 1, last - 2))
      x = y = x + 0.75 * s
      w = -0.4375 * s * s
    }
    const [corner, below] = [at(first, first), at(first + 1, first)]
    const shifted = [
      ((x - corner) * (y - corner) - w) / below + at(first, first + 1),
      at(first + 1, first + 1) - corner - (x - corner) - (y - corner),
      at(first + 2, first + 1),
    ]
    reflect(H, Q, shifted, first)
    for (let k = first + 1; k < last; k++) clearColumn(H, Q, k, Math.min(k + 3, last + 1))
  }
  return values
}

/** The eigenvalues of the 2×2 block at `k`, which is made triangular when they are real. */
function splitBlock(H: number[][], Q: number[][], k: number): Eigenvalue[] {
  const [a, b, c, d] = [H[k]![k]!, H[k]![k + 1]!, H[k + 1]![k]!, H[k + 1]![k + 1]!]
  const half = (a - d) / 2
  const discriminant = half * half + b * c
  const root = Math.sqrt(Math.abs(discriminant))
  if (discriminant < 0) return [root, -root].map((im) => ({ re: d + half, im }))
  reflect(H, Q, [half + (half < 0 ? -root : root), c], k)
  H[k + 1]![k] = 0
  return [k, k + 1].map((i) => ({ re: H[i]![i]!, im: 0 }))
}

/** Leaves of column k − 1, in the rows from `k` up to `end`, only the subdiagonal entry. */
function clearColumn(H: number[][], Q: number[][], k: number, end: number) {
  const column = H.slice(k, end).map((row) => row[k - 1]!)
  reflect(H, Q, column, k)
  for (const row of H.slice(k + 1, end)) row[k - 1] = 0
}

function reflect(H: number[][], Q: number[][], x: number[], first: number) {
  const mirror = reflection(x, first)
  mirror.rows(H)
  mirror.columns(H)
  mirror.columns(Q)
}
