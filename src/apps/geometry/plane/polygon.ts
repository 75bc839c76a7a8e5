import { netSum } from '../../../domain/geometry/cancellation.ts'
import { operandLatex } from '../../../domain/geometry/coordinate-latex.ts'
import type { Point } from '../../../domain/geometry/points.ts'
import { tex } from '../formulas.ts'
import { demand } from '../measures.ts'

export const MOST_VERTICES = 100

export type Side = readonly [from: Point, to: Point]

export const sidesOf = (vertices: readonly Point[]): Side[] =>
  vertices.map((from, i) => [from, vertices[(i + 1) % vertices.length]!])

/** A polygon's measures by the shoelace formula. `signed` is positive anticlockwise; without area there is no centroid. */
export function shoelaceArea(vertices: readonly Point[]) {
  demand(vertices.length >= 3, 'Hacen falta al menos 3 vértices.')
  const cross = ([p, q]: Side) => netSum(p[0] * q[1], -q[0] * p[1])
  const terms = sidesOf(vertices).map(cross)
  // Seen from its first vertex, a small polygon far from the origin keeps its digits.
  const [x0, y0] = vertices[0]!
  const sides = sidesOf(vertices.map(([x, y]) => [x - x0, y - y0]))
  const twice = netSum(...sides.map(cross))
  const mean = (axis: 0 | 1) =>
    twice
      ? netSum(...sides.map((side) => (side[0][axis] + side[1][axis]) * cross(side))) / (3 * twice)
      : Number.NaN
  const area = Math.abs(twice) / 2
  return {
    area,
    signed: twice / 2,
    perimeter: sides.reduce((sum, [p, q]) => sum + Math.hypot(q[0] - p[0], q[1] - p[1]), 0),
    centroid: [netSum(x0, mean(0)), netSum(y0, mean(1))] as Point,
    terms,
    latex: tex`\begin{aligned}A &= \frac12\left|\sum (x_i y_{i+1} - x_{i+1} y_i)\right|\\ &= \frac12\left|${terms.map(operandLatex).join(' + ')}\right|\\ &= \frac12\cdot ${2 * area} = ${area}\end{aligned}`,
  }
}

/** Whether two sides that are no neighbours have a point in common. Vertices all on one line make no polygon to cross. */
export function crossesItself(vertices: readonly Point[]): boolean {
  const sides = sidesOf(vertices).filter(([p, q]) => p[0] !== q[0] || p[1] !== q[1])
  if (!sides.some(([p]) => turn(sides[0]!, p))) return false
  return sides.some((side, i) => sides.slice(i + 2, i ? undefined : -1).some((other) => meet(side, other)))
}

/** 1 when the point lies to the left of the side, −1 to its right, 0 on its line. */
const turn = ([p, q]: Side, r: Point) =>
  Math.sign(netSum((q[0] - p[0]) * (r[1] - p[1]), -(q[1] - p[1]) * (r[0] - p[0])))

function meet(one: Side, other: Side): boolean {
  const reaches = (side: Side, [p, q]: Side) =>
    turn(side, p) * turn(side, q) <= 0 &&
    ([0, 1] as const).every((axis) => Math.max(side[0][axis], side[1][axis]) >= Math.min(p[axis], q[axis]))
  return reaches(one, other) && reaches(other, one)
}
