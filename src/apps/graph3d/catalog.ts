import type { CatalogRecord } from '../../shell/catalog/sources.ts'

export default [
  {
    kind: 'app',
    description:
      'Dibuja en el espacio superficies explícitas, paramétricas e implícitas, curvas, planos, puntos, campos vectoriales y sólidos de revolución, con deslizadores, curvas de nivel y mapa de contorno.',
    aliases: [
      'superficie',
      'tres dimensiones',
      'cuádrica',
      'curva en el espacio',
      'curvas de nivel',
      'mapa de contorno',
      'sólido de revolución',
      'campo vectorial',
    ],
  },
] satisfies CatalogRecord[]
