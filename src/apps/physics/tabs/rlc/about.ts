import type { AboutTab } from '../../about.ts'

export default {
  description:
    'Circuitos RC, RL y RLC en serie, animados: el transitorio en continua; fasores, potencias y resonancia en alterna.',
  aliases: ['corriente alterna', 'impedancia', 'fasores', 'resonancia eléctrica', 'bobina', 'transitorio'],
  tip: 'pulsa el conmutador del esquema a media carga; en alterna, arrastra el punto de la curva de resonancia.',
} satisfies AboutTab
