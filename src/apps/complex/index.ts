/*
 * Mounts the complex number app by giving the tool frame a schema, the tab names and one factory
 * for each tab. A factory receives the frame's api, and `context` adds to it what the tabs share.
 * The calculator's code is imported on demand, while the other tabs are loaded with this module.
 */
import './style.css'
import { createTgApp, type TgApi } from '../../kit/frames/tool-frame.ts'
import type { AppModule } from '../../shell/apps/contract.ts'
import { currentSettings } from '../../shell/settings.ts'
import { type ComplexState, type ComplexTabContext, schema } from './state.ts'
import { TAB_NAMES } from './tab-names.ts'
import { createArgandTab } from './tabs/argand.ts'
import { createDomainColoringTab } from './tabs/domain.ts'
import { createComplexMatrixTab } from './tabs/matrix.ts'
import { createPhasorTab } from './tabs/phasors.ts'
import { createComplexRootsTab } from './tabs/roots.ts'

export default {
  mount(host, ctx) {
    // Made once per mount. `getAngle` reads the settings at each call, so a change of unit is
    // noticed. `env` sits inside `plane` because the spread below copies one level deep: replacing
    // `plane.env` is seen by the other tabs, while replacing a property of the context itself
    // would not be.
    const shared = { getAngle: () => currentSettings().angle, plane: { env: () => new Map() } }
    // `shared` is spread last, so it wins over a property of the same name in `api`.
    const context = (api: TgApi<ComplexState>): ComplexTabContext => ({ ...api, ...shared })
    return createTgApp(host, ctx, {
      id: 'complex',
      schema,
      characters: true,
      tabs: TAB_NAMES,
      views: {
        // Only this one needs the formula editor.
        calc: async (api) => (await import('./tabs/calc.ts')).createComplexCalcTab(context(api)),
        argand: (api) => createArgandTab(context(api)),
        roots: (api) => createComplexRootsTab(context(api)),
        domain: (api) => createDomainColoringTab(context(api)),
        matrix: (api) => createComplexMatrixTab(context(api)),
        ac: (api) => createPhasorTab(context(api)),
      },
    })
  },
} satisfies AppModule
