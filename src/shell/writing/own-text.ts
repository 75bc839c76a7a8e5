import { asOneValue } from '../../engines/text/one-value.ts'
import { withoutDoubt, withPlainMatrices } from '../../engines/text/own-numbers.ts'
import { insertAtCaret, isTextField, rewrite, selectionOf, type TextField } from '../ui/text-field.ts'

/** A text of this program as it is written into a plain field: its numbers keep their value beside those that somebody has typed. */
export function inPlainField(text: string, field: TextField): string {
  const root = field.closest('.app-host, [role=dialog]') ?? document
  const typed = [...root.querySelectorAll('input, textarea')].filter(isTextField).map(({ value }) => value)
  const isTable = !/[()[\]{}]/.test(text)
  const pointed = isTable ? text.replace(LONE_COMMA, '$1.$2') : text
  return withoutDoubt(withPlainMatrices(pointed), typed.join(' '))
}

/** Tables that are copied from here may have decimal commas. */
const LONE_COMMA = /(?<![\w.,])(\d+),(\d{3})(?![\d.,])/g

/** An answer that a key has written into an empty field. */
let lone: { field: TextField; text: string } | undefined

/** Writes an answer at the caret as one value. Alone in its field it needs no brackets yet: many take only numbers. */
export function insertAnswer(field: TextField, answer: string): void {
  const text = inPlainField(answer, field)
  const [start, end] = selectionOf(field)
  const isAlone = start === 0 && end === field.value.length
  insertAtCaret(field, isAlone ? text : asOneValue(text))
  lone = isAlone ? { field, text } : undefined
}

/** What computes with a lone answer takes all of it: ² behind −1.25 is 1.5625. */
export function holdAnswer(field: unknown, next: string): void {
  if (!lone || field !== lone.field || lone.field.value !== lone.text || !/^[\^*/·×÷!%²³]/.test(next)) return
  rewrite(lone.field, asOneValue(lone.text))
}
