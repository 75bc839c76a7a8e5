/*
 * Describes the counting app as plain data and leaves its code to a dynamic import, which runs
 * once `load` is called.
 */
import type { AppPlugin } from '../../shell/apps/contract.ts'

export default {
  id: 'combinatorics',
  name: { es: 'Combinatoria' },
  icon: 'Shuffle',
  category: 'discreta',
  order: 23,
  load: () => import('./index.ts'),
} satisfies AppPlugin
