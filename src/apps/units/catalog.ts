import type { CatalogRecord } from '../../shell/catalog/sources.ts'

const TOOL = { kind: 'herramienta', category: 'aplicadas', sub: 'unidades' } as const

export default [
  {
    kind: 'app',
    description: 'Conversión y cálculo con unidades, constantes físicas y análisis dimensional.',
    aliases: ['conversor', 'magnitudes', 'sistema internacional'],
  },
  {
    ...TOOL,
    name: 'Convertir unidades',
    tab: 'Convertir',
    signature: '72 km/h → m/s',
    description: 'Un valor en todas las unidades de su magnitud, con hasta doce conversiones favoritas.',
    aliases: ['equivalencias', 'factor de conversión'],
  },
  {
    ...TOOL,
    name: 'Constantes físicas',
    tab: 'Constantes',
    signature: 'c, h, G, k_B…',
    description: 'Los valores de CODATA 2022 con su incertidumbre, listos para insertar en un cálculo.',
    aliases: ['CODATA', 'Planck', 'Boltzmann', 'Avogadro'],
  },
  {
    ...TOOL,
    name: 'Homogeneidad de una fórmula',
    tab: 'Dimensional',
    signature: 'v = d/t',
    description: 'En la pestaña Dimensional: dice si todos los miembros tienen la misma dimensión.',
    aliases: ['análisis dimensional', 'ecuación de dimensiones'],
  },
  {
    ...TOOL,
    name: 'Teorema Π de Buckingham',
    tab: 'Dimensional',
    signature: 'Π₁ = f(Π₂, …)',
    description: 'En la pestaña Dimensional: los grupos adimensionales de unas variables.',
    aliases: ['grupos adimensionales', 'Reynolds'],
  },
] satisfies CatalogRecord[]
