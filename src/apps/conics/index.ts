/*
 * Connects the conics app to the shell. When the shell calls `mount`, the host and context go on
 * to createTgApp together with the state schema, the tab names and one view factory per tab.
 */
import './style.css'
import { createTgApp } from '../../kit/frames/tool-frame.ts'
import type { AppModule } from '../../shell/apps/contract.ts'
import { conicsSchema } from './state.ts'
import { TAB_NAMES } from './tab-names.ts'
import { createBuildTab } from './tabs/build.ts'
import { createConeTab } from './tabs/cone.ts'
import { createGeneralTab } from './tabs/general.ts'
import { createLocusTab } from './tabs/locus.ts'
import { createOrbitTab } from './tabs/orbit.ts'
import { createPointsTab } from './tabs/points.ts'
import { createPolarTab } from './tabs/polar.ts'
import { createTangentsTab } from './tabs/tangents.ts'

export default {
  // The keys of `views` are the ids of the tabs. A new tab needs its factory here, its name in
  // TAB_NAMES and whatever state it keeps in conicsSchema.
  mount: (host, ctx) =>
    createTgApp(host, ctx, {
      id: 'conics',
      schema: conicsSchema,
      tabs: TAB_NAMES,
      views: {
        gen: createGeneralTab,
        build: createBuildTab,
        locus: createLocusTab,
        polar: createPolarTab,
        cone: createConeTab,
        tan: createTangentsTab,
        pts: createPointsTab,
        orbit: createOrbitTab,
      },
    }),
} satisfies AppModule
