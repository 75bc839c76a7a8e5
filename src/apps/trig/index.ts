/*
 * Mounts the trigonometry app by handing the shell's host and context to the shared tool frame,
 * with the schema of the saved state, the tab names and a factory for each tab's view. The keys of
 * `views` are those of `TAB_NAMES` and of the tab records in `trigSchema`, so a new tab needs an
 * entry in each.
 */
import './style.css'
import { createTgApp } from '../../kit/frames/tool-frame.ts'
import type { AppModule } from '../../shell/apps/contract.ts'
import { createAnglesTab } from './angles/angles-tab.ts'
import { createUnitCircleTab } from './angles/circle-tab.ts'
import { createApplicationsTab } from './applications/tab.ts'
import { createEquationsTab } from './equations/tab.ts'
import { createIdentitiesTab } from './identities/tab.ts'
import { createSinusoidTab } from './sinusoid/tab.ts'
import { trigSchema } from './state.ts'
import { TAB_NAMES } from './tab-names.ts'
import { createTriangleTab } from './triangle/tab.ts'

export default {
  mount: (host, ctx) =>
    createTgApp(host, ctx, {
      id: 'trig',
      schema: trigSchema,
      tabs: TAB_NAMES,
      views: {
        tri: createTriangleTab,
        circ: createUnitCircleTab,
        ang: createAnglesTab,
        idn: createIdentitiesTab,
        eq: createEquationsTab,
        app: createApplicationsTab,
        wav: createSinusoidTab,
      },
    }),
} satisfies AppModule
