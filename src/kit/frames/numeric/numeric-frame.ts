import type { AppContext, FrameHandle } from '../../../shell/apps/contract.ts'
import type { KeyEvent } from '../../../shell/keys/model.ts'
import { focusedField } from '../../keys.ts'
import type { MenuItem } from '../../menu.ts'
import { createSavedState } from '../saved-state.ts'
import type { Schema } from '../schema.ts'
import { createTabbedScreen, type TabbedScreen, type TabPage } from '../tabbed-screen.ts'

export { formAndFigure, markFault } from '../answer.ts'
export * from './numeric-parts.ts'
export * from './numeric-readers.ts'

/** One tab of a numeric app. */
export interface NxView extends TabPage {
  /** The tab has become visible, or its data may have changed. */
  render(): void
  /** What Enter does, once the field that was being written has told of it. */
  run?(): unknown
  /** Sees the keys before the fields do; true when it has handled one. */
  handleKey?(key: KeyEvent): boolean
  /** The frame has another size. */
  redraw?(): void
}

/** What a view may ask of its frame. */
export interface NxApi<State, Tab extends string = string> {
  /** The live record: change it in place, then call `persist`. */
  state: State
  persist(): void
  ctx: AppContext
  setTab(id: Tab): void
  /** Before a computation that neither Enter nor a primary button started: its answer will come into view. */
  expectAnswer(): void
}

export interface NxAppSpec<State extends { tab: string }, Tab extends string> {
  /** The app's id, under which its state is kept. */
  id: string
  /** The app's name. */
  label: string
  /** What each tab is called, by its id. */
  tabs: Readonly<Record<Tab, string>>
  /** What the state holds; the default of its `tab` is the tab to show first. */
  schema: Schema<State>
  /** Builds one view for each tab. */
  views(api: NxApi<State, NoInfer<Tab>>): Record<NoInfer<Tab>, NxView>
  /** What the menu shows after the tabs and the entries of the open view. */
  menu?(api: NxApi<State, NoInfer<Tab>>): readonly MenuItem[]
}

/** A tabbed app of forms, tables and charts. The frame keeps its state, its menu and its keys. */
export function createNxApp<State extends { tab: string }, Tab extends string>(
  host: HTMLElement,
  ctx: AppContext,
  spec: NxAppSpec<State, Tab>,
): FrameHandle & { api: NxApi<State, Tab> } {
  const saved = createSavedState(ctx.store, spec.id, spec.schema, 300)
  const { state, persist } = saved
  const api: NxApi<State, Tab> = {
    state,
    persist,
    ctx,
    setTab: (id) => screen.select(id),
    expectAnswer: () => screen.expectAnswer(),
  }
  const views = spec.views(api)
  const screen: TabbedScreen<NxView> = createTabbedScreen<NxView>(host, {
    prefix: 'nx',
    label: spec.label,
    tabs: spec.tabs,
    ...saved,
    bus: ctx.bus,
    eager: true,
    tabKey: true,
    build: (id) => views[id as Tab],
    show: (view) => view.render(),
    menu: () => spec.menu?.(api) ?? [],
    pageKey: (view, key) => view.handleKey?.(key),
    run: (view) => view.run?.(),
    // On a real keyboard, Tab goes from field to field as everywhere, and Enter computes from inside a field too.
    realKey: (key) => key.action !== 'tab' && onKey(key),
  })
  const { root, onKey } = screen
  // Several lines are work, and are kept as they are typed; half a number is none.
  root.addEventListener('input', ({ target }) => target instanceof HTMLTextAreaElement && persist())
  root.addEventListener('keydown', (event) => {
    const field = event.target instanceof HTMLTextAreaElement ? event.ctrlKey : focusedField(root)
    const computes = event.key === 'Enter' && field && !event.altKey && !event.metaKey && !event.isComposing
    if (!computes || event.defaultPrevented) return
    event.preventDefault()
    onKey({ id: 'enter', action: 'enter', shift: event.shiftKey || event.ctrlKey, alpha: false })
  })

  const observer = new ResizeObserver(() => root.clientWidth && screen.page()?.redraw?.())
  screen.select(state.tab)
  observer.observe(root)

  return { api, ...screen.handle }
}
