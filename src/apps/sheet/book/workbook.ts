import { addressOf, isInSheet, normalizeSheetName, type Place, placeOf } from '../language/address.ts'
import { type ReferenceTarget, sheetPrefix } from '../language/pieces.ts'
import { type Axis, rewriteReferences, shiftFormulaStructure } from '../language/references.ts'

/** What was typed, by address. Empty cells are absent. */
export type Cells = Record<string, string>

export interface SheetRecord {
  name: string
  cells: Cells
}

export interface Workbook {
  sheets: SheetRecord[]
  /** The index of the sheet that is shown. */
  active: number
}

export const emptyBook = (): Workbook => ({ sheets: [{ name: 'Hoja1', cells: {} }], active: 0 })

/** The last column and the last row that hold anything; −1 in an empty sheet. */
export function usedCorner(cells: Cells): Place {
  const corner = { c: -1, r: -1 }
  for (const address in cells) {
    const place = placeOf(address)
    if (!place || !cells[address]) continue
    corner.c = Math.max(corner.c, place.c)
    corner.r = Math.max(corner.r, place.r)
  }
  return corner
}

/**
 * The sheets after `count` rows or columns were inserted at `at` in one of them, or with a negative count deleted.
 * Null when an insertion would push cells over the edge.
 */
export function shiftBookStructure(
  sheets: readonly SheetRecord[],
  index: number,
  axis: Axis,
  at: number,
  count: number,
): SheetRecord[] | null {
  const moved: Cells = {}
  for (const [address, raw] of Object.entries(sheets[index]!.cells)) {
    const place = placeOf(address)!
    if (place[axis] >= at) {
      place[axis] += count
      if (place[axis] < at) continue
    }
    if (!isInSheet(place.c, place.r)) return null
    moved[addressOf(place.c, place.r)] = raw
  }
  const isChanged = names(sheets[index]!)
  return sheets.map(({ name, cells }, i) => {
    const refersToSheet = (prefix: string | null) => (prefix === null ? i === index : isChanged(prefix))
    const shift = (raw: string) => shiftFormulaStructure(raw, axis, at, count, refersToSheet)
    return { name, cells: mapCells(i === index ? moved : cells, shift) }
  })
}

/** The formulas that name the sheet follow it. */
export function renameSheetInBook(
  sheets: readonly SheetRecord[],
  index: number,
  newName: string,
): SheetRecord[] {
  const isRenamed = names(sheets[index]!)
  const rename = ({ sheet }: ReferenceTarget, _prefix: string, typed: string) =>
    sheet !== null && isRenamed(sheet) ? sheetPrefix(newName) + typed : null
  return sheets.map(({ name, cells }, i) => ({
    name: i === index ? newName : name,
    cells: mapCells(cells, (raw) => rewriteReferences(raw, rename)),
  }))
}

/** "Hoja3", or for another base "Datos" and then "Datos (2)". */
export function uniqueSheetName(sheets: readonly SheetRecord[], base = 'Hoja'): string {
  const isNumbered = base === 'Hoja'
  for (let n = isNumbered ? sheets.length + 1 : 1; ; n++) {
    const name = isNumbered ? base + n : n === 1 ? base : `${base} (${n})`
    if (findSheet(sheets, name) < 0) return name
  }
}

/** The index of the sheet of that name, or −1. */
export const findSheet = (sheets: readonly SheetRecord[], name: string) =>
  sheets.findLastIndex((sheet) => names(sheet)(name))

const names = (sheet: SheetRecord) => (name: string) =>
  normalizeSheetName(name) === normalizeSheetName(sheet.name)

const mapCells = (cells: Cells, change: (raw: string) => string): Cells =>
  Object.fromEntries(Object.entries(cells).map(([address, raw]) => [address, change(raw)]))
