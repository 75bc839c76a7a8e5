import type { AppPlugin } from '../../shell/apps/contract.ts'

export default {
  id: 'program',
  name: { es: 'Programación' },
  icon: 'Code',
  category: 'general',
  requires: ['python'],
  order: 3,
  load: () => import('./index.ts'),
} satisfies AppPlugin
