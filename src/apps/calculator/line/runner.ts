import type { CasRunOptions } from '../../../engines/cas/engine.ts'
import type { CasRequest, CasResult } from '../../../engines/engine.ts'
import { inAngleUnit } from '../../../engines/text/hand-over.ts'
import {
  boundVariables,
  casRequestToCommand,
  evaluateSymbolicPlan,
  type SymbolicLinePlan,
} from '../../../engines/text/line-plans.ts'
import { setUserFunctionNames } from '../../../engines/text/notations.ts'
import { messageOf } from '../../../engines/text/wording.ts'
import { newEntryId } from '../../../kit/entry-id.ts'
import type { EngineManager } from '../../../shell/apps/engines.ts'
import type { CalcHistoryEntry } from '../history/entry.ts'
import type { ResultMode } from '../modes.ts'
import type { CasSubmission, LocalResult, LocalSubmission } from '../operations/submissions.ts'
import { type CalculatorState, MOST_ENTRIES } from '../state.ts'
import { plainAnswer, type SymbolicAnswer, symbolicEntry } from './answers.ts'
import { numericOptions } from './numeric.ts'
import { casDefinitions, nameOf, namesUsedBy, type Scope, scopeOf } from './scope.ts'

export interface RunnerParts {
  state: CalculatorState
  engines: EngineManager
  /** Saves the state and shows the history; after a new result, its end. */
  update(options?: { toEnd: boolean }): void
  showError(message: string): void
  /** Gives a line that failed back to the user. */
  restoreInput(latex: string): void
}

/** Turns work for the algebra engine, and work that is done at once, into rows of the history. */
export function createCalcRunner({ state, engines, update, showError, restoreInput }: RunnerParts) {
  /** How to give up the rows that still wait for an answer, by their ids. */
  const waiting = new Map<string, () => void>()
  function push(entry: Omit<CalcHistoryEntry, 'id' | 'rev' | 'angle'>): CalcHistoryEntry {
    const added = { id: newEntryId(), rev: 0, angle: state.modes.angle, ...entry }
    const history = [...state.history, added]
    cancel(history.slice(0, -MOST_ENTRIES))
    state.history = history.slice(-MOST_ENTRIES)
    return added
  }

  /** Puts a new version of an entry in its place; false when the user has deleted it meanwhile. */
  function replace(entry: CalcHistoryEntry): boolean {
    const at = state.history.findIndex(({ id }) => id === entry.id)
    if (at >= 0) state.history = state.history.with(at, { ...entry, rev: entry.rev + 1 })
    return at >= 0
  }

  function cancel(entries: readonly CalcHistoryEntry[]): void {
    for (const { id } of entries) waiting.get(id)?.()
  }

  /** Adds a row that waits, and fills it when the answer comes; what the user does meanwhile is not disturbed. */
  async function runCas(submission: CasSubmission & { restore?: string }, mode: ResultMode): Promise<void> {
    const entry = push({
      latex: submission.show,
      linear: submission.command,
      mode,
      kind: 'cas',
      pending: true,
      result: { text: '', latex: '', numeric: '', approx: false, warnings: [] },
    })
    update({ toEnd: true })
    const modes = { ...state.modes }
    const scope = scopeOf(state.unitAns === null ? state : { ...state, ans: null })
    const bound = new Set(submission.bound)
    const used: Scope = {}
    let given = false
    let current: (() => void) | undefined
    waiting.set(entry.id, () => {
      given = true
      current?.()
    })

    let result: CasResult | LocalResult
    let decimal: Awaited<ReturnType<typeof decimalValue>>
    try {
      const engine = await engines.get('cas')
      const run = (request: CasRequest) => {
        if (given) return Promise.resolve(CANCELLED)
        setUserFunctionNames(Object.keys(state.vars))
        const { op: _, kind: __, sub: ___, ...texts } = request
        const named = namesUsedBy(Object.values(texts).join(' '), scope)
        for (const [key, text] of Object.entries(named)) if (!bound.has(nameOf(key))) used[key] = text
        const options: CasRunOptions = {
          defs: casDefinitions(named, bound),
          angle: modes.angle === 'rad' ? undefined : modes.angle,
          mode,
        }
        const { id, promise } = engine.submit(request, options)
        current = () => engine.cancel(id)
        return promise
      }
      result = await submission.exec(run)
      if (result.ok) decimal = await decimalValue(result)
    } catch (error) {
      result = {
        ok: false,
        error: `No se pudo usar el CAS: ${messageOf(error).replace(/^El CAS está /, '')}`,
      }
    }
    waiting.delete(entry.id)
    if (given) return

    if (!result.ok) {
      state.history = state.history.filter(({ id }) => id !== entry.id)
      update()
      showError(result.error || 'El CAS no pudo calcularlo.')
      if (submission.restore) restoreInput(submission.restore)
      return
    }
    const { pending: _, ...answered } = entry
    const filled = symbolicEntry(result, mode, modes, decimal)
    if (decimal && dependsOnAngle.test(filled.store ?? '')) filled.store = decimal.store
    const isLast = state.history.at(-1)?.id === entry.id
    replace({
      ...answered,
      linear: submission.command,
      angle: filled.angle ?? entry.angle,
      ...(Object.keys(used).length && { used }),
      result: filled,
    })
    if (isLast) {
      state.ans = inAngleUnit(filled.store ?? filled.text, filled.angle ?? modes.angle, state.modes.angle)
      state.unitAns = null
    }
    update({ toEnd: isLast })

    /** The answer's value with all the digits that the user wants: the algebra engine gives twelve. */
    async function decimalValue(answer: SymbolicAnswer) {
      if (!Number.isFinite(Number(answer.numeric || Number.NaN))) return undefined
      const engine = await engines.get('numeric')
      const value = await engine.evaluate(plainAnswer(answer), numericOptions(modes, 'decimal', {}))
      const isSame = value.ok && Math.abs(Number(value.store) / Number(answer.numeric) - 1) < 1e-9
      return isSame ? value : undefined
    }
  }

  /** Answers a line with derivatives, integrals, limits, sums or products. */
  function runPlan(show: string, plan: SymbolicLinePlan, mode: ResultMode, restore: string): Promise<void> {
    const submission = {
      show,
      command: show,
      restore,
      bound: boundVariables(plan),
      async exec(run: (request: CasRequest) => Promise<CasResult>) {
        const { request, ...result } = await evaluateSymbolicPlan(plan, run, {
          mode,
          angle: state.modes.angle,
        })
        if (request) submission.command = casRequestToCommand(request)
        return result as CasResult
      },
    }
    return runCas(submission, mode)
  }

  /** Computes at once; the answer is what went wrong, if anything did. */
  function runLocal({ show, command, compute }: LocalSubmission, mode: ResultMode): string | undefined {
    let result: LocalResult
    try {
      result = compute()
    } catch (error) {
      return messageOf(error) || FAILED
    }
    if (!result.ok) return result.error || FAILED
    const filled = symbolicEntry(result, mode, state.modes)
    push({ latex: show, linear: command, mode, kind: result.units ? 'units' : 'op', result: filled })
    state.ans = filled.store ?? filled.text
    state.unitAns = result.unitAns ?? null
    update({ toEnd: true })
    return undefined
  }

  return { push, replace, cancel, runCas, runPlan, runLocal }
}

export type CalcRunner = ReturnType<typeof createCalcRunner>

export const FAILED = 'No se pudo calcular.'

const CANCELLED: CasResult = {
  ok: false,
  error: 'Cálculo cancelado.',
  cancelled: true,
  steps: [],
  warnings: [],
}

/** Kept as `ans`, such a text would change its value with the angle unit. */
const dependsOnAngle = /(?:sin|cos|tan|cot|sec|csc)\(/
