import { netSum } from '../../../domain/geometry/cancellation.ts'
import { evalConic } from '../../../domain/geometry/conic-coefficients.ts'
import type { ConicShape } from '../../../domain/geometry/conic-shape.ts'
import { type ClassifiedConic, classifyConic, type GeneralConic } from '../../../domain/geometry/conics.ts'
import type { LineABC } from '../../../domain/geometry/lines.ts'
import { distance, type Point } from '../../../domain/geometry/points.ts'
import {
  polynomialOf,
  type RoundedPolynomial,
  realRootsOf,
  sumOfProducts,
  valueAt,
} from './rounded-polynomial.ts'

/** The common points; `'infinite'` when a whole line or curve is shared. */
export type Crossings = Point[] | 'infinite'

export function intersectLineConic(q: GeneralConic, { A, B, C }: LineABC): Crossings {
  const square = A * A + B * B
  if (!square) return []
  const [x, y] = [(-A * C) / square, (-B * C) / square]
  const along = substitute(q, polynomialOf(x, -B), polynomialOf(y, A), polynomialOf(1))
  if (!along.values.some(Boolean)) return 'infinite'
  const points = realRootsOf(along).map((t): Point => [netSum(x, -B * t), netSum(y, A * t)])
  return along.values[2]! < 0 ? points.reverse() : points
}

/** One conic is written with a parameter and put into the other, which leaves an equation of degree four at most. */
export function intersectConics(q1: GeneralConic, q2: GeneralConic): Crossings {
  const [first, second] = [classifyConic(q1), classifyConic(q2)]
  if (!first.ok || !second.ok) return []
  if (!first.shape) return meetDegenerate(first, q2)
  if (!second.shape) return meetDegenerate(second, q1)
  // Along a huge curve, the crossings with a small one would be too close to tell apart.
  const [shape, other] = sizeOf(first.shape) <= sizeOf(second.shape) ? [first.shape, q2] : [second.shape, q1]
  const [x, y, w] = parametrize(shape)
  const along = substitute(other, x, y, w)
  if (!along.values.some(Boolean)) return 'infinite'
  const points = realRootsOf(along).flatMap((t): Point[] => {
    const weight = valueAt(w.values, t)
    return weight ? [[valueAt(x.values, t) / weight, valueAt(y.values, t) / weight]] : []
  })
  // The point of an ellipse that no finite parameter reaches.
  if (shape.kind === 'ellipse' && !along.values[4]) points.push([x.values[2]!, y.values[2]!])
  return points.map((point) => withoutNoise(polish(q1, q2, point), sizeOf(shape)))
}

/** Twice the polar of a point: at a point of the conic, its tangent. A and B are the gradient there. */
export function polarLine({ A, B, C, D, E, F }: GeneralConic, [x, y]: Point): LineABC {
  return { A: netSum(2 * A * x, B * y, D), B: netSum(B * x, 2 * C * y, E), C: netSum(D * x, E * y, 2 * F) }
}

const sizeOf = ({ a, b }: ConicShape) => Math.max(Math.abs(a), b)

function meetDegenerate({ lines, points }: ClassifiedConic, other: GeneralConic): Crossings {
  if (!lines.length) return points.map(({ p }) => p).filter((p) => !evalConic(other, ...p))
  const found: Point[] = []
  for (const line of lines) {
    const crossings = intersectLineConic(other, line)
    if (crossings === 'infinite') return crossings
    found.push(
      ...crossings.filter(
        (point) => !found.some((known) => distance(known, point) <= 1e-11 * Math.hypot(...point)),
      ),
    )
  }
  return found
}

type Homogeneous = [x: RoundedPolynomial, y: RoundedPolynomial, w: RoundedPolynomial]

/** The points (x/w, y/w) of the curve, as polynomials in a parameter. */
function parametrize({ kind, origin, axis: [c, s], a, b }: ConicShape): Homogeneous {
  const [along, across, w] = {
    ellipse: [
      [a, 0, -a],
      [0, 2 * b, 0],
      [1, 0, 1],
    ],
    hyperbola: [
      [a, 0, a],
      [-b, 0, b],
      [0, 2, 0],
    ],
    parabola: [
      [0, 0, a],
      [0, 2 * a, 0],
      [1, 0, 0],
    ],
  }[kind].map((values) => polynomialOf(...values)) as Homogeneous
  return [
    sumOfProducts([origin[0], w], [c, along], [-s, across]),
    sumOfProducts([origin[1], w], [s, along], [c, across]),
    w,
  ]
}

function substitute({ A, B, C, D, E, F }: GeneralConic, ...[x, y, w]: Homogeneous): RoundedPolynomial {
  return sumOfProducts([A, x, x], [B, x, y], [C, y, y], [D, x, w], [E, y, w], [F, w, w])
}

/** A step of Newton's method on both equations. Where the curves touch it would only do harm. */
function polish(q1: GeneralConic, q2: GeneralConic, point: Point): Point {
  const [u, v] = [polarLine(q1, point), polarLine(q2, point)]
  const cross = u.A * v.B - u.B * v.A
  if (!(Math.abs(cross) > 1e-5 * Math.hypot(u.A, u.B) * Math.hypot(v.A, v.B))) return point
  const [f, g] = [evalConic(q1, ...point), evalConic(q2, ...point)]
  return [point[0] - (f * v.B - g * u.B) / cross, point[1] - (g * u.A - f * v.A) / cross]
}

function withoutNoise([x, y]: Point, size: number): Point {
  const noise = 1e-13 * Math.max(size, Math.abs(x), Math.abs(y))
  return [Math.abs(x) < noise ? 0 : x, Math.abs(y) < noise ? 0 : y]
}
