/*
 * Describes the 2D grapher to the shell; its code is imported only when `load` is called.
 */
import type { AppPlugin } from '../../shell/apps/contract.ts'
import { FUNCTIONS_IN_RADIANS } from '../../shell/apps/own-angles.ts'

export default {
  id: 'graph2d',
  name: { es: 'Gráficas 2D' },
  icon: 'ChartSpline',
  category: 'graficas',
  order: 6,
  angles: FUNCTIONS_IN_RADIANS,
  load: () => import('./index.ts'),
} satisfies AppPlugin
