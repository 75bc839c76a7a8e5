import { dialectOf } from '../../engines/text/engine-text.ts'
import { shownFormula } from '../../engines/text/shown-formula.ts'
import { drawLine } from '../../engines/text/text-to-latex.ts'
import { FormulaError } from '../../engines/tree/formula-error.ts'
import { readLine } from '../../engines/tree/grammar.ts'
import { type Operation, partsOf, type Tree } from '../../engines/tree/tree.ts'
import { renderLatex } from '../../shell/ui/latex.ts'

/** What was typed into a field, under the field's label. */
export type Typed = readonly [label: string, text: string, ...more: unknown[]]

/** Draws those formulas as they were read that somebody could mean otherwise, and gives them. */
export function drawQuestion<Given extends Typed>(element: HTMLElement, typed: readonly Given[]): Given[] {
  const doubtful = typed.filter(([, text]) => isDoubtful(text))
  const formulas = doubtful.map(([label, text]) => {
    const name = label.endsWith('=')
      ? `${drawLine(label.slice(0, -1)).latex}=`
      : label && `\\text{${label.replace(/[%#&_$]/g, '\\$&')}: }`
    return name + shownFormula(drawLine(text).latex)
  })
  if (formulas.length) renderLatex(element, formulas.join(',\\quad '))
  return doubtful
}

/** Whether a formula could be read in two ways: 1/2x, x^2y, x^1/2, e^-2x, √ab, sen 2x. */
export function isDoubtful(text: string): boolean {
  try {
    return reachesFar(readLine(text, { ...dialectOf(text), isDraft: true }))
  } catch (error) {
    if (error instanceof FormulaError) return false
    throw error
  }
}

/** Whether one does not see where an exponent, a denominator, a root or a function without brackets ends. */
function reachesFar(tree: Tree): boolean {
  if (partsOf(tree).some(reachesFar)) return true
  const [first, second] = partsOf(tree)
  if (isBare(tree)) return isJoined(first, '', '/', '^')
  if (isJoined(tree, '√')) return isJoined(first, '', '^')
  if (isJoined(tree, '^')) return isJoined(second, '', '/')
  if (isJoined(tree, '/')) return isJoined(second, '') || isBare(first)
  const before = isJoined(first, '', '*') ? first.parts[1] : first
  const isTight = (tree: Operation) => !tree.isApart && second?.kind === 'name' && isJoined(before, '^', '√')
  return isJoined(tree, '') && (isJoined(before, '/') || isTight(tree))
}

/** Whether a part is one of these operations, without brackets around it; a minus before it changes nothing. */
const isJoined = (tree: Tree | undefined, ...signs: string[]): tree is Operation =>
  tree?.kind === 'operation' &&
  (tree.sign === '-' && tree.parts.length === 1
    ? isJoined(tree.parts[0], ...signs)
    : signs.includes(tree.sign))

const isBare = (tree: Tree | undefined) => tree?.kind === 'call' && tree.isBare === true
