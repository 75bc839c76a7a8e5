import { wholeNumeral } from '../../engines/tree/number-marks.ts'
import { readNumeral } from '../../engines/typed/numerals.ts'

/**
 * A number as lists and tables hold it: `7,5`, `45 %`, `3/4`, `7'5` from a class list, and money, `1.250 €`. Null for any
 * other text, also for a date such as 12/05.
 */
export function readDatum(text: string): number | null {
  const value = readNumeral(text)
  if (value === null) return readNumeral(text.replace(HANDWRITTEN, '$1.$2')) ?? readMoney(text)
  return text.includes('/') && isDayAndMonth(text) ? null : value
}

export const isMoney = (text: string) => MONEY.test(text.trim())

/** Two numbers with a slash, one of which begins with a zero as no number does. */
export const isDayAndMonth = (text: string) => /^\s*(?:0\d\/\d\d?|\d\d?\/0\d)\s*$/.test(text)

const HANDWRITTEN = /^(\s*\d+)['’´](\d\d?\s*)$/

const CURRENCY = String.raw`\p{Lu}{0,3}\p{Sc}|S/\.?|(?:EUR|USD|GBP|CHF|MXN|ARS|CLP|COP|PEN|UYU|euros?|dólares|pesos|soles)(?!\p{L})`
const DIGITS = String.raw`\d(?:[\d.,'’\s]*\d)?`
const MONEY = new RegExp(
  String.raw`^([-+−–]?)\s*(?:(${CURRENCY})\s*([-+−–]?)\s*(${DIGITS})|(${DIGITS})\s*(${CURRENCY}))$`,
  'u',
)

/** Money has two decimals, so that a mark before three digits parts thousands; only beside € a comma does not. */
function readMoney(text: string): number | null {
  const [, sign, before, inner = '', first, last, after] = MONEY.exec(text.trim()) ?? []
  const digits = first ?? last
  if (digits === undefined || (sign && inner)) return null
  const isDecimal = /€|EUR|euro/.test((before ?? after)!) && digits.includes(',')
  return readNumeral(sign + inner + (isDecimal ? digits : wholeNumeral(digits)))
}
