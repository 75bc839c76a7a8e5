/**
 * Numerals such as `10,000` or `98.375`, whose one mark may part thousands or decimals. What the field asks for decides,
 * never the digits: labels and balances have three decimals, so the mark is the decimal one. Only money, which has no third
 * decimal, and whole numbers take it for thousands.
 */

/** How a numeral with two readings was read: with its mark between thousands, or as the decimal one. */
export interface Guess {
  written: string
  read: string
  isGrouped: boolean
}

export const isDoubtful = (numeral: string) => /^-?[1-9]\d{0,2}[.,]\d{3}$/.test(numeral)

export const guess = (written: string, isGrouped: boolean): Guess => ({
  written,
  read: written.replace(/[.,]/, isGrouped ? '' : '.'),
  isGrouped,
})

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

/** What to say of the guesses in one text or form, where all are read by the same rule: one of each kind. */
export const guessTexts = (guesses: readonly Guess[]): string[] =>
  [true, false].flatMap((isGrouped) => {
    const first = guesses.find((guess) => guess.isGrouped === isGrouped)
    return first ? guessText(first) : []
  })

/** What to say of a formula or a measure, where a lone mark is the decimal one, but many mean thousands: `1.500`, not `9.807`. */
export const thousandsDoubts = (text: string): string[] =>
  [...text.matchAll(/(?<![\d.,])[\d.,]+(?![\d.,e])/gi)].flatMap(([numeral]) =>
    isDoubtful(numeral) && numeral.endsWith('0') ? guessText(guess(numeral, false)) : [],
  )

/** In a field that takes only whole numbers, the one mark of `1.071` can only part thousands. */
export const wholeNumeral = (written: string) =>
  isDoubtful(written.trim()) ? written.replace(/[.,]/, '') : written

/** Says how it was read, and how to write the other reading. */
function guessText({ written, read, isGrouped }: Guess): string {
  const [taken, other] = isGrouped ? ['miles', 'decimales'] : ['decimales', 'miles']
  const decimals = written.endsWith('0') ? written.replace(/[.,]?0+$/, '') : `${written}0`
  const advice = isGrouped ? decimals : written.replace(/[.,]/, '')
  return `«${written}» se lee como ${Number(read)}, con separador de ${taken}. Si es de ${other}, escribe ${advice}.`
}
