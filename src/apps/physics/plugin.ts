/*
 * Describes the physics app to the shell; `load` imports its code only when called, not with this
 * description.
 */
import type { AppPlugin } from '../../shell/apps/contract.ts'

export default {
  id: 'physics',
  name: { es: 'Física' },
  icon: 'Rocket',
  category: 'aplicadas',
  order: 32,
  angles: {
    unit: 'deg',
    why: 'En Física los ángulos se escriben siempre en grados; las velocidades angulares, en rad/s.',
  },
  load: () => import('./index.ts'),
} satisfies AppPlugin
