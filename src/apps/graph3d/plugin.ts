/*
 * Describes the app to the shell as a plain object; load imports ./index.ts only when called.
 */
import type { AppPlugin } from '../../shell/apps/contract.ts'
import { FUNCTIONS_IN_RADIANS } from '../../shell/apps/own-angles.ts'

export default {
  id: 'graph3d',
  name: { es: 'Gráficas 3D' },
  icon: 'Box',
  category: 'graficas',
  order: 7,
  angles: FUNCTIONS_IN_RADIANS,
  load: () => import('./index.ts'),
} satisfies AppPlugin
