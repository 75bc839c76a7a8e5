/*
 * Mounts the app in its frame: `TOOLS` supplies the tools of each tab, from which the saved
 * schema, the views and the menu are all derived. Each view is a `ToolSet` kept in `sets`, and
 * `goTool` uses that map to reach a tool in another tab.
 */
import './style.css'
import * as saved from '../../kit/frames/schema.ts'
import { createTgApp, type TgApi } from '../../kit/frames/tool-frame.ts'
import type { AppModule } from '../../shell/apps/contract.ts'
import { TAB_NAMES } from './tab-names.ts'
import { TOOLS } from './tabs.ts'
import type { CalcTabContext, CalculusState } from './tools/tool.ts'
import { ToolSet } from './tools/tool-set.ts'

/**
 * Tool ids from all the tabs become keys of one flat record, beside keys such as `fnTool` and
 * `tab`, so an id must be unique across tabs.
 */
const tools = Object.entries(TOOLS)

/** Each tool checks its own record when it is first shown. */
export const schema = saved.record({
  ...Object.fromEntries(tools.flatMap(([, entries]) => entries.map(({ id }) => [id, saved.unchecked()]))),
  ...Object.fromEntries(tools.map(([tab]) => [`${tab}Tool`, saved.place('')])),
  tab: saved.place('fn'),
}) as saved.Schema<CalculusState>

export default {
  mount(host, ctx) {
    const sets = new Map<string, ReturnType<typeof ToolSet>>()
    function goTool(tab: string, tool: string) {
      // `app` is assigned further down, so this may only run once `createTgApp` has returned. If
      // the tab has no set in the map, nothing is shown.
      app.api.setTab(tab)
      sets.get(tab)?.show(tool)
    }
    const contextOf = ({ state, persist, cas, expectAnswer }: TgApi<CalculusState>): CalcTabContext => ({
      ctx,
      store: state,
      persist,
      getCas: cas,
      expectAnswer,
      goTool,
    })
    const app = createTgApp<CalculusState>(host, ctx, {
      id: 'calculus',
      schema,
      enterLabel: 'Calcular (Enter)',
      characters: true,
      tabs: TAB_NAMES,
      views: Object.fromEntries(
        tools.map(([tab, entries]) => [
          tab,
          (api) => sets.set(tab, ToolSet(contextOf(api), `${tab}Tool`, entries)).get(tab)!,
        ]),
      ),
      toolsOf: (tab) =>
        TOOLS[tab as keyof typeof TOOLS].map(({ id, label }) => ({ label, run: () => goTool(tab, id) })),
    })
    return app
  },
} satisfies AppModule
