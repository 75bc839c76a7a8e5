/*
 * Describes the graphs app to the shell, with its code loaded on demand.
 */
import type { AppPlugin } from '../../shell/apps/contract.ts'

export default {
  id: 'graphs',
  name: { es: 'Grafos' },
  icon: 'Network',
  category: 'discreta',
  order: 24,
  load: () => import('./index.ts'),
} satisfies AppPlugin
