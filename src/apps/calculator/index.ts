import './style.css'
import type { DiagnosticCode } from '../../engines/numeric/errors.ts'
import { toCasText } from '../../engines/text/cas-text.ts'
import { inAngleUnit } from '../../engines/text/hand-over.ts'
import { latexToEngineText } from '../../engines/text/latex-to-text.ts'
import { setUserFunctionNames } from '../../engines/text/notations.ts'
import type { AppContext, AppHandle, AppModule } from '../../shell/apps/contract.ts'
import {
  applyMathFieldBehavior,
  createMathField,
  insertTemplate,
  insertText,
} from '../../shell/formula/math-field.ts'
import { joinEntries } from '../../shell/join-records.ts'
import type { KeyEvent } from '../../shell/keys/model.ts'
import { currentSettings, setAngleUnit } from '../../shell/settings.ts'
import { ElementBuilder as h } from '../../shell/ui/dom.ts'
import { loadTypesetter } from '../../shell/ui/latex.ts'
import { keepApart } from '../../shell/writing/writing.ts'
import { createErrorBox } from './error-box.ts'
import type { CalcHistoryEntry } from './history/entry.ts'
import { createRowActions, type RowAction } from './history/row-actions.ts'
import { createCalcHistoryView, type Selection } from './history/view.ts'
import { createLineKeys } from './keys.ts'
import { acceptCommandWords } from './line/command-words.ts'
import { createLineEvaluator, definesFunction } from './line/evaluate-line.ts'
import { inOtherForm } from './line/other-form.ts'
import { createCalcRunner } from './line/runner.ts'
import { scopeOf } from './line/scope.ts'
import { type CalcMenuSet, createCalcMenuSet } from './menus/menu-set.ts'
import { type CalcMenuItem, createCalcMenuStack } from './menus/menu-stack.ts'
import { createCalcStatusBar } from './menus/status-bar.ts'
import { createVariablesPanel } from './menus/variables.ts'
import type { CalcModes, ResultMode } from './modes.ts'
import type { OperationFormHandle } from './operations/form.ts'
import type { OperationSpec } from './operations/operation.ts'
import type { OperationSubmission } from './operations/submissions.ts'
import { loadState, MOST_ENTRIES, saveState } from './state.ts'

// Part of loading, so that the device says so meanwhile. Without it the formulas still appear, a moment later.
await loadTypesetter().catch(() => {})

export default { mount } satisfies AppModule

function mount(host: HTMLElement, context: AppContext): AppHandle {
  const { store, bus, engines } = context
  engines.preload('numeric')
  Promise.all([loadCounting(), loadOperations()]).catch(() => {})

  const state = loadState(store, currentSettings())
  let selection: Selection | null = null

  const field = createMathField({ placeholder: '\\text{Escribe una expresión}' })
  field.setAttribute('aria-label', 'Línea de entrada de la calculadora')
  applyMathFieldBehavior(field)
  field.dataset.draft = ''
  acceptCommandWords(field)
  // A name of the user's is one word while it is typed: pib is no π·b.
  field.addEventListener('keydown', () => setUserFunctionNames(Object.keys(state.vars)), { capture: true })
  // The editor tells late of an edit, perhaps after the line has been refused: only a new text takes the refusal away.
  let answered = ''
  field.addEventListener('input', () => {
    if (field.value === answered) return
    error.hide()
    if (selection) choose(null)
  })
  const error = createErrorBox(() => {
    bus.emit('app:open', { id: 'cas' })
    bus.emit('cas:input', { expr: toCasText(latexToEngineText(field.value)), latex: field.value })
  })
  const history = createCalcHistoryView({
    renderLatex: context.renderLatex,
    onAction: runAction,
    onSelect: (index, part) => choose({ index, part }),
  })
  const variables = createVariablesPanel({ insert, deleteVar })
  const status = createCalcStatusBar({ bus, modes: () => state.modes, setModes, openMenu })
  const enter = h(
    'button.btn.primary.calc-enter',
    {
      type: 'button',
      title: 'Evaluar (enter)',
      'aria-label': 'Evaluar',
      onclick: () => {
        if (field.value.trim()) enterLine()
        else context.toast('Escribe primero una expresión.', 'info')
      },
    },
    '=',
  )
  const root = h(
    '.calc',
    {},
    status.el,
    history.el,
    variables.side,
    variables.bar,
    error.el,
    h('.calc-input', {}, field, enter),
  )
  // The formula keeps the focus while buttons and rows are pressed: typing goes on there.
  root.addEventListener('mousedown', (event) => {
    const target = event.target as Element
    if (target.closest('button, .calc-entry') && !target.closest('.steps')) event.preventDefault()
  })
  host.append(root)

  function showError(message: string, code?: DiagnosticCode) {
    answered = field.value
    error.show(message, code)
  }

  const runner = createCalcRunner({ state, engines, update, showError, restoreInput })
  const evaluateLine = createLineEvaluator({
    state,
    engines,
    runner,
    detectLocal: async (latex, scope) => (await loadCounting()).detectLocalCombinatorics(latex, scope),
    update,
    showError,
  })
  const act = createRowActions({ context, scope: () => scopeOf(state), insert, remove })
  const menus = createCalcMenuSet({
    state,
    setModes,
    runAction,
    insert,
    clearHistory,
    deleteVar,
    currentIndex: () => selection?.index ?? state.history.length - 1,
    operations: () => operations?.items() ?? [],
  })
  const menu = createCalcMenuStack(root, { onClose: () => field.focus() })

  let operations: { form: OperationFormHandle; items(): CalcMenuItem[] } | undefined
  async function addOperations() {
    const [{ catalogMenu }, { OperationForm }] = await loadOperations()
    const form = OperationForm(root, {
      onSubmit: submit,
      onClose: () => field.focus(),
      onBack: () => openMenu('ops'),
    })
    const openOp = (spec: OperationSpec) => (spec.fields ? form.open(spec) : insert(spec.insert))
    const openApp = (id: string, tab?: string) => bus.emit('app:open', { id, tab })
    operations = { form, items: () => catalogMenu({ openOp, openApp }) }
  }

  function update({ toEnd = false } = {}) {
    saveState(store, state)
    show()
    if (toEnd) history.scrollToEnd()
  }

  function show() {
    history.render(state.history, selection)
    variables.render(state.vars)
    const count = Object.keys(state.vars).length
    if (count) status.varsBtn.dataset.count = String(count)
    else delete status.varsBtn.dataset.count
  }

  function choose(next: Selection | null) {
    answered = field.value
    selection = next
    history.render(state.history, selection)
  }

  function enterLine() {
    const source = field.value.trim()
    const caret = field.position
    return evaluateLine({
      source,
      shown: field.getValue('latex-expanded').trim() || source,
      accept() {
        acceptLine()
        field.value = ''
      },
      giveBack: () => restoreInput(source, caret),
    })
  }

  function acceptLine() {
    error.hide()
    selection = null
  }

  function restoreInput(latex: string, caret?: number) {
    if (field.value) return
    field.value = latex
    if (caret !== undefined) field.position = caret
  }

  function insert(template: string) {
    choose(null)
    insertTemplate(field, template)
  }

  function setModes(changes: Partial<CalcModes>) {
    if (changes.angle && state.ans) state.ans = inAngleUnit(state.ans, state.modes.angle, changes.angle)
    state.modes = { ...state.modes, ...changes }
    saveState(store, state)
    status.render()
    if (changes.angle) setAngleUnit(changes.angle)
  }

  function runAction(action: RowAction, index: number) {
    act(action, state.history[index])
  }

  function remove(entry: CalcHistoryEntry) {
    runner.cancel([entry])
    state.history = state.history.filter(({ id }) => id !== entry.id)
    const last = state.history.length - 1
    if (selection) selection = last < 0 ? null : { ...selection, index: Math.min(selection.index, last) }
    update()
  }

  function clearHistory() {
    runner.cancel(state.history)
    state.history = []
    selection = null
    update()
  }

  function deleteVar(key: string) {
    const { [key]: _, ...others } = state.vars
    state.vars = others
    update()
  }

  /** The keys that are pressed while a menu is on its way: they are meant for it. */
  let early: KeyEvent[] | undefined

  async function openMenu(name: keyof CalcMenuSet) {
    if (!operations && (name === 'main' || name === 'ops')) {
      early = []
      await addOperations().catch(() => context.toast('No se pudieron cargar las operaciones.', 'error'))
    }
    const { title, items } = menus[name]()
    menu.open(title, items)
    const pressed = early ?? []
    early = undefined
    pressed.forEach(onKey)
  }

  /** Shows the chosen result, or the last one, in its other form, with the values that it was computed from. */
  async function toggleExactDecimal() {
    const entry = state.history[selection?.index ?? state.history.length - 1]
    const isNumeric = entry && !entry.kind && !definesFunction(entry.result)
    const mode: ResultMode = (isNumeric ? entry : state.modes).mode === 'exact' ? 'decimal' : 'exact'
    setModes({ mode })
    if (!isNumeric) return
    const shown = await inOtherForm(entry, mode, state.modes, await engines.get('numeric'))
    if (!shown || !runner.replace(shown)) return
    if (state.history.at(-1)?.id === entry.id) state.ans = shown.result.store ?? shown.result.text
    update()
  }

  /** Carries out a filled-in form; the answer is what was wrong with it. */
  function submit(submission: OperationSubmission): string | undefined {
    if (submission.kind === 'insert') {
      insert(submission.latex)
      return undefined
    }
    const mode = submission.mode ?? state.modes.mode
    if (submission.kind === 'line') {
      const { latex } = submission
      evaluateLine({ source: latex, shown: latex, accept: acceptLine }, submission.mode)
      return undefined
    }
    if (submission.kind === 'cas') {
      error.hide()
      runner.runCas(submission, mode)
      return undefined
    }
    const problem = runner.runLocal(submission, mode)
    if (problem) return problem
    error.hide()
    choose(null)
    return undefined
  }

  const onLineKey = createLineKeys({
    state,
    field,
    history,
    chosen: () => selection,
    choose,
    announce: (text) => context.announce(text),
    enterLine,
    insert,
    hideError: () => error.hide(),
    runAction,
    toggleExactDecimal,
    openMenu,
  })

  function onKey(key: KeyEvent): boolean {
    if (early) return early.push(key) > 0
    if (operations?.form.isOpen()) return operations.form.onKey(key)
    return menu.isOpen() ? menu.onKey(key) : onLineKey(key)
  }

  const leave = [
    status.off,
    bus.on('settings:angle', ({ angle }) => {
      if (angle !== state.modes.angle) setModes({ angle })
    }),
    bus.on(
      'calc:insert',
      (payload) => {
        const { latex, text } = payload ?? {}
        choose(null)
        keepApart(field, latex || text || '')
        if (latex) insert(latex)
        else if (text) insertText(field, text)
      },
      { replay: true },
    ),
  ]

  status.render()
  show()
  history.scrollToEnd()

  return {
    onKey,
    onShow() {
      requestAnimationFrame(() => {
        if (!selection) history.scrollToEnd()
        if (!menu.isOpen() && !operations?.form.isOpen()) field.focus()
      })
    },
    takeOver() {
      const saved = loadState(store, currentSettings())
      const done = state.history.filter(({ pending }) => !pending)
      const history = joinEntries(done, saved.history, state.history).slice(-MOST_ENTRIES)
      Object.assign(state, saved, { history })
      selection = null
      status.render()
      show()
    },
    unmount() {
      for (const stop of leave) stop()
      menu.close()
      operations?.form.close()
      root.remove()
    },
  }
}

// Both bring the expression library along, which the screen need not wait for.
const loadCounting = () => import('./operations/counting/detect.ts')
const loadOperations = () => Promise.all([import('./operations/catalog.ts'), import('./operations/form.ts')])
