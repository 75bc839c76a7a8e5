import {
  addressOf,
  isInSheet,
  type Place,
  placesIn,
  type Rectangle,
  withinSheet,
} from '../language/address.ts'
import { shiftFormula } from '../language/references.ts'
import { shortestText } from '../values/format.ts'
import { parseCellLiteral } from '../values/literal.ts'
import type { Cells } from './workbook.ts'

/** New texts by address; the empty text clears its cell. */
export type ChangeSet = Record<string, string>

/** The block with its corner at another place; what would lie past the edge is left out. */
export function copyBlock(cells: Cells, from: Rectangle, column: number, row: number): ChangeSet {
  const [right, down] = [column - from.c1, row - from.r1]
  const changes: ChangeSet = {}
  for (const { c, r } of placesIn(from)) {
    if (!isInSheet(c + right, r + down)) continue
    changes[addressOf(c + right, r + down)] = shiftFormula(cells[addressOf(c, r)] ?? '', down, right)
  }
  return changes
}

/** The block copied to between two cells, as often as it fits there, and where its copies end. */
export function fillBlock(cells: Cells, from: Rectangle, first: Place, last: Place) {
  const [width, height] = [from.c2 - from.c1 + 1, from.r2 - from.r1 + 1]
  const corner = {
    c: (last.c - first.c + 1) % width ? first.c + width - 1 : last.c,
    r: (last.r - first.r + 1) % height ? first.r + height - 1 : last.r,
  }
  const changes: ChangeSet = {}
  for (let r = first.r; r <= corner.r; r += height)
    for (let c = first.c; c <= corner.c; c += width) Object.assign(changes, copyBlock(cells, from, c, r))
  return { changes, corner: withinSheet(corner) }
}

export const clearBlock = (block: Rectangle): ChangeSet =>
  Object.fromEntries([...placesIn(block)].map(({ c, r }) => [addressOf(c, r), '']))

/** The block's first row, copied to all its others. */
export function fillDown(cells: Cells, block: Rectangle): ChangeSet {
  const changes: ChangeSet = {}
  for (let r = block.r1 + 1; r <= block.r2; r++) {
    Object.assign(changes, copyBlock(cells, { ...block, r2: block.r1 }, block.c1, r))
  }
  return changes
}

/** Each column that begins with two typed numbers goes on by their difference; the others are filled down. */
export function fillSeries(cells: Cells, { c1, r1, c2, r2 }: Rectangle): ChangeSet {
  const changes: ChangeSet = {}
  for (let c = c1; c <= c2; c++) {
    const [first, second] = [r1, r1 + 1].map((r) => parseCellLiteral(cells[addressOf(c, r)] ?? ''))
    if (typeof first !== 'number' || typeof second !== 'number') {
      Object.assign(changes, fillDown(cells, { c1: c, r1, c2: c, r2 }))
      continue
    }
    for (let r = r1 + 2; r <= r2; r++) {
      const term = first + (second - first) * (r - r1)
      // −0.3, −0.2, … passes through 0, not through 8e-17.
      changes[addressOf(c, r)] = Math.abs(term) < 1e-12 * Math.abs(first) ? '0' : shortestText(term, 12)
    }
  }
  return changes
}

/** A table of texts with its corner at a place, and how many of its texts lie past the edge. */
export function placeGrid(table: readonly (readonly string[])[], column = 0, row = 0) {
  const changes: ChangeSet = {}
  let leftOut = 0
  for (const [i, fields] of table.entries()) {
    for (const [j, field] of fields.entries()) {
      if (isInSheet(column + j, row + i)) changes[addressOf(column + j, row + i)] = field.trim()
      else if (field.trim()) leftOut++
    }
  }
  return { changes, leftOut }
}
