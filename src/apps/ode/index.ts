/*
 * Mounts the app by handing the shared frame a schema for the saved state and a factory for each
 * tab. The keys of `views` match the section names in `odeSchema`, and 'solve', where the saved
 * `tab` begins, is one of them.
 */
import './style.css'
import { createTgApp } from '../../kit/frames/tool-frame.ts'
import type { AppModule } from '../../shell/apps/contract.ts'
import { odeSchema } from './state.ts'
import { TAB_NAMES } from './tab-names.ts'
import { createFieldTab } from './tabs/field.ts'
import { createLaplaceTab } from './tabs/laplace/index.ts'
import { createNumericTab } from './tabs/numeric/index.ts'
import { createPhaseTab } from './tabs/phase/index.ts'
import { createSolveTab } from './tabs/solve/index.ts'
import { createSpecialTab } from './tabs/special/index.ts'

export default {
  mount: (host, ctx) =>
    createTgApp(host, ctx, {
      id: 'ode',
      schema: odeSchema,
      characters: true,
      tabs: TAB_NAMES,
      views: {
        solve: createSolveTab,
        field: createFieldTab,
        phase: createPhaseTab,
        num: createNumericTab,
        lap: createLaplaceTab,
        special: createSpecialTab,
      },
    }),
} satisfies AppModule
