import { describeApp, toolsOn } from '../../shell/catalog/tools.ts'

const tool = toolsOn('calculo', 'series')

export default [
  describeApp(
    'Series de Fourier de señales periódicas, con espectro y epiciclos, y transformada discreta (DFT/FFT).',
    'armónicos, espectro, señales, epiciclos',
  ),
  tool(
    'Serie de Fourier',
    'Coeficientes de Fourier',
    'a₀/2 + Σ (aₙ cos + bₙ sen)',
    'Los coeficientes de una función a trozos, con números y en forma cerrada: serie completa, de senos o de cosenos.',
    'extensión par, extensión impar, medio rango, onda cuadrada, diente de sierra',
  ),
  tool(
    'Serie de Fourier',
    'Parseval y fenómeno de Gibbs',
    'a₀²/2 + Σ (aₙ² + bₙ²)',
    'La energía que recogen N armónicos y el sobrepico de la suma parcial junto a un salto.',
    'Dirichlet, energía, sobrepico',
  ),
  tool(
    'DFT/FFT',
    'Transformada discreta de Fourier',
    'DFT, FFT',
    'Muestrea x(t) y muestra su espectro y sus picos, con ventanas y relleno de ceros.',
    'FFT, DFT, aliasing, Nyquist, fuga espectral, Hann, muestreo',
  ),
]
