/** Tangents of a conic that is a curve: a degenerate one has none to speak of. */
import { netSum } from '../../../domain/geometry/cancellation.ts'
import { evalConic } from '../../../domain/geometry/conic-coefficients.ts'
import { conicInvariants, type GeneralConic } from '../../../domain/geometry/conics.ts'
import type { LineABC } from '../../../domain/geometry/lines.ts'
import type { Point } from '../../../domain/geometry/points.ts'
import { intersectLineConic, polarLine } from './intersections.ts'

export interface Tangent {
  line: LineABC
  touch: Point
  /** Only where the tangent was asked for at a point of the conic. */
  normal?: LineABC
}

/** From a point on an asymptote there is a single one too, without a normal. */
export function tangentsFromPoint(q: GeneralConic, P: Point): Tangent[] {
  const line = polarLine(q, P)
  if (evalConic(q, ...P)) return contacts(q, line).map((touch) => ({ line: polarLine(q, touch), touch }))
  return [{ line, touch: P, normal: { A: line.B, B: -line.A, C: netSum(line.A * P[1], -line.B * P[0]) } }]
}

/** They touch at the ends of the diameter that halves the chords of that slope. An asymptote has no such end. */
export function tangentsWithSlope(q: GeneralConic, m: number): Tangent[] {
  const diameter = { A: netSum(2 * q.A, q.B * m), B: netSum(q.B, 2 * q.C * m), C: netSum(q.D, q.E * m) }
  const order = Math.sign(conicInvariants(q).disc)
  return contacts(q, diameter)
    .map((touch) => ({ line: { A: m, B: -1, C: netSum(touch[1], -m * touch[0]) }, touch }))
    .sort((first, second) => order * (first.line.C - second.line.C))
}

/** The unit direction in which a ray from `source` leaves the conic at a point of it. */
export function reflectedRay(q: GeneralConic, source: Point, at: Point): Point {
  const { A, B } = polarLine(q, at)
  const [dx, dy] = [at[0] - source[0], at[1] - source[1]]
  const [twice, length] = [(2 * (dx * A + dy * B)) / (A * A + B * B), Math.hypot(dx, dy)]
  return [(dx - twice * A) / length, (dy - twice * B) / length]
}

function contacts(q: GeneralConic, line: LineABC): Point[] {
  const points = intersectLineConic(q, line)
  return points === 'infinite' ? [] : points
}
