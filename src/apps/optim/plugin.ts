/*
 * Describes the app to the shell; the dynamic import defers the app's own code until load is
 * called.
 */
import type { AppPlugin } from '../../shell/apps/contract.ts'
import { FUNCTIONS_IN_RADIANS } from '../../shell/apps/own-angles.ts'

export default {
  id: 'optim',
  name: { es: 'Optimización' },
  icon: 'TrendingUp',
  category: 'numerico',
  order: 28,
  angles: { nonlinear: FUNCTIONS_IN_RADIANS },
  load: () => import('./index.ts'),
} satisfies AppPlugin
