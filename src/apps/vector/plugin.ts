import type { AppPlugin } from '../../shell/apps/contract.ts'

export default {
  id: 'vector',
  name: { es: 'Cálculo vectorial' },
  icon: 'Atom',
  category: 'calculo',
  order: 19,
  requires: ['cas'],
  load: () => import('./index.ts'),
} satisfies AppPlugin
