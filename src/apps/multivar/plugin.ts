/*
 * Describes the app to the shell and leaves its code to a dynamic import that runs with `load`.
 */
import type { AppPlugin } from '../../shell/apps/contract.ts'
import { FUNCTIONS_IN_RADIANS } from '../../shell/apps/own-angles.ts'

export default {
  id: 'multivar',
  name: { es: 'Varias variables' },
  icon: 'Mountain',
  category: 'calculo',
  order: 18,
  requires: ['cas'],
  angles: FUNCTIONS_IN_RADIANS,
  load: () => import('./index.ts'),
} satisfies AppPlugin
