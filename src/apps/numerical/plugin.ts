import type { AppPlugin } from '../../shell/apps/contract.ts'

export default {
  id: 'numerical',
  name: { es: 'Métodos numéricos' },
  icon: 'Target',
  category: 'numerico',
  order: 27,
  load: () => import('./index.ts'),
} satisfies AppPlugin
