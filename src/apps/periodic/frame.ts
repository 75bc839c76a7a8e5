import { createSavedState } from '../../kit/frames/saved-state.ts'
import { createTabbedScreen, type TabbedScreen, type TabPage } from '../../kit/frames/tabbed-screen.ts'
import { PHYSICAL_ACTIONS } from '../../kit/keys.ts'
import { type MenuItem, optionsMenu } from '../../kit/menu.ts'
import type { AppContext, AppHandle } from '../../shell/apps/contract.ts'
import type { KeyEvent } from '../../shell/keys/model.ts'
import { createElementCard } from './card/card.ts'
import { type PeriodicState, periodicSchema } from './state.ts'
import { TAB_NAMES } from './tab-names.ts'

export interface PeriodicTabContext {
  ctx: AppContext
  /** The live record. Whatever a control changes in it is saved; other changes need `persist`. */
  state: PeriodicState
  persist(): void
  /** Opens the card of an element. */
  abreFicha(z: number): void
}

export interface PeriodicTab extends Omit<TabPage, 'menu'> {
  /** Its entries of the menu, which gives way to the card's while that is open. */
  entries?(): MenuItem[]
  /** It has come into view, also from under the card. */
  onShow?(): void
  /** `pane` is what scrolls. True when the key was used. */
  onKey(key: KeyEvent, pane: HTMLElement): boolean
}

/** The tabs, and over them the card of an element, which takes the keys and the menu while it is open. */
export function mountFrame(
  host: HTMLElement,
  ctx: AppContext,
  views: Record<keyof typeof TAB_NAMES, (context: PeriodicTabContext) => PeriodicTab>,
): AppHandle {
  const saved = createSavedState(ctx.store, 'periodic', periodicSchema, 300)
  const { state, persist } = saved
  const context = { ctx, state, persist, abreFicha: (z: number) => card.open(z) }
  const screen: TabbedScreen<PeriodicTab> = createTabbedScreen<PeriodicTab>(host, {
    prefix: 'tg',
    className: 'pt',
    label: 'Tabla periódica',
    tabs: TAB_NAMES,
    ...saved,
    bus: ctx.bus,
    eager: false,
    tabKey: false,
    build: (id) => views[id as keyof typeof views](context),
    show: (tab) => tab.onShow?.(),
    pageKey(tab, key) {
      if (card.isOpen()) card.onKey(key)
      else if (key.action === 'tab') screen.step(key.shift ? -1 : 1)
      else return tab.onKey(key, screen.pane())
      return true
    },
    // On a real keyboard Tab goes from control to control as everywhere, and the space bar starts no text.
    realKey: (key) => key.action !== 'tab' && key.ascii !== ' ' && onKey(key),
    characters: true,
    menu: (tab) => (card.isOpen() ? card.menu() : [...(tab.entries?.() ?? []), goToTab]),
  })
  const { root, onKey } = screen
  const goToTab = optionsMenu('Ir a pestaña', Object.entries(TAB_NAMES), screen.select)
  const card = createElementCard({
    ...context,
    covers: [...root.children].filter((child) => child !== screen.menu.el),
    onClose({ z }) {
      state.tabla.cursor = z
      persist()
      screen.page()?.onShow?.()
    },
    onSeeInTab({ simbolo }) {
      state.elemento.el = simbolo
      screen.rebuild('elemento')
      screen.select('elemento')
      screen.pane().scrollTop = 0
    },
  })
  screen.menu.el.before(card.el)

  // A line of text has no use for these three.
  root.addEventListener('keydown', (event) => {
    const isInLine = (event.target as Element).matches('input[type=text]') && !event.isComposing
    if (!isInLine || event.defaultPrevented || !['Enter', 'ArrowUp', 'ArrowDown'].includes(event.key)) return
    const action = PHYSICAL_ACTIONS[event.key]!
    if (onKey({ id: action, action, shift: false, alpha: false })) event.preventDefault()
  })
  // A choice is one step with the fields that its `change` takes along.
  root.addEventListener('input', ({ target }) => target instanceof HTMLSelectElement || persist())
  root.addEventListener('change', persist)
  screen.select(state.tab)

  return {
    ...screen.handle,
    onHide() {
      screen.handle.onHide()
      screen.menu.close()
      card.close()
    },
  }
}
