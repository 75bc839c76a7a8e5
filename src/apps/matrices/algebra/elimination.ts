import { fractionOne, type Scalar } from '../../../engines/exact/fraction.ts'
import { digitsOf, MOST_DIGITS, refuseDigits, refuseOversize } from './size.ts'
import { isExact, plusMultiple, type Vector } from './vectors.ts'

/** Rows `i` and `j` change places, row `i` is multiplied by `k`, or it gains `k` times row `j`. */
export type RowOperation =
  | { type: 'swap'; i: number; j: number }
  | { type: 'scale'; i: number; k: Scalar }
  | { type: 'add'; i: number; j: number; k: Scalar }

export type Position = readonly [row: number, column: number]

/** The first entry that is not 0, one that is ±1 where there is one, or the largest. */
export type Pivoting = 'natural' | 'simple' | 'partial'

export interface EliminationOptions {
  /** To an echelon form, or to the reduced one. */
  mode?: 'gauss' | 'gj'
  /** Only so many columns may hold pivots. */
  pivotCols?: number
  /** Natural for fractions, partial for decimals. */
  pivoting?: Pivoting
}

/** Gaussian elimination. `onOperation` sees the rows after each operation; they are never changed afterwards. */
export function eliminate(
  start: readonly Vector[],
  {
    mode = 'gauss',
    pivotCols = start[0]!.length,
    pivoting = defaultPivoting(start),
  }: EliminationOptions = {},
  onOperation?: (op: RowOperation, rows: readonly Vector[], pivot: Position) => void,
): { rows: readonly Vector[]; pivots: Position[]; swaps: number } {
  let rows = start
  let swaps = 0
  const pivots: Position[] = []
  for (let column = 0; column < pivotCols && pivots.length < rows.length; column++) {
    const top = pivots.length
    const chosen = choosePivotRow(rows, top, column, pivoting)
    if (chosen === undefined) continue
    const pivot: Position = [top, column]
    const apply = (op: RowOperation) => {
      rows = applyRowOperation(rows, op)
      onOperation?.(op, rows, pivot)
    }
    const entry = (row: number) => rows[row]![column]!
    if (chosen !== top) {
      apply({ type: 'swap', i: top, j: chosen })
      swaps++
    }
    if (mode === 'gj' && !entry(top).isOne()) apply({ type: 'scale', i: top, k: entry(top).inv() })
    for (let i = mode === 'gj' ? 0 : top + 1; i < rows.length; i++) {
      if (i !== top && !entry(i).isZero())
        apply({ type: 'add', i, j: top, k: entry(i).div(entry(top)).neg() })
    }
    pivots.push(pivot)
  }
  return { rows, pivots, swaps }
}

export const defaultPivoting = (rows: readonly Vector[]): Pivoting =>
  rows.every(isExact) ? 'natural' : 'partial'

function choosePivotRow(rows: readonly Vector[], top: number, column: number, pivoting: Pivoting) {
  const size = (row: number) => rows[row]![column]!.abs()
  const candidates = [...rows.keys()].filter((row) => row >= top && !size(row).isZero())
  if (pivoting === 'partial') candidates.sort((i, j) => size(j).cmp(size(i)))
  return (
    (pivoting === 'simple' ? candidates.find((row) => size(row).eq(fractionOne)) : undefined) ?? candidates[0]
  )
}

function applyRowOperation(rows: readonly Vector[], op: RowOperation): readonly Vector[] {
  const row = rows[op.i]!
  if (op.type === 'swap') return rows.with(op.i, rows[op.j]!).with(op.j, row)
  const changed =
    op.type === 'scale' ? row.map((entry) => entry.mul(op.k)) : plusMultiple(row, op.k, rows[op.j]!)
  if (isExact(changed)) refuseDigits(digitsOf(changed), MOST_DIGITS / 2)
  else refuseOversize(changed)
  return rows.with(op.i, changed)
}
