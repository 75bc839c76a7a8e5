/*
 * Supplies the tab's description, aliases and tip as plain data, checked against AboutTab by the
 * compiler.
 */
import type { AboutTab } from '../../about.ts'

export default {
  description:
    'Convierte un triángulo de resistencias en su estrella equivalente y al revés, con los pasos y la comprobación con el óhmetro.',
  aliases: ['triángulo estrella', 'delta estrella', 'Kennelly', 'puente de resistencias'],
  tip: 'cada sentido de la conversión recuerda sus tres valores.',
} satisfies AboutTab
