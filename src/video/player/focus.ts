import type { MathfieldElement } from 'mathlive'
import { isOnButton } from './header.ts'

/** The focus goes into the big player, and back to what had it outside. `resting` is where it belongs meanwhile. */
export function createFocusKeeper(panel: HTMLElement, isBig: () => boolean, resting: () => HTMLElement) {
  let previous: Element | null = null

  // Whoever clicks a button has not gone to it: Space still pauses. Whoever walks with the keyboard presses it.
  let isPointing = false
  for (const type of ['pointerdown', 'keydown'])
    panel.addEventListener(type, () => (isPointing = type === 'pointerdown'), true)
  for (const type of ['click', 'change']) {
    panel.addEventListener(type, (event) => {
      if (isPointing && isBig() && (type === 'change' || isOnButton(event)))
        panel.focus({ preventScroll: true })
    })
  }

  return {
    take() {
      const focused = document.activeElement
      if (panel.contains(focused) && focused?.checkVisibility()) return
      // After a panel has closed, a formula field holds the focus a moment before the browser knows.
      const field = [...document.querySelectorAll<MathfieldElement>('math-field')].find((el) => el.hasFocus())
      if (!panel.contains(focused)) previous = field ?? focused
      resting().focus({ preventScroll: true })
    },
    giveBack() {
      const focused = document.activeElement
      if (!(focused instanceof HTMLElement && panel.contains(focused))) return
      focused.blur()
      if (previous instanceof HTMLElement && previous.checkVisibility())
        previous.focus({ preventScroll: true })
    },
  }
}
