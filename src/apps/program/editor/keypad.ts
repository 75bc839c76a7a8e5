import {
  acceptCompletion,
  closeCompletion,
  deleteBracketPair,
  insertBracket,
  moveCompletionSelection,
  startCompletion,
} from '@codemirror/autocomplete'
import * as commands from '@codemirror/commands'
import type { Command, EditorView } from '@codemirror/view'
import type { KeyAction, KeyEvent } from '../../../shell/keys/model.ts'
import { type PythonEditor, readToCaret } from './editor.ts'
import { closeSignature } from './suggestions.ts'

/** What an action does: the first of its commands that applies. */
const COMMANDS: Partial<Record<KeyAction, Command[]>> = {
  up: [moveCompletionSelection(false), commands.cursorLineUp],
  down: [moveCompletionSelection(true), commands.cursorLineDown],
  left: [commands.cursorCharLeft],
  right: [commands.cursorCharRight],
  enter: [acceptCompletion, completeHeader, readToCaret, commands.insertNewlineAndIndent],
  del: [deleteBracketPair, commands.deleteCharBackward],
  clear: [commands.deleteLine],
  undo: [commands.undo],
  redo: [commands.redo],
  var: [startCompletion],
  esc: [closeCompletion, closeSignature],
}

const WITH_SHIFT: typeof COMMANDS = {
  up: [commands.selectLineUp],
  down: [commands.selectLineDown],
  left: [commands.selectCharLeft],
  right: [commands.selectCharRight],
}

/** Python needs signs that the keypad lacks; they take the keys that mean nothing to it. */
const ACTION_TEXTS: Partial<Record<KeyAction, string>> = { sto: ':', 'toggle-sd': '"', ans: '_' }

const FROM_MATH = [
  'sqrt',
  'cbrt',
  'sin',
  'cos',
  'tan',
  'asin',
  'acos',
  'atan',
  'sinh',
  'cosh',
  'tanh',
  'log10',
  'floor',
  'ceil',
  'gcd',
  'lcm',
]

/** The texts of keys that Python writes in another way; null where it has none. */
const KEY_TEXTS = new Map<string, string | null>([
  ...FROM_MATH.map((name): [string, string] => [`${name}(`, `math.${name}(`]),
  ...Object.entries({
    'ln(': 'math.log(',
    'e^(': 'math.exp(',
    'nCr(': 'math.comb(',
    'nPr(': 'math.perm(',
    'diff(': 'sympy.diff(',
    'integrate(': 'sympy.integrate(',
    'limit(': 'sympy.limit(',
    'nthRoot(': '**(1/',
    pi: 'math.pi',
    oo: 'math.inf',
    ' mod ': ' % ',
    '+-': '#',
    '∠': '>',
    '≤': '<=',
    '≥': '>=',
    '≠': '!=',
    '×': '*',
    '·': '*',
    '÷': '/',
    '−': '-',
    '°': null,
    '±': null,
  }),
])

/** Applies a key of the device to the editor; false when it means nothing there. */
export function applyEditorKey(editor: PythonEditor, key: KeyEvent): boolean {
  const { action, shift } = key
  const tried = action && ((shift && WITH_SHIFT[action]) || COMMANDS[action])
  const text = action ? ACTION_TEXTS[action] : pythonText(key)
  if (!tried && text === undefined) return false
  editor.focus()
  if (tried) tried.some((command) => command(editor.view))
  else for (const sign of text ?? '') type(editor.view, sign)
  return true
}

function pythonText({ id, ascii, alpha }: KeyEvent): string | null | undefined {
  if (id === 'frac' && !alpha) return '/'
  if (ascii === undefined) return undefined
  return KEY_TEXTS.has(ascii) ? KEY_TEXTS.get(ascii) : ascii.replaceAll('^', '**')
}

/** On the keypad, the colon is hard to find: Enter writes the one that a line lacks to begin a block. */
function completeHeader(view: EditorView): boolean {
  const { empty, head } = view.state.selection.main
  const line = view.state.doc.lineAt(head)
  if (empty && head === line.to && lacksColon(line.text)) type(view, ':')
  return false
}

export function lacksColon(line: string): boolean {
  let outside = line.replace(/'[^']*'|"[^"]*"/g, '0')
  for (let before = ''; before !== outside; ) {
    before = outside
    outside = outside.replace(/\([^()]*\)|\[[^[\]]*\]|\{[^{}]*\}/g, '0')
  }
  return /^\s*(?:(?:for|while|if|elif|with|def|class)\s[^:#()[\]{}'"\\]+|else|try|finally|except[^:#()[\]{}'"\\]*)$/.test(
    outside,
  )
}

/** As from a keyboard: brackets close by themselves, suggestions open, `else:` steps back. */
function type(view: EditorView, sign: string) {
  const { state } = view
  view.dispatch(
    insertBracket(state, sign) ??
      state.update(state.replaceSelection(sign), { userEvent: 'input.type', scrollIntoView: true }),
  )
}
