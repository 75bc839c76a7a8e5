import type { KeyEvent } from '../shell/keys/model.ts'
import { isField, selectedIn } from '../shell/writing/field.ts'
import { applyDpad } from './frames/d-pad.ts'
import { goTo, isReachable } from './frames/focus.ts'

/**
 * The keypad's way to the buttons in a list of answers, and through them to the worked steps. Tab goes to the first
 * button of the chosen row; there the d-pad walks and Enter presses. Tab and Esc `leave` for the input line; so does
 * every other key, which is then left to the caller.
 */
export function walkRowButtons(
  list: HTMLElement,
  chosen: Element | null | undefined,
  key: KeyEvent,
  leave: () => void,
): boolean {
  const isWalking = () =>
    list.contains(document.activeElement) && document.activeElement!.matches('[data-walked]')
  if (!isWalking()) {
    const first = key.action === 'tab' && [...(chosen?.querySelectorAll('button') ?? [])].find(isReachable)
    if (first) goTo(first)
    return Boolean(first)
  }
  if (!applyDpad(list, key)) {
    if (key.action === 'left' || key.action === 'right') return true
    // A formula takes the focus a little later, and the next key is not for this button any more.
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
    leave()
    return key.action === 'tab' || key.action === 'esc'
  }
  if (key.action === 'enter') document.activeElement?.closest('details')?.scrollIntoView({ block: 'nearest' })
  // The button may have gone with its row.
  if (document.activeElement === document.body) leave()
  return true
}

/** With Ctrl+C, `copy` takes the chosen row, unless a part of the line or of the page is selected. */
export function copyChosenRow(root: HTMLElement, isChosen: () => boolean, copy: () => void): void {
  root.addEventListener(
    'copy',
    (event) => {
      const { target } = event
      const isSelected = isField(target) ? selectedIn(target) : !getSelection()?.isCollapsed
      if (!isChosen() || isSelected) return
      event.preventDefault()
      event.stopPropagation()
      copy()
    },
    { capture: true },
  )
}
