/*
 * Supplies the filter tab's description, aliases and usage tip as plain data; `satisfies` checks
 * them against AboutTab while keeping the type of the literal.
 */
import type { AboutTab } from '../../about.ts'

export default {
  description:
    'Diseña un filtro y mira su Bode, sus polos, su respuesta al escalón, su circuito y su versión digital; o estudia trece redes pasivas con fuente y carga.',
  aliases: [
    'Bode',
    'pasa bajos',
    'pasa altos',
    'pasa banda',
    'Butterworth',
    'Chebyshev',
    'Bessel',
    'Sallen-Key',
    'IIR',
    'FIR',
  ],
  tip: 'toca una gráfica para leer sus valores; Ctrl + rueda o dos dedos la amplían, y un doble clic la repone.',
} satisfies AboutTab
