/** Identities are computed in x and y. Books write them in α and β, or in a and b. */

/** Greek letters, and Latin ones that stand alone and mean nothing else: e and i are numbers, and A1 is another letter than A. */
const LETTER = /(?:[α-ορ-ωϕ]|(?<!\p{L})[a-df-hj-zA-WZ](?!\p{L}|\s*\())(?![\d₀-₉_])/gu

export interface Letters {
  /** The text with x and y in the place of its letters. */
  read(text: string): string
  /** The letter that stands for x or y. */
  nameOf(variable: string): string
  /** A formula in x and y, in the letters and degrees that were typed. */
  show(latex: string): string
}

/** The letters of the texts that belong together, in the order in which they appear. Those beyond two stay as they are. */
export function lettersOf(...texts: string[]): Letters {
  const found = new Set(texts.join(' ').match(LETTER))
  const free = ['x', 'y'].filter((variable) => !found.delete(variable))
  const variables = new Map([...found].slice(0, free.length).map((letter, i) => [letter, free[i]!]))
  const letters = new Map([...variables].map(([letter, variable]) => [variable, letter]))
  const nameOf = (variable: string) => letters.get(variable) ?? variable
  return {
    nameOf,
    read: (text) =>
      text.replace(LETTER, (letter) => (variables.has(letter) ? ` ${variables.get(letter)} ` : letter)),
    show: (latex) =>
      latex
        .replace(/(?<![\\a-zA-Z])[xy](?![a-zA-Z])/g, nameOf)
        .replace(/(\d+) \\cdot \\frac\{\\pi\}\{180\}/g, '$1^{\\circ}'),
  }
}
