/*
 * Holds the Spanish texts that present the X-Y oscilloscope tab; satisfies checks them against
 * AboutTab without widening their types.
 */
import type { AboutTab } from '../../about.ts'

export default {
  description:
    'Un osciloscopio en modo X-Y: las figuras de dos oscilaciones perpendiculares, su periodo y cómo leer en ellas la razón de frecuencias.',
  aliases: ['osciloscopio', 'figuras de Lissajous', 'desfase', 'razón de frecuencias'],
  tip: 'la razón admite decimales y raíces: con 1,01:1 la figura gira y con √2:1 no se cierra nunca.',
} satisfies AboutTab
