import type { readNumber } from '../../engines/typed/numbers.ts'
import { readNumeral } from '../../engines/typed/numerals.ts'

/**
 * Whether an app shows the very number that somebody has written, with its digits: then his own text stays, and 2/3 does not
 * become 0.666667.
 */
export function isSameNumber(written: string, shown: string): boolean {
  const value = readNumeral(shown)
  const own = readNumeral(written) ?? read?.(written)
  if (value === null || typeof own !== 'number') return false
  const digits = shown.replace(/e.*|^[−-]?[0.,]*|[.,]/gi, '').length
  return Number(own.toPrecision(Math.min(17, Math.max(6, digits)))) === value
}

/** To be called while a text is written: what reads formulas brings the expression library, which not every app needs. */
export function prepareToRead(text: string): void {
  if (read || readNumeral(text) !== null || !/\d/.test(text)) return
  import('../../engines/typed/numbers.ts').then((numbers) => {
    read = numbers.readNumber
  })
}

let read: typeof readNumber | undefined
