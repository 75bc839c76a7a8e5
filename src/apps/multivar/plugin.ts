import type { AppPlugin } from '../../shell/apps/contract.ts'

export default {
  id: 'multivar',
  name: { es: 'Varias variables' },
  icon: 'Mountain',
  category: 'calculo',
  order: 18,
  requires: ['cas'],
  load: () => import('./index.ts'),
} satisfies AppPlugin
