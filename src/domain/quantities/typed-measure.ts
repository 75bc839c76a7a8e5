import { groupsWith } from '../../engines/tree/plain-numeral.ts'
import { readNumeral } from '../../engines/typed/numerals.ts'
import { parseUnit, type Unit } from './units/unit.ts'

/** A number with its unit, its uncertainty, or both, as it is written in a table of measurements. */
export interface TypedMeasure {
  value: number
  uncertainty: number
  unit: Unit
}

/** `9,81 ± 0,02 m/s^2`, `70 kg`, `(6.6260 ± 0.0020)e-34 J·s`; null for any other text. */
export function readTypedMeasure(text: string): TypedMeasure | null {
  const parts = (MEASURE.exec(text) ?? BRACKETED_MEASURE.exec(text))?.groups
  if (!parts) return null
  const { value: digits = '', u = '0', power = '', unit: symbols = '' } = parts
  const [value, uncertainty, unit] = [readNumeral(digits + power), readNumeral(u + power), readUnit(symbols)]
  return value === null || uncertainty === null || !unit ? null : { value, uncertainty, unit }
}

/** Without its sign and its exponent. */
const DECIMAL = String.raw`(?:${groupsWith(' ')}(?:[.,]\d+)?|${groupsWith('.')},\d+|\d+(?:,\d+|\.\d*)?|\.\d+)`
const NUMBER = String.raw`${DECIMAL}(?:[eE][-+]?\d+)?`
const PLUS_MINUS = String.raw`\s*(?:±|\+/?-)\s*`
const MEASURE = new RegExp(`^(?<value>[-+−]?${NUMBER})(?:${PLUS_MINUS}(?<u>${NUMBER}))?(?<unit>.*)$`)
const BRACKETED_MEASURE = new RegExp(
  String.raw`^\((?<value>[-+−]?${DECIMAL})${PLUS_MINUS}(?<u>${DECIMAL})\)(?<power>[eE][-+]?\d+)?(?<unit>.*)$`,
)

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
