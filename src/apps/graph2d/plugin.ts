import type { AppPlugin } from '../../shell/apps/contract.ts'

export default {
  id: 'graph2d',
  name: { es: 'Gráficas 2D' },
  icon: 'ChartSpline',
  category: 'graficas',
  order: 6,
  load: () => import('./index.ts'),
} satisfies AppPlugin
