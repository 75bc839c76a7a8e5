/*
 * Checks a matrix against a table that pairs each Spanish label with a predicate, and answers with
 * every label and whether it holds, in the table's order.
 */
import type { FieldMatrix } from './field-matrix.ts'
import { isZeroVector, type Vector } from './vectors.ts'

const isZeroWhere = (A: FieldMatrix, place: (i: number, j: number) => boolean) =>
  A.a.every((row, i) => isZeroVector(row.filter((_, j) => place(i, j))))

/**
 * Exactly one entry may differ from zero, and it must be 1: (0, 1, 0) passes, while (0, 2, 0) and
 * (1, 1, 0) fail.
 */
const isAxis = (v: Vector) =>
  v.filter((entry) => !entry.isZero()).length === 1 && v.some((entry) => entry.isOne())

/** What a square matrix may be. */
const PROPERTIES: Record<string, (A: FieldMatrix) => boolean> = {
  Cuadrada: () => true,
  Identidad: (A) => A.isIdentity(),
  Diagonal: (A) => isZeroWhere(A, (i, j) => i !== j),
  'Triangular superior': (A) => isZeroWhere(A, (i, j) => i > j),
  'Triangular inferior': (A) => isZeroWhere(A, (i, j) => i < j),
  'Simétrica (A = Aᵀ)': (A) => A.isSymmetric(),
  'Antisimétrica (A = −Aᵀ)': (A) => A.eq(A.T().neg()),
  'Ortogonal (AᵀA = I)': (A) => A.T().mul(A).isIdentity(),
  'Idempotente (A² = A)': (A) => A.mul(A).eq(A),
  'Nilpotente (Aⁿ = 0)': (A) => A.trace().isZero() && A.rank() < A.r && A.pow(A.r).isZero(),
  'Involutiva (A² = I)': (A) => A.mul(A).isIdentity(),
  'De permutación': (A) => A.a.every(isAxis) && A.cols().every(isAxis),
  'Invertible (det ≠ 0)': (A) => A.rank() === A.r,
}

export function matrixProperties(A: FieldMatrix): [label: string, holds: boolean][] {
  // The square test comes first, so a non-square matrix gets false for every label and no
  // predicate has to cope with one.
  return Object.entries(PROPERTIES).map(([label, holds]) => [label, A.square && holds(A)])
}
