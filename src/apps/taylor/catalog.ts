import type { CatalogRecord } from '../../shell/catalog/sources.ts'

const TOOL = { kind: 'herramienta', category: 'calculo', sub: 'series' } as const

export default [
  {
    kind: 'app',
    description:
      'Polinomios de Taylor con su error y su radio de convergencia, criterios de series y catálogo de Maclaurin.',
    aliases: ['taylor', 'maclaurin', 'serie de potencias', 'aproximación'],
  },
  {
    ...TOOL,
    name: 'Resto de Lagrange',
    tab: 'Taylor',
    signature: '|Rₙ| ≤ M·dⁿ⁺¹/(n + 1)!',
    description:
      'Acota el error del polinomio de Taylor en un intervalo y da el grado necesario para una precisión.',
    aliases: ['cota del error', 'grado necesario'],
  },
  {
    ...TOOL,
    name: 'Radio de convergencia',
    tab: 'Taylor',
    signature: '|x − a| < R',
    description:
      'El radio de una serie de Taylor, estimado y exacto, y lo que pasa en los extremos del intervalo.',
    aliases: ['intervalo de convergencia', 'término general'],
  },
  {
    ...TOOL,
    name: 'Aproximante de Padé',
    tab: 'Taylor',
    signature: '[L/M]',
    description: 'El cociente de polinomios que coincide con la serie de Taylor hasta el grado L + M.',
    aliases: ['aproximación racional'],
  },
  {
    ...TOOL,
    name: 'Criterios de convergencia',
    tab: 'Series',
    signature: 'Σ aₙ',
    description:
      'La pestaña Series aplica los criterios del término n-ésimo, razón, raíz, comparación, convergencia absoluta, integral y Leibniz.',
    aliases: ['D’Alembert', 'Cauchy', 'Leibniz', 'sumas parciales', 'serie numérica'],
  },
] satisfies CatalogRecord[]
