import { convertTo } from '../domain/quantities/convert.ts'
import { evaluateQuantity } from '../domain/quantities/language/evaluate.ts'
import { unitsText } from '../domain/quantities/language/typed-text.ts'
import { readDegrees, readNumber } from '../engines/typed/numbers.ts'

/**
 * The value of `2/3`, `π/4` or `30 cm` in a field whose values are in `unit`; null when it is none. It brings the expression library, so that it is loaded when somebody writes such a text.
 */
export function readValue(text: string, unit: string): number | null {
  const number = unit === '°' ? readDegrees(text) : readNumber(text)
  if (number !== null) return number
  try {
    const { value } = convertTo(evaluateQuantity(unitsText(text)), unit)
    return Number.isFinite(value) ? value : null
  } catch {
    return null
  }
}
