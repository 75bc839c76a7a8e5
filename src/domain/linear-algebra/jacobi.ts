import { type Dense, diagonal, dot, identity, normalized, product, transpose } from './dense.ts'

/** The eigenvalues of a symmetric matrix, decreasing, and its unit eigenvectors as the columns of `vectors`. */
export function jacobiEigen(A: Dense): { values: number[]; vectors: number[][] } {
  const { work, unit } = normalized(A)
  const vectors = identity(A.length)
  const planes = pairs(A.length)
  for (let sweep = 0; sweep < 100; sweep++) {
    if (planes.reduce((sum, [p, q]) => sum + work[p]![q]! ** 2, 0) < 1e-30) break
    for (const [p, q] of planes) {
      if (Math.abs(work[p]![q]!) < 1e-300) continue
      const turn = rotation(work[p]![p]!, work[q]![q]!, work[p]![q]!)
      for (const row of work) [row[p], row[q]] = turn(row[p]!, row[q]!)
      turnRows(work, p, q, turn)
      turnRows(vectors, p, q, turn)
    }
  }
  const values = work.map((row, i) => row[i]! * unit)
  const order = decreasingOrder(values)
  return { values: order.map((i) => values[i]!), vectors: transpose(order.map((i) => vectors[i]!)) }
}

/**
 * The reduced decomposition A = U·diag(S)·Vᵀ, by one-sided Jacobi rotations. S is decreasing, and a singular value that
 * rounding cannot tell from 0 is 0.
 */
export function jacobiSVD(A: Dense): { U: number[][]; S: number[]; V: number[][] } {
  const [m, n] = [A.length, A[0]!.length]
  if (m < n) {
    const { U, S, V } = jacobiSVD(transpose(A))
    return { U: V, S, V: U }
  }
  // The columns of A and of V are kept as rows.
  const { work, unit } = normalized(transpose(A))
  const right = identity(n)
  for (let sweep = 0, turned = true; turned && sweep < 80; sweep++) {
    turned = false
    for (const [p, q] of pairs(n)) {
      const [alpha, beta, gamma] = [dot(work[p]!, work[p]!), dot(work[q]!, work[q]!), dot(work[p]!, work[q]!)]
      if (Math.abs(gamma) <= 1e-15 * Math.sqrt(alpha * beta)) continue
      const turn = rotation(alpha, beta, gamma)
      turnRows(work, p, q, turn)
      turnRows(right, p, q, turn)
      turned = true
    }
  }
  const lengths = work.map((column) => Math.hypot(...column))
  const order = decreasingOrder(lengths)
  const kept = order.filter((j) => lengths[j]! > m * lengths[order[0]!]! * 2.2e-16)
  const left = kept.map((j) => work[j]!.map((entry) => entry / lengths[j]!))
  completeOrthonormal(left, n, m)
  return {
    U: transpose(left),
    S: order.map((j, place) => (place < kept.length ? lengths[j]! * unit : 0)),
    V: transpose(order.map((j) => right[j]!)),
  }
}

/** The Moore-Penrose inverse A⁺ = VΣ⁺Uᵀ. */
export function pseudoinverse(A: Dense): number[][] {
  const { U, S, V } = jacobiSVD(A)
  return product(V, diagonal(S.map((sigma) => sigma && 1 / sigma)), transpose(U))
}

/** Adds unit vectors to orthonormal `vectors` until there are `count`. */
function completeOrthonormal(vectors: number[][], count: number, dimension: number) {
  while (vectors.length < count) {
    const rests = identity(dimension).map((axis) =>
      vectors.reduce((rest, u) => {
        const along = dot(rest, u)
        return rest.map((entry, i) => entry - along * u[i]!)
      }, axis),
    )
    // Of the axes, the one that is farthest from the span keeps most digits.
    const lengths = rests.map((rest) => Math.hypot(...rest))
    const best = decreasingOrder(lengths)[0]!
    vectors.push(rests[best]!.map((entry) => entry / lengths[best]!))
  }
}

type Turn = (x: number, y: number) => [number, number]

/** The smaller rotation that makes the symmetric [[a, c], [c, b]] diagonal. */
function rotation(a: number, b: number, c: number): Turn {
  const theta = (b - a) / (2 * c)
  const tangent = (theta < 0 ? -1 : 1) / (Math.abs(theta) + Math.hypot(theta, 1))
  const cos = 1 / Math.hypot(tangent, 1)
  const sin = tangent * cos
  return (x, y) => [cos * x - sin * y, sin * x + cos * y]
}

function turnRows(M: number[][], p: number, q: number, turn: Turn) {
  const [u, v] = [M[p]!, M[q]!]
  for (let j = 0; j < u.length; j++) [u[j], v[j]] = turn(u[j]!, v[j]!)
}

function pairs(n: number): [number, number][] {
  const all: [number, number][] = []
  for (let p = 0; p < n; p++) for (let q = p + 1; q < n; q++) all.push([p, q])
  return all
}

const decreasingOrder = (values: number[]) => [...values.keys()].sort((i, j) => values[j]! - values[i]!)
