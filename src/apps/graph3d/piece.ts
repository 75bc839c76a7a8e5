import { readFormula } from '../../engines/numeric/formula.ts'
import { normalizeGraphText } from '../../engines/text/graph-text.ts'

/** One formula of a line. */
export interface Piece {
  /** A text that compiles to the same. */
  src: string
  /** The free letters, which get sliders. */
  params: string[]
  /** A function of the variables in their order. A letter without a value counts as 1. */
  bind(values?: Record<string, number>): (...variables: number[]) => number
}

/** Spelt as a line of the 2D graphs. Throws the sentence that says why it is none. */
export function compilePiece(typed: string, variables: readonly string[]): Piece {
  const text = normalizeGraphText(typed)
  const formula = readFormula(text, [...variables], { parameters: 'free' })
  if (!formula.ok) throw new Error(formula.error)
  const params = formula.params.filter((name) => !(name in CONSTANTS))
  const ones = Object.fromEntries(params.map((name) => [name, 1]))
  return {
    src: formula.graphText,
    params,
    bind: (values) => formula.bind({ ...ones, ...values, ...CONSTANTS }),
  }
}

const CONSTANTS = { phi: (1 + Math.sqrt(5)) / 2, tau: 2 * Math.PI }
