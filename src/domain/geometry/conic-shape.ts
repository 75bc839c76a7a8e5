import { netSum } from './cancellation.ts'
import type { Point } from './points.ts'

/** A conic that is a curve, by its measures. */
export interface ConicShape {
  kind: 'ellipse' | 'hyperbola' | 'parabola'
  /** The centre, or a parabola's vertex. */
  origin: Point
  /** A unit vector along the axis of the foci. */
  axis: Point
  /** The semi-axis along it; of a parabola, the signed distance from vertex to focus. */
  a: number
  b: number
}

/** The point so far along the axis and so far to its left. */
export function placeOn(
  { origin, axis: [c, s] }: Pick<ConicShape, 'origin' | 'axis'>,
  along: number,
  across = 0,
): Point {
  return [netSum(origin[0], along * c, -across * s), netSum(origin[1], along * s, across * c)]
}

/** A polyline for each branch. Open ones go on until they are at least `reach` away from the origin of the shape. */
export function traceConic(shape: ConicShape, reach = 10 * Math.max(Math.abs(shape.a), shape.b)): Point[][] {
  const { kind, a, b } = shape
  const sample = (steps: number, end: number, at: (u: number) => Point) =>
    Array.from({ length: steps + 1 }, (_, i) => placeOn(shape, ...at(end * ((2 * i) / steps - 1))))
  if (kind === 'ellipse') return [sample(360, Math.PI, (u) => [-a * Math.cos(u), -b * Math.sin(u)])]
  if (kind === 'hyperbola') {
    const end = Math.asinh(reach / Math.hypot(a, b))
    return [a, -a].map((side) => sample(240, end, (u) => [side * Math.cosh(u), b * Math.sinh(u)]))
  }
  const end = Math.asinh(Math.sqrt(reach / Math.abs(a)))
  return [sample(300, end, (u) => [a * Math.sinh(u) ** 2, 2 * Math.abs(a) * Math.sinh(u)])]
}
