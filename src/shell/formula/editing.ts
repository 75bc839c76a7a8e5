import type { Selector } from 'mathlive'
import { ANS, goesOnFromAnswer } from '../keys/going-on.ts'
import type { KeyAction, KeyEvent } from '../keys/model.ts'
import { dropOldFormula } from '../writing/field.ts'
import { leaveItem, type MathField, passUnseenBlank, stepOverBracket } from './caret.ts'
import { asTemplate, deleteBackward } from './deletions.ts'
import { beginPowerOfTen, followPowerOfTen, POWER_OF_TEN } from './power-of-ten.ts'

/**
 * Edits a formula field by a key of the device; tells whether the key meant anything to it. Steps back are the shell's, which
 * knows whether something else was done since.
 * This file holds no part of the formula editor itself, so that the shell may import it at start.
 */
export function applyKeyToMathField(field: MathField | null | undefined, key: KeyEvent): boolean {
  if (!field) return false
  const command = key.action && COMMANDS[key.action]
  if (command) {
    if (key.action === 'left' || key.action === 'right')
      passUnseenBlank(field, key.action === 'left' ? -1 : 1)
    field.executeCommand(command)
    return true
  }
  if (key.action === 'del') {
    deleteBackward(field)
    return true
  }
  if (key.action === 'clear') {
    if (field.value) clearField(field)
    return true
  }
  if (!key.latex) return false
  insertTemplate(field, goesOnFromAnswer(field, key) ? ANS + key.latex.replace(/^#@/, '') : key.latex)
  return true
}

/**
 * Writes a template at the caret and selects its first gap. `#0` takes the selection, `#@` the selection or what
 * stands before the caret, `#?` is a gap.
 */
export function insertTemplate(field: MathField, latex: string): void {
  if (!latex.startsWith('#@')) dropOldFormula(field)
  if (latex.includes('#')) asTemplate(field, () => write(field, latex))
  else write(field, latex)
  showCaret(field)
}

function write(field: MathField, latex: string) {
  followPowerOfTen(field, latex)
  if (latex.startsWith('#@^') && field.selectionIsCollapsed) caretIntoExponent(field)
  if (latex === ',' || latex === ';') leaveItem(field, latex)
  if (latex === POWER_OF_TEN) beginPowerOfTen(field)
  else if (!stepOverBracket(field, latex)) {
    field.insert(latex, { format: 'latex', selectionMode: 'placeholder', feedback: false })
  }
}

/** Gives the field the focus, and scrolls a long formula to its caret. */
export function showCaret(field: MathField): void {
  // Scrolling at once would lay the page out twice for every key.
  requestAnimationFrame(() => {
    const content = field.shadowRoot?.querySelector('[part="content"]')
    if (content && content.scrollWidth > content.clientWidth) field.executeCommand('scrollIntoView')
  })
  if (!field.hasFocus()) field.focus()
}

/**
 * Steps into the exponent that the caret has just left, so that another power builds on it: x² and a square make
 * x^(2²), where the editor alone would write x²². Tells whether the caret moved.
 */
export function caretIntoExponent(field: MathField): boolean {
  try {
    const before = field.getValue(0, field.position, 'latex')
    if (!/\^(?:\{[^{}]*\}|[a-zA-Z0-9])$/.test(before) || /prime\}?$/.test(before)) return false
    field.executeCommand('moveToPreviousChar')
    return true
  } catch {
    return false
  }
}

const COMMANDS: Partial<Record<KeyAction, Selector>> = {
  left: 'moveToPreviousChar',
  right: 'moveToNextChar',
}

/** Emptying is an edit like any other: undo brings the formula back, and whoever listens hears of it. */
function clearField(field: MathField) {
  field.executeCommand('deleteAll')
}
