/** Solvers of A·x = b that end after a known number of steps. They throw the sentence that says why they cannot. */
import { type Dense, dot, identity, normInfinity, transpose } from '../../../domain/linear-algebra/dense.ts'
import { cholesky, solveLinearSystem } from '../../../domain/linear-algebra/lu.ts'
import { cloneMatrix, maxAbs } from '../../../engines/numeric/numerical-tools.ts'

/** The augmented matrix after a step of the elimination. */
interface MatrixStep {
  title: string
  M: number[][]
  pivot?: [row: number, column: number]
}

export function gaussElimination(A: Dense, b: number[]) {
  const { M, steps, det } = eliminate(A, b)
  const x = substituteBack(M, lastColumn(M))
  return { x, det, steps: [...steps, { title: 'Sustitución regresiva.', M }] }
}

/** P·A = L·U, where row i of P·A is row `perm[i]` of A; L·y = P·b and U·x = y. */
export function luDecomposition(A: Dense, b: number[]) {
  const { M, L, perm, det } = eliminate(A, b)
  const [U, y] = [M.map((row) => row.slice(0, -1)), lastColumn(M)]
  return { L, U, perm, y, x: substituteBack(U, y), det }
}

/** A = L·Lᵀ; L·y = b and Lᵀ·x = y. */
export function choleskySolve(A: Dense, b: number[]) {
  checkSize(A, b)
  const L = cholesky(A)
  const y: number[] = []
  for (const [i, row] of L.entries()) y.push(net(b[i]!, dot(y, row)) / row[i]!)
  return { L, y, x: substituteBack(transpose(L), y) }
}

export function thomasSolve(A: Dense, d: number[]) {
  checkSize(A, d)
  if (A.some((row, i) => row.some((entry, j) => entry && Math.abs(i - j) > 1))) {
    throw new Error('La matriz no es tridiagonal (hay elementos fuera de las tres diagonales).')
  }
  const rows: number[][] = []
  const sweep: { c: number; d: number }[] = []
  for (const [i, row] of A.entries()) {
    const [a, b, c] = [row[i - 1] ?? 0, row[i]!, row[i + 1] ?? 0]
    const above = sweep.at(-1) ?? { c: 0, d: 0 }
    const pivot = net(b, a * above.c)
    if (!pivot) throw new Error('Pivote nulo en Thomas.')
    sweep.push({ c: c / pivot, d: net(d[i]!, a * above.d) / pivot })
    rows.push([i + 1, a, b, c, d[i]!, sweep[i]!.c, sweep[i]!.d])
  }
  const x: number[] = []
  for (const { c, d } of sweep.reverse()) x.unshift(net(d, c * (x[0] ?? 0)))
  const columns = ['i', 'aᵢ', 'bᵢ', 'cᵢ', 'dᵢ', "c'ᵢ", "d'ᵢ", 'xᵢ']
  return { x, columns, rows: rows.map((row, i) => [...row, x[i]!]) }
}

/** ‖b − A·x‖∞ */
export const residualOf = (A: Dense, b: number[], x: number[]) =>
  maxAbs(A.map((row, i) => b[i]! - dot(row, x)))

/** How many digits of a computed solution can be relied on: by the condition of A, and by how well x meets each row. */
export function reliableDigits(A: Dense, b: number[], x: number[]): number {
  const balanced = A.map((row) => row.map((entry) => entry / maxAbs([...row])))
  const inverse = identity(A.length).map((unit) => solveLinearSystem(balanced, unit) ?? unit.fill(Number.NaN))
  const condition = normInfinity(balanced) * normInfinity(transpose(inverse))
  const misses = A.map((row, i) => (b[i]! - dot(row, x)) / (maxAbs([...row]) * maxAbs(x) || 1))
  return Math.max(0, Math.floor(-Math.log10(condition * Math.max(Number.EPSILON, maxAbs(misses))))) || 0
}

export function checkSize(A: Dense, b: number[]): void {
  const [rows, columns] = [A.length, A[0]!.length]
  if (rows !== columns) throw new Error(`La matriz debe ser cuadrada, y es de ${rows} × ${columns}.`)
  if (rows > MOST_UNKNOWNS) throw new Error(`Como mucho ${MOST_UNKNOWNS} incógnitas.`)
  if (b.length !== rows) throw new Error(`b debe tener ${rows} elementos, y tiene ${b.length}.`)
}

export const MOST_UNKNOWNS = 20

/** With partial pivoting. An entry counts as 0 when it is only the rounding of the numbers that went into it. */
function eliminate(A: Dense, b: number[]) {
  checkSize(A, b)
  const M = A.map((row, i) => [...row, b[i]!])
  const sizes = M.map((row) => row.map(Math.abs))
  const multipliers = A.map((): number[] => [])
  const perm = A.map((_, i) => i)
  const steps: MatrixStep[] = []
  const record = (title: string, pivot?: MatrixStep['pivot']) =>
    steps.push({ title, M: cloneMatrix(M), pivot })
  let det = 1
  record('Matriz aumentada [A | b]')
  for (let k = 0; k < M.length; k++) {
    const p = M.reduce((best, row, i) => (i > k && Math.abs(row[k]!) > Math.abs(M[best]![k]!) ? i : best), k)
    const top = M[p]!
    if (!top[k]) throw new Error(`Matriz singular: no hay pivote no nulo en la columna ${k + 1}.`)
    if (p !== k) {
      for (const list of [M, sizes, multipliers, perm] as unknown[][]) [list[k], list[p]] = [list[p], list[k]]
      det = -det
      const size = Math.abs(top[k]!).toPrecision(6)
      record(`Pivoteo parcial: se intercambian F${k + 1} y F${p + 1} (|pivote| máximo = ${size}).`, [k, k])
    }
    det *= top[k]!
    for (let i = k + 1; i < M.length; i++) {
      const [row, size] = [M[i]!, sizes[i]!]
      const m = row[k]! / top[k]!
      multipliers[i]!.push(m)
      row[k] = 0
      for (let j = k + 1; j < row.length; j++) {
        size[j] = Math.max(size[j]!, Math.abs(m) * sizes[k]![j]!)
        row[j] = net(row[j]!, m * top[j]!, size[j])
      }
    }
    record(`Eliminación en la columna ${k + 1}: Fᵢ ← Fᵢ − mᵢₖ·F${k + 1}.`, [k, k])
  }
  const L = identity(M.length).map((row, i) => row.map((entry, j) => multipliers[i]![j] ?? entry))
  return { M, L, perm, det, steps }
}

function substituteBack(U: Dense, y: number[]): number[] {
  const x: number[] = []
  for (let i = y.length - 1; i >= 0; i--) x.unshift(net(y[i]!, dot(x, U[i]!.slice(i + 1))) / U[i]![i]!)
  if (!x.every(Number.isFinite)) throw new Error('Hay números demasiado grandes para calcular con decimales.')
  return x
}

const lastColumn = (M: Dense) => M.map((row) => row.at(-1)!)

/** a − b, or 0 when that is only the rounding of numbers of this size. */
const net = (a: number, b: number, size = Math.abs(a)) => (Math.abs(a - b) <= 1e-14 * size ? 0 : a - b)
