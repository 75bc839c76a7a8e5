import { type Guess, isDoubtful } from '../../engines/typed/doubtful-numerals.ts'

/** Which of "." and "," is the decimal mark, and which parts thousands, as the numerals of one text tell together. */

export const otherMark = (mark: string) => (mark === '.' ? ',' : '.')

/** The decimal mark that a numeral shows; none in "1.250". */
export function shownMark(numeral: string): string | undefined {
  const [, groups, decimal] = /^[1-9]\d{0,2}(?:([.,])\d{3})+(?!\1)([.,])\d+$/.exec(numeral) ?? []
  if (groups) return decimal
  const [, twice] = /^[1-9]\d{0,2}(?:([.,])\d{3})(?:\1\d{3})+$/.exec(numeral) ?? []
  if (twice) return otherMark(twice)
  return isDoubtful(numeral) ? undefined : /^\d*([.,])\d+$/.exec(numeral)?.[1]
}

/** The one that they all show, unless they disagree. */
export function commonMark(marks: readonly (string | undefined)[]): string | undefined {
  const shown = new Set(marks.filter(Boolean))
  return shown.size === 1 ? [...shown][0] : undefined
}

/**
 * Reads a typed numeral like "1.500" or "2.125" by the others of its text. A zero at its end, which nobody writes as a third
 * decimal, makes it thousands, and with it those that no other numeral settles. What is not sure is to be told.
 */
export function settleTyped(numerals: readonly string[]): (numeral: string) => Guess & { isSure: boolean } {
  const open = numerals.filter(isDoubtful)
  const shown = commonMark(numerals.map(shownMark)) ?? (new Set(open.map(markIn)).size > 1 ? ',' : undefined)
  const endsInZero = (numeral: string) => numeral.endsWith('0') && !(shown === ',' && markIn(numeral) === ',')
  const areThousands = open.some(endsInZero)
  return (written) => {
    const isOther = shown !== undefined && shown !== markIn(written)
    const isGrouped = isOther || endsInZero(written) || (areThousands && shown === undefined)
    const read = written.replace(/[.,]/, isGrouped ? '' : '.')
    return { written, read, isGrouped, isSure: isOther || (shown !== undefined && !areThousands) }
  }
}

const markIn = (numeral: string) => /[.,]/.exec(numeral)![0]
