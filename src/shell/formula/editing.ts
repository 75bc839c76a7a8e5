import type { KeyEvent } from '../keys/model.ts'
import { type Insertion, isValue } from '../writing/insertion.ts'
import { makeRoom, notePutIn, plainSigns } from '../writing/room.ts'
import {
  bracketAfter,
  latexAt,
  leaveItem,
  type MathField,
  partsBefore,
  passUnseenBlank,
  stepOverBracket,
} from './caret.ts'
import { asTemplate, deleteBackward, FUNCTION_NAME } from './deletions.ts'
import { beginPowerOfTen, followPowerOfTen, POWER_OF_TEN } from './power-of-ten.ts'
import { asOneStep } from './sent-lines.ts'

/**
 * Edits a formula field by a key of the device; tells whether the key meant anything to it. Steps back are the shell's, which
 * knows whether something else was done since.
 * This file holds no part of the formula editor itself, so that the shell may import it at start.
 */
export function applyKeyToMathField(field: MathField | null | undefined, key: KeyEvent): boolean {
  if (!field) return false
  if (key.action === 'left' || key.action === 'right') {
    const isLeft = key.action === 'left'
    passUnseenBlank(field, isLeft ? -1 : 1)
    field.executeCommand(isLeft ? 'moveToPreviousChar' : 'moveToNextChar')
    return true
  }
  if (key.action === 'del') {
    deleteBackward(field)
    return true
  }
  if (key.action === 'clear') {
    // An edit like any other: undo brings the formula back, and whoever listens hears of it.
    if (field.value) field.executeCommand('deleteAll')
    return true
  }
  if (!key.latex) return false
  insertTemplate(field, key.latex, key.means)
  return true
}

/**
 * Writes a template at the caret and selects its first gap. `#0` takes the selection, `#@` the selection or what
 * stands before the caret, `#?` is a gap.
 */
export function insertTemplate(field: MathField, latex: string, kind?: Insertion['kind']): void {
  const insertion = { text: plainSigns(latex), kind }
  const insert = () => {
    const wasEmpty = !field.value
    if (!makeRoom(field, insertion)) return
    const { position } = field
    // The last answer, which stands there now, has several letters: a power would take one of them.
    const answer = wasEmpty ? field.value : ''
    if (answer) field.selection = { ranges: [[0, field.lastOffset]] }
    write(field, answer ? answer + latex.replace(/^#@/, '') : latex)
    if (isValue(insertion)) notePutIn(field, position, field.position)
  }
  asOneStep(field, () => (latex.includes('#') ? asTemplate(field, insert) : insert()))
  showCaret(field)
}

function write(field: MathField, template: string) {
  followPowerOfTen(field, template)
  const latex = withBracket(field, template)
  const behind = field.lastOffset - field.position
  const isHigher = latex.startsWith('#@^') && field.selectionIsCollapsed && caretIntoExponent(field)
  if (/^(?:[,;=<>]|:=|\\(?:le|ge|ne)q?)$/.test(latex) && leaveItem(field, latex)) return
  if (latex === POWER_OF_TEN) beginPowerOfTen(field)
  else if (!stepOverBracket(field, latex)) {
    const before = field.selectionIsCollapsed ? partsBefore(field, field.position).slice(0, 2) : []
    const [end = '', start = ''] = before.map((part) => part.latex)
    // By 10ˣ, 2 becomes 2·10ˣ and not 210ˣ; by 3, 2e becomes 2e·3 and not 2·10³.
    const isFactor = latex.startsWith('10^')
      ? /^[\d.e]$/.test(end)
      : /^\d$/.test(latex) && /^\de$/.test(start + end)
    const sign = isFactor ? '\\cdot' : ''
    field.insert(sign + latex, { format: 'latex', selectionMode: 'placeholder', feedback: false })
    // Behind x², x^(2²) is whole, too.
    if (isHigher && !latex.includes('#?')) field.position = field.lastOffset - behind
  }
}

/**
 * A root or a function that is set before a bracket, or in the place of another function, takes the bracket in: it is selected
 * for the template, and one with brackets of its own needs no others.
 */
function withBracket(field: MathField, template: string): string {
  const [start, end] = field.selection.ranges[0]!
  if (!/(?<!^\\frac\{)#0/.test(template)) return template
  if (end === start + 1 && FUNCTION_NAME.test(latexAt(field, end))) field.executeCommand('deleteBackward')
  const bracket = field.selectionIsCollapsed && bracketAfter(field, field.position)
  if (!bracket) return template
  field.selection = { ranges: [[bracket.from, bracket.to]] }
  return template.replace(/(?<=[({|])#0/, () => bracket.latex)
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
  const start = field.position
  while (ENDS_IN_EXPONENT.test(latexAt(field, field.position))) field.executeCommand('moveToPreviousChar')
  return field.position !== start
}

/** The scripts ^{x^2} or _1^2, or a function that has them: \sin^2. The prime of f′ is no exponent. */
const ENDS_IN_EXPONENT = /^(?:\\[a-z]+)?(?:_(?:\{.*\}|\\?\w+))?\^(?!\{\\prime)/
