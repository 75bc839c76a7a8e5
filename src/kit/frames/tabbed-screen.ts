import type { AppContext } from '../../shell/apps/contract.ts'
import type { KeyEvent } from '../../shell/keys/model.ts'
import { ElementBuilder as h } from '../../shell/ui/dom.ts'
import { iconButton, iconMenu } from '../../shell/ui/icons.ts'
import { type AppMenu, createAppMenu, type MenuItem } from '../menu.ts'
import { createTabStrip } from '../tab-strip.ts'

/** What every tab of every frame has; each frame adds what it asks of its tabs. */
export interface TabPage {
  el: HTMLElement
  /** The entries that the app's menu shows while this tab is open. */
  menu?(): readonly MenuItem[]
  /** The theme has changed: the moment to read colours again. Styles follow by themselves. */
  refreshColors?(): void
}

export interface TabbedScreenOptions<Page extends TabPage> {
  /** Of the style classes. */
  prefix: 'lgk' | 'nx' | 'tg'
  className?: string
  /** The app's name. */
  label?: string
  tabs: readonly (readonly [id: string, label: string])[]
  /** Its `tab` holds the id of the open tab. */
  state: { tab: string }
  persist(): void
  bus: AppContext['bus']
  /** Gives a tab's page, once: when the tab is first shown, or with `eager` at the start. */
  build(id: string): Page
  eager: boolean
  /** Called each time that a page becomes visible. */
  show(page: Page): void
  menu(page: Page): readonly MenuItem[]
  /** Whether the tab key goes from tab to tab, and the menu lists them; otherwise it goes from field to field. */
  tabKey: boolean
}

export interface TabbedScreen<Page extends TabPage> {
  root: HTMLElement
  menu: AppMenu
  page(): Page
  pages(): Page[]
  /** Opens a tab; an id that names none opens the first. Its frame calls it once at the start. */
  select(id: string): void
  /** Shows the open tab again: its room may have changed. */
  show(): void
  /** Opens the next tab, or the previous one, past the ends too. */
  step(direction: 1 | -1): void
  /** Takes what an open menu takes, the key that opens it and, with `tabKey`, the one that goes from tab to tab. */
  handleKey(key: KeyEvent): boolean
  unmount(): void
}

/** A strip of tabs, one pane for each, and the menu: what the three app frames share. */
export function createTabbedScreen<Page extends TabPage>(
  host: HTMLElement,
  { prefix, tabs, state, tabKey, ...options }: TabbedScreenOptions<Page>,
): TabbedScreen<Page> {
  const label = options.label ?? host.ariaLabel
  const built = new Map<string, Page>()
  const parts = new Map(
    tabs.map(([id, name]) => {
      const button = h(
        `button.${prefix}-tab`,
        {
          type: 'button',
          role: 'tab',
          'aria-selected': 'false',
          title: tabKey && `${name} (tab)`,
          onclick: () => select(id),
        },
        name,
      )
      const pane = h(`.${prefix}-pane`, {
        role: 'tabpanel',
        'aria-label': name,
        dataset: { tab: id },
        hidden: true,
      })
      return [id, { button, pane }]
    }),
  )

  const menu = createAppMenu(() => [
    ...(tabKey
      ? [{ label: 'Pestaña', children: tabs.map(([id, name]) => ({ label: name, run: () => select(id) })) }]
      : []),
    ...(page().menu?.() ?? []),
    ...options.menu(page()),
  ])
  menu.el.classList.add(`${prefix}-menu`)
  if (options.label) menu.el.ariaLabel = `Menú de ${options.label}`

  const menuButton = iconButton(iconMenu, 'Menú (tecla menu)', {
    className: `btn icon ghost ${prefix}-menu-btn`,
  })
  menuButton.addEventListener('click', () => (menu.isOpen() ? menu.close() : menu.open()))

  const row = h(
    `.${prefix}-tabs`,
    { role: 'tablist', 'aria-label': label },
    ...[...parts.values()].map(({ button }) => button),
  )
  const strip = createTabStrip(row, menuButton)
  // A tap on the strip leaves the focus to the fields and to the app's keys.
  strip.el.addEventListener('mousedown', (event) => event.preventDefault())

  const root = h(
    `.${prefix}`,
    {},
    strip.el,
    h(`.${prefix}-body`, {}, ...[...parts.values()].map(({ pane }) => pane)),
    menu.el,
  )
  if (options.className) root.classList.add(options.className)
  host.append(root)
  const leaveTheme = options.bus.on('theme:change', () => {
    for (const page of built.values()) page.refreshColors?.()
  })

  function build(id: string): Page {
    const page = built.get(id) ?? options.build(id)
    built.set(id, page)
    parts.get(id)!.pane.append(page.el)
    return page
  }
  if (options.eager) for (const [id] of tabs) build(id)

  const page = () => built.get(state.tab)!

  function select(id: string) {
    const chosen = parts.has(id) ? id : tabs[0]![0]
    const { button, pane } = parts.get(chosen)!
    // What was being written in the tab that closes counts as written.
    const focused = document.activeElement as HTMLElement
    const left = parts.get(state.tab)?.pane
    if (left !== pane && left?.contains(focused)) focused.blur()
    state.tab = chosen
    options.persist()
    for (const part of parts.values()) {
      part.button.ariaSelected = String(part.button === button)
      part.pane.hidden = part.pane !== pane
    }
    strip.reveal(button)
    options.show(built.get(chosen) ?? build(chosen))
  }

  function step(direction: 1 | -1) {
    const at = tabs.findIndex(([id]) => id === state.tab)
    select(tabs[(at + direction + tabs.length) % tabs.length]![0])
  }

  return {
    root,
    menu,
    show: () => options.show(page()),
    page,
    pages: () => [...built.values()],
    select,
    step,
    handleKey(key) {
      if (menu.handleKey(key)) return true
      if (key.action === 'menu') menu.open()
      else if (tabKey && key.action === 'tab') step(key.shift ? -1 : 1)
      else return false
      return true
    },
    unmount() {
      leaveTheme()
      menu.close()
      root.remove()
    },
  }
}
