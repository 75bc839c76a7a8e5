import type { AppPlugin } from '../../shell/apps/contract.ts'

export default {
  id: 'physics',
  name: { es: 'Física' },
  icon: 'Rocket',
  category: 'aplicadas',
  order: 32,
  load: () => import('./index.ts'),
} satisfies AppPlugin
