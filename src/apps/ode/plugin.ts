/*
 * Describes the app to the shell; the dynamic import defers the tabs' code until `load` is called.
 */
import type { AppPlugin } from '../../shell/apps/contract.ts'
import { FUNCTIONS_IN_RADIANS } from '../../shell/apps/own-angles.ts'

export default {
  id: 'ode',
  name: { es: 'Ecuaciones diferenciales' },
  icon: 'Waves',
  category: 'calculo',
  order: 15,
  angles: FUNCTIONS_IN_RADIANS,
  load: () => import('./index.ts'),
} satisfies AppPlugin
