import { readLine } from './grammar.ts'
import { guessesIn, guessTexts, numbersIn } from './number-marks.ts'
import type { Tree } from './tree.ts'

/**
 * The numerals that one person has written into a form of numbers and formulas, by which readers settle those such as 1.500, and
 * what to say of that. What was `given` as a default or by an example tells nothing of who writes. `lists` part the entries of
 * the fields that take several.
 */
export function readTogether(
  fields: Readonly<Record<string, string>>,
  given: readonly Readonly<Record<string, unknown>>[],
  lists: Readonly<Record<string, (text: string) => string[]>> = {},
): { written: string[]; notes: string[] } {
  const texts = Object.entries(fields)
    .filter(([key, text]) => text.trim() && given.every((record) => record[key] !== text))
    .flatMap(([key, text]) => readable(() => lists[key]?.(text) ?? text.split(/[\n;]/)))
  const read = <Found>(find: (tree: Tree) => Found[], written?: string[]) =>
    texts.flatMap((text) => readable(() => find(readLine(text, { keepsUnknown: true, written }))))
  const written = read((tree) => numbersIn(tree).map(({ written }) => written))
  return { written, notes: guessTexts(read(guessesIn, written)) }
}

/** Nothing of a text that has no reading: what is wrong with it is said by whoever computes it. */
function readable<Found>(read: () => Found[]): Found[] {
  try {
    return read()
  } catch {
    return []
  }
}
