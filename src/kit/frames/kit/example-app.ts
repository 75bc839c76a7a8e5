/** An app whose tabs are forms over one saved record, and whose menu fills those forms in. */
import type { AppContext, AppHandle } from '../../../shell/apps/contract.ts'
import type { MenuItem } from '../../menu.ts'
import { createSavedState } from '../saved-state.ts'
import type { Schema } from '../schema.ts'
import type { KitTabContext } from './kit-form.ts'
import { createKitFrame, type KitTab } from './kit-frame.ts'

export interface LoadableTab<State> extends KitTab {
  /** These fields of the state have been set: shows them, and their result. */
  load(fields: Partial<State>): void
}

interface ExampleApp<State, Tab extends string> {
  key: string
  schema: Schema<State>
  /** A style class of the app's own. */
  cls: string
  tabs: Readonly<Record<Tab, string>>
  views: Record<NoInfer<Tab>, (context: KitTabContext<State>) => LoadableTab<State>>
  menu(tools: {
    state: State
    /** An entry that sets the fields and shows their result in that tab. */
    loading(label: string, tab: Tab, fields: Partial<State>): MenuItem
    /** A submenu of such entries, by their names. */
    examples(subject: string, tab: Tab, table: Record<string, Partial<State>>): MenuItem
  }): MenuItem[]
}

export function mountExampleApp<State extends { tab: string }, Tab extends string>(
  host: HTMLElement,
  ctx: AppContext,
  { key, schema, cls, tabs, views, menu }: ExampleApp<State, Tab>,
): AppHandle {
  const saved = createSavedState(ctx.store, key, schema)
  const { state, persist } = saved
  const context: KitTabContext<State> = { ctx, state, persist, symbolTarget: () => frame.target() }
  const pages = Object.fromEntries(
    Object.entries<(typeof views)[Tab]>(views).map(([id, create]) => [id, create(context)]),
  ) as Record<Tab, LoadableTab<State>>
  const loading = (label: string, tab: Tab, fields: Partial<State>) => ({
    label,
    run() {
      Object.assign(state, fields)
      persist()
      pages[tab].load(fields)
      frame.setTab(tab)
      frame.expectAnswer()
    },
  })
  const examples = (subject: string, tab: Tab, table: Record<string, Partial<State>>) => ({
    label: `Ejemplos: ${subject}`,
    children: Object.entries(table).map(([name, fields]) => loading(name, tab, fields)),
  })
  const frame = createKitFrame(host, {
    ctx,
    ...saved,
    cls,
    tabs,
    views: pages,
    menu: () => menu({ state, loading, examples }),
  })
  return frame.handle
}
