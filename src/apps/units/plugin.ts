/*
 * Describes the units app to the shell and imports its code once load is called.
 */
import type { AppPlugin } from '../../shell/apps/contract.ts'

export default {
  id: 'units',
  name: { es: 'Unidades' },
  icon: 'Ruler',
  category: 'aplicadas',
  order: 29,
  load: () => import('./index.ts'),
} satisfies AppPlugin
