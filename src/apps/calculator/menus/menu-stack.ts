import type { KeyEvent } from '../../../shell/keys/model.ts'
import { announceText } from '../../../shell/ui/announce.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { iconButton, iconClose, iconPrevious } from '../../../shell/ui/icons.ts'

/** An entry of the calculator's numbered menus: it opens further entries (`submenu`) or does something (`run`). */
export interface CalcMenuItem {
  label: string
  /** A short text at the right. */
  hint?: string
  /** Present on a choice among several: whether it is the current one. */
  checked?: boolean
  disabled?: boolean
  submenu?: () => CalcMenuItem[]
  run?: () => void
}

interface Level {
  title: string
  items: CalcMenuItem[]
  index: number
}

/**
 * The calculator's menus: lists whose entries are picked by number, with the arrows or by pointer, one on top of the
 * other. They show what is current, which the menus of other apps do not need.
 */
export function createCalcMenuStack(parent: HTMLElement, { onClose }: { onClose(): void }) {
  let levels: Level[] = []

  const backButton = iconButton(iconPrevious, 'Volver')
  const closeButton = iconButton(iconClose, 'Cerrar menú')
  const title = h('span.calc-menu-title', { id: 'calc-menu-title' })
  const list = h('ol.g2d-menu-list', { role: 'menu' })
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
    list,
  )
  const scrim = h('.calc-scrim', { hidden: true })
  parent.append(scrim, dialog)

  backButton.addEventListener('click', back)
  closeButton.addEventListener('click', close)
  scrim.addEventListener('click', close)
  dialog.addEventListener('keydown', (event) => {
    if (!/^[1-9]$/.test(event.key) || event.ctrlKey || event.metaKey || event.altKey) return
    event.preventDefault()
    choose(Number(event.key) - 1)
  })

  function open(title: string, items: CalcMenuItem[]) {
    levels = [{ title, items, index: 0 }]
    scrim.hidden = false
    dialog.hidden = false
    showLevel()
    dialog.focus({ preventScroll: true })
  }

  function close() {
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
    list.replaceChildren(
      ...level.items.map(({ label, hint, checked, disabled, submenu }, index) =>
        h(
          'li.g2d-menu-item',
          {
            role: checked === undefined ? 'menuitem' : 'menuitemradio',
            'aria-checked': checked === undefined ? null : String(checked),
            'aria-disabled': disabled && 'true',
            'aria-haspopup': submenu && 'menu',
            onclick: () => choose(index),
            onpointermove: () => index !== level.index && select(index),
          },
          h('span.g2d-menu-num', {}, index < 9 ? index + 1 : '·'),
          h('span.g2d-menu-label', {}, label),
          hint && h('span.calc-menu-hint', {}, hint),
          checked && h('span.calc-menu-mark', { 'aria-hidden': 'true' }, '✓'),
          submenu && h('span.g2d-menu-sub', { 'aria-hidden': 'true' }, '▸'),
        ),
      ),
    )
    select(level.index)
    list.children[level.index]?.scrollIntoView({ block: 'nearest' })
  }

  function select(index: number) {
    const level = levels.at(-1)!
    list.children[level.index]?.removeAttribute('aria-current')
    level.index = index
    list.children[index]?.setAttribute('aria-current', 'true')
  }

  function move(step: number) {
    const { items, index } = levels.at(-1)!
    if (!items.length) return
    const next = (index + step + items.length) % items.length
    select(next)
    list.children[next]!.scrollIntoView({ block: 'nearest' })
    announceText(items[next]!.label)
  }

  function choose(index: number) {
    const item = levels.at(-1)?.items[index]
    if (!item || item.disabled) return
    select(index)
    if (item.submenu) {
      const items = item.submenu()
      levels.push({
        title: item.label,
        items,
        index: Math.max(
          0,
          items.findIndex(({ checked }) => checked),
        ),
      })
      showLevel()
      return
    }
    close()
    item.run?.()
  }

  function onKey({ id, action }: KeyEvent): boolean {
    const level = levels.at(-1)
    if (!level) return false
    if (action === 'up' || action === 'down') move(action === 'up' ? -1 : 1)
    else if (action === 'enter' || action === 'right') choose(level.index)
    else if (action === 'left' || action === 'esc' || action === 'del') back()
    else if (action === 'menu') close()
    else if (/^[1-9]$/.test(id)) choose(Number(id) - 1)
    return true
  }

  return { open, close, isOpen: () => levels.length > 0, onKey }
}
