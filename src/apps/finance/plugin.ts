/*
 * Registers the finance app with its Spanish name, icon and place, and imports its code when
 * `load` is called.
 */
import type { AppPlugin } from '../../shell/apps/contract.ts'

export default {
  id: 'finance',
  name: { es: 'Finanzas' },
  icon: 'Landmark',
  category: 'aplicadas',
  order: 30,
  angles: { unit: 'rad', why: 'Aquí los ángulos van siempre en radianes. Para usar grados, escribe 30°.' },
  load: () => import('./index.ts'),
} satisfies AppPlugin
