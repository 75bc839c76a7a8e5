/*
 * Registers the Python app with the shell, and defers loading its code until `load` is called.
 */
import type { AppPlugin } from '../../shell/apps/contract.ts'

export default {
  id: 'program',
  name: { es: 'Programación' },
  icon: 'Code',
  category: 'general',
  requires: ['python'],
  order: 3,
  angles: {
    unit: 'rad',
    why: 'Python trabaja siempre en radianes. Para usar grados, escribe math.sin(math.radians(30)).',
  },
  load: () => import('./index.ts'),
} satisfies AppPlugin
