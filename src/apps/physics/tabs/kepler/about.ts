/*
 * Supplies the tab's description, search words and usage tip as plain data, checked against
 * AboutTab without widening its type.
 */
import type { AboutTab } from '../../about.ts'

export default {
  description:
    'Las tres leyes: la elipse, las áreas iguales y T² = a³, con los planetas reales y una calculadora de periodos.',
  aliases: ['órbita', 'planetas', 'sistema solar', 'cometa', 'gravitación'],
  tip: 'en la primera ley puedes arrastrar P; en la tercera, escribe a o T para obtener el otro.',
} satisfies AboutTab
