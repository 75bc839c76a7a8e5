import type { AppPlugin } from '../../shell/apps/contract.ts'
import { FIELDS_IN_DEGREES } from '../../shell/apps/own-angles.ts'

export default {
  id: 'conics',
  name: { es: 'Cónicas' },
  icon: 'Cone',
  category: 'geometria',
  order: 13,
  angles: { build: FIELDS_IN_DEGREES, polar: FIELDS_IN_DEGREES, cone: FIELDS_IN_DEGREES },
  load: () => import('./index.ts'),
} satisfies AppPlugin
