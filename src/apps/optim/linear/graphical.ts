/** The feasible region of a model with two variables. */

import type { Point } from '../../../domain/geometry/points.ts'
import { type ExactFraction, fractionZero } from '../../../engines/exact/fraction.ts'
import { dot } from '../fractions.ts'
import { boundOn, type LpConstraint, type LpModel } from './model.ts'
import { quickSolveLp, type SimplexResult } from './simplex.ts'

interface GraphicalVertex {
  x: ExactFraction
  y: ExactFraction
  z: ExactFraction
  /** The labels of the lines through it. */
  on: string[]
  optimal: boolean
}

export interface GraphicalResult extends SimplexResult {
  /** The model's constraints, then the signs of its variables. */
  halfplanes: LpConstraint[]
  /** Counter-clockwise. A region that holds a whole line has none, though it is not empty. */
  vertices: GraphicalVertex[]
}

/**
 * Solves the model and lists the corners of its region by trying the crossing of each pair of
 * boundary lines. It works in exact fractions, so the tests for feasibility, equal points and
 * equal values need no tolerance.
 */
export function* graphicalMethod(model: LpModel): Generator<void, GraphicalResult> {
  const { vars, sign } = model
  if (vars.length !== 2) throw new Error('El método gráfico necesita exactamente 2 variables.')
  const signs = vars.flatMap((name, j) =>
    sign[j] === 'free' ? [] : boundOn(vars, name, sign[j] === 'pos' ? '>=' : '<=', fractionZero),
  )
  // The signs count as halfplanes too, since corners often lie on an axis. A free variable adds
  // none.
  const halfplanes = [...model.cons, ...signs]
  const result = yield* quickSolveLp(model)
  const vertices: GraphicalVertex[] = []
  for (const [i, first] of halfplanes.entries()) {
    yield
    for (const second of halfplanes.slice(i + 1)) {
      const point = crossing(first, second)
      if (!point || !halfplanes.every((plane) => satisfies(point, plane))) continue
      const [x, y] = point
      // Three or more lines through one point cross there in several pairs. The point is kept
      // once, and `on` gathers the labels of all its lines.
      if (vertices.some((vertex) => vertex.x.eq(x) && vertex.y.eq(y))) continue
      const z = dot(model.c, point)
      const on = halfplanes.filter(({ a, b }) => dot(a, point).eq(b)).map(({ label }) => label)
      // Compared by value, not by position, so both ends of an optimal edge are marked.
      vertices.push({ x, y, z, on, optimal: result.optimum?.z.eq(z) ?? false })
    }
  }
  // The region is convex, so the mean of its corners lies inside and the angle around it gives
  // their order. Floating point is used for the sorting only; the corners stay exact.
  if (vertices.length > 2) {
    const mean = (axis: 'x' | 'y') =>
      vertices.reduce((sum, vertex) => sum + vertex[axis].toNumber(), 0) / vertices.length
    const [cx, cy] = [mean('x'), mean('y')]
    const angle = ({ x, y }: GraphicalVertex) => Math.atan2(y.toNumber() - cy, x.toNumber() - cx)
    vertices.sort((p, q) => angle(p) - angle(q))
  }
  return { ...result, halfplanes, vertices }
}

/**
 * Equality satisfies each of the three relations, hence the 0 in the list.
 */
export const satisfies = (point: ExactFraction[], { a, op, b }: LpConstraint) =>
  [0, { '<=': -1, '>=': 1, '=': 0 }[op]].includes(dot(a, point).cmp(b))

/** The part of the region inside a window (Sutherland–Hodgman). An equality leaves a thin strip. */
export function clipRegionToView(
  halfplanes: LpConstraint[],
  { xmin, xmax, ymin, ymax }: Record<'xmin' | 'xmax' | 'ymin' | 'ymax', number>,
): Point[] {
  let polygon: Point[] = [
    [xmin, ymin],
    [xmax, ymin],
    [xmax, ymax],
    [xmin, ymax],
  ]
  for (const { a, op, b } of halfplanes) {
    const [p, q, r] = [a[0]!.toNumber(), a[1]!.toNumber(), b.toNumber()]
    // The excess grows with the coefficients, so the margin does too: in a window 10 wide, x + y =
    // 3 gets 1e-9 · 10 · 2 = 2e-8. An equality is clipped from both sides, and without a margin
    // rounding could remove it altogether.
    const strip = op === '=' ? 1e-9 * Math.max(xmax - xmin, ymax - ymin) * (Math.abs(p) + Math.abs(q)) : 0
    if (op !== '>=') polygon = clip(polygon, ([x, y]) => p * x + q * y - r - strip)
    if (op !== '<=') polygon = clip(polygon, ([x, y]) => r - p * x - q * y - strip)
  }
  return polygon
}

function clip(polygon: Point[], excess: (point: Point) => number): Point[] {
  return polygon.flatMap((from, i) => {
    const to = polygon[(i + 1) % polygon.length]!
    const [here, there] = [excess(from), excess(to)]
    const kept = here <= 0 ? [from] : []
    // No crossing is added if either end lies on the line, as that corner is kept by itself and
    // would appear twice.
    if (Math.sign(here) * Math.sign(there) >= 0) return kept
    // The excess is linear along the edge: from −1 to 3 it reaches 0 at t = −1 / −4 = 1/4.
    const t = here / (here - there)
    return [...kept, [from[0] + t * (to[0] - from[0]), from[1] + t * (to[1] - from[1])] as const]
  })
}

/**
 * Cramer's rule on the rows [a₁, a₂, b]. For 2y = 12 and 3x + 2y = 18, det = −6 and the minors −12
 * and −36 give (2, 6). Parallel or equal lines have det 0 and give null.
 */
function crossing(first: LpConstraint, second: LpConstraint): [ExactFraction, ExactFraction] | null {
  const [p, q] = [first, second].map(({ a, b }) => [...a, b])
  const minor = (j: number, k: number) => p![j]!.mul(q![k]!).sub(p![k]!.mul(q![j]!))
  const det = minor(0, 1)
  return det.isZero() ? null : [minor(2, 1).div(det), minor(0, 2).div(det)]
}
