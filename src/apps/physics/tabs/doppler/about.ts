/*
 * Holds the Doppler tab's description, alternative names and tip as plain data, which satisfies
 * checks against AboutTab while the object keeps its own inferred type.
 */
import type { AboutTab } from '../../about.ts'

export default {
  description:
    'Los frentes de onda de una fuente en movimiento, hasta Mach 2,5: lo que oye cada observador, el cono de Mach y el sonido de la pasada.',
  aliases: ['sirena', 'ambulancia', 'número de Mach', 'barrera del sonido', 'onda de choque'],
  tip: 'arrastra los observadores sobre el dibujo y pulsa «La pasada» para oír caer el tono.',
} satisfies AboutTab
