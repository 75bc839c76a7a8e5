import type { AppPlugin } from '../../shell/apps/contract.ts'

export default {
  id: 'ode',
  name: { es: 'Ecuaciones diferenciales' },
  icon: 'Waves',
  category: 'calculo',
  order: 15,
  load: () => import('./index.ts'),
} satisfies AppPlugin
