import { walkPane } from '../../../kit/frames/focus.ts'
import type { TabbedScreen } from '../../../kit/frames/tabbed-screen.ts'
import { applyKeyToFocusedField, cycleSelect, fire, insertAtCaret } from '../../../kit/keys.ts'
import type { KeyEvent } from '../../../shell/keys/model.ts'
import type { StatsTab } from '../tab.ts'

/** Works a tab of forms with the keypad alone: up and down go through its controls, buttons and folds included. */
export function applyKeyToForm(screen: TabbedScreen<StatsTab>, key: KeyEvent): boolean {
  const { action } = key
  const pane = screen.pane()
  const controls = [...pane.querySelectorAll<HTMLElement>('input, select, textarea, button, summary')]
  const focused = controls.find((control) => control === document.activeElement)
  if (action === 'up' || action === 'down') {
    const reachable = controls.filter((control) => !control.closest('details:not([open]) > :not(summary)'))
    const moved = walkPane(pane, reachable, action === 'up' ? -1 : 1)
    const reached = document.activeElement
    if (reached !== focused && reached instanceof HTMLInputElement) reached.select()
    return moved
  }
  if (action === 'enter') {
    if (focused instanceof HTMLTextAreaElement) insertAtCaret(focused, '\n')
    else if (focused instanceof HTMLInputElement) {
      fire(focused, 'change')
      focused.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }))
    } else if (focused?.matches('button, summary')) focused.click()
    else screen.expectAnswer()
    return true
  }
  if (focused instanceof HTMLSelectElement && (action === 'left' || action === 'right')) {
    cycleSelect(focused, action === 'left' ? -1 : 1)
    return true
  }
  return applyKeyToFocusedField(pane, key.ascii === '+-' ? { ...key, ascii: '-' } : key) ?? false
}
