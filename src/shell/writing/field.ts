import type { MathField } from '../formula/caret.ts'
import { isTextField, moveCaret, type TextField } from '../ui/text-field.ts'
import { isExample } from './examples.ts'

/** What a person writes in. */
export type Field = TextField | MathField

export const isMathField = (element: unknown): element is MathField =>
  element instanceof HTMLElement && element.localName === 'math-field'

export const isField = (element: unknown): element is Field => isTextField(element) || isMathField(element)

/** The mark of a line that is emptied when it is sent: what it holds is being written, and never an old value. */
export const DRAFT = { 'data-draft': '' }

/**
 * Gives the focus to a field. An example or an old value in it is selected: what is typed next replaces it, and an arrow
 * key keeps it.
 */
export function enterField(field: Field): void {
  field.focus({ preventScroll: true })
  field.scrollIntoView({ block: 'nearest' })
  selectOldValue(field)
}

export function selectOldValue(field: Field): void {
  if (!field.value || isUnfinished(field)) return
  field.select()
  if (isMathField(field)) oldFormulas.set(field, field.value)
}

/** A template that is written over an old formula takes its place, where it would enclose any other selection. */
export function dropOldFormula(field: MathField): void {
  const isWhole = !field.selectionIsCollapsed && oldFormulas.get(field) === field.value
  oldFormulas.delete(field)
  if (isWhole) field.executeCommand('deleteAll')
}

/**
 * Whether a field was left for a panel of the device, such as the catalog: it gets the focus back when that closes, and
 * nothing that is being written in it has ended.
 */
export const isLeftForPanel = ({ relatedTarget }: FocusEvent): boolean =>
  relatedTarget instanceof Element && !relatedTarget.closest('.app-host')

/** Gives the focus to a field whose text goes on: browsers disagree about where the caret of a new text stands. */
export function continueField(field: Field): void {
  field.focus({ preventScroll: true })
  if (isMathField(field)) field.position = field.lastOffset
  else moveCaret(field, field.value.length)
}

/** After Enter a value counts as old. Should it be refused, `resumeField` takes that back. */
export function settleField(field: Field): void {
  selectOldValue(field)
  settled = field
  field.addEventListener('blur', () => (settled = null), { once: true })
  field.addEventListener('input', () => (settled = null), { once: true })
}

export function resumeField(field: unknown): void {
  if (isField(field) && field === settled) continueField(field)
}

/** Whether its value is old since Enter. Once told, the field is in use again. */
export function unsettleField(field: Field): boolean {
  const wasSettled = field === settled
  if (wasSettled) settled = null
  return wasSettled
}

/**
 * A field is left with Enter. Where what it holds then turns out to be refused, its text goes on when it is entered again.
 */
export function sendField(field: Field, isRefused: () => boolean): void {
  sent = { field, text: field.value, isRefused }
}

let settled: Field | null = null

let sent: { field: Field; text: string; isRefused(): boolean } | null = null

const oldFormulas = new WeakMap<MathField, string>()

/** A refused text is there to be mended, and one's own of several lines to be added to, as a list of data is. */
const isUnfinished = (field: Field) =>
  field.dataset.draft !== undefined ||
  field.ariaInvalid === 'true' ||
  (field === sent?.field && field.value === sent.text && sent.isRefused()) ||
  (field.value.includes('\n') && !isExample(field.value))
