/*
 * Describes the app to the shell and imports its code only when load is called.
 */
import type { AppPlugin } from '../../shell/apps/contract.ts'

export default {
  id: 'sets',
  name: { es: 'Conjuntos' },
  icon: 'Blend',
  category: 'discreta',
  order: 22,
  load: () => import('./index.ts'),
} satisfies AppPlugin
