import type { DefinedNames } from '../text/defined-names.ts'
import { dialectOf } from '../text/engine-text.ts'
import { readLatex } from '../text/read-latex.ts'
import { writeNumber } from '../text/write-number.ts'
import { guessesIn, guessTexts } from '../tree/number-marks.ts'
import { partsOf, type Tree } from '../tree/tree.ts'
import { writeText } from '../tree/write-text.ts'
import { readNumber } from './numbers.ts'

/** What is told of a formula, typed or in LaTeX, that its writer may have meant in another way. */

/** What was taken for its percentages: of 34,5 + 21%, "21% de 34.5 = 7.245". */
export const percentagesTaken = (formula: string, own?: DefinedNames): string[] =>
  formula.includes('%') ? told(formula, own, takenIn) : []

/** How its numerals such as 1.500 were read. */
export const numeralsRead = (formula: string, own?: DefinedNames): string[] =>
  /[.,]\}?\d{3}/.test(formula) ? told(formula, own, (tree) => guessTexts(guessesIn(tree))) : []

function told(formula: string, own: DefinedNames | undefined, tell: (tree: Tree) => string[]) {
  try {
    return tell(readLatex(formula, dialectOf(formula, own)))
  } catch {
    // What is wrong with it is said by whoever computes it.
    return []
  }
}

function takenIn(tree: Tree): string[] {
  const taken = partsOf(tree).flatMap(takenIn)
  if (tree.kind !== 'operation' || !tree.isPercentage) return taken
  const [value, factor] = tree.parts as [Tree, Tree]
  const percentage = writeText(partsOf(partsOf(factor)[0]!)[1]!)
  const whole = writeText(value)
  const [amount, of] = [`(${percentage})*(${whole})`, whole].map((text) => readNumber(text))
  const text = `${percentage} de`
  if (typeof amount !== 'number' || typeof of !== 'number')
    return [...taken, `${text} ${whole.replaceAll('*', '·')}`]
  return [...taken, `${text} ${writeNumber(of).text} = ${writeNumber(amount).text}`]
}
