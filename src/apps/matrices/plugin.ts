import type { AppPlugin } from '../../shell/apps/contract.ts'

export default {
  id: 'matrices',
  name: { es: 'Matrices' },
  icon: 'Grid3x3',
  category: 'algebra',
  order: 8,
  load: () => import('./index.ts'),
} satisfies AppPlugin
