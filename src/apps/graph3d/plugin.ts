import type { AppPlugin } from '../../shell/apps/contract.ts'

export default {
  id: 'graph3d',
  name: { es: 'Gráficas 3D' },
  icon: 'Box',
  category: 'graficas',
  order: 7,
  load: () => import('./index.ts'),
} satisfies AppPlugin
