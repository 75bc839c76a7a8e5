/*
 * Describes the calculator to the shell and defers its code until `load` runs.
 */
import type { AppPlugin } from '../../shell/apps/contract.ts'

export default {
  id: 'calculator',
  name: { es: 'Calculadora' },
  icon: 'Calculator',
  category: 'general',
  order: 1,
  load: () => import('./index.ts'),
} satisfies AppPlugin
