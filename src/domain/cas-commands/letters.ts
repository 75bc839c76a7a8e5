import { readLine } from '../../engines/tree/grammar.ts'
import { partsOf, type Tree } from '../../engines/tree/tree.ts'
import { casDialect } from './dialect.ts'

/** The letters of a formula that stand for no value, each once: of a·x² + 3 they are a and x. `defined` have theirs. */
export function lettersIn(tree: Tree, defined: readonly string[] = []): string[] {
  const letters =
    tree.kind === 'name' ? [tree.name] : partsOf(tree).flatMap((part) => lettersIn(part, defined))
  return [...new Set(letters)].filter((letter) => !defined.includes(letter) && !VALUES.has(letter))
}

/**
 * The letter of n² = 16, whatever it holds; '' unless there is just one. Among several the algebra engine chooses: it knows
 * which have a value.
 */
export function onlyLetter(...formulas: string[]): string {
  const letters = new Set(
    formulas.flatMap((formula) => lettersIn(readLine(formula, casDialect([], formula)))),
  )
  return letters.size === 1 ? [...letters][0]! : ''
}

/** The x of a function that nobody has named, by its letters alone. */
export const likeliestLetter = (letters: readonly string[]): string =>
  [...'xyztuvwrsn'].find((letter) => letters.includes(letter)) ?? letters[0] ?? 'x'

const VALUES = new Set('pi e i Infinity nan zoo True False ans'.split(' '))
