import type { AppContext, FrameHandle } from '../../shell/apps/contract.ts'
import type { KeyEvent } from '../../shell/keys/model.ts'
import { Pages } from '../../shell/pages.ts'
import { translate } from '../../shell/texts.ts'
import { ElementBuilder as h } from '../../shell/ui/dom.ts'
import { iconButton, iconMenu } from '../../shell/ui/icons.ts'
import { enterField, type Field } from '../../shell/writing/field.ts'
import { createWriting, mainField, type WritingHabits } from '../../shell/writing/writing.ts'
import { createPhysicalKeyHandler } from '../keys.ts'
import { type AppMenu, createAppMenu, type MenuItem, optionsMenu } from '../menu.ts'
import { createTabStrip } from '../tab-strip.ts'
import { watchAnswers } from './answer.ts'
import { textButton } from './controls.ts'
import { applyDpad } from './d-pad.ts'
import { watchEnter } from './enter.ts'
import { cycleFocus } from './focus.ts'
import { sayWhatIsGiven } from './given.ts'

/** What every tab of every frame has; each frame adds what it asks of its tabs. */
export interface TabPage {
  /** It starts and pauses something, or the like: Enter in a field hands the text over and leaves that alone. */
  computesApart?: boolean
  el: HTMLElement
  /**
   * What comes into view after a computation that the user asked for, unless there is an error (role `alert`) to see.
   * When absent, the first `.tg-out` or live region, such as the answer of `formAndFigure`.
   */
  answer?: HTMLElement
  /** The field that the keys write into before any other has been used, when it is not the first. */
  mainField?(): Field | null | undefined
  /** The one that they write into whenever no field is in use. */
  line?(): Field | null | undefined
  /** What is done after a step back, where Enter does more than compute anew. */
  runAgain?(): unknown
  /** The entries that the app's menu shows while this tab is open. */
  menu?(): readonly MenuItem[]
  /** The theme has changed: the moment to read colours again. Styles follow by themselves. */
  refreshColors?(): void
  /**
   * Nobody sees it any more: another tab was opened, or the app or the page was hidden. The moment to stop clocks,
   * players and sliced work. When it is seen again, its frame shows it as at the first time.
   */
  onHide?(): void
  /** It will never be shown again: it is being rebuilt, or its app unmounted. */
  destroy?(): void
}

export interface TabbedScreenOptions<Page extends TabPage> {
  /** Of the style classes. */
  prefix: 'lgk' | 'nx' | 'tg'
  className?: string
  /** The app's name. */
  label?: string
  /** What each tab is called, by its id, in the order of the strip. */
  tabs: Readonly<Record<string, string>>
  /** Its `tab` holds the id of the open tab. */
  state: { tab: string }
  persist(): void
  /** Saves for the last time, at the end. */
  close?(): void
  bus: AppContext['bus']
  /**
   * Gives a tab's page, once: when the tab is first opened, or with `eager` at the start. The pane says so while a
   * promised page is on its way, and when it fails; it is then asked for again at the user's wish.
   */
  build(id: string): Page | Promise<Page>
  eager: boolean
  /** Called each time that a page becomes visible, and when the angle unit changes under it. */
  show(page: Page): void
  menu(page: Page): readonly MenuItem[]
  /** Whether the tab key goes from tab to tab, and the menu lists them; otherwise it goes from field to field. */
  tabKey: boolean
  /** For tabs that hold several tools: the menu lists each tab with these entries under it. */
  toolsOf?(id: string): MenuItem[]
  /** The page's own keys: it sees them before its controls do. */
  pageKey?(page: Page, key: KeyEvent): boolean | undefined
  /** What Enter does, once the field that was being written in has told of it. */
  run?(page: Page): unknown
  /** What writes sees a key after this: neither the page nor its controls had a use for it. */
  otherKey?(key: KeyEvent): boolean
  /**
   * What a key of a real keyboard does outside the fields; the tab key is the browser's, and goes from field to field.
   * Without it, the app listens by itself.
   */
  realKey?(key: KeyEvent): boolean
  /** Whether the characters of a real keyboard come there too. */
  characters?: boolean
  writing?: WritingHabits
}

export interface TabbedScreen<Page extends TabPage> {
  root: HTMLElement
  menu: AppMenu
  /** The page of the open tab; none while it loads, or when that failed. */
  page(): Page | undefined
  /** The pane of the open tab: what scrolls. */
  pane(): HTMLElement
  /**
   * The user is asking for a computation: the marks of old errors go, and its answer will come into view. Called before
   * computing. A click on a primary button calls it by itself.
   */
  expectAnswer(): void
  /** Opens a tab; an id that names none opens the first. Its frame calls it once at the start. */
  select(id: string): void
  /** Throws a tab's page away, so that it is built anew from the state: at once if it is the open one. */
  rebuild(id?: string): void
  /** Opens the next tab, or the previous one, past the ends too. */
  step(direction: 1 | -1): void
  /** What the app gives back to the shell, with hooks of its own where it needs them. No page is shown before `onShow`. */
  handle: FrameHandle
  /** Takes what an open menu takes, and the key that opens it. */
  handleKey(key: KeyEvent): boolean
  /**
   * The one order of the keys: an open menu, the page's own, the d-pad, what edits the control in use, Enter, Esc and Tab,
   * and at last what writes.
   */
  onKey(key: KeyEvent): boolean
}

/** A strip of tabs, one pane for each, and the menu: what the three app frames share. */
export function createTabbedScreen<Page extends TabPage>(
  host: HTMLElement,
  { prefix, state, tabKey, ...options }: TabbedScreenOptions<Page>,
): TabbedScreen<Page> {
  const tabs = Object.entries(options.tabs)
  const label = options.label ?? host.ariaLabel
  let appIsVisible = false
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
      pane.addEventListener('beforematch', () => select(id))
      sayWhatIsGiven(pane)
      return [id, { button, pane }]
    }),
  )

  const fill = (id: string, content: HTMLElement) => parts.get(id)!.pane.replaceChildren(content)
  const pages = new Pages<Page>({
    build: options.build,
    place: (id, { el }) => fill(id, el),
    wait: (id) =>
      fill(id, h('p.app-note', { role: 'status' }, h('span.busy', {}, translate('shell.loading')))),
    fail(id, error, isRepeated) {
      console.error(`[kit] no se pudo abrir la pestaña "${id}":`, error)
      fill(
        id,
        failureNote(() => pages.select(id), isRepeated),
      )
    },
    show: options.show,
    hide(left) {
      answers.leave()
      left.onHide?.()
    },
  })

  const page = () => pages.get(state.tab)
  const pane = () => parts.get(state.tab)!.pane
  const entriesOf = (open?: Page) => (open ? [...(open.menu?.() ?? []), ...options.menu(open)] : [])
  const { toolsOf } = options
  const tabEntries = () =>
    toolsOf
      ? tabs.map(([id, name]) => ({ label: name, children: toolsOf(id) }))
      : [optionsMenu('Pestaña', tabs, select)]
  const menu = createAppMenu(() => [...(tabKey ? tabEntries() : []), ...entriesOf(page())])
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
  const writing = createWriting(root, {
    line: () => page()?.line?.(),
    main: () => page()?.mainField?.() ?? mainField(pane()),
    ...options.writing,
  })
  const followPage = () => pages.see(appIsVisible && !document.hidden)
  document.addEventListener('visibilitychange', followPage)
  const leaveTheme = options.bus.on('theme:change', () => {
    for (const page of pages.all()) page.refreshColors?.()
  })

  const leaveAngles = options.bus.on('settings:angle', () => pages.show())

  const answers = watchAnswers(root, pane, () => page()?.answer)
  const { enter, settle } = watchEnter(root, pane, answers.expect)
  if (options.eager) for (const [id] of tabs) pages.build(id)

  function select(id: string) {
    const chosen = parts.has(id) ? id : tabs[0]![0]
    const { button, pane } = parts.get(chosen)!
    // What was being written in the tab that closes counts as written.
    const focused = document.activeElement as HTMLElement
    const left = parts.get(state.tab)?.pane
    if (left !== pane && left?.contains(focused)) focused.blur()
    pages.leave(chosen)
    state.tab = chosen
    options.persist()
    for (const part of parts.values()) {
      part.button.ariaSelected = String(part.button === button)
      part.pane.hidden = part.pane !== pane
    }
    strip.reveal(button)
    options.bus.emit('app:tab', { tab: chosen })
    pages.select(chosen)
  }

  function step(direction: 1 | -1) {
    const at = tabs.findIndex(([id]) => id === state.tab)
    select(tabs[(at + direction + tabs.length) % tabs.length]![0])
  }

  function handleKey(key: KeyEvent): boolean {
    answers.forget()
    if (menu.handleKey(key)) return true
    if (key.action === 'menu') menu.open()
    else if (key.action === 'enter' && !page()) pages.select(state.tab)
    else return false
    return true
  }

  function onKey(key: KeyEvent): boolean {
    if (!menu.isOpen() && pages.defer(() => onKey(key))) return true
    const open = page()
    if (handleKey(key)) return true
    if (open && options.pageKey?.(open, key)) {
      if (key.action !== 'enter') return true
      if (document.activeElement instanceof HTMLInputElement) settle()
      return true
    }
    if (applyDpad(pane(), key) || writing.edit(key)) return true
    const { action } = key
    if (action === 'enter') enter(key, () => open && options.run?.(open))
    else if (action === 'esc') return writing.leave()
    else if (tabKey && action === 'tab') step(key.shift ? -1 : 1)
    else return options.otherKey?.(key) || writing.type(key)
    return true
  }

  const { realKey, characters } = options
  const hear = (key: KeyEvent) => realKey!(key) || (key.action === 'tab' && !key.shift && enterFirst())
  if (realKey) root.addEventListener('keydown', createPhysicalKeyHandler(root, menu, hear, { characters }))

  /** Where nothing has the focus, the browser's tab key would go through all that stands above the fields. */
  function enterFirst(): boolean {
    if (document.activeElement !== document.body) return false
    const field = writing.target()
    if (field) enterField(field)
    return Boolean(field) || cycleFocus([...pane().querySelectorAll('input')], 1)
  }

  return {
    root,
    menu,
    page,
    pane,
    expectAnswer: answers.expect,
    select,
    rebuild(id = state.tab) {
      pages.discard(id)
      if (id === state.tab) select(id)
    },
    step,
    handleKey,
    onKey,
    handle: {
      onKey,
      writing,
      handlesPhysicalKeys: true,
      defer: pages.defer,
      answerAgain() {
        const open = page()
        const field = document.activeElement as HTMLElement
        if (!open || open.computesApart || !answers.isAsked()) return
        if (answers.isAwaited()) answers.expect()
        if (open.runAgain) open.runAgain()
        else options.run?.(open)
        field.focus({ preventScroll: true })
      },
      isLive: () => Boolean(page()?.computesApart),
      onShow() {
        appIsVisible = true
        followPage()
      },
      onHide() {
        appIsVisible = false
        followPage()
      },
      unmount() {
        for (const [id] of tabs) pages.discard(id)
        document.removeEventListener('visibilitychange', followPage)
        leaveTheme()
        leaveAngles()
        menu.close()
        root.remove()
        options.close?.()
      },
    },
  }
}

/** Some browsers remember a failed download until the page is loaded again, so a second failure offers that too. */
function failureNote(retry: () => void, offerReload: boolean): HTMLElement {
  const button = (label: string, onclick: () => void) => textButton(label, onclick)
  return h(
    '.app-note',
    { role: 'alert' },
    h('p', {}, 'No se pudo abrir esta pestaña.'),
    h(
      '.row',
      {},
      button('Reintentar', retry),
      offerReload && button(translate('shell.reload'), () => location.reload()),
    ),
  )
}
