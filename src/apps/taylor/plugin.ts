/*
 * Describes the app to the shell; its code is imported only when `load` is called.
 */
import type { AppPlugin } from '../../shell/apps/contract.ts'
import { FUNCTIONS_IN_RADIANS } from '../../shell/apps/own-angles.ts'

export default {
  id: 'taylor',
  name: { es: 'Series de Taylor' },
  icon: 'Spline',
  category: 'calculo',
  order: 16,
  angles: FUNCTIONS_IN_RADIANS,
  load: () => import('./index.ts'),
} satisfies AppPlugin
