/*
 * Describes the logic app to the shell; its code is imported on `load`.
 */
import type { AppPlugin } from '../../shell/apps/contract.ts'

export default {
  id: 'logic',
  name: { es: 'Lógica' },
  icon: 'Binary',
  category: 'discreta',
  order: 21,
  load: () => import('./index.ts'),
} satisfies AppPlugin
