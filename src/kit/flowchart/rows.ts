import type { Box } from './boxes.ts'

/** A node, or the place where an arrow passes through a row, with its neighbours in the rows above and below. */
export interface Cell extends Box {
  above: Cell[]
  below: Cell[]
}

/** Between two boxes of a row. */
export const GAP = 26
const SWEEPS = 4
const PLACEMENTS = 8
const EXCHANGES = 12

/** Sorts the cells into rows so that few arrows cross, and gives each its x. The first cell is the entry. */
export function arrangeRows(cells: Cell[]): Cell[][] {
  const rows = rowsInSearchOrder(cells)
  const downwards = rows.slice(1)
  const upwards = rows.slice(0, -1).reverse()
  for (let sweep = 0; sweep < SWEEPS; sweep++) {
    sortByNeighbours(rows, downwards, 'above')
    sortByNeighbours(rows, upwards, 'below')
  }
  exchangeNeighbours(rows)
  const packed = new Map(rows.map((row) => [row, packedOffsets(row)]))
  for (const [row, offsets] of packed) for (const [at, cell] of row.entries()) cell.x = offsets[at]!
  for (let pass = 0; pass < PLACEMENTS; pass++) {
    const side = pass % 2 ? 'below' : 'above'
    for (const row of pass % 2 ? upwards : downwards) {
      const offsets = packed.get(row)!
      const fitted = nonDecreasingFit(row.map((cell, at) => meanX(cell, side) - offsets[at]!))
      for (const [at, cell] of row.entries()) cell.x = fitted[at]! + offsets[at]!
    }
  }
  return rows
}

type Side = 'above' | 'below'

const meanX = (cell: Cell, side: Side) =>
  cell[side].length ? cell[side].reduce((sum, { x }) => sum + x, 0) / cell[side].length : cell.x

function rowsInSearchOrder(cells: Cell[]): Cell[][] {
  const rows: Cell[][] = []
  const reached = new Set<Cell>()
  const waiting = cells.toReversed()
  for (let cell = waiting.pop(); cell; cell = waiting.pop()) {
    if (reached.has(cell)) continue
    reached.add(cell)
    rows[cell.layer] ??= []
    rows[cell.layer]!.push(cell)
    waiting.push(...cell.below.toReversed())
  }
  return rows
}

/** While the rows are being ordered, a cell's x is its position in its row when the pass began. */
function sortByNeighbours(rows: Cell[][], sorted: Cell[][], side: Side) {
  for (const row of rows) for (const [at, cell] of row.entries()) cell.x = at
  for (const row of sorted) row.sort((a, b) => meanX(a, side) - meanX(b, side))
}

/** Swaps neighbours for as long as fewer arrows cross for it. */
function exchangeNeighbours(rows: Cell[][]) {
  for (const row of rows) for (const [at, cell] of row.entries()) cell.x = at
  const crossings = (left: Cell, right: Cell) =>
    (['above', 'below'] as const).reduce(
      (sum, side) => sum + left[side].reduce((of, a) => of + right[side].filter((b) => a.x > b.x).length, 0),
      0,
    )
  let isBetter = true
  for (let pass = 0; isBetter && pass < EXCHANGES; pass++) {
    isBetter = false
    for (const row of rows) {
      for (let at = 1; at < row.length; at++) {
        const [left, right] = [row[at - 1]!, row[at]!]
        if (crossings(right, left) >= crossings(left, right)) continue
        Object.assign(row, { [at - 1]: right, [at]: left })
        right.x = at - 1
        left.x = at
        isBetter = true
      }
    }
  }
}

function packedOffsets(row: Cell[]): number[] {
  let offset = 0
  return row.map((cell, at) => {
    if (at) offset += (row[at - 1]!.w + cell.w) / 2 + GAP
    return offset
  })
}

/** The closest non-decreasing sequence in least squares, by pooling adjacent violators. */
function nonDecreasingFit(values: number[]): number[] {
  const pools: { sum: number; size: number }[] = []
  for (const value of values) {
    const pool = { sum: value, size: 1 }
    for (let left = pools.at(-1); left && left.sum / left.size > pool.sum / pool.size; left = pools.at(-1)) {
      pools.pop()
      pool.sum += left.sum
      pool.size += left.size
    }
    pools.push(pool)
  }
  const fitted: number[] = []
  for (const { sum, size } of pools) for (let n = 0; n < size; n++) fitted.push(sum / size)
  return fitted
}
