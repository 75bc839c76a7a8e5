import { applyDpad } from '../../../kit/frames/d-pad.ts'
import type { TabbedScreen } from '../../../kit/frames/tabbed-screen.ts'
import { applyKeyToFocusedField, fire, focusedField, insertAtCaret } from '../../../kit/keys.ts'
import type { KeyEvent } from '../../../shell/keys/model.ts'
import type { StatsTab } from '../tab.ts'

/** The keypad in a tab of forms. These compute as one types, so Enter only brings the answer into view. */
export function applyKeyToForm(screen: TabbedScreen<StatsTab>, key: KeyEvent): boolean {
  const pane = screen.pane()
  if (applyDpad(pane, key)) return true
  const field = focusedField(pane)
  if (key.action !== 'enter') {
    // Only the variables of a propagation have an uncertainty to write; elsewhere the key is taken for a sign.
    const ascii = key.ascii === '+-' ? (field instanceof HTMLTextAreaElement ? '±' : '-') : key.ascii
    return applyKeyToFocusedField(pane, { ...key, ascii }) ?? false
  }
  if (field instanceof HTMLTextAreaElement) {
    insertAtCaret(field, '\n')
    return true
  }
  if (field instanceof HTMLInputElement) {
    fire(field, 'change')
    field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }))
  }
  // A field further down has its answer right under it.
  if (!field || pane.querySelector('.form')?.contains(field)) screen.expectAnswer()
  return true
}
