import { plainNumeral } from './plain-numeral.ts'
import { partsOf, type Tree } from './tree.ts'

/**
 * What the one mark of `10,000` or `98.375` parts: thousands, or decimals. Whoever writes `2,5` means thousands by a point, so the
 * other numerals of the formula, the form or the table decide. Where they don't, what is asked for does, never the digits: labels
 * and balances have three decimals, so the mark is the decimal one. Only money, which has no third decimal, and whole numbers take
 * it for thousands.
 */
export const isDoubtful = (numeral: string) => /^-?[1-9]\d{0,2}[.,]\d{3}$/.test(numeral)

export const otherMark = (mark: string) => (mark === '.' ? ',' : '.')

/** The decimal mark that a numeral shows; none in "1.250". */
export function shownMark(numeral: string): string | undefined {
  const marks = numeral.match(/[.,]/g)
  if (!marks || isDoubtful(numeral) || plainNumeral(numeral) === null) return undefined
  const last = marks.at(-1)!
  return marks.length > 1 && marks[0] === last ? otherMark(last) : last
}

/** The one that they all show, unless they disagree. */
export function commonMark(marks: readonly (string | undefined)[]): string | undefined {
  const shown = new Set(marks.filter(Boolean))
  return shown.size === 1 ? [...shown][0] : undefined
}

/** How a numeral with two readings was read: with its mark between thousands, or as the decimal one. */
export interface Guess {
  written: string
  read: string
  isGrouped: boolean
  /** Other numerals have told. */
  isSettled?: boolean
}

export const guess = (written: string, isGrouped: boolean): Guess => ({
  written,
  read: written.replace(/[.,]/, isGrouped ? '' : '.'),
  isGrouped,
})

/**
 * Reads the doubtful numerals of one writer by one another, or else by what he wrote `beside` them. Where none of all shows the
 * decimal mark, `areWhole` tells of amounts that have no third decimal.
 */
export function settleNumerals(
  own: readonly string[],
  { areWhole = false, beside = [] as readonly string[] } = {},
): (written: string) => Guess {
  const markOf = (numeral: string) => (tellsNothing(numeral) ? undefined : shownMark(numeral))
  const numerals = own.some(markOf) ? own : [...own, ...beside]
  const doubtful = numerals.filter(isDoubtful).join('')
  const isMixed = doubtful.includes('.') && doubtful.includes(',')
  const decimal = commonMark(numerals.map(markOf)) ?? (isMixed ? ',' : undefined)
  return (written) => ({
    ...guess(written, decimal ? !written.includes(decimal) : areWhole),
    isSettled: decimal !== undefined,
  })
}

/**
 * A text with its doubtful numerals read by all that its writer has `written`, and what is to be told of them. Where thousands are
 * as likely as decimals, `tellsAll` has that told of each numeral that no other settles.
 */
export function settleText(
  text: string,
  written: readonly string[] = [text],
  { areWhole = false, tellsAll = false } = {},
) {
  let settle: ReturnType<typeof settleNumerals> | undefined
  const guesses: Guess[] = []
  const settled = text.replace(NUMERAL, (numeral) => {
    if (!isDoubtful(numeral)) return numeral
    settle ??= settleNumerals(text.match(NUMERAL)!, {
      areWhole,
      beside: written.flatMap((one) => one.match(NUMERAL) ?? []),
    })
    const guess = settle(numeral)
    guesses.push(guess)
    // Wherever a number may stand, a lone comma is decimal; in C(10,250) it isn't.
    return guess.isGrouped ? guess.read : numeral
  })
  return {
    text: settled,
    guesses: guesses.filter((guess) => isToTell(guess) || (tellsAll && !guess.isSettled)),
  }
}

/**
 * The fields of a form for measures, settled in the same way, and what to say of that. What still holds its example tells nothing
 * of who writes: this program writes decimal points. `counts` stand beside them, and have no decimals: 1.200 says as much as 1.200,0.
 */
export function settleFields<Fields extends Record<string, string>>(
  fields: Fields,
  examples: Readonly<Record<string, unknown>> = {},
  counts: readonly string[] = [],
): { fields: Fields; notes: string[] } {
  const own = Object.entries(fields).filter(([key, text]) => text !== examples[key])
  const whole = counts.filter(isDoubtful).map((text) => `${text}${text.includes('.') ? ',' : '.'}0`)
  const written = [...own.map(([, text]) => text), ...whole]
  const settled = own.map(([key, text]) => [key, settleText(text, written).text])
  return { fields: { ...fields, ...Object.fromEntries(settled) }, notes: numeralNotes(written) }
}

/** What to say of the numbers that one person has written. */
export const numeralNotes = (texts: readonly string[]): string[] =>
  guessTexts(texts.flatMap((text) => settleText(text, texts).guesses))

/** In x1 and 1 234.567 a numeral has begun before. */
export const NUMERAL = /(?<![\p{L}\d_.,]|\d[\s'’](?=\d{3}(?!\d)))[\d.,]*\d(?:e[-+]?\d+)?/giu

/** Reads the numbers of a formula by one another, or else by what was written beside it. */
export function settleNumbers(tree: Tree, beside: readonly string[] = []): Tree {
  const numbers = numbersIn(tree)
  if (!numbers.some(({ written }) => isDoubtful(written))) return tree
  const settle = settleNumerals(
    numbers.map(({ written }) => written),
    { beside },
  )
  for (const number of numbers) {
    const { read, isSettled } = settle(number.written)
    if (isSettled && isDoubtful(number.written)) number.digits = read
  }
  return tree
}

/** How the numbers of a formula were read, where that is to be told. */
export const guessesIn = (tree: Tree): Guess[] =>
  numbersIn(tree)
    .filter(({ written }) => isDoubtful(written))
    .map(({ written, digits }) => guess(written, !digits.includes('.')))
    .filter(isToTell)

/** From left to right, and in a loop: the tree of a sum is as deep as the sum is long. */
export function numbersIn(tree: Tree): (Tree & { kind: 'number' })[] {
  const found: (Tree & { kind: 'number' })[] = []
  const waiting = [tree]
  for (let part = waiting.pop(); part; part = waiting.pop()) {
    if (part.kind !== 'number') waiting.push(...partsOf(part).toReversed())
    else if (!part.isOwn) found.push(part)
  }
  return found
}

/** An amount of money, as text or LaTeX, without currency signs and marks between thousands. */
export function settleAmount(text: string): { text: string; guesses: Guess[] } {
  const guesses: Guess[] = []
  const settled = text
    .replace(/\\?[$€£¥]/g, '')
    .replace(/(?<!\d(?:[\s'’]|\\[,;: ])|[\d.,])[\d.,]+(?![\d.,e])/gi, (written) => {
      if (!isDoubtful(written)) return written
      guesses.push(guess(written, true))
      return guesses.at(-1)!.read
    })
  return { text: settled.replace(/^\s*([+−-])\s+/, '$1'), guesses }
}

/** In a field that takes only whole numbers, the one mark of `1.071` can only part thousands. */
export const wholeNumeral = (written: string) =>
  isDoubtful(written.trim()) ? written.replace(/[.,]/, '') : written

/**
 * Measures have three decimals, as 9.807, but by 1.500 many mean thousands; and 3.125 may have been copied from an answer. What was
 * thousands until the number that settled it was changed is no longer read as its writer has been told.
 */
export const isToTell = ({ written, isGrouped }: Guess): boolean =>
  isGrouped || written.endsWith('0') || toldAsThousands.has(written)

const toldAsThousands = new Set<string>()

/** What to say of the guesses in one text or form, where all are read by the same rule: one of each kind. */
export function guessTexts(guesses: readonly Guess[]): string[] {
  for (const { written, isGrouped } of guesses) if (isGrouped) toldAsThousands.add(written)
  return [true, false].flatMap((isGrouped) => {
    const first = guesses.find((guess) => guess.isGrouped === isGrouped)
    return first ? guessText(first) : []
  })
}

/** Says how it was read, and how to write the other reading. */
function guessText({ written, read, isGrouped }: Guess): string {
  const [taken, other] = isGrouped ? ['miles', 'decimales'] : ['decimales', 'miles']
  const decimals = written.endsWith('0') ? written.replace(/[.,]?0+$/, '') : `${written}0`
  const advice = isGrouped ? decimals : written.replace(/[.,]/, '')
  return `«${written}» se lee como ${Number(read)}, con separador de ${taken}. Si es de ${other}, escribe ${advice}.`
}

/** Whether a numeral ends as those that the program writes where a mark could be doubted: 12.2500. */
const tellsNothing = (numeral: string) => /\.\d{3,}0(?:e|$)/i.test(numeral)
