/**
 * Sample inputs, written as a user would type them, which the app's menu turns into entries that
 * load a tab. The menu unpacks the tuples by position, so the order of the columns matters. A
 * point needs as many coordinates as its function has variables.
 */
export const DERIVATIVE_EXAMPLES: [label: string, f: string, point: string][] = [
  ['Paraboloide', 'x^2 + y^2', '1, 2'],
  ['Silla de montar', 'x^2 - y^2', '1, 1'],
  ['Onda', 'sin(x) cos(y)', 'pi/4, pi/3'],
  ['Logaritmo', 'ln(x^2 + y^2)', '1, 1'],
  ['Semiesfera', 'sqrt(9 - x^2 - y^2)', '1, 2'],
  ['Tres variables', 'x y z + z^2', '1, 2, 3'],
]

/**
 * With no column for a box, the menu resets that field itself.
 */
export const EXTREMA_EXAMPLES: [label: string, f: string][] = [
  ['Un mínimo y una silla', 'x^3 - 3x + y^2'],
  ['Dos pozos', 'x^4 + y^4 - 4x y'],
  ['Colina y valle', 'x e^(-x^2 - y^2)'],
  ['Máximo, mínimo y dos sillas', 'x^3 + 3x y^2 - 15x - 12y'],
  ['Silla de mono (el criterio no decide)', 'x^3 - 3x y^2'],
  ['Tres variables', 'x^2 + y^2 + z^2 - x y + x - 2z'],
]

/**
 * Several constraints share one text, parted by semicolons.
 */
export const LAGRANGE_EXAMPLES: [label: string, f: string, constraints: string][] = [
  ['Rectángulo de área máxima', 'x y', 'x + y = 10'],
  ['Plano sobre una circunferencia', '3x + 4y', 'x^2 + y^2 = 25'],
  ['Distancia a una hipérbola', 'x^2 + y^2', 'x y = 4'],
  ['Cúspide (∇g = 0)', 'x', 'y^2 = x^3'],
  ['Sobre la esfera', 'x + y + z', 'x^2 + y^2 + z^2 = 1'],
  ['Dos restricciones', 'x^2 + y^2 + z^2', 'x + y + z = 12; z = x^2 + y^2'],
]

/**
 * All are 0/0 at the origin. On y = x^2 the second is 1/2, though it tends to 0 along lines.
 */
export const LIMIT_EXAMPLES: [label: string, f: string][] = [
  ['Depende de la recta', 'x y/(x^2 + y^2)'],
  ['Falla en una parábola', 'x^2 y/(x^4 + y^2)'],
  ['Falla en una cúbica', 'x^3 y/(x^6 + y^2)'],
  ['Existe, por acotación', 'x^2 y/(x^2 + y^2)'],
  ['Una sola variable interior', 'sin(x^2 + y^2)/(x^2 + y^2)'],
  ['Se simplifica', '(x^2 - y^2)/(x - y)'],
]
