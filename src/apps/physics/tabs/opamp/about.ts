/*
 * Holds the op-amp tab's Spanish description, aliases and tip; `satisfies` checks their shape
 * while keeping their own inferred type.
 */
import type { AboutTab } from '../../about.ts'

export default {
  description:
    'Quince circuitos con amplificador operacional, ideal o real, en un osciloscopio: saturación, slew rate y ancho de banda.',
  aliases: ['op-amp', 'osciloscopio', 'integrador', 'comparador', 'Schmitt', 'rectificador de precisión'],
  tip: 'toca una pieza del esquema para cambiar su valor, y sube la frecuencia a 100k para ver el slew rate.',
} satisfies AboutTab
