// What the lessons show of the two galleries, and of a Riemann sum. A test holds it against the apps.
import type { Point } from '../../kit/canvas.ts'
import type { Point3 } from '../../kit/figures/space.ts'

const { sin, cos, PI } = Math

export const PLANE_GROUPS = [
  'Rosas polares',
  'Caracoles, cardioides y limazones',
  'Concoides, cisoides y estrofoides',
  'Espirales',
  'Otras curvas polares',
  'Cicloides y trocoides',
  'Curvas paramétricas famosas',
  'Funciones con dominio y a trozos',
  'Áreas y regiones',
  'Campos',
  'Cálculo sobre la gráfica',
  'Datos y ajuste',
]

export const FAMOUS_CURVES = [
  'Circunferencia',
  'Elipse',
  'Lissajous 3:2',
  'Lissajous 5:4',
  'Lissajous con deslizadores a, b',
  'Corazón',
  'Mariposa',
  'Folium de Descartes',
  'Involuta de la circunferencia',
  'Bruja de Agnesi (paramétrica)',
  'Tractriz',
]

/** Each closes as t runs to 2π, and reaches no farther than `reach` from the origin. */
export const CURVES: { name: string; line: string; reach: number; at(t: number): Point }[] = [
  {
    name: 'Corazón',
    line: '(16sin(t)^3, 13cos(t) - 5cos(2t) - 2cos(3t) - cos(4t))',
    reach: 17,
    at: (t) => [16 * sin(t) ** 3, 13 * cos(t) - 5 * cos(2 * t) - 2 * cos(3 * t) - cos(4 * t)],
  },
  {
    name: 'Epicicloide de 5 cúspides',
    line: '(6cos(t) - cos(6t), 6sin(t) - sin(6t))',
    reach: 7,
    at: (t) => [6 * cos(t) - cos(6 * t), 6 * sin(t) - sin(6 * t)],
  },
  {
    name: 'Lissajous 5:4',
    line: '(sin(5t + π/2), sin(4t))',
    reach: 1,
    at: (t) => [sin(5 * t + PI / 2), sin(4 * t)],
  },
]

export const SPACE_GROUPS = [
  'Cuádricas',
  'Superficies z = f(x, y)',
  'Superficies paramétricas',
  'Curvas en el espacio',
  'Implícitas y famosas',
  'Cálculo y campos',
]

export const PARAMETRIC_SURFACES = [
  'Toro',
  'Esfera paramétrica',
  'Cinta de Möbius',
  'Botella de Klein (figura 8)',
  'Helicoide',
  'Catenoide',
  'Superficie de Enneper',
  'Pseudoesfera (de Beltrami)',
  'Trompeta de Gabriel',
  'Concha marina',
  'Cono paramétrico',
]

export const MORE_SURFACES = ['Botella de Klein (figura 8)', 'Nudo de trébol', 'Giroide']

/** `at` takes both parameters from 0 to 1. */
export interface Surface {
  name: string
  line: string
  at(u: number, v: number): Point3
}

/** A point of a figure that is carried round the z axis, at a distance `r` from it. */
const carried = (u: number, r: number, z: number): Point3 => [r * cos(2 * PI * u), r * sin(2 * PI * u), z]

export const TORUS: Surface = {
  name: 'Toro',
  line: '((3 + cos v) cos u, (3 + cos v) sin u, sin v)',
  at: (u, v) => carried(u, 3 + cos(2 * PI * v), sin(2 * PI * v)),
}

export const MOBIUS: Surface = {
  name: 'Cinta de Möbius',
  line: '((2 + v cos(u/2)) cos(u), (2 + v cos(u/2)) sin(u), v sin(u/2)) ; u=0..2pi ; v=-0.7..0.7',
  at: (u, v) => carried(u, 2 + (1.4 * v - 0.7) * cos(PI * u), (1.4 * v - 0.7) * sin(PI * u)),
}

/** The midpoint sum of x² over [0, 2] with n rectangles, in the app's words. */
export function midpointSum(n: number) {
  const error = 2 / (3 * n ** 2)
  const [sum, miss] = [String(Number((8 / 3 - error).toPrecision(10))), `−${Number(error.toPrecision(3))}`]
  return {
    line: `riemann(x^2, 0, 2, ${n}, medio)`,
    cells: [String(n), sum, miss],
    note: `Suma de Riemann (punto medio, n = ${n}): S = ${sum} · ∫ ≈ 2.666666667 · error = ${miss}`,
  }
}
