import type { CatalogRecord } from '../../shell/catalog/sources.ts'

export default [
  {
    kind: 'app',
    description:
      'Programas hechos con bloques en español, con su traza paso a paso, sus tablas, su diagrama de flujo y su traducción a Python.',
    aliases: [
      'pseudocódigo',
      'bloques',
      'diagrama de flujo',
      'traza',
      'prueba de escritorio',
      'bucles',
      'ciclos',
      'programar',
    ],
  },
] satisfies CatalogRecord[]
