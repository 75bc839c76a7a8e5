/*
 * Lists what the catalog can find about calculus: one record for the app itself and one for each
 * tool, grouped under `limites` and `derivadas`. `tools` turns compact rows into full records,
 * adding the kind, the category and the subtopic that a group shares. The strings of a row are
 * told apart by position alone: the first three are name, signature and description, and the rest
 * become search aliases. Leaving out a signature in a row with aliases would therefore still
 * compile, but shift the description into its place.
 */
import type { CatalogRecord } from '../../shell/catalog/sources.ts'

/** Tools of one topic of calculus: name, signature, description, and the other words that find it. */
const tools = (sub: string, ...rows: [string, string, string, ...string[]][]): CatalogRecord[] =>
  rows.map(([name, signature, description, ...aliases]) => ({
    kind: 'herramienta',
    category: 'calculo',
    sub,
    name,
    signature,
    description,
    aliases,
  }))

/**
 * The spreads flatten the groups into one list beside the app's record, which has no `name` or
 * `sub`. `Definición ε-δ`, for example, ends with the aliases `épsilon` and `delta`. The subtopic
 * does not decide the tab: `Función a trozos` is filed under `limites`, yet its description sends
 * the user to the Funciones tab, so a renamed tab has to be changed in the descriptions too.
 */
export default [
  {
    kind: 'app',
    description:
      'Funciones, límites, derivadas, integrales, áreas y volúmenes, series, transformadas y sucesiones, con pasos y gráficas.',
    aliases: ['cálculo', 'análisis', 'cálculo diferencial', 'cálculo integral'],
  },
  ...tools(
    'limites',
    [
      'Límites con pasos',
      'lím f(x)',
      'En la pestaña Límites: nombra la indeterminación, aplica la técnica y compara los laterales con una tabla de valores.',
      'L’Hôpital',
      'límites laterales',
      'indeterminación',
    ],
    [
      'Asíntotas y continuidad',
      'x = a, y = mx + b',
      'En la pestaña Límites: asíntotas verticales, horizontales y oblicuas, y el tipo de cada discontinuidad.',
      'discontinuidad',
      'evitable',
      'salto',
    ],
    [
      'Definición ε-δ',
      '|f(x) − L| < ε',
      'En la pestaña Límites: halla un δ para el ε que escribas.',
      'épsilon',
      'delta',
    ],
    [
      'Función a trozos',
      'x^2; 2x-1',
      'En la pestaña Funciones: continuidad y derivabilidad en cada empalme.',
      'por tramos',
      'derivadas laterales',
    ],
  ),
  ...tools(
    'derivadas',
    [
      'Análisis completo de una función',
      'f(x)',
      'En la pestaña Funciones: dominio, rango, cortes, simetría, asíntotas, monotonía, extremos, concavidad y bosquejo.',
      'estudio de funciones',
      'máximos y mínimos',
      'inflexión',
    ],
    [
      'Recta tangente y normal',
      'y − y₀ = m(x − x₀)',
      'En la pestaña Derivadas: arrastra un punto por la curva y obtén las rectas exactas, o la aproximación lineal.',
      'secante',
      'pendiente',
      'diferencial',
      'linealización',
    ],
    [
      'Técnicas de derivación',
      'dy/dx',
      'En la pestaña Derivadas: por definición, de orden superior, implícita, logarítmica, de la inversa, paramétrica y de Leibniz.',
      'cociente incremental',
      'derivada implícita',
      'Leibniz',
    ],
    [
      'Teoremas de Rolle, del valor medio y de Bolzano',
      'f′(c) = (f(b) − f(a))/(b − a)',
      'En la pestaña Derivadas: comprueba las hipótesis y halla el punto c.',
      'Lagrange',
      'TVM',
    ],
    [
      'Problemas de optimización',
      'f′(x) = 0',
      'En la pestaña Derivadas: cajas, cercas, latas y otros problemas clásicos, o el que tú plantees.',
      'máximo',
      'mínimo',
    ],
    [
      'Razones de cambio',
      'dy/dt',
      'En la pestaña Derivadas: razones relacionadas, cinemática y análisis marginal.',
      'velocidad',
      'aceleración',
      'costo marginal',
      'utilidad',
    ],
    [
      'Tangentes de Newton',
      'xₙ₊₁ = xₙ − f(xₙ)/f′(xₙ)',
      'En la pestaña Derivadas: el método de Newton-Raphson, tangente a tangente.',
      'raíz',
      'iteraciones',
    ],
  ),
] satisfies CatalogRecord[]
