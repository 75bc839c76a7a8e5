import type { AppPlugin } from '../../shell/apps/contract.ts'

export default {
  id: 'sheet',
  name: { es: 'Hoja de cálculo' },
  icon: 'Sheet',
  category: 'general',
  order: 5,
  load: () => import('./index.ts'),
} satisfies AppPlugin
