/*
 * Holds the Spanish help of the Fourier app as plain data: a summary, tips and pairs of key and
 * effect. `satisfies` checks its shape at compile time and keeps the literal types.
 */
import type { AppHelp } from '../../shell/panels/help.ts'

/**
 * These sentences repeat rules kept by the code, so both must change together: the period is 2L, a
 * gap between pieces counts as 0, and the sine and cosine series use just the part in [0, L].
 */
export default {
  summary:
    'Serie de Fourier descompone una señal periódica en armónicos: dibuja la suma parcial, el espectro y los epiciclos, y da los coeficientes con números y en forma cerrada. DFT/FFT muestrea una señal y muestra sus frecuencias.',
  tips: [
    'L es el semiperiodo: con L = pi, el periodo es 2π. Los tramos pueden estar en cualquier periodo, como x^2 en [0, 2pi).',
    'Para escribir tu función, abre «Función a trozos en un periodo» y pulsa Aplicar. Donde no hay tramo, vale 0.',
    'Las series de solo senos y de solo cosenos usan únicamente lo que hay en [0, L].',
    'Los círculos huecos marcan el punto medio de cada salto: a él converge la serie.',
    'En DFT/FFT la señal se escribe en t, en segundos: un tono de 5 Hz es sin(2pi*5t). Los ángulos van en radianes.',
    'Una ventana reduce la fuga espectral a cambio de ensanchar los picos. El relleno de ceros afina el dibujo, pero no separa dos tonos cercanos.',
  ],
  shortcuts: [
    ['▲ ▼', 'Más o menos armónicos, o muestras. Desde un campo, recorre los controles.'],
    ['◀ ▶', 'Cambia de señal; en DFT/FFT, de ventana.'],
    ['enter', 'Anima los epiciclos; en DFT/FFT escribe x(t).'],
    ['esc', 'Sale del campo, o detiene la animación.'],
    ['tab', 'Pasa a la otra pestaña.'],
    ['menu', 'Señales, tipo de serie, vistas, tramos y ejemplos.'],
  ],
} satisfies AppHelp
