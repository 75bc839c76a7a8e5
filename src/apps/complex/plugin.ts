/*
 * Describes the complex-number app to the shell; its code is imported when `load` is called.
 */
import type { AppPlugin } from '../../shell/apps/contract.ts'
import { FIELDS_IN_DEGREES } from '../../shell/apps/own-angles.ts'

export default {
  id: 'complex',
  name: { es: 'Complejos' },
  icon: 'Orbit',
  category: 'algebra',
  order: 10,
  angles: { ac: FIELDS_IN_DEGREES },
  load: () => import('./index.ts'),
} satisfies AppPlugin
