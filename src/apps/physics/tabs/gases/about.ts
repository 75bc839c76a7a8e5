/*
 * Gives the gas tab's description, aliases and tip as plain data, checked against `AboutTab`
 * without widening their types.
 */
import type { AboutTab } from '../../about.ts'

export default {
  description:
    'Un gas ideal bajo un émbolo: leyes de Boyle-Mariotte, Charles, Gay-Lussac y general, con moléculas, gráfica y pasos.',
  aliases: ['gas ideal', 'Boyle', 'Charles', 'Gay-Lussac', 'PV = nRT', 'teoría cinética', 'isoterma'],
  tip: 'arrastra el émbolo o el punto 2 de la gráfica; «2 → 1» encadena un proceso con otro.',
} satisfies AboutTab
