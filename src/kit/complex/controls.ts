import { ElementBuilder as h } from '../../shell/ui/dom.ts'
import { createScrollRow } from '../../shell/ui/scroll-row.ts'
import { type AppMenu, createAppMenu, type MenuItem } from '../menu.ts'

/** The numbered menu of an app on the complex-plane kit, under a title of its own. */
export function NumberedMenu(
  getItems: () => readonly MenuItem[],
  options: { title?: string; onClose?: () => void } = {},
): AppMenu {
  const menu = createAppMenu(getItems, options)
  menu.el.classList.add('pm-menu')
  return menu
}

/**
 * A strip of tabs; the first one is selected. `select` and `next` only mark a tab, and `onSelect` tells of those that
 * the user picks on the strip itself. A tab's panel is labelled by the button "pm-tab-" + id.
 */
export function AppTabStrip<Id extends string>(
  tabs: readonly { id: Id; label: string }[],
  onSelect: (id: Id) => void,
): { el: HTMLElement; select(id: Id): void; next(step?: number): Id } {
  let current = 0
  const buttons = tabs.map(({ id, label }) =>
    h(
      'button.pm-tab',
      { type: 'button', role: 'tab', id: `pm-tab-${id}`, dataset: { id }, onclick: () => pick(id) },
      label,
    ),
  )
  const row = createScrollRow(h('.pm-tabs.app-tabrow', { role: 'tablist' }, ...buttons), {
    prev: 'Pestañas anteriores',
    next: 'Más pestañas',
    grow: true,
  })
  row.el.addEventListener('keydown', (event) => {
    if (event.key !== 'ArrowLeft' && event.key !== 'ArrowRight') return
    event.preventDefault()
    event.stopPropagation()
    onSelect(next(event.key === 'ArrowLeft' ? -1 : 1))
    buttons[current]!.focus()
  })

  /** An id that names no tab selects the first. */
  function select(id: Id) {
    current = Math.max(
      0,
      tabs.findIndex((tab) => tab.id === id),
    )
    for (const [i, button] of buttons.entries()) {
      button.ariaSelected = String(i === current)
      button.tabIndex = i === current ? 0 : -1
    }
    row.reveal(buttons[current]!)
  }
  function pick(id: Id) {
    select(id)
    onSelect(id)
  }
  function next(step = 1): Id {
    const { id } = tabs[(((current + step) % tabs.length) + tabs.length) % tabs.length]!
    select(id)
    return id
  }

  select(tabs[0]!.id)
  return { el: row.el, select, next }
}
