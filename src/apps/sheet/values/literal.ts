/*
 * Reads the text of a cell by trying one reader after another; the first that does not answer null
 * decides, and the trimmed text itself is the last resort.
 */
import { checkDivisors } from '../../../domain/quantities/language/typed-text.ts'
import { readTypedMeasure } from '../../../domain/quantities/typed-measure.ts'
import { readDatum } from '../../../domain/tables/datum.ts'
import { type Amount, makeMeasure } from './measure.ts'
import { type CellValue, type SheetError, sheetError } from './value.ts'

/** What a text that is no formula stands for. `cellId` becomes the source of a typed uncertainty. */
export function parseCellLiteral(raw: string, cellId = 'MEDIDA'): CellValue {
  const text = raw.trim()
  if (!text) return null
  if (text[0] === "'") return text.slice(1)
  // The chain needs `??` rather than `||`: «falso» reads as false, a valid value that `||` would
  // drop and pass on to the next reader.
  return readDatum(text) ?? readBoolean(text) ?? readMeasure(text, cellId) ?? text
}

export function readBoolean(text: string): boolean | null {
  return /^(verdadero|true)$/i.test(text) ? true : /^(falso|false)$/i.test(text) ? false : null
}

function readMeasure(text: string, source: string): Amount | SheetError | null {
  const typed = readTypedMeasure(text)
  if (!typed) return null
  try {
    checkDivisors(text)
  } catch (question) {
    return sheetError('#DIM!', (question as Error).message)
  }
  return makeMeasure(typed.value, typed.uncertainty, typed.unit, source)
}
