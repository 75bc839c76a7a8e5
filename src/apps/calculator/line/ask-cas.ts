import type { CasRequest, CasSuccess } from '../../../engines/engine.ts'
import { withOwnLetters } from '../../../engines/text/defined-names.ts'
import { FormulaError } from '../../../engines/tree/formula-error.ts'
import type { EngineManager } from '../../../shell/apps/engines.ts'
import { examController } from '../../../shell/exam/controller.ts'
import type { CalcHistoryEntry } from '../history/entry.ts'
import type { CalcModes, ResultMode } from '../modes.ts'
import type { Answer, CasSubmission } from '../operations/submissions.ts'
import type { CalculatorState } from '../state.ts'
import { plainAnswer, symbolicEntry } from './answers.ts'
import { numericOptions } from './numeric.ts'
import { casDefinitions, namesUsedBy, type Scope, scopeWithoutUnits } from './scope.ts'

/** Beside the row, what `ans` is from now on. */
type Answered = Pick<CalcHistoryEntry, 'linear' | 'angle' | 'used' | 'result'> & { ans: string }

/**
 * The algebra engine's answer, from the definitions and in the modes of the moment of asking; a `FormulaError` says why
 * there is none. `signal` gives the work up.
 */
export async function askCas(
  submission: CasSubmission,
  mode: ResultMode,
  state: CalculatorState,
  engines: Pick<EngineManager, 'get'>,
  signal: AbortSignal,
): Promise<Answered> {
  const { modes } = state
  const used: Scope = {}
  const answer = await submission.exec(requestRunner(state, mode, engines, used, signal))
  const decimal = await decimalValue(answer, modes, engines)
  const filled = symbolicEntry(answer, mode, modes, decimal)
  if (decimal && DEPENDS_ON_ANGLE.test(filled.store ?? '')) filled.store = decimal.store
  // Also where it is used again, its n is none that has a value.
  const ans = withOwnLetters(filled.store ?? filled.text, answer)
  if (filled.store) filled.store = ans
  return {
    linear: submission.command,
    angle: filled.angle ?? modes.angle,
    ...(Object.keys(used).length && { used }),
    result: filled,
    ans,
  }
}

/**
 * Asks the algebra engine one request after the other, with the definitions of this moment; those that may matter are noted
 * in `used`.
 */
export function requestRunner(
  state: CalculatorState,
  mode: ResultMode,
  engines: Pick<EngineManager, 'get'>,
  used: Scope = {},
  signal?: AbortSignal,
) {
  const { angle } = state.modes
  const scope = scopeWithoutUnits(state)
  return async (request: CasRequest): Promise<CasSuccess> => {
    if (examController.isEngineBlocked('cas'))
      throw new FormulaError('No se pudo usar el CAS: bloqueado en modo examen.', 'exam')
    const engine = await engines.get('cas')
    signal?.throwIfAborted()
    const { op: _, kind: __, sub: ___, ...texts } = request
    const named = namesUsedBy(Object.values(texts).join(' '), scope)
    Object.assign(used, named)
    const { id, promise } = engine.submit(request, {
      defs: casDefinitions(named),
      angle: angle === 'rad' ? undefined : angle,
      mode,
    })
    signal?.addEventListener('abort', () => engine.cancel(id))
    const result = await promise
    if (result.ok) return result
    throw new FormulaError(result.error || 'El CAS no pudo calcularlo.')
  }
}

/** The answer's value with all the digits that the user wants: the algebra engine gives twelve. */
async function decimalValue(answer: Answer, modes: CalcModes, engines: Pick<EngineManager, 'get'>) {
  if (!Number.isFinite(Number(answer.numeric || Number.NaN))) return undefined
  const engine = await engines.get('numeric')
  const value = await engine.evaluate(plainAnswer(answer), numericOptions(modes, 'decimal', {}))
  const isSame = value.ok && Math.abs(Number(value.store) / Number(answer.numeric) - 1) < 1e-9
  return isSame ? value : undefined
}

/** Kept as `ans`, such a text would change its value with the angle unit. */
const DEPENDS_ON_ANGLE = /(?:sin|cos|tan|cot|sec|csc)\(/
