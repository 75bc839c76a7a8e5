/*
 * Describes the app to the shell; its code is imported when load runs.
 */
import type { AppPlugin } from '../../shell/apps/contract.ts'

export default {
  id: 'cas',
  name: { es: 'CAS' },
  icon: 'Sigma',
  category: 'general',
  requires: ['cas'],
  order: 2,
  load: () => import('./index.ts'),
} satisfies AppPlugin
