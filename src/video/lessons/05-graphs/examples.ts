// What the lessons show of the two galleries, and of a Riemann sum.
import { GALLERY as PLANE } from '../../../apps/graph2d/gallery.ts'
import { GALLERY as SPACE } from '../../../apps/graph3d/gallery.ts'
import type { Point } from '../../kit/canvas.ts'
import type { Point3 } from '../../kit/figures/space.ts'

const { sin, cos, PI } = Math

/** Each closes as t runs to 2π, and reaches no farther than `reach` from the origin. */
export const CURVES: { name: string; reach: number; at(t: number): Point }[] = [
  {
    name: 'Corazón',
    reach: 17,
    at: (t) => [16 * sin(t) ** 3, 13 * cos(t) - 5 * cos(2 * t) - 2 * cos(3 * t) - cos(4 * t)],
  },
  {
    name: 'Epicicloide de 5 cúspides',
    reach: 7,
    at: (t) => [6 * cos(t) - cos(6 * t), 6 * sin(t) - sin(6 * t)],
  },
  {
    name: 'Lissajous 5:4',
    reach: 1,
    at: (t) => [sin(5 * t + PI / 2), sin(4 * t)],
  },
]

/** What is typed for a curve of the plane's gallery. */
export const curveLine = (name: string): string =>
  Object.values(PLANE)
    .flat()
    .find(([label]) => label === name)![1]!

export const MORE_SURFACES = ['Botella de Klein (figura 8)', 'Nudo de trébol', 'Giroide']

/** `at` takes both parameters from 0 to 1. */
export interface Surface {
  name: string
  at(u: number, v: number): Point3
}

export const surfaceLine = ({ name }: Surface): string =>
  Object.values(SPACE)
    .flat()
    .find(({ label }) => label === name)!.lines[0]!

/** A point of a figure that is carried round the z axis, at a distance `r` from it. */
const carried = (u: number, r: number, z: number): Point3 => [r * cos(2 * PI * u), r * sin(2 * PI * u), z]

export const TORUS: Surface = {
  name: 'Toro',
  at: (u, v) => carried(u, 3 + cos(2 * PI * v), sin(2 * PI * v)),
}

export const MOBIUS: Surface = {
  name: 'Cinta de Möbius',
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
