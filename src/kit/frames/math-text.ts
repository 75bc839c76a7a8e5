import { type Reading, readFormula } from '../../engines/numeric/formula.ts'

/** A typed function of one variable, for which θ may stand too, or the sentence that says why it is none. */
export function compileInVariable(text: string, variable = 'x'): Reading {
  return readFormula(text.replaceAll('θ', ` ${variable} `), [variable])
}
