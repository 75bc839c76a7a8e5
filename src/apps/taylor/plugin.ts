import type { AppPlugin } from '../../shell/apps/contract.ts'

export default {
  id: 'taylor',
  name: { es: 'Series de Taylor' },
  icon: 'Spline',
  category: 'calculo',
  order: 16,
  load: () => import('./index.ts'),
} satisfies AppPlugin
