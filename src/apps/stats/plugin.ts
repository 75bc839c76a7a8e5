import type { AppPlugin } from '../../shell/apps/contract.ts'

export default {
  id: 'stats',
  name: { es: 'Estadística' },
  icon: 'ChartColumn',
  category: 'estadistica',
  order: 26,
  load: () => import('./index.ts'),
} satisfies AppPlugin
