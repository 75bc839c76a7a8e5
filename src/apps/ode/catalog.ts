import type { CatalogRecord } from '../../shell/catalog/sources.ts'

const TOOL = { kind: 'herramienta', category: 'calculo', sub: 'edo' } as const

export default [
  {
    kind: 'app',
    description:
      'Clasifica y resuelve ecuaciones diferenciales: campos de pendientes, plano de fase, métodos numéricos, Laplace y series.',
    aliases: ['edo', 'ecuación diferencial', 'pvi'],
  },
  {
    ...TOOL,
    name: 'Clasificar una ecuación diferencial',
    tab: 'Resolver',
    signature: 'y′ = f(x, y)',
    description: 'En la pestaña Resolver: prueba cada tipo y resuelve por el que elijas, con sus pasos.',
    aliases: ['separable', 'exacta', 'Bernoulli', 'Clairaut', 'variación de parámetros'],
  },
  {
    ...TOOL,
    name: 'Isoclinas y línea de fase',
    tab: 'Pendientes',
    signature: 'f(x, y) = c',
    description:
      'En la pestaña Pendientes: el campo, sus isoclinas y los equilibrios de una ecuación autónoma.',
    aliases: ['campo de pendientes', 'campo de direcciones'],
  },
  {
    ...TOOL,
    name: 'Plano de fase',
    tab: 'Fase',
    signature: 'x′ = f, y′ = g',
    description: 'En la pestaña Fase: trayectorias, nulclinas y el tipo de cada equilibrio.',
    aliases: ['retrato de fase', 'Lotka-Volterra', 'linealización'],
  },
  {
    ...TOOL,
    name: 'Comparar integradores',
    tab: 'Numérico',
    signature: 'yₙ₊₁ = yₙ + h·f(tₙ, yₙ)',
    description: 'En la pestaña Numérico: de Euler a RK45, con su error y su orden observado.',
    aliases: ['Runge-Kutta', 'Adams-Bashforth', 'Heun'],
  },
  {
    ...TOOL,
    name: 'Función de transferencia',
    tab: 'Laplace',
    signature: 'H(s)',
    description: 'En la pestaña Laplace: polos y ceros, estabilidad, respuestas al impulso y al escalón.',
    aliases: ['diagrama de Bode', 'estabilidad'],
  },
  {
    ...TOOL,
    name: 'Series de Frobenius y funciones especiales',
    tab: 'Especiales',
    signature: 'y = Σ aₙ·xⁿ⁺ʳ',
    description: 'En la pestaña Especiales: soluciones en serie, Bessel, Airy y polinomios ortogonales.',
    aliases: ['Bessel', 'Legendre', 'Hermite', 'Laguerre', 'Chebyshev', 'pozo finito'],
  },
] satisfies CatalogRecord[]
