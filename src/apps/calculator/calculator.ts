import type { CasRequest } from '../../engines/engine.ts'
import type { Assignment } from '../../engines/numeric/engine.ts'
import { isSameName } from '../../engines/text/defined-names.ts'
import { inAngleUnit } from '../../engines/text/hand-over.ts'
import { definitionsChanged, replacedBy } from '../../engines/text/values-told.ts'
import { messageOf } from '../../engines/text/wording.ts'
import { FormulaError } from '../../engines/tree/formula-error.ts'
import { newEntryId } from '../../kit/entry-id.ts'
import { DOWNLOAD_FAILED, isFailedDownload } from '../../shell/apps/downloads.ts'
import type { EngineManager } from '../../shell/apps/engines.ts'
import type { MathField } from '../../shell/formula/caret.ts'
import { joinEntries } from '../../shell/records/join.ts'
import type { StateStore } from '../../shell/records/store.ts'
import { currentSettings, setAngleUnit } from '../../shell/settings.ts'
import { type CalcHistoryEntry, definesFunction } from './history/entry.ts'
import { symbolicEntry } from './line/answers.ts'
import { askCas, requestRunner } from './line/ask-cas.ts'
import { computeLine, type LineOutcome, type NewEntry, withRemarks } from './line/compute-line.ts'
import { inOtherForm } from './line/other-form.ts'
import { definitionAs, definitionsIn, nameOf, type Scope } from './line/scope.ts'
import type { CalcModes, ResultMode } from './modes.ts'
import type { CasSubmission, OperationSubmission } from './operations/submissions.ts'
import { loadState, MOST_ENTRIES, saveState } from './state.ts'

/** The chosen part of a row: its input or its result. */
export interface Selection {
  index: number
  part: 'expr' | 'res'
}

export interface CalculatorParts {
  store: StateStore
  engines: Pick<EngineManager, 'get'>
  /** The input line, which the user goes on writing in while an answer is on its way. */
  line: Pick<MathField, 'value' | 'position' | 'getValue'>
  /** Writes a template at the caret of the line. */
  insert(template: string, kind?: 'value'): void
  /** Something has changed; `toEnd` after an answer that the user waits for at the end of the history. */
  onChange(toEnd: boolean): void
}

/** A line on its way to an answer; one that was typed has the place of its caret, and without an answer goes back. */
interface Line {
  source: string
  shown: string
  caret?: number
  /** What the form that it comes from has to tell. */
  remarks?: readonly string[]
}

/** Tells why there is no answer, at once or when the algebra engine has found out. */
type Refuse = (error: unknown) => void

/** What the calculator knows and decides; the screen shows `state`, `selection` and `refusal`. */
export class Calculator {
  readonly state
  selection: Selection | null = null
  /** Why the last line has no answer. */
  refusal: FormulaError | null = null
  private running = Promise.resolve()
  private underway = 0
  private sent = ''
  /** What gives up the rows that still wait for an answer, by their ids. */
  private readonly waiting = new Map<string, AbortController>()
  /** The line's text when it was last refused or left: the editor tells late of the edits before. */
  private known = ''

  constructor(private readonly parts: CalculatorParts) {
    this.state = loadState(parts.store, currentSettings())
    // As it was read: else what the first save adds would be a step to take back.
    saveState(parts.store, this.state)
    parts.line.value = this.state.draft
  }

  /** The row that is pointed at, or the last one. */
  get current(): CalcHistoryEntry | undefined {
    return this.state.history.at(this.selection?.index ?? -1)
  }

  /** One that can be seen, or that is on its way. */
  get hasAnswer(): boolean {
    const { ans, history } = this.state
    return this.underway > 0 || (history.length > 0 && (ans !== null || this.waiting.size > 0))
  }

  choose(selection: Selection | null): void {
    this.known = this.parts.line.value
    this.selection = selection
    this.parts.onChange(false)
  }

  /** Points at the row above or below; below the last one is the input line. */
  move(step: -1 | 1): void {
    const { history } = this.state
    const { index, part } = this.selection ?? { index: history.length, part: 'res' }
    const next = Math.max(0, index + step)
    this.choose(history[next] ? { index: next, part } : null)
  }

  /** Calls back once the lines that have been sent are answered or refused; false when they are already. */
  afterLines(act: () => void): boolean {
    if (this.underway) this.running.then(act)
    return this.underway > 0
  }

  /** Writes at the caret: a name or an answer, which is one `value`, or anything else as it stands. */
  insert(template: string, kind?: 'value'): void {
    this.choose(null)
    this.parts.insert(template, kind)
  }

  /** The text of the line may have changed. */
  edited(): void {
    if (this.parts.line.value !== this.known && (this.refusal || this.selection)) this.settle()
  }

  /** Forgets what was refused and pointed at. */
  settle(): void {
    this.refusal = null
    this.choose(null)
  }

  /** Computes the line, and empties it at once for the next one; they are answered in their order. */
  enter(): Promise<void> {
    const { line } = this.parts
    const source = line.value.trim()
    if (!source) return this.running
    const typed = { source, shown: line.getValue('latex-expanded').trim(), caret: line.position }
    line.value = ''
    this.sent = source
    return this.compute(typed, (error) => this.refuse(error, typed))
  }

  /**
   * Carries out what a form asks for, and throws why there is no answer. The algebra engine may find that out later: then
   * `giveBack` is told, which is false when the form can't come back.
   */
  async submit(submission: OperationSubmission, giveBack = (_reason: string) => false): Promise<void> {
    const { line } = this.parts
    const newest = this.state.history.at(-1)?.id
    let refusal: Error | undefined
    let isTaken = false
    const refuse: Refuse = (error) => {
      refusal = refusalOf(error)
      const isBusy = line.value || this.selection || this.state.history.at(-1)?.id !== newest
      if (isTaken && (isBusy || !giveBack(refusal.message))) this.refuse(refusal)
    }
    if (submission.kind === 'insert') this.insert(submission.latex)
    else if (submission.kind === 'line') {
      const { latex, mode, remarks } = submission
      await this.compute({ source: latex, shown: latex, remarks }, refuse, mode)
    } else {
      this.carryOut(submission, refuse)
      this.settle()
    }
    isTaken = true
    if (refusal) throw refusal
  }

  /** The letter that a request is about which names none. */
  async variableOf(request: CasRequest): Promise<string> {
    await this.running
    const run = requestRunner(this.state, this.state.modes.mode, this.parts.engines)
    return (await run({ ...request, asksVariable: true })).text
  }

  setModes(changes: Partial<CalcModes>): void {
    const { state } = this
    if (changes.angle && state.ans) state.ans = inAngleUnit(state.ans, state.modes.angle, changes.angle)
    state.modes = { ...state.modes, ...changes }
    this.save()
    if (changes.angle) setAngleUnit(changes.angle)
  }

  /** Shows the current result in its other form, with the values that it was computed from. */
  async toggleExactDecimal(): Promise<void> {
    const { state, current } = this
    const isNumeric = current && !current.kind && !definesFunction(current.result)
    const mode: ResultMode = (isNumeric ? current : state.modes).mode === 'exact' ? 'decimal' : 'exact'
    this.setModes({ mode })
    if (!isNumeric) return
    const shown = await inOtherForm(current, mode, state.modes, await this.parts.engines.get('numeric'))
    if (!shown || !this.replace(shown)) return
    if (state.history.at(-1)!.id === current.id) state.ans = shown.result.store ?? shown.result.text
    // Its other form may be taller.
    this.save(!this.selection)
  }

  remove(entries: readonly CalcHistoryEntry[]): void {
    const isGone = (id: string) => entries.some((entry) => entry.id === id)
    this.keep(this.state.history.filter(({ id }) => !isGone(id)))
    const last = this.state.history.length - 1
    if (this.selection) {
      this.selection = last < 0 ? null : { ...this.selection, index: Math.min(this.selection.index, last) }
    }
    this.save()
  }

  deleteVars(keys: readonly string[]): void {
    const { state } = this
    state.vars = Object.fromEntries(Object.entries(state.vars).filter(([key]) => !keys.includes(key)))
    this.save()
  }

  /** Joins what another window has saved, or a step back, with what is still being computed here. Says what became of the letters. */
  takeOver(): string {
    const { state } = this
    const before = definitionsIn(state.vars)
    const saved = loadState(this.parts.store, currentSettings())
    const done = state.history.filter((entry) => !this.isWaiting(entry))
    const history = joinEntries(done, saved.history, state.history)
    Object.assign(state, saved)
    this.keep(history)
    this.choose(null)
    return definitionsChanged(before, definitionsIn(state.vars))
  }

  /** Saves the line that is being written, or that nobody has read yet. */
  keepDraft(): void {
    const draft = this.parts.line.value || (this.underway ? this.sent : '')
    if (draft === this.state.draft) return
    this.state.draft = draft
    saveState(this.parts.store, this.state)
  }

  private isWaiting(entry?: CalcHistoryEntry): boolean {
    return entry !== undefined && this.waiting.has(entry.id)
  }

  private save(toEnd = false) {
    saveState(this.parts.store, this.state)
    this.parts.onChange(toEnd)
  }

  private compute(line: Line, refuse: Refuse, mode?: ResultMode): Promise<void> {
    this.settle()
    this.underway++
    this.running = this.running.then(async () => {
      try {
        if (this.isWaiting(this.state.history.at(-1)) && USES_ANS.test(line.source))
          throw new FormulaError(STILL_COMPUTING)
        // 2+3= asks for the value, as on a desk calculator.
        const source = line.source.replace(/^([^=<>:]+)=\s*$/, '$1')
        const outcome = await computeLine({ ...line, source }, this.state, this.parts.engines, mode)
        this.carryOut(withRemarks(outcome, line.remarks), refuse)
      } catch (error) {
        refuse(error)
      }
      this.underway--
    })
    return this.running
  }

  private carryOut(outcome: LineOutcome, refuse: Refuse) {
    if (outcome.kind === 'answer') return this.record(outcome.entry, outcome.unitAns)
    const { mode = this.state.modes.mode, show: latex, command: linear } = outcome
    if (outcome.kind === 'cas') {
      this.ask(outcome, mode, refuse)
      return
    }
    const result = symbolicEntry(outcome.answer, mode, this.state.modes)
    this.record({ latex, linear, mode, kind: 'op', result })
  }

  /** Adds a row that waits, and fills it when the answer comes; what the user does meanwhile is not disturbed. */
  private async ask(submission: CasSubmission, mode: ResultMode, refuse: Refuse) {
    const { state } = this
    const { show: latex, command: linear } = submission
    const nothing = { text: '', latex: '', numeric: '', approx: false, warnings: [] }
    const { pending, ...asked } = this.add({
      latex,
      linear,
      mode,
      kind: 'cas',
      pending: true,
      result: nothing,
    })
    const stop = new AbortController()
    this.waiting.set(asked.id, stop)
    this.save(true)
    try {
      const { ans, ...answered } = await askCas(submission, mode, state, this.parts.engines, stop.signal)
      if (stop.signal.aborted) return
      const isLast = state.history.at(-1)!.id === asked.id
      this.replace({ ...asked, ...answered })
      if (isLast) {
        state.ans = inAngleUnit(ans, answered.angle, state.modes.angle)
        state.unitAns = null
      }
      this.save(isLast)
    } catch (error) {
      if (stop.signal.aborted) return
      this.remove([asked])
      const reason = `No se pudo usar el CAS: ${messageOf(error)}`
      refuse(error instanceof FormulaError ? error : new FormulaError(reason))
    } finally {
      this.waiting.delete(asked.id)
    }
  }

  /** A finished row: its result is the last answer, and what it defines holds from now on. */
  private record(entry: NewEntry, unitAns: string | null = null) {
    const { state } = this
    const { assign, store, text, warnings } = entry.result
    const replaced = assign
      ? replacedBy(definitionAs(assign.key, assign.value), definitionsIn(state.vars))
      : []
    this.add({ ...entry, result: { ...entry.result, warnings: [...warnings, ...replaced] } })
    if (assign) state.vars = withAssignment(state.vars, assign)
    if (!definesFunction(entry.result)) {
      state.ans = store ?? text
      state.unitAns = unitAns
    }
    this.save(true)
  }

  private add(entry: NewEntry): CalcHistoryEntry {
    const added = { id: newEntryId(), rev: 0, angle: this.state.modes.angle, ...entry }
    this.keep([...this.state.history, added])
    return added
  }

  /** Puts a new version of an entry in its place; false when the user has deleted it meanwhile. */
  private replace(entry: CalcHistoryEntry): boolean {
    const { state } = this
    const at = state.history.findIndex(({ id }) => id === entry.id)
    if (at >= 0) state.history = state.history.with(at, { ...entry, rev: entry.rev + 1 })
    return at >= 0
  }

  /** The history from now on; nobody waits any more for the answers of what has gone from it. */
  private keep(history: readonly CalcHistoryEntry[]) {
    this.state.history = history.slice(-MOST_ENTRIES)
    for (const [id, stop] of this.waiting) {
      if (!this.state.history.some((entry) => entry.id === id)) stop.abort()
    }
  }

  /** Says why a line has no answer, and gives it back unless the next one has been begun. */
  private refuse(error: unknown, { source = '', caret }: Partial<Line> = {}) {
    const { line } = this.parts
    if (caret !== undefined && !line.value) {
      line.value = source
      line.position = caret
    }
    this.known = line.value
    this.refusal = refusalOf(error)
    this.parts.onChange(false)
  }
}

/** The reason in a sentence for the user. */
function refusalOf(error: unknown): FormulaError {
  if (error instanceof FormulaError) return error
  console.error('[calculadora] la línea no se pudo calcular:', error)
  return new FormulaError(isFailedDownload(error) ? DOWNLOAD_FAILED : UNEXPECTED)
}

/** The definitions with a new one; a variable takes the place of a function of its name, and the reverse. */
function withAssignment(vars: Scope, { key, name, value }: Assignment): Scope {
  const others = Object.entries(vars).filter(([known]) => !isSameName(nameOf(known), name))
  return { ...Object.fromEntries(others), [key]: value }
}

const USES_ANS = /(?<![A-Za-z])ans(?![A-Za-z])/
const STILL_COMPUTING =
  'El resultado anterior aún se está calculando: espera a que termine para seguir con él.'
const UNEXPECTED =
  'No pudimos completar la operación. Revisa la expresión e inténtalo de nuevo; si el problema continúa, conserva la expresión para revisarla.'
