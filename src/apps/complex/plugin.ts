import type { AppPlugin } from '../../shell/apps/contract.ts'

export default {
  id: 'complex',
  name: { es: 'Complejos' },
  icon: 'Orbit',
  category: 'algebra',
  order: 10,
  load: () => import('./index.ts'),
} satisfies AppPlugin
