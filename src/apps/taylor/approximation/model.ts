import { isConditionalNode, isFunctionNode, type MathNode } from 'mathjs'
import { type Formula, readFormula } from '../../../engines/numeric/formula.ts'
import { compileJet, type Jet } from '../../../engines/numeric/jets.ts'
import { calleeOf } from '../../../engines/numeric/tree-checks.ts'
import { estimateRadius, isEntire } from './radius.ts'

export interface TaylorFunction {
  formula: Formula
  /** With the gaps filled that can be: sin(x)/x is 1 at 0. */
  f(x: number): number
  jet(x: number, order: number): Jet
  isEntire: boolean
  /** It is made of pieces, as |x| is: its series can converge where it no longer follows it. */
  hasPieces: boolean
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
  const jet = compileJet(tree, 'x')
  const f = (x: number) => {
    const value = fn(x)
    return Number.isNaN(value) ? jet(x, 0)[0]! : value
  }
  return { formula, f, jet, isEntire: isEntire(tree), hasPieces: tree.filter(makesPieces).length > 0 }
}

/** Throws when the function seems to have no real values at all. */
export function expandAt(fn: TaylorFunction, a: number): TaylorModel {
  const isSmoothAt = (x: number) => fn.jet(x, 2).every(Number.isFinite)
  if (![a, 0.3, 1.3].some(isSmoothAt) && !Number.isFinite(fn.f(a))) {
    throw new Error('La expresión no da números reales.')
  }
  const c = fn.jet(a, 48)
  return { ...fn, a, c, R: fn.isEntire ? Infinity : estimateRadius(c) }
}

export const hasPolynomial = ({ c }: TaylorModel, degree: number) =>
  c.slice(0, degree + 1).every(Number.isFinite)

const WITH_PIECES = new Set(['abs', 'sign', 'floor', 'ceil', 'mod', 'max', 'min'])
const makesPieces = (node: MathNode) =>
  isConditionalNode(node) || (isFunctionNode(node) && WITH_PIECES.has(calleeOf(node)))
