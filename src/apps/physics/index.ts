import './style.css'
import * as saved from '../../kit/frames/schema.ts'
import { createTgApp } from '../../kit/frames/tool-frame.ts'
import type { AppModule } from '../../shell/apps/contract.ts'
import type { PhysicsTab } from './kit/lab.ts'
import { inTabOrder, TAB_IDS } from './registry.ts'
import { TAB_NAMES } from './tab-names.ts'

const TABS = inTabOrder(import.meta.glob<PhysicsTab>('./tabs/*/index.ts', { import: 'default' }))

/** A tab checks its own record when it opens; until then the record is kept as it was found. */
export const schema = saved.record({
  ...Object.fromEntries(TAB_IDS.map((id) => [id, saved.unchecked()])),
  tab: saved.place('pend'),
})

export default {
  mount: (host, ctx) =>
    createTgApp<{ tab: string }>(host, ctx, {
      id: 'physics',
      schema,
      enterLabel: 'Iniciar o pausar (enter)',
      tabs: TAB_NAMES,
      views: Object.fromEntries(
        TABS.map(({ id, file: load }) => [id, async (api) => (await load())(api, id)]),
      ),
    }),
} satisfies AppModule
