import { plainNumeral } from '../tree/plain-numeral.ts'
import { plainSigns } from '../tree/signs.ts'

/** Prefixes of units with their powers of ten, the largest first. */
export const PREFIXES = Object.entries({ G: 9, M: 6, k: 3, '': 0, m: -3, µ: -6, n: -9, p: -12 })
/** Every way of writing one. */
export const PREFIX_POWERS: ReadonlyMap<string, number> = new Map([
  ...PREFIXES,
  ['u', -6],
  ['μ', -6],
  ['K', 3],
])

/** A value as it is printed on parts and in schematics, without its unit: 4,7k, 4k7, 100 n. NaN for any other. */
export function prefixedValue(text: string): number {
  const written = plainSigns(text)
    .trim()
    // A letter in the place of the decimal point.
    .replace(/^(\d+)([pnuμmkKMG])(\d+)$/, '$1.$3$2')
  const [, number = '', prefix = ''] = /^(.*?) *(\p{L}*)$/u.exec(written) ?? []
  const power = PREFIX_POWERS.get(prefix)
  const [digits, exponent = '0'] = plainNumeral(number)?.split(/e/i) ?? []
  // Read as one decimal number, 4,7n is the very double that 4.7e-9 is.
  return digits === undefined || power === undefined
    ? Number.NaN
    : Number(`${digits}e${Number(exponent) + power}`)
}
