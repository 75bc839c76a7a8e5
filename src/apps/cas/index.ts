import './style.css'
import { latexToCasText } from '../../domain/cas-line/read-latex.ts'
import { copyChosenRow, walkRowButtons } from '../../kit/row-keys.ts'
import type { AppContext, AppHandle, AppModule } from '../../shell/apps/contract.ts'
import type { KeyEvent } from '../../shell/keys/model.ts'
import { OverlayStack } from '../../shell/overlays.ts'
import { currentSettings } from '../../shell/settings.ts'
import { ElementBuilder as h } from '../../shell/ui/dom.ts'
import { loadTypesetter } from '../../shell/ui/latex.ts'
import { CasCommandDialog } from './dialogs/command-dialog.ts'
import { openCommandMenu } from './dialogs/command-menu.ts'
import { openDefinitions } from './dialogs/definitions.ts'
import { MatrixSizePicker } from './dialogs/matrix-picker.ts'
import { CasInputLine } from './line/input-line.ts'
import { nameContent } from './line/reuse.ts'
import { createEntryActions } from './notebook/actions.ts'
import { createNotebookBar } from './notebook/bar.ts'
import { createNotebook } from './notebook/notebook.ts'
import { loadNotebook, saveNotebook } from './notebook/state.ts'
import { createNotebookView } from './notebook/view.ts'

// Part of loading, so that the device says so meanwhile. Without it the formulas still appear, a moment later.
await loadTypesetter().catch(() => {})

export default { mount } satisfies AppModule

function mount(host: HTMLElement, context: AppContext): AppHandle {
  const { store, bus, engines } = context
  engines.preload('cas')

  const state = loadNotebook(store, currentSettings().mode)
  // As it was read, so that the first change can be taken back, and that alone.
  saveNotebook(store, state)
  const bar = createNotebookBar({ openMenu, openNames, switchMode: () => notebook.switchMode() })
  const view = createNotebookView({
    renderLatex: context.renderLatex,
    definitions: () => notebook.definitions(),
    onAction: (action, entry) => act(action, entry),
    onSelect: (selection) => notebook.select(selection),
    onExample: ([text, latex]) => notebook.ask(text, latex),
  })
  const line = CasInputLine({
    textMode: state.textMode,
    draft: state.draft,
    definitions: () => notebook.known(),
    hasAnswer: () => notebook.hasAnswer(),
    onSubmit: () => notebook.submitLine(),
    onKey,
    onModeChange(textMode) {
      state.textMode = textMode
      notebook.save()
    },
    onWriting: () => notebook.select(null),
    onMatrix: () => MatrixSizePicker(overlays, { names: notebook.names(), onInsert: insertMatrix }),
  })
  const notebook = createNotebook(state, context, { bar, view, line })
  const act = createEntryActions(context, notebook)

  const root = h('.nb', {}, bar.el, view.el, line.problem, line.el)
  const overlays = new OverlayStack(root)
  root.addEventListener('keydown', (event) => {
    const { key, target, ctrlKey, metaKey, altKey } = event
    if (overlays.isOpen() || key.length > 1 || key === ' ' || ctrlKey || metaKey || altKey) return
    if (target instanceof Element && target.closest('.nb-slot')) return
    event.preventDefault()
    line.type(key)
  })
  // The line keeps the focus while the buttons around it are pressed: what closes gives it back to the line.
  root.addEventListener('mousedown', (event) => {
    if ((event.target as Element).closest('.nb-bar button, .nb-input button')) event.preventDefault()
  })
  copyChosenRow(root, () => notebook.selection !== null && !overlays.isOpen(), copyChosen)
  host.append(root)
  bar.showStatus(engines.status.cas ?? 'idle')
  // As it was read: else what the first save adds would be a step to take back.
  notebook.save()
  notebook.show()
  if (state.entries.length) view.el.scrollTop = view.el.scrollHeight

  function openMenu() {
    openCommandMenu(overlays, (cmd) => {
      const { text, error } = line.readSelected()
      const onAccept = (values: Record<string, string>) => {
        const problem = notebook.askForm(cmd, values)
        if (!problem) line.offer()
        return problem
      }
      CasCommandDialog(overlays, { cmd, typed: error ? '' : text, onAccept })
    })
  }

  function openNames() {
    openDefinitions(overlays, () => state.definitions, {
      onPick: ({ name, params }) => line.insert(nameContent(name, params)),
      onRemove: notebook.forget,
    })
  }

  function insertMatrix(latex: string) {
    const text = line.textMode
      ? latexToCasText(latex.replaceAll('\\placeholder{}', '0'), notebook.definitions())
      : ''
    line.insert({ latex, text })
  }

  function onKey(key: KeyEvent): boolean {
    if (overlays.isOpen()) return overlays.handleKey(key)
    if (walkRowButtons(view.el, view.chosenRow(), key, line.focus)) return true
    switch (key.action) {
      case 'menu':
        openMenu()
        return true
      case 'var':
        openNames()
        return true
      case 'copy':
        return copyChosen()
      default:
        return notebook.onKey(key)
    }
  }

  /** What was asked, or its answer; false where none is chosen. */
  function copyChosen(): boolean {
    const { entry, part } = notebook.selection ?? {}
    if (!entry || (part === 'result' && !entry.result?.ok)) return false
    act(part === 'input' ? 'copy-input' : 'copy-text', entry)
    return true
  }

  function keepDraft() {
    const draft = line.draft()
    if (draft === state.draft) return
    state.draft = draft
    notebook.save()
  }

  const leave = [
    store.beforeFlush(keepDraft),
    bus.on('engine:status', ({ id, status, arrived }) => id === 'cas' && bar.showStatus(status, arrived)),
    // Last, because work that arrived while the app was loading comes at once.
    bus.on('cas:input', notebook.receive, { replay: true }),
  ]

  return {
    onKey,
    onHide: () => overlays.closeAll(),
    takeOver: notebook.takeOver,
    unmount() {
      for (const stop of leave) stop()
    },
  }
}
