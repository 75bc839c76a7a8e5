import { addressOf, isInSheet, normalizeSheetName, type Place, placeOf } from '../language/address.ts'
import { type ReferenceTarget, sheetPrefix } from '../language/pieces.ts'
import { type Axis, rewriteReferences, shiftFormulaStructure } from '../language/references.ts'
import type { Analysis } from './analysis.ts'

/** What was typed, by address. Empty cells are absent. */
export type Cells = Record<string, string>

export interface SheetRecord {
  name: string
  cells: Cells
  analysis?: Analysis
}

export interface Workbook {
  sheets: SheetRecord[]
  /** The index of the sheet that is shown. */
  active: number
}

export const emptyBook = (): Workbook => ({ sheets: [{ name: 'Hoja1', cells: {} }], active: 0 })

/** What is shown of a sheet whose columns have other places now; `columnNow` gives null for one that is gone. */
export function followColumns(
  analysis: Analysis | undefined,
  columnNow: (column: number) => number | null,
): Analysis | undefined {
  if (!analysis) return undefined
  const followed = Object.entries(analysis).map(([name, chosen]) => [
    name,
    Array.isArray(chosen) ? [...new Set(chosen.flatMap((column) => columnNow(column) ?? []))] : chosen,
  ])
  return Object.fromEntries(followed)
}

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
  const shifted = (line: number) => (line < at ? line : line + count < at ? null : line + count)
  const moved: Cells = {}
  for (const [address, raw] of Object.entries(sheets[index]!.cells)) {
    const place = placeOf(address)!
    const line = shifted(place[axis])
    if (line === null) continue
    place[axis] = line
    if (!isInSheet(place.c, place.r)) return null
    moved[addressOf(place.c, place.r)] = raw
  }
  const isChanged = names(sheets[index]!)
  return sheets.map((sheet, i) => {
    const refersToSheet = (prefix: string | null) => (prefix === null ? i === index : isChanged(prefix))
    const shift = (raw: string) => shiftFormulaStructure(raw, axis, at, count, refersToSheet)
    if (i !== index) return { ...sheet, cells: mapCells(sheet.cells, shift) }
    const analysis = axis === 'c' ? followColumns(sheet.analysis, shifted) : sheet.analysis
    return { name: sheet.name, cells: mapCells(moved, shift), analysis }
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
  return sheets.map((sheet, i) => ({
    ...sheet,
    name: i === index ? newName : sheet.name,
    cells: mapCells(sheet.cells, (raw) => rewriteReferences(raw, rename)),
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
