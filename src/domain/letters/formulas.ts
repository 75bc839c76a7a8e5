import { FORMULAS } from './books.ts'

type Letters = ReadonlySet<string>

/** Formulas of books, by the names and products in them. A product is written as its neighbours, B·t for vB·t. */
export class Formulas {
  /** The letters of each formula that has such a piece */
  private readonly places = new Map<string, Letters[]>()
  private readonly whole = new Set<string>()

  constructor(lines: readonly string[]) {
    for (const line of lines) {
      const words = wordsIn(line)
      const letters = new Set(words.flat().flatMap((name) => [...lettersOf(name)]))
      this.whole.add(keyOf(words))
      for (const piece of new Set(words.flatMap(piecesOf))) {
        const places = this.places.get(piece)
        if (places) places.push(letters)
        else this.places.set(piece, [letters])
      }
    }
  }

  /** Whether a formula has just these words, each with these names. */
  has(words: readonly (readonly string[])[]): boolean {
    return this.whole.has(keyOf(words))
  }

  /** How many of their letters a line shares with the formula that has this piece and is most like it: from 0 to 1. */
  likeness(piece: string, letters: Letters): number | undefined {
    const places = this.places.get(piece)
    return places && Math.max(...places.map((others) => shared(letters, others)))
  }
}

const keyOf = (words: readonly (readonly string[])[]) =>
  [...new Set(words.map((names) => names.join('·')))].sort().join(' ')

function shared(letters: Letters, others: Letters): number {
  let count = 0
  for (const letter of letters) if (others.has(letter)) count++
  return count / (letters.size + (others.size - count) / 2)
}

/** The names of each word of a formula: F_Rd and v_(max)t have two. An index is one letter, or stands in brackets. */
export const wordsIn = (formula: string): string[][] =>
  [...lettersIn(formula).matchAll(WORD)].map(([word]) =>
    [...word.matchAll(NAME)].map(([, letter = '', long = '', index = '']) => letter + long + index),
  )

/** A formula without functions and their angles. */
export const lettersIn = (formula: string) => withoutSigns(formula).replace(FUNCTION, ' ')

/** A line with the letters that it derives, in place of dv/dt, d²y/dx² and y′. */
export const withoutSigns = (line: string) => line.replace(QUOTIENT, ' $1 $2 ').replaceAll("'", ' ¦ ')
/** Also as a field draws it; but di/do are distances. */
const QUOTIENT =
  /(?<!\p{L})d(?:[²³⁴]|\^ *\{?\d\}?)? *(\p{L}(?:[\p{L}\d]|_(?:\([^)]*\)|\p{L}))*)[ }]*[/{]+ *d(?!o)(\p{L})(?!\p{L})(?:[²³⁴]|\^ *\{?\d\}?)?/gu
/** A function, with its angle */
const FUNCTION = /(?<!\p{L})(?:(?:arc)?(?:sen|cos|tan|tg)[ (]*(?:[α-ω](?!\p{L}))?|ln|log|sqrt|det)(?!\p{L})/gu
const WORD = /\p{L}(?:[\p{L}\d]|_(?:\([^)]*\)|\p{L}))*/gu
const NAME = /(Δ?\p{L}\d*)(?:_(?:\(([^)]*)\)|(\p{L})))?/gu

/** What tells how letters are meant: the names with an index, and what is multiplied. */
export const piecesOf = (names: readonly string[]): string[] => [
  // VR3 is a name as VR1 is.
  ...names.map((name) => withoutDifference(name).replace(/[2-9]/g, '1')).filter(isIndexed),
  ...names.slice(1).map((name, at) => `${lettersOf(names[at]!).at(-1)}·${name[0]}`),
]

export const lettersOf = (word: string) => word.replace(/\d/g, '')
export const withoutDifference = (name: string) => name.replace(/^Δ(?=.)/, '')
/** Whether a name is more than a letter with its number. */
export const isIndexed = (name: string) => !/^\p{L}\d*$/u.test(name)

let known: Formulas | undefined
/** The formulas that the program knows. */
export const knownFormulas = () =>
  (known ??= new Formulas(FORMULAS.split('\n').filter((line) => line && !line.startsWith('#'))))
