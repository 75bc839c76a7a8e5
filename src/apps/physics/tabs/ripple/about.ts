/*
 * Supplies the texts and search aliases for the ripple tank tab, with a tip on dragging the
 * sources and probing the water.
 */
import type { AboutTab } from '../../about.ts'

export default {
  description:
    'Dos fuentes en una cubeta de agua: líneas nodales y ventrales, diferencia de camino, coherencia y franjas en una pantalla.',
  aliases: ['interferencia', 'dos fuentes', 'líneas nodales', 'diferencia de camino', 'coherencia'],
  tip: 'arrastra F₁ o F₂, y toca cualquier otro punto del agua para leer allí la diferencia de camino.',
} satisfies AboutTab
