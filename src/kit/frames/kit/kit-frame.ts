import type { AppContext, AppHandle } from '../../../shell/apps/contract.ts'
import type { KeyEvent } from '../../../shell/keys/model.ts'
import {
  createPhysicalKeyHandler,
  editText,
  focusedField,
  insertAtCaret,
  type TextField,
} from '../../keys.ts'
import type { AppMenu, MenuItem } from '../../menu.ts'
import { applyDpad } from '../d-pad.ts'
import { cycleFocus } from '../focus.ts'
import { createTabbedScreen, type TabPage } from '../tabbed-screen.ts'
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

export interface KitFrameOptions {
  ctx: AppContext
  /** The app's record, from `createSavedState`; its `tab` holds the id of the open tab. */
  state: { tab: string }
  persist(): void
  /** A style class of the app's own. */
  cls: string
  tabs: readonly (readonly [id: string, label: string, tab: KitTab])[]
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
  handle: Required<AppHandle>
}

const FIELD = 'input.lgk-in, textarea.lgk-in'

/** A tabbed screen whose inputs are text fields holding formulas in symbols; the keypad types the symbols of each. */
export function createKitFrame(
  host: HTMLElement,
  { ctx, state, persist, cls, tabs, menu }: KitFrameOptions,
): KitFrame {
  let last: TextField | null = null
  const pages = new Map(tabs.map(([id, , tab]) => [id, tab]))
  const screen = createTabbedScreen<KitTab>(host, {
    prefix: 'lgk',
    className: cls,
    tabs: tabs.map(([id, label]) => [id, label] as const),
    state,
    persist,
    bus: ctx.bus,
    eager: true,
    tabKey: false,
    build: (id) => pages.get(id)!,
    show: (page) => page.onShow?.(),
    menu: () => menu?.() ?? [],
  })
  const { root } = screen

  root.addEventListener('focusin', ({ target }) => {
    if (target instanceof Element && target.matches(FIELD)) last = target as TextField
  })
  const isEnterInLine = ({ key, isComposing, target }: KeyboardEvent) =>
    key === 'Enter' && !isComposing && (target as Element).matches('input.lgk-in')
  root.addEventListener('keydown', (event) => isEnterInLine(event) && screen.expectAnswer(), true)
  // A field that has nothing better to do with Enter leaves it to the tab.
  root.addEventListener('keydown', (event) => {
    if (!isEnterInLine(event) || event.defaultPrevented) return
    event.preventDefault()
    screen.page()?.run?.()
  })

  const focused = () => {
    const field = focusedField(root)
    return field?.matches(FIELD) ? (field as TextField) : null
  }
  const goOn = (direction: 1 | -1) => cycleFocus(screen.page()?.fields() ?? [], direction)

  function target(): TextField | null {
    const remembered = last && root.contains(last) && last.getClientRects().length ? last : null
    return focused() ?? remembered ?? (goOn(1) ? focused() : null)
  }

  function type(text: string): boolean {
    const field = target()
    if (!field) return false
    const before = field.value.slice(0, field.selectionStart ?? undefined)
    insertAtCaret(field, typedSymbol(field.dataset.sym as SymbolKind, before, text))
    field.focus()
    return true
  }

  function onKey(key: KeyEvent): boolean {
    if (screen.handleKey(key) || screen.page()?.onKey?.(key)) return true
    const field = focused()
    if (moveByLine(field, key) || applyDpad(screen.pane(), key)) return true
    switch (key.action) {
      case 'enter':
        screen.expectAnswer()
        screen.page()?.run?.()
        return true
      case 'tab':
        goOn(key.shift ? -1 : 1)
        return true
      case 'up':
      case 'down':
        return true
      case 'esc': {
        const held = field ?? root.querySelector<HTMLElement>('select:focus, [data-walked]')
        held?.blur()
        return Boolean(held)
      }
      case 'left':
      case 'right':
        if (field) editText(field, key)
        else screen.step(key.action === 'left' ? -1 : 1)
        return true
      case 'del':
      case 'clear':
        return Boolean(field && editText(field, key))
      case undefined:
        return Boolean(key.ascii && type(key.ascii))
      default:
        return false
    }
  }

  // On a real keyboard Tab goes from control to control as everywhere, and the space bar starts no formula.
  const onPhysicalKey = (key: KeyEvent) =>
    key.ascii === ' ' ? Boolean(screen.page()?.onKey?.(key)) : key.action !== 'tab' && onKey(key)
  root.addEventListener(
    'keydown',
    createPhysicalKeyHandler(root, screen.menu, onPhysicalKey, { characters: true }),
  )
  screen.select(state.tab)
  return {
    root,
    menu: screen.menu,
    setTab: screen.select,
    expectAnswer: screen.expectAnswer,
    target,
    handle: {
      onKey,
      handlesPhysicalKeys: true,
      onShow: screen.show,
      onHide: screen.hide,
      unmount: screen.unmount,
    },
  }
}

/** Up and down inside a text of several lines; false where there is no further line. */
function moveByLine(field: TextField | null, { action }: KeyEvent): boolean {
  if (!(field instanceof HTMLTextAreaElement) || (action !== 'up' && action !== 'down')) return false
  const lines = field.value.split('\n')
  const count = field.value.slice(0, field.selectionStart).split('\n').length + (action === 'up' ? -1 : 1)
  if (count < 1 || count > lines.length) return false
  const end = lines.slice(0, count).join('\n').length
  field.setSelectionRange(end, end)
  return true
}
