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
  mount: (host, ctx) =>
    createTgApp(host, ctx, {
      id: 'conics',
      schema: conicsSchema,
      tabs: [
        ['gen', TAB_NAMES.gen, createGeneralTab],
        ['build', TAB_NAMES.build, createBuildTab],
        ['locus', TAB_NAMES.locus, createLocusTab],
        ['polar', TAB_NAMES.polar, createPolarTab],
        ['cone', TAB_NAMES.cone, createConeTab],
        ['tan', TAB_NAMES.tan, createTangentsTab],
        ['pts', TAB_NAMES.pts, createPointsTab],
        ['orbit', TAB_NAMES.orbit, createOrbitTab],
      ],
    }),
} satisfies AppModule
