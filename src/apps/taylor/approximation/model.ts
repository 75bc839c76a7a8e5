import { isEntire } from '../../../engines/numeric/formula/entire.ts'
import { type Formula, readFormula } from '../../../engines/numeric/formula.ts'
import { compileJet, type Jet } from '../../../engines/numeric/jets.ts'
import { mathNumber } from '../../../engines/numeric/library.ts'
import { createEverywhereTest, hasPieces } from './everywhere.ts'
import { asOneQuotient, sharedZeros } from './one-quotient.ts'
import { estimateRadius } from './radius.ts'

export interface TaylorFunction {
  formula: Formula
  /** With the gaps filled that can be: sin(x)/x is 1 at 0. */
  f(x: number): number
  jet(x: number, order: number): Jet
  isEntire: boolean
  /** Beside such a gap the digits of high derivatives are lost. */
  hasGaps: boolean
  /** It is made of pieces, as |x| is: its series can converge where it no longer follows it. */
  hasPieces: boolean
  convergesEverywhere(a: number): boolean
}

/** A function with its series at a centre. */
export interface TaylorModel extends TaylorFunction {
  a: number
  /** c₀ … c₄₈, or more where the radius needed them; not finite from the first derivative that is missing. */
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
  const hasGaps = sharedZeros(above, below).length > 0
  const jet = compileJet(hasGaps ? new mathNumber.OperatorNode('/', 'divide', [above, below]) : tree, 'x')
  const f = (x: number) => {
    const value = fn(x)
    return Number.isNaN(value) ? jet(x, 0)[0]! : value
  }
  return {
    formula,
    f,
    jet,
    isEntire: isEntire(tree),
    hasGaps,
    hasPieces: hasPieces(tree),
    convergesEverywhere: createEverywhereTest(tree),
  }
}

/** Throws when the function seems to have no real values at all. */
export function expandAt(fn: TaylorFunction, a: number): TaylorModel {
  const isSmoothAt = (x: number) => fn.jet(x, 2).every(Number.isFinite)
  if (![a, 0.3, 1.3].some(isSmoothAt) && !Number.isFinite(fn.f(a))) {
    throw new Error('La expresión no da números reales.')
  }
  let c = fn.jet(a, 48)
  if (fn.isEntire || (c.every(Number.isFinite) && fn.convergesEverywhere(a)))
    return { ...fn, a, c, R: Infinity }
  // Seen from afar, two branch points such as those of √(1 + x²) take longer to be told apart.
  if (Number.isNaN(estimateRadius(c))) c = fn.jet(a, 96)
  const R = estimateRadius(c)
  return { ...fn, a, c, R: R < Infinity ? R : Number.NaN }
}

export const hasPolynomial = ({ c }: TaylorModel, degree: number) =>
  c.slice(0, degree + 1).every(Number.isFinite)
