import type { CatalogRecord } from '../../shell/catalog/sources.ts'

const TOOLS: [name: string, tab: string, description: string, aliases: string][] = [
  [
    'Operadores de un campo',
    'Campo',
    'Gradiente, divergencia, rotacional y laplaciano en coordenadas curvilíneas, con pasos.',
    'nabla, gradiente, divergencia, rotacional, laplaciano, esféricas, cilíndricas',
  ],
  [
    'Potencial de un campo',
    'Campo',
    'Dice si un campo es conservativo o solenoidal, y halla su potencial escalar o vector.',
    'campo conservativo, irrotacional, función potencial',
  ],
  [
    'Integrales de línea y de superficie',
    'Integrales',
    'Trabajo, circulación y flujo de un campo sobre una curva o una superficie parametrizada.',
    'trabajo, circulación, flujo',
  ],
  [
    'Teoremas de Green, Stokes y Gauss',
    'Teoremas',
    'Calcula los dos miembros del teorema y los compara.',
    'teorema de la divergencia, teorema del rotacional',
  ],
  [
    'Líneas de campo',
    'Gráfica',
    'Flechas, líneas de corriente y mapa de color en un corte plano.',
    'líneas de corriente, campo vectorial',
  ],
]

export default [
  {
    kind: 'app',
    description: 'Campos escalares y vectoriales: operadores, potenciales, integrales y teoremas.',
    aliases: ['campos', 'nabla', 'coordenadas curvilíneas'],
  },
  ...TOOLS.map(
    ([name, tab, description, aliases]): CatalogRecord => ({
      name,
      kind: 'herramienta',
      tab,
      category: 'calculo',
      sub: tab === 'Integrales' || tab === 'Teoremas' ? 'integrales' : 'derivadas',
      signature: `Cálculo vectorial › ${tab}`,
      description,
      aliases: aliases.split(', '),
    }),
  ),
] satisfies CatalogRecord[]
