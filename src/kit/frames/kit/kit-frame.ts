import type { AppContext, FrameHandle } from '../../../shell/apps/contract.ts'
import type { KeyEvent } from '../../../shell/keys/model.ts'
import { fire, type TextField } from '../../keys.ts'
import type { AppMenu, MenuItem } from '../../menu.ts'
import { cycleFocus, isReachable } from '../focus.ts'
import { createTabbedScreen, type TabbedScreen, type TabPage } from '../tabbed-screen.ts'
import { type SymbolKind, typedSymbol } from './key-symbols.ts'

export * from './kit-parts.ts'

/** One tab of a kit frame. */
export interface KitTab extends TabPage {
  /** Its text fields, in the order in which the keypad goes through them. */
  fields(): readonly TextField[]
  /** Sees every key before the frame, outside the fields a real keyboard's too; true when it has handled it. */
  onKey?(key: KeyEvent): boolean
  /** What Enter does. */
  run?(): unknown
  /** The tab has become visible. */
  onShow?(): void
}

export interface KitFrameOptions<Tab extends string> {
  ctx: AppContext
  /** The app's record, from `createSavedState`; its `tab` holds the id of the open tab. */
  state: { tab: string }
  persist(): void
  close?(): void
  /** A style class of the app's own. */
  cls: string
  /** What each tab is called, by its id. */
  tabs: Readonly<Record<Tab, string>>
  views: Readonly<Record<NoInfer<Tab>, KitTab>>
  /** What the menu shows after the entries of the open tab. */
  menu?(): readonly MenuItem[]
}

export interface KitFrame {
  root: HTMLElement
  menu: AppMenu
  setTab(id: string): void
  /** Before a computation that neither Enter nor a primary button started: its answer will come into view. */
  expectAnswer(): void
  /** Where a symbol button types: the text field with the focus, the last one that had it, or the tab's first. */
  target(): TextField | null
  /** What the app gives back to the shell, with hooks of its own where it needs them. */
  handle: FrameHandle
}

/** A tabbed screen whose inputs are text fields holding formulas in symbols; the keypad types the symbols of each. */
export function createKitFrame<Tab extends string>(
  host: HTMLElement,
  { ctx, cls, views, menu, ...options }: KitFrameOptions<Tab>,
): KitFrame {
  const screen: TabbedScreen<KitTab> = createTabbedScreen<KitTab>(host, {
    prefix: 'lgk',
    className: cls,
    ...options,
    bus: ctx.bus,
    eager: true,
    tabKey: false,
    build: (id) => views[id as Tab],
    show: (page) => page.onShow?.(),
    menu: () => menu?.() ?? [],
    pageKey: (page, key) => page.onKey?.(key),
    run: (page) => page.run?.(),
    otherKey,
    // On a real keyboard Tab goes from control to control as everywhere, and the space bar starts no formula.
    realKey: (key) =>
      key.ascii === ' ' ? Boolean(screen.page()?.onKey?.(key)) : key.action !== 'tab' && screen.onKey(key),
    characters: true,
    writing: {
      main: () =>
        screen
          .page()
          ?.fields()
          .find((field) => isReachable(field) && !field.matches('[readonly]')),
      textOf({ id, ascii }, { dataset, value, selectionStart }) {
        // A real keyboard has braces of its own.
        if (id === ascii && /[[\]]/.test(id)) return ascii
        const before = value.slice(0, selectionStart ?? undefined)
        return ascii && typedSymbol(dataset.sym as SymbolKind, before, ascii)
      },
    },
  })
  const { root } = screen

  const isEnterInLine = ({ key, isComposing, target }: KeyboardEvent) =>
    key === 'Enter' && !isComposing && (target as Element).matches('input.lgk-in')
  root.addEventListener('keydown', (event) => isEnterInLine(event) && screen.expectAnswer(), true)
  // A field that has nothing better to do with Enter leaves it to the tab.
  root.addEventListener('keydown', (event) => {
    if (!isEnterInLine(event) || event.defaultPrevented) return
    event.preventDefault()
    fire(event.target as Element, 'change')
    screen.page()?.run?.()
  })

  /** Without a field that has a use for them, left and right go from tab to tab. */
  function otherKey({ action, shift }: KeyEvent): boolean {
    if (action === 'tab') cycleFocus(screen.page()?.fields() ?? [], shift ? -1 : 1)
    else if (action === 'left' || action === 'right') screen.step(action === 'left' ? -1 : 1)
    else return action === 'up' || action === 'down'
    return true
  }

  screen.select(options.state.tab)
  return {
    root,
    menu: screen.menu,
    setTab: screen.select,
    expectAnswer: screen.expectAnswer,
    target: screen.handle.writing.target as () => TextField | null,
    handle: screen.handle,
  }
}
