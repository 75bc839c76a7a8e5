import { type Dense, finiteCopy, identity, largestEntry, tabulate } from './dense.ts'

/** PA = LU. Row i of PA is row `perm[i]` of A, and `sign` is the determinant of P. */
export interface LuFactors {
  P: number[][]
  L: number[][]
  U: number[][]
  perm: number[]
  sign: 1 | -1
  singular: boolean
}

/** Doolittle's method with partial pivoting. A pivot of at most `tolerance` times the largest entry counts as 0. */
export function luDecompose(A: Dense, tolerance = 1e-14): LuFactors {
  const n = A.length
  if (A.some((row) => row.length !== n)) throw new Error('LU: la matriz debe ser cuadrada.')
  const U = finiteCopy(A)
  const L = tabulate(n, n, () => 0)
  const perm = A.map((_, i) => i)
  const negligible = Math.max(tolerance * largestEntry(A), 1e-300)
  let swaps = 0
  let singular = false
  for (let k = 0; k < n; k++) {
    let pivot = k
    for (let i = k + 1; i < n; i++) if (Math.abs(U[i]![k]!) > Math.abs(U[pivot]![k]!)) pivot = i
    if (Math.abs(U[pivot]![k]!) <= negligible) {
      singular = true
      continue
    }
    if (pivot !== k) {
      for (const list of [U, L, perm] as unknown[][]) [list[k], list[pivot]] = [list[pivot], list[k]]
      swaps++
    }
    const top = U[k]!
    for (let i = k + 1; i < n; i++) {
      const row = U[i]!
      const factor = row[k]! / top[k]!
      L[i]![k] = factor
      if (factor) for (let j = k + 1; j < n; j++) row[j]! -= factor * top[j]!
      row[k] = 0
    }
  }
  for (let i = 0; i < n; i++) L[i]![i] = 1
  const unit = identity(n)
  return { P: perm.map((row) => unit[row]!), L, U, perm, sign: swaps % 2 ? -1 : 1, singular }
}

/** x with Ax = b; throws when A is singular to working precision. */
export function luSolve(A: Dense, b: readonly number[]): number[] {
  const factors = luDecompose(A)
  if (factors.singular) throw new Error('La matriz es singular (numéricamente).')
  return substitute(factors, b)
}

/**
 * x with Ax = b, for iterations that have another way to go on: null when a pivot vanishes or anything is not finite.
 * A badly scaled system is solved, not refused.
 */
export function solveLinearSystem(A: Dense, b: readonly number[]): number[] | null {
  if (!Number.isFinite(largestEntry(A))) return null
  const factors = luDecompose(A, 0)
  if (factors.singular) return null
  const x = substitute(factors, b)
  return x.every(Number.isFinite) ? x : null
}

/** The lower triangular L with A = LLᵀ. */
export function cholesky(A: Dense): number[][] {
  const n = A.length
  const L = finiteCopy(A).map((row) => row.fill(0))
  const slack = 1e-10 * largestEntry(A)
  if (A.some((row, i) => row.length !== n || row.some((entry, j) => Math.abs(entry - A[j]![i]!) > slack))) {
    throw new Error('Cholesky exige una matriz simétrica.')
  }
  for (let k = 0; k < n; k++) {
    const left = (i: number) =>
      L[k]!.slice(0, k).reduce((sum, entry, j) => sum - entry * L[i]![j]!, A[i]![k]!)
    const pivot = left(k)
    const noise = 1e-14 * Math.abs(A[k]![k]!)
    if (pivot <= noise) {
      const shown = pivot < -noise ? Number(pivot.toPrecision(6)) : 0
      throw new Error(`Cholesky: la matriz no es definida positiva (pivote ${k + 1} = ${shown} ≤ 0).`)
    }
    L[k]![k] = Math.sqrt(pivot)
    for (let i = k + 1; i < n; i++) L[i]![k] = left(i) / L[k]![k]!
  }
  return L
}

function substitute({ L, U, perm }: LuFactors, b: readonly number[]): number[] {
  const x = perm.map((row) => b[row]!)
  for (let i = 0; i < x.length; i++) for (let j = 0; j < i; j++) x[i]! -= L[i]![j]! * x[j]!
  for (let i = x.length - 1; i >= 0; i--) {
    for (let j = i + 1; j < x.length; j++) x[i]! -= U[i]![j]! * x[j]!
    x[i]! /= U[i]![i]!
  }
  return x
}
