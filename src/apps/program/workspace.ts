/*
 * Creates the app's parts and joins them through callbacks. Edits go from the editor to the files
 * and on to the diagram; a run takes a copy of the current file through the runner to the console,
 * and an error comes back to the editor. The callbacks ask the files for the current one each
 * time, because it may change while the parts live on. startWorkers() boots the two Pythons, and
 * dispose() ends them.
 */
import { pythonFiles } from '../../engines/python/files.ts'
import { createSavedState, type SavedState } from '../../kit/frames/saved-state.ts'
import type { StateOf } from '../../kit/frames/schema.ts'
import type { AppContext } from '../../shell/apps/contract.ts'
import { examController } from '../../shell/exam/controller.ts'
import { startUserWorker } from '../../shell/exam/user-worker.ts'
import { ElementBuilder as h } from '../../shell/ui/dom.ts'
import { ProgramConsole } from './console.ts'
import { PythonEditor } from './editor/editor.ts'
import type { Dialog } from './files/dialogs.ts'
import { ProgramFiles, programSchema } from './files/files.ts'
import { NO_ROOM, ProgramMenus } from './files/menus.ts'
import { createFlowPane } from './flow-pane.ts'
import { JediClient } from './intel/client.ts'
import intelScript from './intel/worker.ts?worker&url'
import { Panes, type ProgramTab } from './panes.ts'
import { PythonRunner } from './runner/client.ts'
import { runInConsole } from './runner/session.ts'
import runnerScript from './runner/worker.ts?worker&url'
import { createTopBar } from './top-bar.ts'

const SAVE_PAUSE_MS = 300

/** The app's parts, and what passes between them. */
export class Workspace {
  readonly panes: Panes
  readonly editor: PythonEditor
  readonly output: ProgramConsole
  readonly flow: ReturnType<typeof createFlowPane>
  readonly menus: ReturnType<typeof ProgramMenus>
  overlay: Dialog | null = null
  private readonly saved: SavedState<StateOf<typeof programSchema>>
  private readonly files: ProgramFiles

  /**
   * The bar is built before the menus exist; the arrow functions look them up only on a click,
   * when the constructor has set them.
   */
  private readonly bar = createTopBar({
    run: () => this.runCurrentFile(),
    stop: () => this.stop(),
    files: () => this.menus.openFiles(),
    examples: () => this.menus.openExamples(),
    menu: () => this.menus.openAppMenu(),
  })

  private readonly intel = new JediClient({
    createWorker: () => startUserWorker(intelScript, 'tavelo-jedi'),
    files: pythonFiles,
    onStatus: this.bar.showJedi,
  })

  /**
   * The lock is read once, when the workspace is created. The runner writes what it has loaded
   * into the object it is given, so under the lock it gets one of its own and leaves the shared
   * `pythonFiles` as they are.
   */
  private readonly runner = new PythonRunner({
    createWorker: () => startUserWorker(runnerScript, 'tavelo-python'),
    // With SymPy, a program would be the algebra that the exam has locked.
    files: examController.isEngineBlocked('cas')
      ? { base: pythonFiles.base, isWithoutAlgebra: true }
      : pythonFiles,
    onStatus: (status, message) => {
      this.bar.showPython(status, message)
      // On the bus a running program counts as a ready engine; the bar alone shows the difference.
      this.context.bus.emit('engine:status', {
        id: 'python',
        status: status === 'running' ? 'ready' : status,
        message,
      })
    },
  })

  constructor(readonly context: AppContext) {
    const { store, toast } = context
    const { intel } = this
    this.saved = createSavedState(store, 'program', programSchema, SAVE_PAUSE_MS)
    const files = new ProgramFiles(this.saved)
    this.files = files
    this.output = new ProgramConsole({
      toast,
      onInputsChange: (text) => files.setInputs(files.current().id, text),
    })
    this.output.setPresets(files.current().inputs)
    this.flow = createFlowPane({
      intel,
      file: () => files.current(),
      goToLines: (from, to) => {
        this.goToLines(from, to)
        this.editor.highlightLines(from, to)
      },
    })
    const code = h('.py-code')
    this.editor = new PythonEditor(code, {
      file: files.current(),
      intel,
      // The refusal is announced here, so the editor needs nothing but the answer.
      hasRoomFor(text) {
        const fits = files.hasRoomFor(files.current().id, text)
        if (!fits) toast(NO_ROOM, 'error')
        return fits
      },
      // The code is stored first, because the diagram reads it through `file()` and would
      // otherwise find the text before the edit.
      onChange: (text) => {
        files.setCode(files.current().id, text)
        this.flow.onEdit()
      },
      onRun: () => this.runCurrentFile(),
      onUndo: () => this.menus.undoRemoval(),
      onCursor: this.flow.onCursor,
    })
    // The console, the diagram and the editor must exist by now, as the panes are given their
    // elements.
    const views = { code, console: this.output.el, flow: this.flow.view.el }
    this.panes = new Panes(this.bar.els, views, (tab) => this.onShown(tab))
    this.menus = ProgramMenus({
      files,
      toast,
      setOverlay: (dialog) => this.setOverlay(dialog),
      openFile: () => this.openFile(),
      steps: () => this.editor.steps,
      onFilesChanged: () => {
        this.bar.showFile(files.current().name)
        this.flow.onEdit()
      },
      onRun: () => this.runCurrentFile(),
      onStop: () => this.stop(),
      setTab: (tab) => this.panes.show(tab),
    })
    this.bar.showFile(files.current().name)
  }

  get isRunning(): boolean {
    return this.runner.running
  }

  /** Another window has changed the programs. The open one stays open, and is written on. */
  takeOver(): void {
    // Kept from before the saved state is taken over, to tell below whether the same file is still
    // current.
    const { id } = this.files.current()
    this.saved.takeOver()
    const { id: next, code, inputs } = this.files.current()
    this.output.setPresets(inputs)
    // Another file is opened in full, which also shows the code tab. The same file with new code
    // is just adopted, and equal code leaves the editor untouched.
    if (next !== id) this.openFile()
    else if (code !== this.editor.getValue()) this.editor.adopt(code)
    this.bar.showFile(this.files.current().name)
  }

  /** The editor's Python first; a run does not wait for it. */
  startWorkers(): void {
    // The app may have been closed while Jedi was loading, and a worker started then would have
    // nobody to end it. Given for success and failure alike, this starts the runner either way.
    const startRunner = () => this.panes.el.isConnected && void this.runner.start()
    this.intel.start().then(startRunner, startRunner)
  }

  async runCurrentFile(): Promise<void> {
    const { context, runner, output, editor, panes } = this
    // Nothing is awaited between this check and the call of runner.run(), which sets `running` at
    // once, so two quick presses cannot both pass.
    if (runner.running) return
    this.setOverlay(null)
    editor.clearError()
    const showConsole = () => panes.show('console')
    showConsole()
    output.togglePresets(false)
    // A copy, because the file may be edited, renamed or removed during the run. Its id and code
    // tell afterwards whether the error still fits.
    const file = { ...this.files.current() }
    const { error } = await runInConsole({ context, runner, output, showConsole }, file)
    if (!error) return
    const isOpen = () => this.files.current().id === file.id
    // The callback may come long after the run, so it looks the file up again: a removed one gives
    // a message, and one that is not open is selected and opened before the jump.
    output.error(error, (line) => {
      if (!this.files.get(file.id)) return context.toast(`«${file.name}» ya no está.`)
      if (!isOpen()) {
        this.files.select(file.id)
        this.openFile()
      }
      this.goToLines(line, line)
    })
    if (isOpen() && editor.getValue() === file.code) editor.showError(error)
    panes.isSideFocused = true
  }

  dispose(): void {
    this.panes.remove()
    this.flow.dispose()
    this.editor.dispose()
    // An unfinished run is settled as stopped, so the runCurrentFile() that waits for it returns
    // without an error.
    this.runner.terminate()
    this.intel.terminate()
  }

  private stop(): void {
    // Without a run, the runner's stop() would still end its worker and boot another.
    if (this.runner.running) this.runner.stop()
  }

  private onShown(tab: ProgramTab): void {
    if (tab === 'flow') this.flow.onShow()
    else if (tab === 'code') {
      this.editor.layout()
      this.editor.focus()
    } else if (!this.panes.isWide) this.output.focus()
  }

  /**
   * The files must already have the new current file: this only brings the editor, console, bar
   * and diagram into line with it.
   */
  private openFile(): void {
    const file = this.files.current()
    this.editor.open(file)
    this.output.setPresets(file.inputs)
    this.bar.showFile(file.name)
    this.panes.show('code')
    this.flow.onOtherFile()
  }

  private goToLines(from: number, to: number): void {
    this.panes.show('code')
    this.editor.selectLines(from, to)
  }

  private setOverlay(dialog: Dialog | null): void {
    // runCurrentFile() passes null even when no dialog is open, and the focus must not move then.
    if (!dialog && !this.overlay) return
    this.overlay?.el.remove()
    this.overlay = dialog
    // Done after the old dialog is removed and before the new one is appended, so that the dialog
    // itself stays usable. With null the attribute is taken away again.
    for (const part of this.panes.el.children) part.toggleAttribute('inert', Boolean(dialog))
    // When a dialog closes, a question waiting in the console gets the focus first; otherwise the
    // editor does, unless the side pane is in use.
    if (dialog) {
      this.panes.el.append(dialog.el)
      dialog.focus()
    } else if (this.output.awaitingInput()) this.output.focus()
    else if (!this.panes.isSideInUse) this.editor.focus()
  }
}
