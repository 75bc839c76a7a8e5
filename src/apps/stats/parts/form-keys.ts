import { fire, insertAtCaret } from '../../../kit/keys.ts'
import type { KeyEvent } from '../../../shell/keys/model.ts'

/** Forms compute as one types, so Enter only brings the answer into view; a field further down has it right under it. */
export function applyKeyToForm(pane: HTMLElement, field: Element | null, { action }: KeyEvent): boolean {
  if (action !== 'enter' || !field) return false
  if (field instanceof HTMLTextAreaElement) insertAtCaret(field, '\n')
  else if (pane.querySelector('.form')?.contains(field)) return false
  else fire(field, 'change')
  return true
}
