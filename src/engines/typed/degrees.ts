import { plainSigns } from '../tree/signs.ts'

/**
 * The degrees of `40°30'`, `30d15m20s`, `12:30`, `-12 30`, or `40∠30` from the keypad; null for any other text. A mark
 * says what its number is: `15'` is a quarter of a degree. A number without one is of the next smaller unit.
 */
export function sexagesimalDegrees(text: string): number | null {
  const [, sign, written = ''] = /^([-+]?)\s*(.*)$/.exec(plainSigns(text).trim().replaceAll(',', '.'))!
  // 45'5 has the decimal mark of handwriting.
  const body = written.replace(/^(\d+)'(\d\d?)$/, '$1.$2')
  const pieces = [...body.matchAll(PIECE)]
  if (!body || pieces.map(([whole]) => whole).join('') !== body) return null
  let [degrees, last] = [0, -1]
  for (const [, digits, ...marks] of pieces) {
    const marked = marks.findIndex(Boolean)
    const place = marked < 0 ? last + 1 : [0, 2, 1][marked]!
    const value = Number(digits)
    if (place <= last || place > 2 || (place > 0 && pieces.length > 1 && value >= 60)) return null
    degrees += value / 60 ** place
    last = place
  }
  if (!Number.isFinite(degrees)) return null
  return sign === '-' ? 0 - degrees : degrees
}

/** Seconds are tried before minutes, because two minute marks make one. */
const PIECE = /(\d+(?:\.\d+)?)(?![\d.])\s*(?:([°d])|(["s]|'{2})|(['m])|[:∠])?\s*/gi
