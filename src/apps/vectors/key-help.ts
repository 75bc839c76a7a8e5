import type { KeyEvent } from '../../shell/keys/model.ts'
import { ElementBuilder as h } from '../../shell/ui/dom.ts'
import { iconButton, iconClose } from '../../shell/ui/icons.ts'
import help from './help.ts'
import { syntaxTable } from './panels/parts.ts'

export type KeyHelp = ReturnType<typeof createKeyHelp>

export function createKeyHelp() {
  const close = iconButton(iconClose, 'Cerrar (esc)')
  const el = h(
    '.vx-keyhelp',
    { role: 'dialog', 'aria-label': 'Ayuda de teclas', hidden: true },
    h('.vx-keyhead', {}, h('b', {}, 'Teclas'), close),
    syntaxTable('kbd', help.shortcuts),
  )
  const setShown = (isShown: boolean) => void el.toggleAttribute('hidden', !isShown)
  close.addEventListener('click', () => setShown(false))

  return {
    el,
    show: () => setShown(true),
    /** While it is shown, it takes every key. */
    handleKey({ action }: KeyEvent): boolean {
      if (el.hidden) return false
      if (action === 'esc' || action === 'enter' || action === 'menu') setShown(false)
      else if (action === 'up' || action === 'down') el.scrollTop += action === 'up' ? -60 : 60
      return true
    },
  }
}
