import type { AppPlugin } from '../../shell/apps/contract.ts'

export default {
  id: 'trig',
  name: { es: 'Trigonometría' },
  icon: 'Triangle',
  category: 'geometria',
  order: 12,
  load: () => import('./index.ts'),
} satisfies AppPlugin
