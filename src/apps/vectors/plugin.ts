/*
 * Describes the vectors app to the shell; its code loads on demand.
 */
import type { AppPlugin } from '../../shell/apps/contract.ts'

export default {
  id: 'vectors',
  name: { es: 'Vectores' },
  icon: 'MoveUpRight',
  category: 'algebra',
  order: 9,
  load: () => import('./index.ts'),
} satisfies AppPlugin
