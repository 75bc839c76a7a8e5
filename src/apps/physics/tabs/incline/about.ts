/*
 * Holds the description, search aliases and usage tip of the inclined-plane tab as plain data,
 * checked against `AboutTab`.
 */
import type { AboutTab } from '../../about.ts'

export default {
  description:
    'Un bloque sobre una rampa con rozamiento, fuerza aplicada y polea: diagrama de cuerpo libre, energía y solución paso a paso.',
  aliases: ['rampa', 'rozamiento', 'fricción', 'diagrama de cuerpo libre', 'polea', 'leyes de Newton'],
  tip: 'en pausa, arrastra el anillo de la cima para cambiar θ y el bloque para elegir dónde empieza.',
} satisfies AboutTab
