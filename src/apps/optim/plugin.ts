import type { AppPlugin } from '../../shell/apps/contract.ts'

export default {
  id: 'optim',
  name: { es: 'Optimización' },
  icon: 'TrendingUp',
  category: 'numerico',
  order: 28,
  load: () => import('./index.ts'),
} satisfies AppPlugin
