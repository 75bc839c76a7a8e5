import {
  acceptCompletion,
  closeBrackets,
  closeBracketsKeymap,
  completionStatus,
} from '@codemirror/autocomplete'
import { defaultKeymap, history, historyKeymap, indentWithTab, undoDepth } from '@codemirror/commands'
import { python } from '@codemirror/lang-python'
import { bracketMatching, foldGutter, forceParsing, indentOnInput, indentUnit } from '@codemirror/language'
import { EditorState, type Extension, Transaction } from '@codemirror/state'
import {
  drawSelection,
  EditorView,
  highlightActiveLine,
  highlightActiveLineGutter,
  keymap,
  lineNumbers,
  tooltips,
} from '@codemirror/view'
import type { ProgramFile } from '../files/files.ts'
import type { JediClient } from '../intel/client.ts'
import type { RunError } from '../runner/client.ts'
import { lineAt, marks, setFlowLines, setRunError } from './marks.ts'
import { minimap } from './minimap.ts'
import { closeSignature, suggestions, takeSuggestion } from './suggestions.ts'
import { taveloTheme } from './theme.ts'

interface Options {
  file: Pick<ProgramFile, 'id' | 'code'>
  intel: JediClient
  /** Asked before the text grows; false refuses the change. */
  hasRoomFor(text: string): boolean
  onChange(text: string): void
  onRun(): void
  /** Asked first to take back what was done after all that was typed; false when nothing was. */
  onUndo(): boolean
  onCursor(line: number): void
}

const PHRASES = {
  Completions: 'Sugerencias',
  'Fold line': 'Plegar el bloque',
  'Unfold line': 'Desplegar el bloque',
  'folded code': 'código plegado',
  unfold: 'desplegar',
  'Selection deleted': 'Selección borrada',
}

/** The code editor. It lives in a shadow root of `host`: there its styles need no exception from the security policy. */
export class PythonEditor {
  readonly view: EditorView
  private readonly extensions: Extension
  private fileId: string
  /** Of the files that were open before, each with its steps back. */
  private readonly left = new Map<string, EditorState>()

  constructor(host: HTMLElement, options: Options) {
    this.extensions = extensionsFor(options, host)
    const root = host.attachShadow({ mode: 'open' })
    this.view = new EditorView({ root, parent: root, state: this.stateFor(options.file.code) })
    this.fileId = options.file.id
    host.addEventListener('pointerdown', () => this.view.contentDOM.removeAttribute('inputmode'))
    document.fonts.ready.then(() => this.layout())
  }

  getValue(): string {
    return this.view.state.doc.toString()
  }

  /** How many steps the open file has that can be taken back. */
  get steps(): number {
    return undoDepth(this.view.state)
  }

  /** Opens a file, which keeps its steps back as long as the page lasts. */
  open({ id, code }: Options['file']): void {
    if (id !== this.fileId) {
      this.left.set(this.fileId, this.view.state)
      this.view.setState(this.left.get(id) ?? this.stateFor(code))
      this.view.scrollDOM.scrollTo(0, 0)
      this.fileId = id
    }
    if (code !== this.getValue()) this.adopt(code)
  }

  /** Takes in what another window has made of the text: the caret stays in its line, and only one's own steps can be undone. */
  adopt(text: string): void {
    const own = this.getValue()
    let [from, end] = [0, 0]
    const shorter = Math.min(own.length, text.length)
    while (from < shorter && own[from] === text[from]) from++
    while (end < shorter - from && own.at(-1 - end) === text.at(-1 - end)) end++
    this.view.dispatch({
      changes: { from, to: own.length - end, insert: text.slice(from, text.length - end) },
      annotations: Transaction.addToHistory.of(false),
      filter: false,
    })
  }

  showError(error: RunError): void {
    if (error.line) this.view.dispatch({ effects: [setRunError.of(error), this.reveal(error.line)] })
    else this.clearError()
  }

  clearError(): void {
    this.view.dispatch({ effects: setRunError.of(null) })
  }

  selectLines(from: number, to = from): void {
    const { doc } = this.view.state
    const first = lineAt(doc, from)
    const selection = { anchor: first.from + Math.max(0, first.text.search(/\S/)), head: lineAt(doc, to).to }
    this.view.dispatch({ selection, effects: this.reveal(from) })
  }

  /** Until the cursor moves. */
  highlightLines(from: number, to = from): void {
    this.view.dispatch({ effects: setFlowLines.of([from, to]) })
  }

  selectedText(): string {
    const { from, to } = this.view.state.selection.main
    return this.view.state.sliceDoc(from, to)
  }

  /** While the keypad is shown, a phone's own keyboard opens only when the text is touched. */
  focus(): void {
    if (this.view.hasFocus) return
    if (document.documentElement.dataset.kp === 'off') this.view.contentDOM.removeAttribute('inputmode')
    else this.view.contentDOM.inputMode = 'none'
    this.view.focus()
  }

  layout(): void {
    this.view.requestMeasure()
  }

  dispose(): void {
    this.view.destroy()
  }

  private stateFor(doc: string) {
    return EditorState.create({ doc, extensions: this.extensions })
  }

  private reveal(line: number) {
    const { from } = lineAt(this.view.state.doc, line)
    const { top, bottom } = this.view.lineBlockAt(from)
    const { scrollTop, clientHeight } = this.view.scrollDOM
    const isSeen = top >= scrollTop && bottom <= scrollTop + clientHeight
    return EditorView.scrollIntoView(from, { y: isSeen ? 'nearest' : 'center' })
  }
}

function extensionsFor(
  { intel, hasRoomFor, onChange, onRun, onUndo, onCursor }: Options,
  host: HTMLElement,
): Extension {
  const run = () => {
    onRun()
    return true
  }
  return [
    python(),
    taveloTheme,
    minimap,
    indentUnit.of('    '),
    indentOnInput(),
    history(),
    lineNumbers(),
    foldGutter(),
    drawSelection(),
    highlightActiveLine(),
    highlightActiveLineGutter(),
    bracketMatching(),
    closeBrackets(),
    tooltips({ tooltipSpace: () => host.getBoundingClientRect() }),
    suggestions(intel),
    marks(intel),
    keymap.of([
      { key: 'Mod-Enter', run },
      { key: 'F5', run },
      {
        key: 'Shift-Enter',
        run: (view) => (completionStatus(view.state) === 'active' && acceptCompletion(view)) || run(),
      },
      { key: 'Tab', run: takeSuggestion },
      { key: 'Enter', run: readToCaret },
      { key: 'Escape', run: closeSignature },
      ...closeBracketsKeymap,
      ...defaultKeymap,
      { key: 'Mod-z', run: onUndo },
      ...historyKeymap,
      indentWithTab,
    ]),
    EditorState.phrases.of(PHRASES),
    EditorView.contentAttributes.of({ 'aria-label': 'Editor de código Python' }),
    EditorState.transactionFilter.of((change) =>
      change.changes.newLength > change.changes.length && !hasRoomFor(change.newDoc.toString()) ? [] : change,
    ),
    EditorView.updateListener.of(({ state, docChanged, selectionSet }) => {
      if (docChanged) onChange(state.doc.toString())
      if (selectionSet) onCursor(state.doc.lineAt(state.selection.main.head).number)
    }),
  ]
}

/** A new line is indented by what has been read of the text, which on a slow phone lacks the line that was just written. */
export function readToCaret(view: EditorView): boolean {
  forceParsing(view, view.state.selection.main.head, 500)
  return false
}
