/** A matrix of doubles, as its rows. No kernel of this folder changes the matrix that it is given. */
export type Dense = readonly (readonly number[])[]

export function tabulate(rows: number, columns: number, entry: (i: number, j: number) => number): number[][] {
  return Array.from({ length: rows }, (_, i) => Array.from({ length: columns }, (_, j) => entry(i, j)))
}

export const identity = (n: number) => tabulate(n, n, (i, j) => (i === j ? 1 : 0))

export const diagonal = (values: readonly number[]) =>
  tabulate(values.length, values.length, (i, j) => (i === j ? values[i]! : 0))

export const transpose = (A: Dense) => tabulate(A[0]!.length, A.length, (i, j) => A[j]![i]!)

export const scaled = (A: Dense, factor: number) => A.map((row) => row.map((entry) => entry * factor))

export const dot = (u: readonly number[], v: readonly number[]) =>
  u.reduce((sum, entry, i) => sum + entry * v[i]!, 0)

/** The factors multiplied from left to right. */
export function product(first: Dense, second: Dense, ...others: Dense[]): number[][] {
  const times = (A: Dense, B: Dense) => {
    const columns = transpose(B)
    return A.map((row) => columns.map((column) => dot(row, column)))
  }
  return others.reduce<number[][]>(times, times(first, second))
}

/** The largest magnitude of an entry: what "small" is measured against. */
export function largestEntry(A: Dense): number {
  return A.reduce((most, row) => row.reduce((m, entry) => Math.max(m, Math.abs(entry)), most), 0)
}

export function largestDifference(A: Dense, B: Dense): number {
  return largestEntry(A.map((row, i) => row.map((entry, j) => entry - B[i]![j]!)))
}

/** The largest sum of magnitudes in a row. */
export function normInfinity(A: Dense): number {
  return largestEntry([A.map((row) => row.reduce((sum, entry) => sum + Math.abs(entry), 0))])
}

/** The largest sum of magnitudes in a column. */
export const normOne = (A: Dense) => normInfinity(transpose(A))

export const normFrobenius = (A: Dense) => Math.hypot(...A.map((row) => Math.hypot(...row)))

/** A copy to work on. Refuses infinities and NaN, on which no iteration ends well. */
export function finiteCopy(A: Dense): number[][] {
  if (!Number.isFinite(largestEntry(A))) {
    throw new Error('Hay números demasiado grandes para calcular con decimales.')
  }
  return A.map((row) => [...row])
}

/** A as `unit`·`work`, with the entries of `work` near 1, so that their squares neither overflow nor vanish. */
export function normalized(A: Dense): { work: number[][]; unit: number } {
  // A power of two costs no digit.
  const unit = 2 ** Math.floor(Math.log2(largestEntry(A) || 1))
  return { work: finiteCopy(A).map((row) => row.map((entry) => entry / unit)), unit }
}
