/*
 * Holds a stack of menu levels and shows the top one in a modal dialog, with one numbered list
 * that is refilled as the level changes. Picking an entry either pushes its submenu or closes the
 * whole stack and runs it. Going back pops a level, or closes the stack at the first one. Digits
 * typed into the dialog come through its keydown, other keys through `onKey`.
 */
import { createNumberedList, type NumberedEntry } from '../../../kit/numbered-list.ts'
import type { KeyEvent } from '../../../shell/keys/model.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { iconButton, iconClose, iconPrevious } from '../../../shell/ui/icons.ts'

/** An entry of the calculator's menus: it opens further entries (`submenu`) or does something (`run`). */
export interface CalcMenuItem extends NumberedEntry {
  submenu?: () => CalcMenuItem[]
  run?: () => void
}

/** The calculator's menus, one on top of the other. They show what is current, and each is left where it was. */
export function createCalcMenuStack(parent: HTMLElement, { onClose }: { onClose(): void }) {
  // Empty means closed. The last level is the one on screen, and `at` is the row to start from
  // when it is shown.
  let levels: { title: string; items: CalcMenuItem[]; at: number }[] = []

  const backButton = iconButton(iconPrevious, 'Volver')
  const closeButton = iconButton(iconClose, 'Cerrar menú')
  const title = h('span.calc-menu-title', { id: 'calc-menu-title' })
  const list = createNumberedList<CalcMenuItem>({
    pick,
    opensMore: ({ submenu }) => Boolean(submenu),
    pastNine: '·',
  })
  const dialog = h(
    '.g2d-menu.calc-menu',
    {
      role: 'dialog',
      'aria-modal': 'true',
      'aria-labelledby': 'calc-menu-title',
      tabindex: -1,
      hidden: true,
    },
    h('.g2d-menu-title', {}, backButton, title, closeButton),
    list.el,
  )
  const scrim = h('.calc-scrim', { hidden: true })
  parent.append(scrim, dialog)

  backButton.addEventListener('click', back)
  closeButton.addEventListener('click', close)
  scrim.addEventListener('click', close)
  dialog.addEventListener('keydown', (event) => {
    if (!/^\d$/.test(event.key) || event.ctrlKey || event.metaKey || event.altKey) return
    event.preventDefault()
    list.handleKey({ id: event.key })
  })

  function open(title: string, items: CalcMenuItem[]) {
    levels = [{ title, items, at: 0 }]
    scrim.hidden = false
    dialog.hidden = false
    showLevel()
    dialog.focus({ preventScroll: true })
  }

  function close() {
    // A second call does nothing, so `onClose` runs once per closing.
    if (!levels.length) return
    levels = []
    scrim.hidden = true
    dialog.hidden = true
    onClose()
  }

  function back() {
    if (levels.length < 2) return close()
    levels.pop()
    showLevel()
  }

  function showLevel() {
    const level = levels.at(-1)!
    title.textContent = level.title
    backButton.hidden = levels.length < 2
    list.show(level.items, level.at)
  }

  function pick({ label, submenu, run }: CalcMenuItem) {
    if (submenu) {
      // Kept before the push, while the last level is still the one being left; `back` returns to
      // this row.
      levels.at(-1)!.at = list.at()
      const items = submenu()
      // The list gets -1 when no entry is checked.
      levels.push({ title: label, items, at: items.findIndex(({ checked }) => checked) })
      return showLevel()
    }
    // Closing comes first because `run` may open a menu: closing afterwards would empty the new
    // levels.
    close()
    run?.()
  }

  function onKey(key: KeyEvent): boolean {
    if (!levels.length) return false
    const { action } = key
    if (action === 'right') list.handleKey({ id: 'enter', action: 'enter' })
    else if (action === 'left' || action === 'esc' || action === 'del') back()
    else if (action === 'menu') close()
    else list.handleKey(key)
    // An open menu takes the key even if the list has no use for it.
    return true
  }

  return { open, close, isOpen: () => levels.length > 0, onKey }
}
