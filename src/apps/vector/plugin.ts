/*
 * Declares the vector calculus app to the shell and defers its code to a dynamic import in `load`.
 */
import type { AppPlugin } from '../../shell/apps/contract.ts'
import { FUNCTIONS_IN_RADIANS } from '../../shell/apps/own-angles.ts'

export default {
  id: 'vector',
  name: { es: 'Cálculo vectorial' },
  icon: 'Atom',
  category: 'calculo',
  order: 19,
  requires: ['cas'],
  angles: FUNCTIONS_IN_RADIANS,
  load: () => import('./index.ts'),
} satisfies AppPlugin
