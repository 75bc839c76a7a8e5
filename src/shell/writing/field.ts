import { withPlainPoints } from '../../engines/text/own-numbers.ts'
import { isOneValue } from '../../engines/text/shown-value.ts'
import { isGap, type MathField } from '../formula/caret.ts'
import { isTextField, moveCaret, selectionOf, type TextField } from '../ui/text-field.ts'
import { isExample } from './examples.ts'

/** What a person writes in. */
export type Field = TextField | MathField

export const isMathField = (element: unknown): element is MathField =>
  element instanceof HTMLElement && element.localName === 'math-field'

export const isField = (element: unknown): element is Field => isTextField(element) || isMathField(element)

/** The mark of a line that is emptied when it is sent: what it holds is being written, and never an old value. */
export const DRAFT = { 'data-draft': '' }
/** Its app keeps it as it is typed: it goes on when the page is loaded anew. */
export const KEPT_DRAFT = { 'data-draft': 'kept' }

/**
 * Gives the focus to a field that nobody has pointed into. What it holds is selected: what is typed next takes its place, an
 * operator goes on from it, and an arrow key keeps it.
 */
export function enterField(field: Field): void {
  field.focus({ preventScroll: true })
  field.scrollIntoView({ block: 'nearest' })
  selectOldValue(field)
}

export function selectOldValue(field: Field): void {
  if (!field.value || isUnfinished(field)) return
  selectAll(field)
  offered = field
}

/**
 * Somebody has pointed into a field: one value or an example is selected, one's own formula keeps the caret where it is, and so
 * does a matrix of which an entry was meant.
 */
export function selectExample(field: Field): void {
  offered = null
  const isEntry = isMathField(field) && /\\begin/.test(field.value) && field.position % field.lastOffset > 0
  if (holdsValue(field) || (field.value && !isUnfinished(field) && !isEntry && isExample(field)))
    selectAll(field)
}

/**
 * Whether a field holds one value, which nobody mends: also one that was refused, such as the side of no triangle. In a list of
 * lines, 5 is an equation as x = 3 is.
 */
export const holdsValue = (field: Field): boolean =>
  field.dataset.draft === undefined &&
  field.dataset.holds !== 'lines' &&
  (valueFields.has(field) ||
    isOneValue(field.value, { units: amountFields.has(field), points: field.dataset.holds === 'points' }))

/** Whether what is pasted into a field is to be one value: x = 3 is no equation there. */
export const takesValue = (field: Field): boolean => amountFields.has(field) || holdsValue(field)

/** Tells of a field that takes units: there 50 cm is one value, or the next 1 would make 501 cm of it. */
export function noteAmountField(field: Field): void {
  amountFields.add(field)
}

export const takesUnits = (field: Field): boolean => amountFields.has(field)

const amountFields = new WeakSet<Field>()

/** Tells of a field that only ever holds one value, also where that looks like a formula: 2F in base 16, 90 km/h, the vertex B. */
export function noteValueField(field: Field): void {
  valueFields.add(field)
}

const valueFields = new WeakSet<Field>()

/**
 * Whether a field was left for a panel of the device, such as the catalog: it gets the focus back when that closes, and
 * nothing that is being written in it has ended.
 */
export const isLeftForPanel = ({ relatedTarget }: FocusEvent): boolean =>
  relatedTarget instanceof Element && !relatedTarget.closest('.app-host')

/** Calls `take` when what was written is finished: with Enter, or when the field is left, though not for another window. */
export function whenWritten(field: TextField, take: () => void): void {
  let isWaiting = false
  function hear() {
    // Of a window that loses the focus, browsers tell as of a finished value.
    isWaiting = field === document.activeElement && !document.hasFocus()
    field.toggleAttribute('data-edited', isWaiting)
    if (!isWaiting) take()
  }
  field.addEventListener('change', hear)
  field.addEventListener('blur', () => isWaiting && hear())
}

/** Gives the focus to a field whose text goes on: browsers disagree about where the caret of a new text stands. */
export function continueField(field: Field): void {
  offered = null
  field.focus({ preventScroll: true })
  if (isMathField(field)) field.position = field.lastOffset
  else moveCaret(field, field.value.length)
}

/**
 * Takes back what was written in a formula, or writes it again. One that was written over comes back selected: it goes on, as a
 * text does.
 */
export function travelFormula(field: MathField, direction: 'undo' | 'redo'): void {
  field.executeCommand(direction)
  if (field.value && field.getValue(field.selection) === field.value) continueField(field)
}

/** Selects what stands between two places, to be typed over as an old value is. The rest stays. */
export function offerPart(field: Field, from: number, to: number): void {
  if (isMathField(field)) field.selection = { ranges: [[from, to]] }
  else field.setSelectionRange(from, to)
  selected.set(field, { text: field.value, part: String([from, to]) })
}

/** What somebody has written in a line that is not sent yet, or the part of a field that he has selected. */
export const writtenIn = (field: Field): string =>
  selectedIn(field) || (field.dataset.draft === undefined || isSelectedForTyping(field) ? '' : field.value)

/** Whether what it holds was selected for whoever types without having pointed into it. */
export const isOffered = (field: Field): boolean => field === offered

/** Whether what an app has selected in a field is still selected: all that it holds, or an example within it. */
export function isSelectedForTyping(field: Field): boolean {
  const old = selected.get(field)
  return old !== undefined && (isWhole(field) || String(rangeIn(field)) === old.part)
}

/** The part that somebody has selected in a field; nothing, where it was selected to be typed over. */
export function selectedIn(field: Field): string {
  if (isSelectedForTyping(field)) return ''
  if (!isMathField(field)) return field.value.slice(...selectionOf(field))
  return field.selectionIsCollapsed || isGap(field, field.position) ? '' : field.getValue(field.selection)
}

/** The editor of formulas tells late of what was typed: by then that may have been sent, and be selected for the next. */
export function hearWriting(field: Field): void {
  if (isMathField(field) && isSelectedForTyping(field) && selected.get(field)!.text === field.value) return
  forgetOldValue(field)
}

/** The field has been written in, or somebody selects in it himself. */
export function forgetOldValue(field: Field): void {
  if (field === offered) offered = null
  selected.delete(field)
}

/** Another field is in use. Where this one goes on later, its old value is still there to be written over. */
export function leaveOldValue(field: Field): void {
  if (field === offered) offered = null
}

/** A text that was offered for the next one turns out to be refused: it goes on. */
export function resumeField(field: unknown): void {
  if (isField(field) && isOffered(field)) continueField(field)
}

/**
 * A field is left with Enter. Where what it holds then turns out to be refused, its text goes on when it is entered again.
 */
export function sendField(field: Field, isRefused: () => boolean): void {
  sent = { field, text: field.value, isRefused }
}

export const isPlainNumber = (text: string): boolean =>
  /^\s*[-−+]?(?:[\d.,\s]*|oo|∞)$/.test(withPlainPoints(text))

let offered: Field | null = null

/** The old values that were selected, whether somebody had pointed into their field or not. */
const selected = new WeakMap<Field, { text: string; part?: string }>()

let sent: { field: Field; text: string; isRefused(): boolean } | null = null

/** A refused text is there to be mended, and one's own of several lines to be added to, as a list of data is. */
const isUnfinished = (field: Field) =>
  field.dataset.draft !== undefined ||
  field.ariaInvalid === 'true' ||
  (field === sent?.field && field.value === sent.text && sent.isRefused()) ||
  (field.value.includes('\n') && !isExample(field))

function selectAll(field: Field) {
  // A formula draws what is selected only when it is told so by a command.
  if (isMathField(field)) field.executeCommand('selectAll')
  else field.select()
  selected.set(field, { text: field.value })
}

const rangeIn = (field: Field) =>
  isMathField(field) ? field.selection.ranges[0]!.toSorted((a, b) => a - b) : selectionOf(field)

/** Whether all of its text is selected: what is typed next takes its place. */
export function isWhole(field: Field): boolean {
  const end = isMathField(field) ? field.lastOffset : field.value.length
  const [from, to] = rangeIn(field)
  return end > 0 && from === 0 && to === end
}

/**
 * Whether what comes next, as `beforeinput` tells, begins another text, and doesn't go on in the one that stands there. In a field
 * that nobody is in, an app writes a number out.
 */
export const isWrittenOver = (field: Field): boolean =>
  !field.value || (field === document.activeElement && isWhole(field))
