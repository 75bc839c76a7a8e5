import { splitTopLevel } from '../text/brackets.ts'
import { readLine } from './grammar.ts'
import { guessesIn, guessTexts, isDoubtful, NUMERAL, numbersIn } from './number-marks.ts'
import type { Tree } from './tree.ts'

/**
 * The numerals that one person has written into a form of numbers and formulas, by which readers settle those such as 1.500, and
 * what to say of that. `settled` are the fields with the thousands in plain digits, for readers that know nothing of the others.
 * What was `given` as a default or by an example tells nothing of who writes. `lists` part the entries of the fields that take
 * several.
 */
export function readTogether<Fields extends object>(
  fields: Fields,
  given: readonly object[],
  lists: Readonly<Record<string, (text: string) => string[]>> = {},
): { written: string[]; notes: string[]; settled: Fields } {
  const own = Object.entries(fields).filter(
    ([key, text]) =>
      typeof text === 'string' && text.trim() && given.every((record) => Object(record)[key] !== text),
  )
  const entriesOf = ([key, text]: [string, string]) =>
    readable(() => lists[key]?.(text) ?? splitTopLevel(text, '\n;'))
  const texts = own.flatMap(entriesOf)
  const read = <Found>(find: (tree: Tree) => Found[], written?: string[], from = texts) =>
    from.flatMap((text) =>
      readable(() => find(readLine(text, { names: isNumbered, keepsUnknown: true, written }))),
    )
  const written = read((tree) => numbersIn(tree).map(({ written }) => written))
  const thousandsIn = (tree: Tree) =>
    numbersIn(tree).filter((number) => isDoubtful(number.written) && !/\D/.test(number.digits))
  const settle = (entry: string) => {
    const thousands = read(thousandsIn, written, [entry])
    return entry.replace(NUMERAL, (text) => thousands.find(({ written }) => written === text)?.digits ?? text)
  }
  const settled = own.map((field) => [
    field[0],
    entriesOf(field).reduce((text, entry) => text.replace(entry, settle(entry)), field[1]),
  ])
  return {
    written,
    notes: guessTexts(read(guessesIn, written)),
    settled: { ...fields, ...Object.fromEntries(settled) },
  }
}

/**
 * A text whose parts are read alone, as the sides of an equation are, with its thousands in plain digits; and what to say of them.
 * `split` gives its parts where it is no line of the common grammar.
 */
export function settleParts(text: string, split?: (text: string) => string[]) {
  if (!/[.,]\d{3}/.test(text)) return { text, notes: [] }
  const { settled, notes } = readTogether({ text }, [], split && { text: split })
  return { text: settled.text, notes }
}

/** Whoever has x1 and x2 in his form knows them. */
const isNumbered = (word: string) => /^\p{L}\d+$/u.test(word)

/** Nothing of a text that has no reading: what is wrong with it is said by whoever computes it. */
function readable<Found>(read: () => Found[]): Found[] {
  try {
    return read()
  } catch {
    return []
  }
}
