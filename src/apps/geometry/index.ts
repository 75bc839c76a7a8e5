/*
 * Joins the geometry app's saved state, tab names and six tab views into one module for the shell,
 * and loads its styles on import.
 */
import './style.css'
import { createTgApp } from '../../kit/frames/tool-frame.ts'
import type { AppModule } from '../../shell/apps/contract.ts'
import { schema } from './state.ts'
import { TAB_NAMES } from './tab-names.ts'
import { createAnalyticPlaneTab } from './tabs/analytic-plane.ts'
import { createAreaTab } from './tabs/area.ts'
import { createBetweenCurvesTab } from './tabs/between-curves.ts'
import { createPickTab } from './tabs/pick.ts'
import { createRevolutionTab } from './tabs/revolution.ts'
import { createSolidsTab } from './tabs/solids.ts'

export default {
  // No frame is built until `mount` is called. The tab factories are passed uncalled, for
  // `createTgApp` to use.
  mount: (host, ctx) =>
    createTgApp(host, ctx, {
      id: 'geometry',
      schema,
      tabs: TAB_NAMES,
      views: {
        area: createAreaTab,
        pick: createPickTab,
        sol: createSolidsTab,
        rev: createRevolutionTab,
        intg: createBetweenCurvesTab,
        ana: createAnalyticPlaneTab,
      },
    }),
} satisfies AppModule
