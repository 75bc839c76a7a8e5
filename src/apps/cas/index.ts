import './style.css'
import type { CasCommandSpec } from '../../domain/cas-commands/spec.ts'
import type { CasDefinition, CasRequest } from '../../engines/engine.ts'
import { messageOf } from '../../engines/text/wording.ts'
import { newEntryId } from '../../kit/entry-id.ts'
import { walkRowButtons } from '../../kit/row-keys.ts'
import type { AppContext, AppHandle, AppModule } from '../../shell/apps/contract.ts'
import type { KeyEvent } from '../../shell/keys/model.ts'
import { OverlayStack } from '../../shell/overlays.ts'
import { currentSettings } from '../../shell/settings.ts'
import { ElementBuilder as h } from '../../shell/ui/dom.ts'
import { loadTypesetter } from '../../shell/ui/latex.ts'
import { buildCatalogRequest, requestToCommandText } from './commands/requests.ts'
import { CasCommandDialog } from './dialogs/command-dialog.ts'
import { openCommandMenu } from './dialogs/command-menu.ts'
import { openDefinitions } from './dialogs/definitions.ts'
import { MatrixSizePicker } from './dialogs/matrix-picker.ts'
import { casTextToLatex } from './line/answer-latex.ts'
import { CasInputLine } from './line/input-line.ts'
import { latexToCasText } from './line/read-latex.ts'
import { readForm, readTexts, requestFromText } from './line/request.ts'
import { nameContent, reuseInLine } from './line/reuse.ts'
import { createEntryActions } from './notebook/actions.ts'
import { createNotebookBar } from './notebook/bar.ts'
import { type CasEntry, definitionOf } from './notebook/entries.ts'
import { createRunner } from './notebook/runner.ts'
import { joinNotebook, loadNotebook, MOST_ENTRIES, saveNotebook } from './notebook/state.ts'
import { createNotebookView, type Selection } from './notebook/view.ts'

export { requestFromText } from './line/request.ts'

// Part of loading, so that the device says so meanwhile. Without it the formulas still appear, a moment later.
await loadTypesetter().catch(() => {})

export default { mount } satisfies AppModule

function mount(host: HTMLElement, context: AppContext): AppHandle {
  const { store, bus, engines } = context
  engines.preload('cas')

  const state = loadNotebook(store, currentSettings().mode)
  let selection: Selection | null = null

  const line = CasInputLine({
    textMode: state.textMode,
    definitions,
    onSubmit: submitLine,
    onNav: moveSelection,
    onModeChange(textMode) {
      state.textMode = textMode
      save()
    },
    onInput: () => showProblem(''),
    onMatrix: () => MatrixSizePicker(overlays, { names: names(), onInsert: insertMatrix }),
  })
  const view = createNotebookView({
    renderLatex: context.renderLatex,
    onAction: (action, entry) => act(action, entry),
    onSelect: select,
    onExample: ([text, latex]) => addLine(text, latex),
  })
  const bar = createNotebookBar({ openMenu, openNames, switchMode })
  const problem = h('p.error.nb-problem', { role: 'alert', hidden: true })
  const root = h('.nb', {}, bar.el, view.el, problem, line.el)
  const overlays = new OverlayStack(root)
  root.addEventListener('keydown', (event) => {
    const { key, target, ctrlKey, metaKey, altKey } = event
    if (overlays.isOpen() || key.length > 1 || key === ' ' || ctrlKey || metaKey || altKey) return
    if (target instanceof Element && target.closest('.nb-slot')) return
    event.preventDefault()
    line.type(key)
  })
  host.append(root)

  bar.showStatus(engines.status.cas ?? 'idle')
  bar.showMode(state.mode)
  view.render(state.entries)
  if (state.entries.length) view.el.scrollTop = view.el.scrollHeight

  const runner = createRunner(state, engines, (entry) => {
    view.update(entry)
    if (entry === state.entries.at(-1)) view.reveal(entry)
    save()
  })

  const act = createEntryActions({
    context,
    state,
    view,
    runner,
    save,
    reuse,
    onRemove(entry) {
      if (selection?.entry === entry) select(null)
    },
  })

  /** Also those that are still being computed. */
  function definitions(): CasDefinition[] {
    const pending = state.entries.filter(({ req, status }) => req.op === 'define' && status !== 'done')
    return [...state.definitions, ...pending.map(({ req }) => definitionOf(req))]
  }

  function names(): string[] {
    return definitions().map(({ name }) => name)
  }

  function save() {
    saveNotebook(store, state)
  }

  /** Asks what a line asks; false, with the reason shown, when that is not clear. */
  function addLine(text: string, srcLatex?: string): boolean {
    const { invalid, ...request } = requestFromText(text, definitions())
    showProblem(invalid ?? '')
    if (!invalid) addEntry(text, request, srcLatex)
    return !invalid
  }

  function addEntry(input: string, req: CasRequest, srcLatex?: string) {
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
    view.reveal(entry)
    save()
    runner.submitEntry(entry)
  }

  function submitLine() {
    const { text, srcLatex, error } = line.read()
    if (error) return showProblem(error)
    if (!text) return
    if (addLine(text, srcLatex)) line.clear()
  }

  function showProblem(text: string) {
    problem.hidden = !text
    problem.textContent = text
  }

  function openCommand(cmd: CasCommandSpec) {
    CasCommandDialog(overlays, {
      cmd,
      onAccept(written) {
        let values: Record<string, string>
        try {
          values = readForm(cmd, written, definitions())
        } catch (error) {
          return messageOf(error)
        }
        const { invalid, ...request } = buildCatalogRequest(cmd, values)
        const missing = cmd.fields.find(
          ({ key }) => (key === 'expr' || key === 'body') && !values[key]?.trim(),
        )
        if (invalid || missing) return invalid ?? `Falta rellenar «${missing!.label}».`
        addEntry(requestToCommandText(request), readTexts(request, names()))
      },
    })
  }

  function openMenu() {
    openCommandMenu(overlays, openCommand)
  }

  function openNames() {
    openDefinitions(overlays, () => state.definitions, {
      onPick: ({ name, params }) => line.insert(nameContent(name, params)),
      onRemove(definition: CasDefinition) {
        state.definitions = state.definitions.filter((other) => other !== definition)
        save()
      },
    })
  }

  function insertMatrix(latex: string) {
    const text = line.textMode ? latexToCasText(latex.replaceAll('\\placeholder{}', '0'), names()) : ''
    line.insert({ latex, text })
  }

  function reuse(chosen: Selection) {
    select(null)
    const refusal = reuseInLine(line, chosen, names())
    if (refusal) showProblem(refusal)
  }

  function select(next: Selection | null) {
    selection = next
    view.select(next)
  }

  /** Upwards from the input line: the newest result, its input, the result before it… */
  function moveSelection(direction: 'up' | 'down') {
    const step = direction === 'up' ? -1 : 1
    if (view.readOn(step)) return
    const parts = state.entries.flatMap((entry) => [
      { entry, part: 'input' as const },
      { entry, part: 'result' as const },
    ])
    const at = selection
      ? parts.findIndex(({ entry, part }) => entry === selection!.entry && part === selection!.part)
      : parts.length
    const next = at + step
    if (next < 0) return
    select(parts[next] ?? null)
    if (!selection) line.focus()
  }

  /** Also shows the newest value in the other form. */
  function switchMode() {
    state.mode = state.mode === 'exact' ? 'decimal' : 'exact'
    bar.showMode(state.mode)
    save()
    const last = state.entries.at(-1)
    if (last?.req.op !== 'evaluate' || !last.result?.ok) return
    runner.submitAgain(last)
  }

  function onKey(key: KeyEvent): boolean {
    if (overlays.isOpen()) return overlays.handleKey(key)
    if (walkRowButtons(view.el, view.chosenRow(), key, () => line.focus())) return true
    switch (key.action) {
      case 'menu':
        openMenu()
        return true
      case 'var':
        openNames()
        return true
      case 'toggle-sd':
        switchMode()
        return true
      case 'up':
      case 'down':
        if (selection || !line.moveCaret(key.action)) moveSelection(key.action)
        return true
      case 'enter':
        if (selection) reuse(selection)
        else submitLine()
        return true
      case 'esc':
        if (selection) select(null)
        else line.clear()
        showProblem('')
        line.focus()
        return true
      case 'ans': {
        const last = state.entries.findLast(({ req, result }) => result?.ok && req.op !== 'define')
        if (last) reuse({ entry: last, part: 'result' })
        return true
      }
      case 'copy':
        if (!selection?.entry.result?.ok) return false
        act('copy-text', selection.entry)
        return true
      case 'tab':
        return line.nextGap()
      default:
        if (selection) select(null)
        return line.key(key)
    }
  }

  const leave = [
    bus.on('engine:status', ({ id, status }) => id === 'cas' && bar.showStatus(status)),
    // Last, because work that arrived while the app was loading comes at once.
    bus.on(
      'cas:input',
      ({ expr, latex, insert }) => {
        if (typeof expr !== 'string' || !expr.trim()) return
        const text = expr.trim().replaceAll('nthRoot(', 'root(')
        const srcLatex = typeof latex === 'string' && latex.trim() ? latex : undefined
        if (insert === true || !addLine(text, srcLatex)) {
          line.set({ latex: srcLatex ?? casTextToLatex(text, names()), text })
        }
      },
      { replay: true },
    ),
  ]

  return {
    onKey,
    onHide: () => overlays.closeAll(),
    takeOver() {
      joinNotebook(state, loadNotebook(store, state.mode))
      view.render(state.entries)
      bar.showMode(state.mode)
      if (selection && !state.entries.includes(selection.entry)) select(null)
    },
    unmount() {
      for (const stop of leave) stop()
    },
  }
}
