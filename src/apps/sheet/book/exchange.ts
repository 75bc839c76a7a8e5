import { guardText, unguardText, writeDelimitedText } from '../../../domain/tables/delimited-text.ts'
import { plainNumeral } from '../../../engines/tree/plain-numeral.ts'
import { addressOf, type Rectangle } from '../language/address.ts'
import { writeWithCommas } from '../language/parser.ts'
import { isFormula } from '../language/pieces.ts'
import { formatCellValue, toText } from '../values/format.ts'
import { parseCellLiteral } from '../values/literal.ts'
import { isMeasure } from '../values/measure.ts'
import { isSheetError } from '../values/value.ts'
import type { SheetResults } from './evaluate.ts'
import { readFormula } from './formula.ts'
import { type Cells, usedCorner } from './workbook.ts'

/** A sheet as text for other programs, and their texts as cells. */

/** A sheet with what its cells compute. */
export interface ComputedSheet {
  name: string
  cells: Cells
  values: SheetResults
}

/** The file that an office spreadsheet in Spanish opens as it is. */
export function writeCsv(sheet: ComputedSheet): string {
  const rows = tableOf(usedBlock(sheet.cells), (address) => valueText(sheet, address, true))
  return writeDelimitedText(rows, { delim: ';', decimalComma: true })
}

/** For the clipboard; without a block, all that is in use. */
export function writeValues(
  sheet: ComputedSheet,
  decimalComma: boolean,
  block = usedBlock(sheet.cells),
): string {
  const rows = tableOf(block, (address) => valueText(sheet, address, decimalComma))
  return writeDelimitedText(rows, { decimalComma })
}

export function writeFormulas({ cells }: ComputedSheet, decimalComma: boolean): string {
  const textAt = (address: string) => {
    const raw = cells[address] ?? ''
    const formula = decimalComma && isFormula(raw) && readFormula(raw)
    if (!formula || isSheetError(formula)) return plainNumeral(raw) ?? raw
    return `=${writeWithCommas(formula.tokens)}`
  }
  return writeDelimitedText(tableOf(usedBlock(cells), textAt), { decimalComma })
}

/** What a field of a pasted or imported table is as a cell's text. */
export function cellText(field: string): string {
  // The apostrophe stays where the sheet needs it too: before what would be a formula or a number.
  const bare = unguardText(field)
  return bare !== field && !isFormula(bare) && parseCellLiteral(bare) === bare ? bare : field
}

function usedBlock(cells: Cells): Rectangle {
  const { c, r } = usedCorner(cells)
  return { c1: 0, r1: 0, c2: c, r2: r }
}

function tableOf({ c1, r1, c2, r2 }: Rectangle, text: (address: string) => string): string[][] {
  return Array.from({ length: r2 - r1 + 1 }, (_, i) =>
    Array.from({ length: c2 - c1 + 1 }, (_, j) => text(addressOf(c1 + j, r1 + i))),
  )
}

/** What was typed keeps all its digits. */
function valueText({ cells, values }: ComputedSheet, address: string, decimalComma: boolean): string {
  const { value = null, formula = false } = values.get(address) ?? {}
  const typed = formula ? null : cells[address]?.trim()
  if (typeof value === 'string') return typed?.startsWith("'") ? typed : guardText(value)
  if (typeof value === 'number') return formula ? toText(value) : String(value)
  return isMeasure(value) && typed ? typed : formatCellValue(value, { sig: 15, decimalComma })
}
