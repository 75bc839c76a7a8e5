import type { AppPlugin } from '../../shell/apps/contract.ts'

export default {
  id: 'geometry',
  name: { es: 'Geometría' },
  icon: 'Shapes',
  category: 'geometria',
  order: 11,
  load: () => import('./index.ts'),
} satisfies AppPlugin
