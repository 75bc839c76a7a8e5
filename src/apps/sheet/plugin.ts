/*
 * Describes the spreadsheet to the shell and puts off importing the code of the app itself until
 * `load` is called.
 */
import type { AppPlugin } from '../../shell/apps/contract.ts'

export default {
  id: 'sheet',
  name: { es: 'Hoja de cálculo' },
  icon: 'Sheet',
  category: 'general',
  order: 5,
  angles: {
    unit: 'rad',
    why: 'Las funciones de la hoja trabajan siempre en radianes. Para usar grados, escribe =SENO(RADIANES(30)).',
  },
  load: () => import('./index.ts'),
} satisfies AppPlugin
