/*
 * Describes the numerical methods app to the shell; its code is imported only when `load` is
 * called.
 */
import type { AppPlugin } from '../../shell/apps/contract.ts'
import { FUNCTIONS_IN_RADIANS } from '../../shell/apps/own-angles.ts'

export default {
  id: 'numerical',
  name: { es: 'Métodos numéricos' },
  icon: 'Target',
  category: 'numerico',
  order: 27,
  angles: FUNCTIONS_IN_RADIANS,
  load: () => import('./index.ts'),
} satisfies AppPlugin
