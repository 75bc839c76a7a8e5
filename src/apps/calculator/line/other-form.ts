import { evaluateWithExactCombinatorics } from '../../../engines/numeric/counting-lines.ts'
import type NumericEngine from '../../../engines/numeric/engine.ts'
import type { CalcHistoryEntry } from '../history/entry.ts'
import type { CalcModes, ResultMode } from '../modes.ts'
import { numericEntry } from './answers.ts'
import { numericOptions } from './numeric.ts'

/**
 * An entry of the numeric engine with its result exact or in decimals, from the values and in the angle unit that it
 * was computed with; null when it has no such form.
 */
export async function inOtherForm(
  entry: CalcHistoryEntry,
  mode: ResultMode,
  modes: CalcModes,
  engine: NumericEngine,
): Promise<CalcHistoryEntry | null> {
  const { linear, angle, used = {}, result } = entry
  if (result.cut) return null
  // Drawn again, a random number would be another one.
  const shown = linear.includes('random') ? (result.store ?? result.text) : linear
  // What has defined a name still does, also where it is an equation by now: x = 2x − 3.
  const line = result.assign ? shown.replace(/^([^=:]+)=(?!=)/, '$1:=') : shown
  const options = numericOptions({ ...modes, angle }, mode, used)
  const answer = await evaluateWithExactCombinatorics(engine, line, options)
  const isSet = result.latex.startsWith('\\left\\{')
  return answer.ok ? { ...entry, mode, result: numericEntry(answer, isSet) } : null
}
