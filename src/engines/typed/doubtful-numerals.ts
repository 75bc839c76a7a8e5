/** Numerals such as `10,000` or `98.375`, whose one mark may part thousands or decimals. */

/** How a numeral with two readings was read: with its mark between thousands, or as the decimal one. */
export interface Guess {
  written: string
  read: string
  isGrouped: boolean
}

export const isDoubtful = (numeral: string) => /^-?[1-9]\d{0,2}[.,]\d{3}$/.test(numeral)

/**
 * The likelier reading of an amount, if it has two: the mark groups when a zero ends it, which nobody writes as a
 * third decimal. Whoever uses a guess shows `guessText`.
 */
export function guessAmount(written: string): Guess | undefined {
  if (!isDoubtful(written)) return undefined
  const isGrouped = written.endsWith('0')
  return { written, read: written.replace(/[.,]/, isGrouped ? '' : '.'), isGrouped }
}

/** A text or LaTeX without currency signs, and with a guess for each amount that has two readings. */
export function settleAmount(
  text: string,
  guess: (numeral: string) => Guess | undefined = guessAmount,
): { text: string; guesses: Guess[] } {
  const guesses: Guess[] = []
  const settled = text
    .replace(/\\?[$€£¥]/g, '')
    .replace(/(?<!\d(?:[\s'’]|\\[,;: ])|[\d.,])[\d.,]+(?![\d.,e])/gi, (written) => {
      const found = guess(written)
      if (found) guesses.push(found)
      return found?.read ?? written
    })
  return { text: settled.replace(/^\s*([+−-])\s+/, '$1'), guesses }
}

/** What to say of the guesses in one text or form, where all are read by the same rule: one of each kind. */
export const guessTexts = (guesses: readonly Guess[]): string[] =>
  [true, false].flatMap((isGrouped) => {
    const first = guesses.find((guess) => guess.isGrouped === isGrouped)
    return first ? guessText(first) : []
  })

/** What to say of measured quantities, where 5.844 g is nothing unusual: only 12.000 is told to be read as thousands. */
export const groupedAmounts = (text: string): string[] =>
  settleAmount(text).guesses.flatMap((guess) => (guess.isGrouped ? guessText(guess) : []))

/** For readers to whom a lone mark is the decimal one: what to say of a numeral that has another reading. */
export const decimalDoubt = (written: string) =>
  isDoubtful(written) ? guessText({ written, read: written.replace(',', '.'), isGrouped: false }) : undefined

/** The same for the numerals of a formula that most would write to mean thousands: `1.500`, but not `9.807`. */
export const thousandsDoubts = (formula: string): string[] =>
  [...formula.matchAll(/(?<![\d.,])[\d.,]+(?![\d.,e])/gi)].flatMap(([numeral]) =>
    guessAmount(numeral)?.isGrouped ? decimalDoubt(numeral)! : [],
  )

/** In a field that takes only whole numbers, the one mark of `1.071` can only part thousands. */
export const wholeNumeral = (written: string) =>
  isDoubtful(written.trim()) ? written.replace(/[.,]/, '') : written

/** Says how it was read, and how to write the other reading. */
export function guessText({ written, read, isGrouped }: Guess): string {
  const [taken, other, advice] = isGrouped
    ? ['miles', 'decimales', written.replace(/[.,]?0+$/, '')]
    : ['decimales', 'miles', written.replace(/[.,]/, '')]
  return `«${written}» se lee como ${read}, con separador de ${taken}. Si es de ${other}, escribe ${advice}.`
}
