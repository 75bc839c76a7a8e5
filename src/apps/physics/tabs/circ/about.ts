import type { AboutTab } from '../../about.ts'

export default {
  description:
    'Movimiento circular uniforme y acelerado: velocidad, aceleraciones centrípeta y tangencial, periodo y proyecciones.',
  aliases: ['MCU', 'MCUA', 'aceleración centrípeta', 'velocidad angular'],
  tip: 'con α de signo contrario a ω₀, el punto se frena y da la vuelta.',
} satisfies AboutTab
