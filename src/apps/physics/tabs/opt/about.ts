/*
 * Gives the tab's summary, alternative names and usage tip; `satisfies` checks them against
 * `AboutTab` without widening their types.
 */
import type { AboutTab } from '../../about.ts'

export default {
  description:
    'La imagen de un objeto en un espejo cóncavo, convexo o plano y en una lente delgada: rayos principales, ecuación de Gauss y aumento.',
  aliases: ['óptica geométrica', 'lupa', 'distancia focal', 'imagen real y virtual', 'trazado de rayos'],
  tip: 'arrastra la punta del objeto y llévalo más allá del foco: la imagen pasa de real a virtual.',
} satisfies AboutTab
