import { plainSigns } from './signs.ts'

/**
 * One written number in plain digits, for readers that need more than a double: `1.234,50` is "1234.50", `10 000`
 * "10000" and `−2,5×10⁻³` "-2.5e-3". A lone comma or point is the decimal mark. Null for any other text.
 */
export function plainNumeral(text: string): string | null {
  if (PLAIN.test(text)) return text
  const [, sign, mantissa, exponent = '', raised, power] = WRITTEN.exec(plainSigns(text).trim()) ?? []
  if (sign === undefined) return null
  const digits = mantissa === undefined ? '1' : withoutGroups(mantissa).replace(',', '.')
  const numeral = `${sign}${digits}${exponent || (raised || power ? `e${raised ?? power}` : '')}`
  return PLAIN.test(numeral) ? numeral : null
}

/** The source of a pattern for digits in groups of three, parted by any of these marks. */
export const groupsWith = (marks: string) => String.raw`[1-9]\d{0,2}(?:[${marks}]\d{3})+`

/** A text whose numbers have no such marks between their thousands: by default blanks and apostrophes, which are never decimal. */
export const joinThousands = (text: string, marks = String.raw`\s'’`) =>
  text.replace(new RegExp(String.raw`(?<![\d.,])${groupsWith(marks)}(?!\d)`, 'g'), (digits) =>
    digits.replace(/\D/g, ''),
  )

/** 1250, 1.250 and 1 250 have no decimals where a comma would be the decimal mark. */
export const isGroupedWhole = (numeral: string) => WHOLE.test(numeral)
const WHOLE = new RegExp(String.raw`^(?:\d+|${groupsWith('. ')})$`)

const PLAIN = /^[-+]?(?:\d+\.?\d*|\.\d+)(?:[eE][-+]?\d+)?$/
/** Its sign, its digits with their marks, and its power of ten; 10⁻³ alone has no digits of its own. */
const WRITTEN =
  /^([-+]?) *(?:([\d.,](?:[\d.,'’ ]*[\d.,])?)(?:([eE][-+]?\d+)| *[*xX] *10 *\^ *\(?([-+]?\d+) *\)?)?|10 *\^ *\(?([-+]?\d+) *\)?)$/

/** Groups of three digits, and the decimal part. */
const GROUPED = /^[1-9]\d{0,2}([ '’.,])\d{3}(?:\1\d{3})*((?!\1)[.,]\d*)?$/

/** Digits without those marks between thousands that cannot be decimal ones: not those of 1.250. */
export function withoutGroups(digits: string): string {
  const [, mark = '', decimals] = GROUPED.exec(digits) ?? []
  const parts = mark ? digits.split(mark) : []
  const groups = decimals !== undefined || parts.length > 2 || !'.,'.includes(mark)
  return groups ? parts.join('') : digits
}
