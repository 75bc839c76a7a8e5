/*
 * Supplies the texts and search aliases for the resistor tab, including the notations that its
 * value fields suggest to the user.
 */
import type { AboutTab } from '../../about.ts'

export default {
  description:
    'El código de colores de 4, 5 y 6 bandas en los dos sentidos, los valores normalizados y las resistencias en serie y en paralelo.',
  aliases: ['código de colores', 'ley de Ohm', 'serie y paralelo', 'resistor', 'E24', 'Kirchhoff'],
  tip: 'los valores se escriben como en los esquemas: 4,7k, 4k7, 470R, 1M.',
} satisfies AboutTab
