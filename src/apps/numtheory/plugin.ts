/*
 * Describes the app to the shell; its code is imported on demand.
 */
import type { AppPlugin } from '../../shell/apps/contract.ts'

export default {
  id: 'numtheory',
  name: { es: 'Teoría de números' },
  icon: 'Hash',
  category: 'discreta',
  order: 25,
  load: () => import('./index.ts'),
} satisfies AppPlugin
