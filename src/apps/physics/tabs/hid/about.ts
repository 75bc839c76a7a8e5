import type { AboutTab } from '../../about.ts'

export default {
  description:
    'Presión en líquidos en reposo: profundidad y paradoja hidrostática, prensa hidráulica, tubo en U y barómetro.',
  aliases: [
    'principio de Pascal',
    'Stevin',
    'prensa hidráulica',
    'tubo en U',
    'barómetro',
    'presión hidrostática',
  ],
  tip: 'arrastra la sonda, el émbolo pequeño o la columna añadida, o el punto de la gráfica.',
} satisfies AboutTab
