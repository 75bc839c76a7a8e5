import type { CatalogRecord } from '../../shell/catalog/sources.ts'

const TOOL = { kind: 'herramienta', category: 'calculo', sub: 'series' } as const

export default [
  {
    kind: 'app',
    description:
      'Series de Fourier de señales periódicas, con espectro y epiciclos, y transformada discreta (DFT/FFT).',
    aliases: ['armónicos', 'espectro', 'señales', 'epiciclos'],
  },
  {
    ...TOOL,
    name: 'Coeficientes de Fourier',
    tab: 'Serie de Fourier',
    signature: 'a₀/2 + Σ (aₙ cos + bₙ sen)',
    description:
      'Los coeficientes de una función a trozos, con números y en forma cerrada: serie completa, de senos o de cosenos.',
    aliases: ['extensión par', 'extensión impar', 'medio rango', 'onda cuadrada', 'diente de sierra'],
  },
  {
    ...TOOL,
    name: 'Parseval y fenómeno de Gibbs',
    tab: 'Serie de Fourier',
    signature: 'a₀²/2 + Σ (aₙ² + bₙ²)',
    description: 'La energía que recogen N armónicos y el sobrepico de la suma parcial junto a un salto.',
    aliases: ['Dirichlet', 'energía', 'sobrepico'],
  },
  {
    ...TOOL,
    name: 'Transformada discreta de Fourier',
    tab: 'DFT/FFT',
    signature: 'DFT, FFT',
    description: 'Muestrea x(t) y muestra su espectro y sus picos, con ventanas y relleno de ceros.',
    aliases: ['FFT', 'DFT', 'aliasing', 'Nyquist', 'fuga espectral', 'Hann', 'muestreo'],
  },
] satisfies CatalogRecord[]
