import { FormulaError } from '../tree/formula-error.ts'
import { writeText } from '../tree/write-text.ts'
import type { DefinedNames } from './defined-names.ts'
import { dialectOf } from './engine-text.ts'
import { readLatex } from './read-latex.ts'

/**
 * For each comma of a formula whether it is a decimal one: with a point in its place the formula reads the same. Both are
 * drawn differently, and the formula may still be unfinished.
 */
export function decimalCommas(latex: string, own?: DefinedNames): boolean[] {
  const places = [...latex.matchAll(COMMA)].map(({ index }) => index)
  const doubtful = places.filter((at) => BETWEEN_DIGITS.test(latex.slice(at - 1, at + 2)))
  if (!doubtful.length) return places.map(() => false)
  const dialect = { ...dialectOf(latex, own), isDraft: true }
  const read = (points: readonly number[]) => {
    const pointed = [...latex]
    for (const at of points) pointed[at] = '.'
    try {
      return writeText(readLatex(pointed.join('').replaceAll('\\placeholder{}', '{}'), dialect))
    } catch (error) {
      if (error instanceof FormulaError) return undefined
      throw error
    }
  }
  const meaning = read([])
  const isDecimal = (points: readonly number[]) => meaning !== undefined && read(points) === meaning
  if (isDecimal(doubtful)) return places.map((at) => doubtful.includes(at))
  if (doubtful.length > MOST_TRIED) return places.map(() => false)
  return places.map((at) => doubtful.includes(at) && isDecimal([at]))
}

/** A typed formula to be shown: no blank follows a decimal comma, and words between formulas are set as words. */
export function shownFormula(latex: string, own?: DefinedNames): string {
  const areDecimal = decimalCommas(latex, own)
  const tight = latex.replace(COMMA, () => (areDecimal.shift() ? '{,}' : ','))
  return COMMAND.test(tight)
    ? tight
        .replace(COMMAND, '\\text{$1}\\,')
        .replace(SAID, '\\text{ $1}')
        .replace(/(\\text\{[^{}]*)\}\\,/g, '$1 }')
    : tight
}

/** The field writes the word in one pair of braces, and spelt out in two. */
const COMMAND = /^(?:\\(?:operatorname|mathrm)\{)*(\p{L}{4,})\}*\\,/u
/** integral de x² entre 0 y 1; after an equation, y joins the next one. */
const SAID =
  /\\,(del?|segunda|tercera|en|entre|desde|hasta|para|con|cuando|respecto|\p{L}{4,}|(?<=(?:=|entre|desde).*)[ya])(?=\\,|$)/gu

/** None of them is part of a command, nor in its own braces already. */
const COMMA = /(?<!\\|\{),/g
const BETWEEN_DIGITS = /^\d,\d$/
const MOST_TRIED = 20
