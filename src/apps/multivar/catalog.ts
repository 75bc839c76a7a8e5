import type { CatalogRecord } from '../../shell/catalog/sources.ts'

const TOOLS: [name: string, tab: string, description: string, aliases: string][] = [
  [
    'Derivadas parciales y plano tangente',
    'Derivadas',
    'Gradiente, hessiana, derivada direccional y aproximación lineal en un punto.',
    'parcial, hessiana, direccional, Schwarz',
  ],
  [
    'Regla de la cadena y jacobiano',
    'Derivadas',
    'Árbol de dependencias, derivadas de una composición y matriz jacobiana.',
    'jacobiana, composición',
  ],
  [
    'Extremos de varias variables',
    'Extremos',
    'Puntos críticos con su tipo, y extremos absolutos en una región cerrada.',
    'punto de silla, puntos críticos, Weierstrass',
  ],
  [
    'Multiplicadores de Lagrange',
    'Lagrange',
    'Extremos con una o dos restricciones de igualdad.',
    'extremos condicionados, hessiano orlado',
  ],
  [
    'Integrales dobles y triples',
    'Integrales',
    'En cartesianas, polares, cilíndricas y esféricas, con masa, centro de masas e inercia.',
    'integral múltiple, cambio de variable, momento de inercia',
  ],
  [
    'Límites de dos variables',
    'Límites',
    'Trayectorias, coordenadas polares y acotación.',
    'límite doble, límites direccionales',
  ],
]

export default [
  {
    kind: 'app',
    description: 'Derivadas, extremos, integrales y límites de funciones de varias variables.',
    aliases: ['multivariable', 'f(x,y)'],
  },
  ...TOOLS.map(
    ([name, tab, description, aliases]): CatalogRecord => ({
      name,
      kind: 'herramienta',
      tab,
      category: 'calculo',
      sub: { Integrales: 'integrales', Límites: 'limites' }[tab] ?? 'derivadas',
      signature: `Varias variables › ${tab}`,
      description,
      aliases: aliases.split(', '),
    }),
  ),
] satisfies CatalogRecord[]
