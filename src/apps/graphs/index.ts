/*
 * Mounts the graphs app in its host: one saved state feeds a context shared by four tabs, and the
 * frame that holds them supplies the handle for the shell.
 */
import './style.css'
import { createKitFrame, type KitFrame } from '../../kit/frames/kit/kit-frame.ts'
import { createSavedState } from '../../kit/frames/saved-state.ts'
import type { AppModule } from '../../shell/apps/contract.ts'
import { graphsSchema, type TabContext } from './state.ts'
import { TAB_NAMES } from './tab-names.ts'
import { createDataTab } from './tabs/data.ts'
import { createGraphTab } from './tabs/graph.ts'
import { createIsomorphismTab } from './tabs/isomorphism.ts'
import { createPertTab } from './tabs/pert.ts'

export default {
  mount(host, ctx) {
    const saved = createSavedState(ctx.store, 'graphs', graphsSchema)
    const context: TabContext = {
      ...saved,
      ctx,
      // The arrows put off reading `frame`, a const set further down. A tab that called either one
      // while being created would throw.
      symbolTarget: () => frame.target(),
      expectAnswer: () => frame.expectAnswer(),
    }
    // Built ahead of the frame because the data tab is given this same instance.
    const graphTab = createGraphTab(context)
    const frame: KitFrame = createKitFrame(host, {
      ctx,
      ...saved,
      cls: 'gr',
      tabs: TAB_NAMES,
      views: {
        algo: graphTab,
        data: createDataTab(context, graphTab),
        pert: createPertTab(context),
        iso: createIsomorphismTab(context),
      },
    })
    return frame.handle
  },
} satisfies AppModule
