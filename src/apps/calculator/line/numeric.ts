import type { NumericOptions } from '../../../engines/numeric/engine.ts'
import type { CalcModes, ResultMode } from '../modes.ts'
import type { Scope } from './scope.ts'

/** Doubles have no more significant digits than these; for more, the numeric engine computes with long decimals. */
const DOUBLE_DIGITS = 15

export function numericOptions(
  { angle, notation, digits }: CalcModes,
  mode: ResultMode,
  scope: Scope,
): Partial<NumericOptions> {
  return { angle, mode, notation, precision: digits, bignumber: digits > DOUBLE_DIGITS, scope }
}
