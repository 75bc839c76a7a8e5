/*
 * Describes the app to the shell; `load` imports its code on demand.
 */
import type { AppPlugin } from '../../shell/apps/contract.ts'

export default {
  id: 'algorithms',
  name: { es: 'Algoritmos' },
  icon: 'Workflow',
  category: 'general',
  order: 4,
  load: () => import('./index.ts'),
} satisfies AppPlugin
