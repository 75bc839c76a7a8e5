/*
 * Describes the geometry app to the shell; its code is imported only when `load` is called, so
 * this module stays light.
 */
import type { AppPlugin } from '../../shell/apps/contract.ts'
import { FIELDS_IN_DEGREES, FUNCTIONS_IN_RADIANS } from '../../shell/apps/own-angles.ts'

export default {
  id: 'geometry',
  name: { es: 'Geometría' },
  icon: 'Shapes',
  category: 'geometria',
  order: 11,
  angles: {
    area: FIELDS_IN_DEGREES,
    sol: FIELDS_IN_DEGREES,
    rev: FUNCTIONS_IN_RADIANS,
    intg: FUNCTIONS_IN_RADIANS,
  },
  load: () => import('./index.ts'),
} satisfies AppPlugin
