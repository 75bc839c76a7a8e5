/*
 * Describes the statistics app to the shell; its code is imported only when `load` is called.
 */
import type { AppPlugin } from '../../shell/apps/contract.ts'
import { FUNCTIONS_IN_RADIANS } from '../../shell/apps/own-angles.ts'

export default {
  id: 'stats',
  name: { es: 'Estadística' },
  icon: 'ChartColumn',
  category: 'estadistica',
  order: 26,
  angles: { reg: FUNCTIONS_IN_RADIANS },
  load: () => import('./index.ts'),
} satisfies AppPlugin
