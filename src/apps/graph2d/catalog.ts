import type { CatalogRecord } from '../../shell/catalog/sources.ts'

export default [
  {
    kind: 'app',
    description:
      'Dibuja funciones, curvas paramétricas, polares e implícitas, inecuaciones, datos y campos, con deslizadores. Traza, busca raíces, extremos y cortes, mide áreas y longitudes, y exporta a PNG, SVG o LaTeX.',
    aliases: [
      'graficar',
      'representar',
      'dibujar',
      'función',
      'curva',
      'tabla de valores',
      'inecuación',
      'polar',
      'paramétrica',
      'campo de pendientes',
      'suma de Riemann',
    ],
  },
] satisfies CatalogRecord[]
