import type { AboutTab } from '../../about.ts'

export default {
  description:
    'Lo que se ve en una pantalla tras una rendija, dos, una red o una abertura, con láser, luz blanca o una lámpara; criterio de Rayleigh y espectrómetro.',
  aliases: [
    'doble rendija',
    'Young',
    'red de difracción',
    'disco de Airy',
    'poder de resolución',
    'espectro',
  ],
  tip: 'acerca la gráfica y la pantalla la sigue; sube la exposición para ver los máximos débiles.',
} satisfies AboutTab
