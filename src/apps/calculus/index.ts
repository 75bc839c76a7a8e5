import './style.css'
import * as saved from '../../kit/frames/schema.ts'
import { createTgApp, type TgApi } from '../../kit/frames/tool-frame.ts'
import type { AppModule } from '../../shell/apps/contract.ts'
import { TAB_NAMES } from './tab-names.ts'
import { TOOLS } from './tabs.ts'
import type { CalcTabContext, CalculusState } from './tools/tool.ts'
import { ToolSet } from './tools/tool-set.ts'

/** Each tool checks its own record when it is first shown; the frame checks `tab`. */
const schema = saved.dictionary(saved.unchecked(), 100, { tab: 'fn' }) as saved.Schema<CalculusState>

export default {
  mount(host, ctx) {
    const sets = new Map<string, ReturnType<typeof ToolSet>>()
    function goTool(tab: string, tool: string) {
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
        Object.entries(TOOLS).map(([tab, tools]) => [
          tab,
          (api) => sets.set(tab, ToolSet(contextOf(api), `${tab}Tool`, tools)).get(tab)!,
        ]),
      ),
      toolsOf: (tab) =>
        TOOLS[tab as keyof typeof TOOLS].map(({ id, label }) => ({ label, run: () => goTool(tab, id) })),
    })
    return app
  },
} satisfies AppModule
