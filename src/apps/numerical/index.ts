/*
 * Assembles the app from five method tabs: their schemas are joined in one saved record, and each
 * tab's part of the state is handed to a view built by `createMethodView`. The view writes to that
 * same part, so the keys must agree in `TAB_NAMES`, the schema and `views`.
 */
import './style.css'
import { createNxApp } from '../../kit/frames/numeric/numeric-frame.ts'
import * as saved from '../../kit/frames/schema.ts'
import type { AppModule } from '../../shell/apps/contract.ts'
import { calculusTab } from './calculus/tab.ts'
import { interpolationTab } from './interpolation/tab.ts'
import { createMethodView, type MethodView } from './method-view.ts'
import { odeTab } from './ode/tab.ts'
import { rootsTab } from './roots/tab.ts'
import { systemsTab } from './systems/tab.ts'
import { TAB_NAMES } from './tab-names.ts'

type Tab = keyof typeof TAB_NAMES

export const schema = saved.record({
  tab: saved.place(saved.choice(Object.keys(TAB_NAMES) as Tab[])),
  roots: rootsTab.schema,
  systems: systemsTab.schema,
  interp: interpolationTab.schema,
  calc: calculusTab.schema,
  ode: odeTab.schema,
})

export default {
  mount(host, ctx) {
    // Filled when the frame calls `views(api)`; the menu entry reads it, so it must not run before
    // that.
    let views: Record<Tab, MethodView>
    return createNxApp(host, ctx, {
      id: 'numerical',
      label: 'Métodos numéricos',
      tabs: TAB_NAMES,
      schema,
      views(api) {
        views = {
          roots: createMethodView(api, rootsTab, api.state.roots),
          systems: createMethodView(api, systemsTab, api.state.systems),
          interp: createMethodView(api, interpolationTab, api.state.interp),
          calc: createMethodView(api, calculusTab, api.state.calc),
          ode: createMethodView(api, odeTab, api.state.ode),
        }
        return views
      },
      menu: ({ state }) => [
        {
          label: 'Restablecer esta pestaña',
          run() {
            // `reset` puts back the defaults without computing, which is why the message asks for
            // enter.
            views[state.tab].reset()
            ctx.toast('Pestaña restablecida (pulsa enter para recalcular).')
          },
        },
      ],
    })
  },
} satisfies AppModule
