/*
 * Edits the two lists that the regression uses as x and y, in place. A point's index is first
 * translated into a row by `completeRows`, since rows without a full pair are not drawn. Changes
 * to the data also clear `state.example`.
 */
import { completeRows } from '../../../domain/statistics/lists.ts'
import { MAX_ROWS, setListCell, trimList } from '../data/lists.ts'
import type { StatsState } from '../state.ts'
import type { RegressionExample } from './examples.ts'

/** What the regression tab does to its two lists. A point's index counts only the rows that hold a pair. */

export function movePoint(state: StatsState, index: number, x: number, y: number): void {
  const row = completeRows(listsOf(state))[index]
  if (row !== undefined) writeRow(state, row, x, y)
}

export function addPoint(state: StatsState, x: number, y: number): void {
  // The row after the longer list: lengths of 5 and 3 give row 5, so no existing value is
  // overwritten.
  const row = Math.max(...listsOf(state).map((list) => list.length))
  if (row < MAX_ROWS) writeRow(state, row, x, y)
}

export function removePoint(state: StatsState, index: number): void {
  const lists = listsOf(state)
  const row = completeRows(lists)[index]
  if (row === undefined) return
  // If one list serves as both x and y, the set keeps the row from being cut out twice.
  for (const list of new Set(lists)) {
    list.splice(row, 1)
    trimList(list)
  }
  state.example = false
}

export function loadRegressionExample(state: StatsState, { m, g, x, y }: RegressionExample): void {
  const { reg, lists, titles } = state
  // With one list in both roles, the y values would replace the x values.
  if (reg.x === reg.y) Object.assign(reg, { x: 'L1', y: 'L2' })
  Object.assign(lists, { [reg.x]: [...x], [reg.y]: [...y] })
  Object.assign(titles, { [reg.x]: 'x', [reg.y]: 'y' })
  Object.assign(reg, { compare: false, model: m, degree: g ?? reg.degree })
  state.example = false
}

const listsOf = ({ lists, reg }: StatsState) => [lists[reg.x], lists[reg.y]] as const

function writeRow(state: StatsState, row: number, x: number, y: number) {
  const [xs, ys] = listsOf(state)
  setListCell(ys, row, y)
  setListCell(xs, row, x)
  state.example = false
}
