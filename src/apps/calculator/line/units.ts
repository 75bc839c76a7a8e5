import type { UnitsClassification } from '../../../domain/quantities/calculator/classify-line.ts'
import {
  bindUnitVariables,
  evaluateUnitsLine,
  type UnitsLineResult,
} from '../../../domain/quantities/calculator/units-line.ts'
import type NumericEngine from '../../../engines/numeric/engine.ts'
import type { CalculatorState } from '../state.ts'
import { numericOptions } from './numeric.ts'
import { scopeOf } from './scope.ts'

/** Computes a line with units, in which the user's variables count as plain numbers. */
export async function computeWithUnits(
  text: string,
  { usedVars }: UnitsClassification,
  state: CalculatorState,
  engine: NumericEngine,
): Promise<UnitsLineResult> {
  const { modes, unitAns } = state
  const options = numericOptions(modes, 'decimal', scopeOf(state))
  const values = new Map<string, number>()
  for (const name of usedVars) {
    if (name === 'ans' && unitAns !== null) continue
    const result = await engine.evaluate(name, options)
    if (result.ok) values.set(name, Number(result.store))
  }
  const { vars, error } = bindUnitVariables(usedVars, (name) => values.get(name) ?? null, unitAns)
  if (error) return { ok: false, error }
  const { angle, digits, notation } = modes
  return evaluateUnitsLine(text, { vars, angle, digits, notation })
}
