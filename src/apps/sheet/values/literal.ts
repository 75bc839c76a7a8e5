import { parseUnit, type Unit } from '../../../domain/quantities/units/unit.ts'
import { readNumeral } from '../../../engines/typed/numerals.ts'
import { type Amount, makeMeasure } from './measure.ts'
import type { CellValue } from './value.ts'

/** What a text that is no formula stands for. `cellId` becomes the source of a typed uncertainty. */
export function parseCellLiteral(raw: string, cellId = 'MEDIDA'): CellValue {
  const text = raw.trim()
  if (!text) return null
  if (text[0] === "'") return text.slice(1)
  return readNumeral(text) ?? readBoolean(text) ?? readMeasure(text, cellId) ?? text
}

export function readBoolean(text: string): boolean | null {
  return /^(verdadero|true)$/i.test(text) ? true : /^(falso|false)$/i.test(text) ? false : null
}

/** Without its sign and its exponent. */
const DECIMAL = String.raw`(?:\d{1,3}(?:\.\d{3})+,\d+|\d+(?:,\d+|\.\d*)?|\.\d+)`
const NUMBER = String.raw`${DECIMAL}(?:[eE][-+]?\d+)?`
const PLUS_MINUS = String.raw`\s*(?:±|\+/?-)\s*`
/** 9,81 ± 0,02 m/s^2 */
const MEASURE = new RegExp(`^(?<value>[-+−]?${NUMBER})(?:${PLUS_MINUS}(?<u>${NUMBER}))?(?<unit>.*)$`)
/** (6.6260 ± 0.0020)e-34 J·s */
const BRACKETED_MEASURE = new RegExp(
  String.raw`^\((?<value>[-+−]?${DECIMAL})${PLUS_MINUS}(?<u>${DECIMAL})\)(?<power>[eE][-+]?\d+)?(?<unit>.*)$`,
)

function readMeasure(text: string, source: string): Amount | null {
  const parts = (MEASURE.exec(text) ?? BRACKETED_MEASURE.exec(text))?.groups
  if (!parts) return null
  const { value = '', u = '0', power = '', unit = '' } = parts
  const [number, uncertainty, read] = [readNumeral(value + power), readNumeral(u + power), readUnit(unit)]
  return number === null || uncertainty === null || !read
    ? null
    : makeMeasure(number, uncertainty, read, source)
}

function readUnit(text: string): Unit | null {
  // The reader of units takes numbers for factors: "1 000" would be 0, and "1 h 30 min" a squared time.
  const symbols = text.replace(/^\s+1\/|\^\s*(?:\([^)]*\)|[-+]?[\d.]+)/g, '').trim()
  if (/^[^\p{L}°º%‰′″℃℉∆]|[\s*·/(][\d.]/u.test(symbols) || (!symbols && text)) return null
  try {
    return parseUnit(text)
  } catch {
    return null
  }
}
