import { readFormula } from '../../engines/numeric/formula.ts'

/** One formula of a line. */
export interface Piece {
  /** A text that compiles to the same. */
  src: string
  /** The free letters, which get sliders. */
  params: string[]
  /** The text with another in the place of a variable. */
  textWith(replacements: Record<string, string>): string
  /** A function of the variables in their order. A letter without a value counts as 1. */
  bind(values?: Record<string, number>): (...variables: number[]) => number
}

/** Throws the sentence that says why it is none. */
export function compilePiece(typed: string, variables: readonly string[]): Piece {
  const formula = readFormula(typed, [...variables], { parameters: 'free' })
  if (!formula.ok) throw new Error(formula.error)
  const ones = Object.fromEntries(formula.params.map((name) => [name, 1]))
  return {
    src: formula.graphText,
    textWith: formula.graphTextWith,
    params: formula.params,
    bind: (values) => formula.bind({ ...ones, ...values }),
  }
}
