/*
 * Puts a menu with nested entries beside a strip of tabs and writes the chosen entry in an output.
 * The entries, the button and the keys all act on the same `menu`, whose element is appended with
 * the rest.
 */
import { type AppMenu, createAppMenu, type MenuItem } from '../../src/kit/menu.ts'
import { createTabStrip } from '../../src/kit/tab-strip.ts'
import type { AppModule } from '../../src/shell/apps/contract.ts'
import { ElementBuilder as h } from '../../src/shell/ui/dom.ts'

/** A menu of twelve entries and a strip of twenty tabs. */
export default {
  mount(host) {
    const said = h('output', { 'aria-label': 'Elegido' }, 'nada')
    const choose = (label: string): MenuItem => ({
      label,
      // `menu` is declared further down, so it may be read only when an entry runs, as here.
      run: () => said.replaceChildren(`${label}, menú ${menu.isOpen() ? 'abierto' : 'cerrado'}`),
    })
    // Numbering starts at 2 because 'Ejemplos' is the first entry; these ten end at 11 and
    // 'Última' is the twelfth.
    const numbered = Array.from({ length: 10 }, (_, i) => choose(`Entrada ${i + 2}`))
    const menu: AppMenu = createAppMenu(() => [
      { label: 'Ejemplos', children: [choose('Uno'), { label: 'Más', children: [choose('Hondo')] }] },
      ...numbered,
      choose('Última'),
    ])
    const open = h('button.btn', { type: 'button', onclick: menu.open }, 'Abrir')
    const tabs = Array.from({ length: 20 }, (_, i) => h('button', { type: 'button' }, `Pestaña ${i + 1}`))
    const strip = createTabStrip(h('div', {}, ...tabs), open)
    const reveal = h(
      'button.btn',
      { type: 'button', onclick: () => strip.reveal(tabs[15]!) },
      'Mostrar la 16',
    )
    host.append(strip.el, h('p.row', {}, reveal, h('input.field', { 'aria-label': 'Texto' })), said, menu.el)
    return {
      // An open menu gets the first say over a key. Returning true tells that the key was used,
      // and any action but 'menu' is left to others.
      onKey(key) {
        if (menu.handleKey(key)) return true
        if (key.action === 'menu') menu.open()
        return key.action === 'menu'
      },
    }
  },
} satisfies AppModule
