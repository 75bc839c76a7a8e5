/*
 * Supplies the description, alternative names and usage tip of the temperature converter, with
 * `satisfies` checking their shape against `AboutTab`.
 */
import type { AboutTab } from '../../about.ts'

export default {
  description:
    'Convierte una temperatura entre Celsius, Fahrenheit, Kelvin y Rankine, con un termómetro por escala y los pasos.',
  aliases: ['temperatura', 'Celsius', 'Fahrenheit', 'Kelvin', 'Rankine', 'cero absoluto'],
  tip: 'escribe en cualquier casilla; una letra al final (300K) manda sobre la escala de la casilla.',
} satisfies AboutTab
