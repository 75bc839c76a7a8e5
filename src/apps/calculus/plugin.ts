/*
 * Registers the calculus app with the shell; the dynamic import leaves its code unloaded until
 * `load` is called.
 */
import type { AppPlugin } from '../../shell/apps/contract.ts'
import { FUNCTIONS_IN_RADIANS } from '../../shell/apps/own-angles.ts'

export default {
  id: 'calculus',
  name: { es: 'Laboratorio de cálculo' },
  icon: 'FunctionSquare',
  category: 'calculo',
  order: 14,
  requires: ['cas'],
  angles: FUNCTIONS_IN_RADIANS,
  load: () => import('./index.ts'),
} satisfies AppPlugin
