import type { AppContext, FrameHandle } from '../../shell/apps/contract.ts'
import type { KeyEvent } from '../../shell/keys/model.ts'
import { fire, isTextField } from '../keys.ts'
import type { MenuItem } from '../menu.ts'
import { type GetCas, givingWay } from './cas-panel.ts'
import { createSavedState } from './saved-state.ts'
import type { Schema } from './schema.ts'
import { createTabbedScreen, type TabbedScreen, type TabPage } from './tabbed-screen.ts'

export { formAndFigure, markFault } from './answer.ts'
export * from './cas-panel.ts'
export * from './tool-parts.ts'

/** One tool: what the factory of a tab gives. */
export interface TgTab extends TabPage {
  /** The tab has become visible. */
  render(): void
  /** What Enter and the last entry of the menu do. */
  compute?(): unknown
  /** Sees the keys before the fields do; true when it has handled one. */
  handleKey?(key: KeyEvent): boolean
}

/** What a tool may ask of its frame. */
export interface TgApi<State> {
  ctx: AppContext
  /** The live record: change it in place, then call `persist`. */
  state: State
  persist(): void
  /** An animation has changed the live record, which is no step to take back: `repeat` does the same to a copy. */
  played(repeat: (copy: State) => void): void
  /** The ready algebra engine; after a failure, the next call tries again. */
  cas: GetCas
  setTab(id: string): void
  /** Builds a tab anew from the state, as after loading an example; without an id, the open one. */
  rebuildTab(id?: string): void
  /** Before a computation that neither Enter nor a primary button started: its answer will come into view. */
  expectAnswer(): void
}

export interface TgAppSpec<State extends { tab: string }, Tab extends string> {
  /** The app's id, under which its state is kept. */
  id: string
  /** What each tab is called, by its id. */
  tabs: Readonly<Record<Tab, string>>
  /** A tab is built when it is first shown; what imports its code then gives a promise. */
  views: Readonly<Record<NoInfer<Tab>, (api: TgApi<State>) => TgTab | Promise<TgTab>>>
  /** What the state holds; the default of its `tab` is the tab to show first. */
  schema: Schema<State>
  /** What the last entry of the menu is called. */
  enterLabel?: string
  /** Entries for all tabs, in the place of that one. */
  menu?(api: TgApi<State>, open: TgTab): readonly MenuItem[]
  /** Whether the characters of a real keyboard, typed outside the fields, reach the tabs as those of the keypad do. */
  characters?: boolean
  /** For tabs that hold several tools: the menu lists each tab with these entries under it. */
  toolsOf?(tab: string): MenuItem[]
}

/**
 * A tabbed app of independent tools. The frame keeps its state, its menu and its keys, and lends it the algebra engine.
 * What reads typed formulas is in `math-text.ts`: it brings the expression library, which not every app needs.
 */
export function createTgApp<State extends { tab: string }, Tab extends string = string>(
  host: HTMLElement,
  ctx: AppContext,
  { id, schema, views, menu, enterLabel = 'Calcular (enter)', ...spec }: TgAppSpec<State, Tab>,
): FrameHandle & { api: TgApi<State> } {
  const saved = createSavedState(ctx.store, id, schema, 300)
  const { state, persist } = saved
  const api: TgApi<State> = {
    ctx,
    state,
    persist,
    played(repeat) {
      repeat(ctx.store.get(id, state))
      ctx.bus.emit('app:played', { repeat: repeat as (copy: object) => void })
    },
    cas: async () => {
      const tab = screen.page()
      return givingWay(await ctx.engines.get('cas'), tab?.el)
    },
    setTab: (tab) => screen.select(tab),
    rebuildTab: (tab) => screen.rebuild(tab),
    expectAnswer: () => screen.expectAnswer(),
  }
  const screen: TabbedScreen<TgTab> = createTabbedScreen<TgTab>(host, {
    prefix: 'tg',
    ...spec,
    ...saved,
    bus: ctx.bus,
    eager: false,
    tabKey: true,
    build: (tab) => views[tab as Tab](api),
    show: (tab) => tab.render(),
    menu: (tab) => menu?.(api, tab) ?? [{ label: enterLabel, run: compute }],
    pageKey: (tab, key) => tab.handleKey?.(key),
    // On a real keyboard Tab goes from field to field as everywhere.
    realKey: (key) => key.action !== 'tab' && screen.onKey(key),
    run(tab) {
      const field = document.activeElement
      // The arrows are for the figure now.
      if (isTextField(field)) field.blur()
      if (!(tab.computesApart && isTextField(field))) tab.compute?.()
    },
  })

  function compute() {
    const tab = screen.page()
    if (!tab?.compute) return
    screen.expectAnswer()
    tab.compute()
  }

  /** A real Enter in a field does what the keypad's does, but leaves the focus there. */
  function computeFromField(event: KeyboardEvent) {
    const field = event.target as Element
    if (event.key !== 'Enter' || event.isComposing) return
    // The field beside a slider takes its value by itself.
    if (field.matches('.tg-sval')) screen.expectAnswer()
    if (!field.matches('input.tg-in')) return
    event.preventDefault()
    if (screen.page()?.handleKey?.({ id: 'enter', action: 'enter', shift: event.shiftKey, alpha: false }))
      return
    screen.expectAnswer()
    fire(field, 'change')
    if (!screen.page()?.computesApart) screen.page()?.compute?.()
  }

  screen.root.addEventListener('keydown', computeFromField, true)
  screen.select(state.tab)

  return { api, ...screen.handle }
}
