import './style.css'
import { createNxApp } from '../../kit/frames/numeric/numeric-frame.ts'
import type { AppModule } from '../../shell/apps/contract.ts'
import { schema } from './state.ts'
import { TAB_NAMES } from './tab-names.ts'
import { createDualView } from './tabs/dual.ts'
import { createGraphView } from './tabs/graph.ts'
import { createIntegerView } from './tabs/integer.ts'
import { createModelView } from './tabs/model.ts'
import { createNonlinearView } from './tabs/nonlinear.ts'
import { createSimplexView } from './tabs/simplex.ts'
import { createTransportView } from './tabs/transport.ts'

export default {
  mount: (host, ctx) =>
    createNxApp(host, ctx, {
      id: 'optim',
      label: 'Optimización',
      tabs: TAB_NAMES,
      schema,
      views: (api) => ({
        model: createModelView(api),
        graph: createGraphView(api),
        simplex: createSimplexView(api),
        dual: createDualView(api),
        integer: createIntegerView(api),
        transport: createTransportView(api),
        nonlinear: createNonlinearView(api),
      }),
      menu: ({ state, setTab }) => [
        {
          label: 'Restablecer esta pestaña',
          run() {
            const { tab } = state
            if (tab !== 'dual') Object.assign(state[tab], schema.defaults()[tab])
            setTab(tab)
          },
        },
      ],
    }),
} satisfies AppModule
