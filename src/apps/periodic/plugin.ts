/*
 * Describes the app to the shell, importing its code only in `load`.
 */
import type { AppPlugin } from '../../shell/apps/contract.ts'

export default {
  id: 'periodic',
  name: { es: 'Tabla periódica' },
  icon: 'FlaskConical',
  category: 'aplicadas',
  order: 31,
  load: () => import('./index.ts'),
} satisfies AppPlugin
