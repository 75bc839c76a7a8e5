import type { AppPlugin } from '../../shell/apps/contract.ts'

export default {
  id: 'conics',
  name: { es: 'Cónicas' },
  icon: 'Cone',
  category: 'geometria',
  order: 13,
  load: () => import('./index.ts'),
} satisfies AppPlugin
