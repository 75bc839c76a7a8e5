import { type Formula, type ReadingOptions, readFormula } from '../../../engines/numeric/formula.ts'
import { functionGiven } from '../../../engines/text/defined-names.ts'
import { listItems } from '../../../engines/text/items.ts'
import { anglesIn, askDegrees, looksLikeDegrees, lostDegreesIn } from '../../../engines/tree/lost-degrees.ts'
import { withGreekSigns } from '../../../engines/tree/names.ts'
import { readTogether } from '../../../engines/tree/one-writer.ts'
import { readNumber } from '../../../engines/typed/numbers.ts'

/** A typed function in the given variables. Throws the sentence to show, after `prefix`. */
export function readIn(text: string, variables: string[], prefix = '', options?: ReadingOptions): Formula {
  const formula = readFormula(text, variables, options)
  if (!formula.ok) throw new Error(prefix + formula.error)
  const lost = lostDegreesIn(text)
  if (lost) throw new Error(askDegrees(lost))
  return formula
}

/** Asks whether a 90 has lost its ° where its letter is an angle in one of the formulas, as x is in sen x. */
export function checkAngles(formulas: Formula[], letters: string[], numbers: string[]) {
  const angles = formulas.flatMap(({ casText }) => anglesIn(casText))
  const doubtful = numbers.find((text, k) => angles.includes(letters[k]!) && looksLikeDegrees(text))
  if (doubtful) throw new Error(askDegrees(doubtful.trim()))
}

/** The same for a function that is drawn: there its variables are x, y and z. */
export function readDrawn(text: string, variables: string[], prefix = ''): Formula {
  const formula = readIn(text, variables, prefix)
  const axes = Object.fromEntries(variables.map((name, k) => [name, 'xyz'[k]!]))
  return { ...formula, graphText: formula.graphTextWith(axes) }
}

/** In which order the numbers of points are meant, where it is not that of x, y and z. */
export const orderNotes = (variables: string[]): string[] =>
  variables[0] === 'x' ? [] : [`Los puntos van en el orden (${variables.join(', ')}).`]

/** Like `readIn`, for a caller that has its own words for the letters that are left over. */
export function readOrName(
  text: string,
  variables: string[],
  prefix: string,
  stray: (names: string) => string,
) {
  const formula = readIn(text, variables, prefix, { parameters: 'free' })
  if (formula.params.length) throw new Error(stray(formula.params.map(withGreekSigns).join(', ')))
  return formula
}

/** x and y, and z when one of the texts uses it; or the two or three letters that stand there instead: those of V(r, h) = πr²h. */
export function variablesOf(...texts: string[]): string[] {
  const space = ['x', 'y', 'z']
  const own = functionGiven(texts[0]!)?.params ?? [...new Set(texts.flatMap(lettersIn))]
  const areOwn = own.every((letter) => /^[a-z]$/i.test(letter) && !space.includes(letter))
  if (areOwn && (own.length === 2 || own.length === 3)) return own
  const usesZ = (text: string) => {
    const formula = readFormula(text, space, { parameters: 'free' })
    return formula.ok && formula.uses.includes('z')
  }
  return texts.some(usesZ) ? space : ['x', 'y']
}

/** In the order in which they stand there. */
function lettersIn(text: string): string[] {
  const formula = readFormula(text, [], { parameters: 'free' })
  const names = (formula.ok && formula.casText.match(/[A-Za-z]\w*/g)) || []
  return names.filter((name) => formula.ok && formula.params.includes(name))
}

/** The letters of some functions, parted by semicolons, in their order; x and y where they name none. */
export function lettersOf(texts: string): string[] {
  const letters = texts.split(';').flatMap((text) => {
    const formula = readFormula(text, [], { parameters: 'free' })
    return formula.ok ? formula.params : []
  })
  return letters.length ? [...new Set(letters)].sort() : ['x', 'y']
}

/** The entries of a list, in parentheses or not. */
export function splitList(text: string): string[] {
  const entries = listItems(text)
  return entries.length > 1 ? entries : [text.trim()]
}

/** The texts of a form, with numbers such as 1.500 read by one another, and what to say of that. Its defaults tell nothing. */
export const readForm = <Form extends object>(form: Form, defaults: object) =>
  readTogether(form, [defaults], Object.fromEntries(LISTS.map((key) => [key, splitList])))

const LISTS = ['point', 'dir', 'delta', 'box', 'rect', 'disk', 'tri']

/** Null unless the text holds exactly so many numbers, such as `1, pi/2`. */
export function parseNumberList(text: string, count: number): number[] | null {
  const numbers = splitList(text).map((entry) => readNumber(entry))
  return numbers.length === count && numbers.every((entry) => entry !== null) ? numbers : null
}

/** The numbers of a list for the algebra engine, which keeps π and fractions exact. */
export const exactNumbers = (text: string) => splitList(text).map((entry) => readIn(entry, []).casText)

export type Range = [from: number, to: number]

/** Where solutions are looked for: in the typed box, or within `reach`, and farther only while there are none. */
export const boxesFor = (typed: string, vars: string[], reach: number): Range[][] =>
  typed.trim()
    ? [readBox(typed, vars).slice(0, vars.length)]
    : [reach, 10 * reach, 100 * reach].map((end) => vars.map((): Range => [-end, end]))

/**
 * The ranges of x and y, and of z, which reaches as far as both when it is left out. Where f has no z, -2,5,2,5,-1,1 may be
 * four numbers with decimal commas.
 */
export function readBox(text: string, variables: string[]): [Range, Range, Range] {
  const mayHaveSix = variables.length > 2 || /;|, |\d\.\d/.test(text)
  const ends = parseNumberList(text, 4) ?? (mayHaveSix ? parseNumberList(text, 6) : null) ?? []
  const [x0 = 0, x1 = 0, y0 = 0, y1 = 0, z0 = Math.min(x0, y0), z1 = Math.max(x1, y1)] = ends
  if (!(x1 > x0 && y1 > y0 && z1 > z0)) {
    const hint = splitList(text).length > 4 ? ' Con comas decimales, separa los números con «;».' : ''
    throw new Error(`La caja es «xmin, xmax, ymin, ymax».${hint}`)
  }
  return [
    [x0, x1],
    [y0, y1],
    [z0, z1],
  ]
}
