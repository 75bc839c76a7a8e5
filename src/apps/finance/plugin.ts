import type { AppPlugin } from '../../shell/apps/contract.ts'

export default {
  id: 'finance',
  name: { es: 'Finanzas' },
  icon: 'Landmark',
  category: 'aplicadas',
  order: 30,
  load: () => import('./index.ts'),
} satisfies AppPlugin
