import type { CatalogRecord } from '../../shell/catalog/sources.ts'

const TOOLS: [name: string, description: string, aliases: string][] = [
  [
    'Suma y combinación de vectores',
    'Suma, resta, múltiplos y combinaciones lineales, con su paralelogramo.',
    'regla del paralelogramo, resultante, combinación lineal',
  ],
  [
    'Módulo y dirección de un vector',
    'Longitud, vector unitario y cosenos directores.',
    'norma, versor, unitario, cosenos directores',
  ],
  [
    'Ángulo y proyección',
    'Producto escalar, ángulo, proyección y parte perpendicular.',
    'producto escalar, ortogonales, paralelos, componente',
  ],
  [
    'Áreas y volúmenes con vectores',
    'Producto vectorial y producto mixto, con el paralelogramo y el paralelepípedo.',
    'producto vectorial, producto cruz, producto mixto, momento',
  ],
  [
    'Dependencia de vectores',
    'Decide si son independientes y, si no, da una relación entre ellos.',
    'independencia lineal, coplanares, base',
  ],
  [
    'Vector entre dos puntos',
    'El vector AB y la distancia entre A y B, en el plano o en el espacio.',
    'distancia, vector director',
  ],
]

export default [
  {
    kind: 'app',
    description: 'Vectores del plano y del espacio: operaciones exactas, paso a paso y dibujadas.',
    aliases: ['flechas', 'fuerzas', 'geometría vectorial'],
  },
  ...TOOLS.map(
    ([name, description, aliases]): CatalogRecord => ({
      name,
      kind: 'herramienta',
      tab: 'Operar',
      category: 'lineal',
      sub: 'vectores',
      signature: 'Vectores › Operar',
      description,
      aliases: aliases.split(', '),
    }),
  ),
] satisfies CatalogRecord[]
