/*
 * Gives the pendulum tab its Spanish description, aliases and tip; satisfies checks their shape
 * against AboutTab without widening them.
 */
import type { AboutTab } from '../../about.ts'

export default {
  description:
    'El péndulo simple a cualquier amplitud, con su periodo exacto, y el péndulo doble con un gemelo que muestra el caos.',
  aliases: ['péndulo simple', 'péndulo doble', 'periodo', 'caos', 'modos normales'],
  tip: 'en pausa, arrastra una bola para soltarla desde otro ángulo.',
} satisfies AboutTab
