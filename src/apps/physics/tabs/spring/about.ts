import type { AboutTab } from '../../about.ts'

export default {
  description:
    'Un bloque unido a un resorte, horizontal o colgado, con amortiguador y fuerza externa: movimiento, energía y curva de resonancia.',
  aliases: ['muelle', 'ley de Hooke', 'movimiento armónico simple', 'oscilador amortiguado', 'resonancia'],
  tip: 'marca la fuerza externa y pulsa ω = ω₀ para ver la resonancia.',
} satisfies AboutTab
