/*
 * Lists what the numerical app offers in the shell's catalog: first a description of the app as a
 * whole, then an entry for each tool or family of methods. An entry carries its tab, title,
 * formula, a sentence of explanation and further terms. The list holds only texts; the methods
 * themselves are computed elsewhere.
 */
import { describeApp, toolsOn } from '../../shell/catalog/tools.ts'

/**
 * Fixes the app's id and returns a function, hence the double call: the topic first, then the
 * tool's own texts.
 */
const tool = (topic: string) => toolsOn('numerico', topic)

/**
 * The first text of a tool entry names a tab: 'Deriv./Integ.' is also the `name` of `calculusTab`,
 * and several sentences repeat it, so renaming a tab means changing both here. A topic may span
 * tabs, as 'raices' covers Raíces and Sistemas.
 */
export default [
  describeApp(
    'Raíces, sistemas, interpolación, derivadas, integrales y EDO, con la tabla de cada método.',
    'análisis numérico, cálculo numérico, iteraciones',
  ),
  tool('raices')(
    'Raíces',
    'Bisección',
    'c = (a + b)/2',
    'En la pestaña Raíces: encierra una raíz entre dos puntos con signos opuestos.',
    'falsa posición, regula falsi, Brent, Bolzano',
  ),
  tool('raices')(
    'Raíces',
    'Newton-Raphson',
    'xₙ₊₁ = xₙ − f(xₙ)/f′(xₙ)',
    'En la pestaña Raíces: tangentes, secantes o parábolas que se acercan a una raíz.',
    'secante, Müller, orden de convergencia',
  ),
  tool('raices')(
    'Raíces',
    'Punto fijo',
    'xₙ₊₁ = g(xₙ)',
    'En la pestaña Raíces: la iteración y su diagrama de telaraña.',
    'telaraña',
  ),
  tool('raices')(
    'Sistemas',
    'Gauss con pivoteo',
    'A·x = b',
    'En la pestaña Sistemas: la eliminación paso a paso, y las factorizaciones.',
    'LU, Cholesky, Thomas, tridiagonal',
  ),
  tool('raices')(
    'Sistemas',
    'Jacobi y Gauss-Seidel',
    'xₖ₊₁ = T·xₖ + c',
    'En la pestaña Sistemas: métodos iterativos para A·x = b.',
    'gradiente conjugado, diagonal dominante',
  ),
  tool('raices')(
    'Sistemas',
    'Sistemas no lineales',
    'F(x) = 0',
    'En la pestaña Sistemas: los métodos de Newton y de Broyden.',
    'Broyden',
  ),
  tool('aproximacion')(
    'Interpolación',
    'Interpolación',
    'p(xᵢ) = yᵢ',
    'El polinomio o el spline cúbico que pasa por unos puntos.',
    'diferencias divididas, Lagrange, spline, Runge, Chebyshov',
  ),
  tool('aproximacion')(
    'Deriv./Integ.',
    'Integración numérica',
    '∫ f ≈ Σ wᵢ·f(xᵢ)',
    'En la pestaña Deriv./Integ.: cada regla con sus nodos y su error.',
    'trapecio, Simpson, Romberg, Gauss-Legendre, cuadratura',
  ),
  tool('aproximacion')(
    'Deriv./Integ.',
    'Derivación numérica',
    '(f(x + h) − f(x − h))/2h',
    'En la pestaña Deriv./Integ.: diferencias centradas y su extrapolación.',
    'Richardson, diferencias finitas',
  ),
  tool('aproximacion')(
    'EDO',
    'Euler y Runge-Kutta',
    'y′ = f(t, y)',
    'En la pestaña EDO: la tabla de un problema de valor inicial, con paso fijo o adaptativo.',
    'RK4, RK45, Heun, punto medio',
  ),
]
