/*
 * Describes the Fourier app to the shell, with its name, icon and place.
 */
import type { AppPlugin } from '../../shell/apps/contract.ts'
import { FUNCTIONS_IN_RADIANS } from '../../shell/apps/own-angles.ts'

export default {
  id: 'fourier',
  name: { es: 'Fourier' },
  icon: 'AudioWaveform',
  category: 'calculo',
  order: 17,
  angles: FUNCTIONS_IN_RADIANS,
  // The dynamic import defers the app's code until `load` is called.
  load: () => import('./index.ts'),
} satisfies AppPlugin
