import { readTypedMeasure } from '../../../domain/quantities/typed-measure.ts'
import { readDatum } from '../../../domain/tables/datum.ts'
import { type Amount, makeMeasure } from './measure.ts'
import type { CellValue } from './value.ts'

/** What a text that is no formula stands for. `cellId` becomes the source of a typed uncertainty. */
export function parseCellLiteral(raw: string, cellId = 'MEDIDA'): CellValue {
  const text = raw.trim()
  if (!text) return null
  if (text[0] === "'") return text.slice(1)
  return readDatum(text) ?? readBoolean(text) ?? readMeasure(text, cellId) ?? text
}

export function readBoolean(text: string): boolean | null {
  return /^(verdadero|true)$/i.test(text) ? true : /^(falso|false)$/i.test(text) ? false : null
}

function readMeasure(text: string, source: string): Amount | null {
  const typed = readTypedMeasure(text)
  return typed && makeMeasure(typed.value, typed.uncertainty, typed.unit, source)
}
