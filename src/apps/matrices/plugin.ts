/*
 * Describes the matrices app for the shell and leaves its implementation to a dynamic import, run
 * when `load` is called.
 */
import type { AppPlugin } from '../../shell/apps/contract.ts'

export default {
  id: 'matrices',
  name: { es: 'Matrices' },
  icon: 'Grid3x3',
  category: 'algebra',
  order: 8,
  angles: {
    unit: 'rad',
    why: 'En Matrices los ángulos van siempre en radianes. Para usar grados, escribe cos(60°).',
  },
  load: () => import('./index.ts'),
} satisfies AppPlugin
