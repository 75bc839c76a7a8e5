/*
 * Moves a block of cells within a sheet or to another one, and rewrites the references in the book
 * to follow it. The raw texts are moved first, in copies of the cells; then the formulas are
 * reread, each with the sheet that it came from in mind. For a range that moves only in part, the
 * filled cells before and after the move decide its new text.
 */
import {
  addressOf,
  holds,
  type Place,
  placeOf,
  placesIn,
  type Rectangle,
  ROWS,
  rectangleBetween,
  withinSheet,
} from '../language/address.ts'
import { type ReferenceTarget, sheetPrefix } from '../language/pieces.ts'
import { rewriteReferences, writeReference } from '../language/references.ts'
import { type Cells, findSheet, followColumns, type SheetRecord } from './workbook.ts'

/** A block of a sheet, which is told by its index. */
export interface Area extends Rectangle {
  sheet: number
}

/** The sheets after a block was moved. All formulas go on reading the cells that they read before. */
export function moveBlock(sheets: readonly SheetRecord[], from: Area, to: Place & { sheet: number }) {
  const by: Place = { c: to.c - from.c1, r: to.r - from.r1 }
  const landed: Area = { ...shift(from, by), sheet: to.sheet }
  const before = sheets[from.sheet]!.cells
  const contents: Cells[] = sheets.map(({ cells }) => ({ ...cells }))
  // The whole block is cleared before anything is set down: where both places overlap, clearing
  // later would delete cells that have just landed.
  for (const { c, r } of placesIn(from)) delete contents[from.sheet]![addressOf(c, r)]
  for (const { c, r } of placesIn(from)) {
    // Read from `before`, as the block is already gone from `contents`. An empty cell of the block
    // empties the one it lands on.
    const [raw, address] = [before[addressOf(c, r)], addressOf(c + by.c, r + by.r)]
    if (raw) contents[to.sheet]![address] = raw
    else delete contents[to.sheet]![address]
  }

  const follow = follower(before, contents, from, landed, by)
  // An analysis follows a column only if no filled cell of it stays outside the block.
  const hasStayed = (column: number) =>
    filledPlaces(before).some((place) => place.c === column && !holds(from, place))
  const columnNow = (column: number) =>
    column < from.c1 || column > from.c2 || hasStayed(column)
      ? column
      : from.sheet === to.sheet
        ? column + by.c
        : null
  return sheets.map((record, sheet): SheetRecord => {
    const rewritten = Object.entries(contents[sheet]!).map(([address, raw]) => {
      // A reference without a sheet name in a formula that landed still means the sheet it left.
      // Moved alone from sheet 0 to 1, a formula with A1 gets the name of sheet 0 before it; if A1
      // moves along, it needs none.
      const home = sheet === to.sheet && holds(landed, placeOf(address)!) ? from.sheet : sheet
      const reread = (target: ReferenceTarget, prefix: string, typed: string) => {
        const read = target.sheet === null ? home : findSheet(sheets, target.sheet)
        const now = read === from.sheet ? follow(target) : null
        const reads = now ? to.sheet : read
        if (target.sheet !== null && reads === read) return prefix + (now ?? typed)
        return (reads === sheet ? '' : sheetPrefix(sheets[reads]!.name)) + (now ?? typed)
      }
      return [address, rewriteReferences(raw, reread)]
    })
    const analysis = sheet === from.sheet ? followColumns(record.analysis, columnNow) : record.analysis
    return { name: record.name, cells: Object.fromEntries(rewritten), analysis }
  })
}

/** Gives the new text of a reference into the sheet that the block left, or null where that stays as it is. */
function follower(before: Cells, contents: readonly Cells[], from: Area, landed: Area, by: Place) {
  const [filled, left, reached] = [before, contents[from.sheet]!, contents[landed.sheet]!].map(filledPlaces)
  const isSameSheet = from.sheet === landed.sheet
  // What the block overwrites is lost, so no range has to go on holding it.
  const isCovered = (place: Place) => isSameSheet && holds(landed, place) && !holds(from, place)
  return ({ kind, a, b }: ReferenceTarget): string | null => {
    const isColumns = kind === 'cols'
    const area = rectangleBetween(a, isColumns ? { c: b.c, r: ROWS - 1 } : b)
    const shifted = shift(area, isColumns ? { c: by.c, r: 0 } : by)
    // Only empty cells of a range can have left the sheet.
    const write = ({ c1, r1, c2, r2 }: Rectangle) => {
      const [first, last] = [withinSheet({ c: c1, r: r1 }), withinSheet({ c: c2, r: r2 })]
      // The corners keep the order in which they were typed, as in B3:A1.
      const [ac, bc] = a.c <= b.c ? [first.c, last.c] : [last.c, first.c]
      const [ar, br] = a.r <= b.r ? [first.r, last.r] : [last.r, first.r]
      return writeReference(kind, { ...a, c: ac, r: ar }, { ...b, c: bc, r: br })
    }
    if (holds(from, { c: area.c1, r: area.r1 }) && holds(from, { c: area.c2, r: area.r2 }))
      return write(shifted)
    if (kind === 'ref') return null

    // Only a part of the range moves. It becomes the range that holds the same cells as before and no others, if there is one.
    const read = filled!.filter((place) => holds(area, place) && !isCovered(place))
    const moved = read.filter((place) => holds(from, place))
    if (!moved.length) return null
    const wanted = read.map((place) =>
      holds(from, place) ? { c: place.c + by.c, r: place.r + by.r } : place,
    )
    // The wanted cells are among the filled ones after the move, so an equal count means that no
    // others lie in the block.
    const holdsThem = (block: Rectangle, places: readonly Place[]) =>
      wanted.every((place) => holds(block, place)) &&
      places.filter((place) => holds(block, place)).length === wanted.length
    if (isSameSheet && holdsThem(area, left!)) return null
    if (moved.length === read.length && holdsThem(shifted, reached!)) return write(shifted)
    // The block must cut straight across the range: over its full width when moving up or down,
    // over its full height when moving sideways.
    const isAlong = by.r
      ? !by.c && from.c1 <= area.c1 && from.c2 >= area.c2
      : from.r1 <= area.r1 && from.r2 >= area.r2
    if (!isSameSheet || !isAlong) return null
    // What stays of the range, together with what has moved.
    const [first, last] = by.r ? (['r1', 'r2'] as const) : (['c1', 'c2'] as const)
    const stays = { ...area }
    if (from[first] <= area[first]) stays[first] = from[last] + 1
    else if (from[last] >= area[last]) stays[last] = from[first] - 1
    const step = by.r || by.c
    // With A1:A5 filled and A4:A5 moved to A7, rows 0 to 2 stay and 3 to 4 become 6 to 7, which
    // gives A1:A8. If A6 were filled, six cells would stand there instead of five, and the text
    // would stay.
    const joined = {
      ...area,
      [first]: Math.min(stays[first], Math.max(area[first], from[first]) + step),
      [last]: Math.max(stays[last], Math.min(area[last], from[last]) + step),
    }
    return holdsThem(joined, left!) ? write(joined) : null
  }
}

const filledPlaces = (cells: Cells) => Object.keys(cells).map((address) => placeOf(address)!)

const shift = ({ c1, r1, c2, r2 }: Rectangle, { c, r }: Place): Rectangle => ({
  c1: c1 + c,
  r1: r1 + r,
  c2: c2 + c,
  r2: r2 + r,
})
