import { requestToCommandText } from '../../../domain/cas-commands/command-text.ts'
import type { CasCommandSpec } from '../../../domain/cas-commands/spec.ts'
import { readForm, requestFromText, withoutName } from '../../../domain/cas-line/request.ts'
import type { CasDefinition, CasRequest } from '../../../engines/engine.ts'
import { withOwnPoints, withoutDoubt } from '../../../engines/text/own-numbers.ts'
import {
  isProbabilityNotation,
  PROBABILITY_IS_ELSEWHERE,
} from '../../../engines/text/probability-notation.ts'
import { definitionsChanged } from '../../../engines/text/values-told.ts'
import { messageOf } from '../../../engines/text/wording.ts'
import { newEntryId } from '../../../kit/entry-id.ts'
import type { AppContext } from '../../../shell/apps/contract.ts'
import type { BusEvents } from '../../../shell/bus.ts'
import { ANS } from '../../../shell/keys/going-on.ts'
import type { KeyEvent } from '../../../shell/keys/model.ts'
import { buildCatalogRequest } from '../commands/requests.ts'
import { casTextToLatex } from '../line/answer-latex.ts'
import type { InputLine } from '../line/input-line.ts'
import { reuseInLine } from '../line/reuse.ts'
import type { NotebookBar } from './bar.ts'
import { type CasEntry, collectRequestDefinitions, type Selection, termsGiven } from './entries.ts'
import { createRunner } from './runner.ts'
import { joinNotebook, loadNotebook, MOST_ENTRIES, type NotebookState, saveNotebook } from './state.ts'
import type { NotebookView } from './view.ts'

/** What the notebook shows itself on. */
export interface NotebookScreen {
  bar: Pick<NotebookBar, 'showMode'>
  view: Pick<NotebookView, 'render' | 'update' | 'reveal' | 'revealSteps' | 'select' | 'readOn'>
  line: Omit<InputLine, 'el' | 'problem' | 'draft' | 'offer' | 'type' | 'readSelected'>
}

export type Notebook = ReturnType<typeof createNotebook>

/** What the notebook knows and decides: what a line asks, which answers hold, what is chosen, and what a key does. */
export function createNotebook(
  state: NotebookState,
  {
    store,
    engines,
    toast,
  }: Pick<AppContext, 'store' | 'toast'> & { engines: Pick<AppContext['engines'], 'get'> },
  { bar, view, line }: NotebookScreen,
) {
  let selection: Selection | null = null
  const save = () => saveNotebook(store, state)
  const runner = createRunner(state, engines, (entry) => {
    view.update(entry)
    if (entry === state.entries.at(-1)) view.reveal(entry)
    save()
  })

  /** Also those that are still being computed. */
  const definitions = () => collectRequestDefinitions(state.entries, state.definitions)
  const names = () => definitions().map(({ name }) => name)
  /** What a line may name: after x1 = 4, too, the x2 of x2 = 6 is no power. */
  const known = () => [...definitions(), ...termsGiven(state.entries)]

  function show() {
    view.render(state.entries)
    bar.showMode(state.mode)
  }

  function add(input: string, req: CasRequest, srcLatex?: string) {
    const entry: CasEntry = {
      id: newEntryId(),
      input,
      req: { ...req, typed: true },
      status: 'queued',
      ...(srcLatex && { srcLatex }),
    }
    state.entries = [...state.entries, entry].slice(-MOST_ENTRIES)
    select(null)
    view.render(state.entries)
    runner.submit(entry)
  }

  /** Asks what a line asks, with the notebook's names or with its own; false, with the reason shown, when that is not clear. */
  function ask(text: string, srcLatex?: string, defs?: CasDefinition[]): boolean {
    const { invalid, ...request } = requestFromText(text, defs ?? known())
    line.showProblem(invalid ?? '')
    if (!invalid) add(text, defs ? { ...request, defs } : request, srcLatex)
    return !invalid
  }

  function submitLine() {
    const { text, srcLatex, error } = line.read()
    if (isProbabilityNotation(srcLatex ?? text, names())) line.showProblem(PROBABILITY_IS_ELSEWHERE)
    else if (error) line.showProblem(error)
    else if (text && ask(text, srcLatex)) line.clear()
  }

  function select(next: Selection | null) {
    selection = next
    view.select(next)
  }

  /** Upwards from the input line: the newest result, its input, the result before it… */
  function moveSelection(step: 1 | -1) {
    if (view.readOn(step)) return
    const parts = state.entries.flatMap((entry) => [
      { entry, part: 'input' as const },
      { entry, part: 'result' as const },
    ])
    const at = selection
      ? parts.findIndex(({ entry, part }) => entry === selection!.entry && part === selection!.part)
      : parts.length
    if (at + step < 0) return
    select(parts[at + step] ?? null)
    if (!selection) line.focus()
  }

  /** The last one that has an answer, or that may yet have one. */
  const lastAnswered = () =>
    state.entries.findLast(({ req, result }) => req.op !== 'define' && result?.ok !== false)

  function reuse(chosen: Selection) {
    select(null)
    const { entry, part } = chosen
    if (part === 'result' && !entry.result && entry === lastAnswered())
      return line.insert({ latex: ANS, text: 'ans' })
    const refusal = reuseInLine(line, chosen, names())
    if (refusal) line.showProblem(refusal)
  }

  /** Also shows the newest value in the other form. */
  function switchMode() {
    state.mode = state.mode === 'exact' ? 'decimal' : 'exact'
    bar.showMode(state.mode)
    save()
    const last = state.entries.at(-1)
    if (last?.req.op === 'evaluate' && last.result?.ok) runner.submit(last)
  }

  return {
    definitions,
    known,
    names,
    save,
    show,
    add,
    ask,
    submitLine,
    select,
    reuse,
    switchMode,
    cancel: runner.cancel,
    get selection() {
      return selection
    },
    /** Also while it is being computed. */
    hasAnswer: () => Boolean(lastAnswered()),

    remove(entry: CasEntry) {
      if (entry.status !== 'done') runner.cancel(entry)
      state.entries = state.entries.filter((other) => other !== entry)
      if (selection?.entry === entry) select(null)
      view.render(state.entries)
      save()
    },

    toggleSteps(entry: CasEntry) {
      entry.open = !entry.open
      view.update(entry)
      if (entry.open) view.revealSteps(entry)
      save()
    },

    forget(definition: CasDefinition) {
      state.definitions = state.definitions.filter((other) => other !== definition)
      save()
    },

    /** Computes a filled-in form; a text that comes back is what is wrong with it. */
    askForm(command: CasCommandSpec, written: Readonly<Record<string, string>>): string | undefined {
      let values: Record<string, string>
      try {
        values = readForm(command, written, definitions())
      } catch (error) {
        return messageOf(error)
      }
      const missing = command.fields.find(({ key }) => NEEDED.has(key) && !values[key]?.trim())
      if (missing) return `Falta rellenar «${missing.label}».`
      const { invalid, ...request } = buildCatalogRequest(command, values)
      if (invalid) return invalid
      add(requestToCommandText(request), withoutName(request))
      return undefined
    },

    /** Takes a text from another app: to be edited, or, when it is clear what it asks, computed at once. */
    receive({
      expr,
      latex,
      insert,
      command,
      defs,
    }: {
      expr: unknown
      latex?: unknown
      insert?: unknown
      command?: BusEvents['cas:input']['command']
      defs?: CasDefinition[]
    }) {
      if (typeof expr !== 'string' || !expr.trim()) return
      const text = expr.trim().replaceAll('nthRoot(', 'root(')
      const srcLatex = typeof latex === 'string' && latex.trim() ? latex : undefined
      if (insert !== true && ask(text, srcLatex, defs)) return
      if (insert === true && command && line.takeIn(command)) return
      const drawn = srcLatex ?? withOwnPoints(casTextToLatex(text, names()) ?? '')
      line.set({ latex: drawn, text: withoutDoubt(text) }, { isExample: insert === true })
    },

    /** Shows what another window has saved, or a step back. */
    takeOver() {
      const before = state.definitions
      joinNotebook(state, loadNotebook(store, state.mode))
      show()
      if (selection && !state.entries.includes(selection.entry)) select(null)
      const changed = definitionsChanged(before, state.definitions)
      if (changed) toast(changed)
    },

    onKey(key: KeyEvent): boolean {
      switch (key.action) {
        case 'toggle-sd':
          switchMode()
          return true
        case 'up':
        case 'down':
          if (selection || !line.moveCaret(key.action)) moveSelection(key.action === 'up' ? -1 : 1)
          return true
        case 'enter':
          if (selection) reuse(selection)
          else submitLine()
          return true
        case 'esc':
          if (selection) select(null)
          else line.clear()
          line.showProblem('')
          line.focus()
          return true
        case 'ans': {
          const last = lastAnswered()
          if (last) reuse({ entry: last, part: 'result' })
          return true
        }
        default:
          if (selection) select(null)
          return line.key(key)
      }
    },
  }
}

/** Fields of forms without which there is nothing to ask. The engine finds the others, or takes their usual values. */
const NEEDED = new Set(['expr', 'head', 'body', 'n', 'b'])
