import { isConditionalNode, isFunctionNode, type MathNode } from 'mathjs'
import { isEntire } from '../../../engines/numeric/formula/entire.ts'
import { type Formula, readFormula } from '../../../engines/numeric/formula.ts'
import { findSharedZeros } from '../../../engines/numeric/jets/shared-zeros.ts'
import { compileJet, type Jet } from '../../../engines/numeric/jets.ts'
import { mathNumber } from '../../../engines/numeric/library.ts'
import { calleeOf } from '../../../engines/numeric/tree-checks.ts'
import { asOneQuotient } from './one-quotient.ts'
import { estimateRadius } from './radius.ts'

export interface TaylorFunction {
  formula: Formula
  /** With the gaps filled that can be: sin(x)/x is 1 at 0. */
  f(x: number): number
  jet(x: number, order: number): Jet
  isEntire: boolean
  /** It is made of pieces, as |x| is: its series can converge where it no longer follows it. */
  hasPieces: boolean
  /** It is 0/0 somewhere, where its series goes on. */
  hasGaps: boolean
}

/** A function with its series at a centre. */
export interface TaylorModel extends TaylorFunction {
  a: number
  /** c₀ … c₄₈; not finite from the first derivative that is missing. */
  c: number[]
  /** +∞, or NaN when there is no estimate. */
  R: number
}

/** Throws the sentence that says why the text is no function with derivatives. */
export function readFunction(text: string): TaylorFunction {
  const formula = readFormula(text)
  if (!formula.ok) throw new Error(formula.error)
  const { tree, fn } = formula
  const [above, below] = asOneQuotient(tree)
  // Sums of many fractions multiply out into something huge.
  const isSmall = tree.filter(() => true).length < 60
  const hasGaps = isSmall && findSharedZeros(compileJet(above, 'x'), compileJet(below, 'x')).length > 0
  const jet = compileJet(hasGaps ? new mathNumber.OperatorNode('/', 'divide', [above, below]) : tree, 'x')
  const f = (x: number) => {
    const value = fn(x)
    return Number.isNaN(value) ? jet(x, 0)[0]! : value
  }
  return {
    formula,
    f,
    jet,
    hasGaps,
    isEntire: isEntire(tree),
    hasPieces: tree.filter(makesPieces).length > 0,
  }
}

/** Throws when the function seems to have no real values at all. */
export function expandAt(fn: TaylorFunction, a: number): TaylorModel {
  const isSmoothAt = (x: number) => fn.jet(x, 2).every(Number.isFinite)
  if (![a, 0.3, 1.3].some(isSmoothAt) && !Number.isFinite(fn.f(a))) {
    throw new Error('La expresión no da números reales.')
  }
  const c = fn.jet(a, 48)
  const R = fn.isEntire ? Infinity : estimateRadius(c)
  // Fifty coefficients do not see the pole of eˣ + 1/(x − 30): an infinite radius also needs a reason in the formula.
  const isCredible = R < Infinity || fn.isEntire || fn.hasGaps || fn.hasPieces
  return { ...fn, a, c, R: isCredible ? R : Number.NaN }
}

export const hasPolynomial = ({ c }: TaylorModel, degree: number) =>
  c.slice(0, degree + 1).every(Number.isFinite)

const WITH_PIECES = new Set(['abs', 'sign', 'floor', 'ceil', 'mod', 'max', 'min'])
const makesPieces = (node: MathNode) =>
  isConditionalNode(node) || (isFunctionNode(node) && WITH_PIECES.has(calleeOf(node)))
