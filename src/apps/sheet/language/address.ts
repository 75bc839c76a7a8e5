export const COLUMNS = 26
export const ROWS = 1000

/** A cell's column and row, counted from 0. */
export interface Place {
  c: number
  r: number
}

/** A block of cells with both corners in it; c1 ≤ c2 and r1 ≤ r2. */
export interface Rectangle {
  c1: number
  r1: number
  c2: number
  r2: number
}

export const isInSheet = (c: number, r: number) => c >= 0 && c < COLUMNS && r >= 0 && r < ROWS

export const withinSheet = ({ c, r }: Place): Place => ({
  c: Math.min(Math.max(c, 0), COLUMNS - 1),
  r: Math.min(Math.max(r, 0), ROWS - 1),
})

/** "A" to "Z", then "AA": formulas can name columns that no sheet has. */
export function columnName(c: number): string {
  return (c < 26 ? '' : columnName(Math.floor(c / 26) - 1)) + String.fromCharCode(65 + (c % 26))
}

export function columnIndex(letters: string): number {
  let number = 0
  for (const letter of letters.toUpperCase()) number = number * 26 + letter.charCodeAt(0) - 64
  return number - 1
}

export const addressOf = (c: number, r: number) => columnName(c) + (r + 1)

/** Where "B3" is; null for what is not the address of a cell. */
export function placeOf(address: string): Place | null {
  const c = address.charCodeAt(0) - 65
  let row = 0
  for (let at = 1; at < address.length; at++) {
    const digit = address.charCodeAt(at) - 48
    row = row * 10 + digit
    if (digit < 0 || digit > 9 || row === 0) return null
  }
  return isInSheet(c, row - 1) ? { c, r: row - 1 } : null
}

export const rectangleBetween = (a: Place, b: Place): Rectangle => ({
  c1: Math.min(a.c, b.c),
  r1: Math.min(a.r, b.r),
  c2: Math.max(a.c, b.c),
  r2: Math.max(a.r, b.r),
})

/**
 * The column or the row with this number, as far as the sheet is used, for a formula in the cell `at`. In the formula's own
 * line it is the part before it, where totals stand below or beside their data.
 */
export function lineReference(
  { c, r }: { c: number; r?: undefined } | { c?: undefined; r: number },
  at: Place,
  used: Place,
) {
  const [own, last] = c === undefined ? [r === at.r ? at.c : -1, used.c] : [c === at.c ? at.r : -1, used.r]
  if (c !== undefined && own < 0) return `${columnName(c)}:${columnName(c)}`
  const ends = own < 0 ? [0, Math.max(0, last)] : own > 0 ? [0, own - 1] : [1, Math.max(1, last)]
  return ends.map((end) => (c === undefined ? addressOf(end, r) : addressOf(c, end))).join(':')
}

export const holds = ({ c1, r1, c2, r2 }: Rectangle, { c, r }: Place) =>
  c >= c1 && c <= c2 && r >= r1 && r <= r2

/** The places of a block, row by row. */
export function* placesIn({ c1, r1, c2, r2 }: Rectangle): Generator<Place> {
  for (let r = r1; r <= r2; r++) for (let c = c1; c <= c2; c++) yield { c, r }
}

/** Sheet names are compared in this form. */
export const normalizeSheetName = (name: string) => name.trim().toLowerCase()
