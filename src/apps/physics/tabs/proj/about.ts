/*
 * Supplies the texts and search aliases for the projectile tab; `satisfies` checks them against
 * `AboutTab` without widening their types.
 */
import type { AboutTab } from '../../about.ts'

export default {
  description:
    'Un proyectil sin aire o con rozamiento lineal o cuadrático: alcance, altura máxima, tiempo de vuelo y rapidez de impacto.',
  aliases: ['proyectil', 'tiro oblicuo', 'alcance', 'resistencia del aire'],
  tip: 'enter lanza; elige un rozamiento para comparar el vuelo con el ideal.',
} satisfies AboutTab
