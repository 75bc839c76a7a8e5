import type { CatalogRecord } from '../../shell/catalog/sources.ts'

const TOOL = { kind: 'herramienta', category: 'geometria', sub: 'analitica' } as const

export default [
  {
    kind: 'app',
    description:
      'Circunferencia, elipse, parábola e hipérbola: ecuación, elementos, tangentes, cortes, forma polar y órbitas.',
    aliases: ['elipse', 'parábola', 'hipérbola', 'circunferencia', 'secciones cónicas'],
  },
  {
    ...TOOL,
    name: 'Clasificar una cónica',
    tab: 'General',
    signature: 'Ax² + Bxy + Cy² + Dx + Ey + F = 0',
    description: 'La pestaña General da el tipo, la ecuación canónica y los elementos, con los pasos.',
    aliases: ['focos', 'directriz', 'excentricidad', 'asíntotas', 'rotación de ejes'],
  },
  {
    ...TOOL,
    name: 'Construir una cónica',
    tab: 'Construir',
    signature: '|PF₁| + |PF₂| = 2a',
    description:
      'La pestaña Construir halla la ecuación a partir del centro, los focos, la directriz o tres puntos.',
    aliases: ['circunferencia por tres puntos', 'lugar geométrico'],
  },
  {
    ...TOOL,
    name: 'Cónica en forma polar',
    tab: 'Polar',
    signature: 'r = ep/(1 ± e·cos θ)',
    description: 'La pestaña Polar da sus elementos y su ecuación cartesiana.',
    aliases: ['foco y directriz'],
  },
  {
    ...TOOL,
    name: 'Tangentes a una cónica',
    tab: 'Tangentes',
    signature: 'y = mx + n',
    description:
      'La pestaña Tangentes las halla desde un punto o con una pendiente, y muestra la reflexión en los focos.',
    aliases: ['recta normal', 'recta polar', 'desdoblamiento'],
  },
  {
    ...TOOL,
    name: 'Cortes de cónicas',
    tab: 'Puntos',
    signature: 'Q₁ = Q₂ = 0',
    description:
      'La pestaña Puntos corta una cónica con una recta o con otra cónica, y halla la que pasa por cinco puntos.',
    aliases: ['intersección', 'cónica por cinco puntos'],
  },
  {
    ...TOOL,
    name: 'Leyes de Kepler',
    tab: 'Órbitas',
    signature: 'T² = a³',
    description: 'La pestaña Órbitas anima una órbita elíptica, con sus áreas, su periodo y su velocidad.',
    aliases: ['órbita', 'perihelio', 'afelio'],
  },
] satisfies CatalogRecord[]
