import type { AppPlugin } from '../../shell/apps/contract.ts'

export default {
  id: 'fourier',
  name: { es: 'Fourier' },
  icon: 'AudioWaveform',
  category: 'calculo',
  order: 17,
  load: () => import('./index.ts'),
} satisfies AppPlugin
