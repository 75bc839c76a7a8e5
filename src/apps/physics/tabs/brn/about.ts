/*
 * Supplies the ideal-fluids tab's description, search aliases and usage tip; satisfies checks
 * their shape without replacing the inferred type.
 */
import type { AboutTab } from '../../about.ts'

export default {
  description:
    'Fluidos ideales: una tubería a la que das forma, un medidor de Venturi y un tanque que se vacía por un orificio.',
  aliases: ['ecuación de continuidad', 'caudal', 'Venturi', 'Torricelli', 'cavitación', 'hidrodinámica'],
  tip: 'arrastra los círculos (radio) y los rombos (altura) de la tubería y mira los manómetros.',
} satisfies AboutTab
