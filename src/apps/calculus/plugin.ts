import type { AppPlugin } from '../../shell/apps/contract.ts'

export default {
  id: 'calculus',
  name: { es: 'Laboratorio de cálculo' },
  icon: 'FunctionSquare',
  category: 'calculo',
  order: 14,
  requires: ['cas'],
  load: () => import('./index.ts'),
} satisfies AppPlugin
