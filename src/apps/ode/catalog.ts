/*
 * Lists what the catalogue says about the differential equations app: one description of the whole
 * app, followed by one entry per tab. It is plain data, built once when the module loads.
 */
import { describeApp, toolsOn } from '../../shell/catalog/tools.ts'

/**
 * Fixes the two arguments that the entries below share, so they are written once.
 */
const tool = toolsOn('calculo', 'edo')

/**
 * In each tool call the first string is a tab's name, and the fourth repeats it after «En la
 * pestaña»; renaming a tab means changing both. The last string holds further terms, separated by
 * commas.
 */
export default [
  describeApp(
    'Clasifica y resuelve ecuaciones diferenciales: campos de pendientes, plano de fase, métodos numéricos, Laplace y series.',
    'edo, ecuación diferencial, pvi',
  ),
  tool(
    'Resolver',
    'Clasificar una ecuación diferencial',
    'y′ = f(x, y)',
    'En la pestaña Resolver: prueba cada tipo y resuelve por el que elijas, con sus pasos.',
    'separable, exacta, Bernoulli, Clairaut, variación de parámetros',
  ),
  tool(
    'Pendientes',
    'Isoclinas y línea de fase',
    'f(x, y) = c',
    'En la pestaña Pendientes: el campo, sus isoclinas y los equilibrios de una ecuación autónoma.',
    'campo de pendientes, campo de direcciones',
  ),
  tool(
    'Fase',
    'Plano de fase',
    'x′ = f, y′ = g',
    'En la pestaña Fase: trayectorias, nulclinas y el tipo de cada equilibrio.',
    'retrato de fase, Lotka-Volterra, linealización',
  ),
  tool(
    'Numérico',
    'Comparar integradores',
    'yₙ₊₁ = yₙ + h·f(tₙ, yₙ)',
    'En la pestaña Numérico: de Euler a RK45, con su error y su orden observado.',
    'Runge-Kutta, Adams-Bashforth, Heun',
  ),
  tool(
    'Laplace',
    'Función de transferencia',
    'H(s)',
    'En la pestaña Laplace: polos y ceros, estabilidad, respuestas al impulso y al escalón.',
    'diagrama de Bode, estabilidad',
  ),
  tool(
    'Especiales',
    'Series de Frobenius y funciones especiales',
    'y = Σ aₙ·xⁿ⁺ʳ',
    'En la pestaña Especiales: soluciones en serie, Bessel, Airy y polinomios ortogonales.',
    'Bessel, Legendre, Hermite, Laguerre, Chebyshev, pozo finito',
  ),
]
