import { type Guess, guess, isDoubtful } from '../../engines/typed/doubtful-numerals.ts'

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
 * Reads a typed numeral like "1.500" by the others of its text: beside 2,5 its point parts thousands. Where none of them shows
 * the decimal mark, `areWhole` tells of amounts that have no third decimal. What is not sure is to be told.
 */
export function settleTyped(
  numerals: readonly string[],
  { areWhole = false } = {},
): (numeral: string) => Guess & { isSure: boolean } {
  const shown = commonMark(numerals.map(shownMark))
  const isMixed = new Set(numerals.filter(isDoubtful).map(markIn)).size > 1
  const decimal = shown ?? (isMixed ? ',' : undefined)
  return (written) => {
    const isOther = decimal !== undefined && decimal !== markIn(written)
    const isSure = isOther || (shown !== undefined && !written.endsWith('0'))
    return { ...guess(written, isOther || (areWhole && !decimal)), isSure }
  }
}

const markIn = (numeral: string) => /[.,]/.exec(numeral)![0]
