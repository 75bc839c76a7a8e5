/*
 * Computes lines with units and comparisons of measures, both with the help of the numeric engine.
 * For a line, the user's variables are first reduced to plain numbers, then bound together with
 * the last measure, and only then is the text itself evaluated. A comparison is rewritten as a
 * line of bare numbers and signs. Both give back an answer only when it is ok, and throw a
 * FormulaError otherwise.
 */
import type { UnitsClassification } from '../../../domain/quantities/calculator/classify-line.ts'
import { sidesOf } from '../../../domain/quantities/calculator/comparison.ts'
import {
  bindUnitVariables,
  evaluateUnitsLine,
  undefinedLetter,
} from '../../../domain/quantities/calculator/units-line.ts'
import type NumericEngine from '../../../engines/numeric/engine.ts'
import { undefinedCode } from '../../../engines/text/wording.ts'
import { FormulaError } from '../../../engines/tree/formula-error.ts'
import type { CalculatorState } from '../state.ts'
import { numericEntry } from './answers.ts'
import { numericOptions } from './numeric.ts'
import { scopeOf } from './scope.ts'

/** The value of a line with units, in which the user's variables count as plain numbers. */
export async function computeWithUnits(
  text: string,
  { usedVars, readings, asNumber, compared }: UnitsClassification,
  state: CalculatorState,
  engine: NumericEngine,
  /** What the line has for units, for where they don't fit. */
  unitsTold: readonly string[],
) {
  const { modes, unitAns } = state
  const options = numericOptions(modes, 'decimal', scopeOf(state))
  const values = new Map<string, number>()
  for (const name of usedVars) {
    // The scope holds such an answer as a bare number; its unit reaches the line through unitAns,
    // which is bound below.
    if (name === 'ans' && unitAns !== null) continue
    const result = await engine.evaluate(name, options)
    // A name that the engine can't evaluate gets no entry, so the lookup below answers null for
    // it.
    if (result.ok) values.set(name, Number(result.store))
  }
  const { vars, error } = bindUnitVariables(usedVars, (name) => values.get(name) ?? null, unitAns)
  if (error) throw new FormulaError(error)
  const { angle, digits, notation } = modes
  const answer = evaluateUnitsLine(text, { vars, readings, angle, digits, notation })
  if (answer.ok) return answer
  const letter = undefinedLetter(text, vars, readings[0])
  const hint = asNumber ? ` Para guardar el número, escribe ${asNumber}.` : ''
  const units = unitsTold.map((told) => ` ${told}.`).join('')
  // The error speaks of subtracting, which is not what the user wrote in a comparison.
  const reason = compared ? answer.error.replace(' restar ', ' comparar ') : answer.error
  throw new FormulaError(reason + hint + units, letter ? undefinedCode(letter) : undefined)
}

/** True or false, from measures and the signs between them. */
export async function compareMeasures(
  compared: readonly string[],
  inOneUnit: (measures: readonly string[]) => number[],
  engine: NumericEngine,
) {
  // Measures stand at the even positions of compared and signs at the odd ones, so the measure at
  // position 2 takes values[1].
  const values = inOneUnit(sidesOf(compared))
  // 20 m/s is 72 km/h, whatever their last digits say.
  const line = compared.map((sign, at) => (at % 2 ? sign : Number(values[at / 2]!.toPrecision(13))))
  const answer = await engine.evaluate(line.join(' '))
  if (answer.ok) return numericEntry(answer)
  throw new FormulaError(answer.error)
}
