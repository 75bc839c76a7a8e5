import { stepRk4 } from '../../../domain/ode/runge-kutta.ts'

export type PlaneFunction = (x: number, y: number) => number
export type Point = [x: number, y: number]
export type Box = readonly [xmin: number, xmax: number, ymin: number, ymax: number]
/** The time is negative where it was traced backwards. */
export type OrbitPoint = [x: number, y: number, t: number]

interface TraceOptions {
  dir?: 1 | -1
  /** The length of a step along the curve. */
  ds?: number
  maxSteps?: number
  /** The curve ends at its first point outside. */
  box?: Box
}

/** The trajectory of x′ = f, y′ = g through a point, up to an equilibrium or a point without a value. */
export function traceOrbit(
  f: PlaneFunction,
  g: PlaneFunction,
  start: Point,
  { dir = 1, ds = 0.02, tMax = 60, maxSteps = 6000, box }: TraceOptions & { tMax?: number } = {},
): OrbitPoint[] {
  const field = (_: number, at: readonly number[]) => [f(at[0]!, at[1]!), g(at[0]!, at[1]!)]
  const points: OrbitPoint[] = [[...start, 0]]
  for (let [x, y, t] = points[0]!; points.length <= maxSteps && dir * t < tMax && isInside(x, y, box); ) {
    const speed = Math.hypot(f(x, y), g(x, y))
    if (!(speed > 1e-8 * ds && speed < Infinity)) break
    const dt = dir * Math.min(0.1, ds / speed)
    ;[x, y] = stepRk4(field, 0, [x, y], dt) as Point
    t += dt
    if (!Number.isFinite(x + y)) break
    points.push([x, y, t])
  }
  return points
}

/**
 * The solution of y′ = f through a point, towards larger x or smaller. Steps are measured as if the box were square, and
 * shrink where the curve turns. It ends where no step is small enough: there the slope passes through infinity.
 */
export function traceSlopeCurve(
  f: PlaneFunction,
  start: Point,
  { dir = 1, ds = 0.02, maxSteps = 4000, box }: TraceOptions = {},
): Point[] {
  const aspect = box ? (box[3] - box[2]) / (box[1] - box[0]) : 1
  let [lowest, highest] = [0, 0]
  function direction(_: number, at: readonly number[]) {
    const angle = Math.atan(f(at[0]!, at[1]!) / aspect)
    lowest = Math.min(lowest, angle)
    highest = Math.max(highest, angle)
    return [Math.cos(angle), aspect * Math.sin(angle)]
  }
  const points = [start]
  let [at, step] = [start, ds]
  for (let trial = 0; trial < maxSteps && isInside(...at, box); trial++) {
    ;[lowest, highest] = [Infinity, -Infinity]
    const next = stepRk4(direction, 0, at, dir * step) as Point
    const isLeast = step < ds / 4000
    // At the least step a corner may be passed, but not a turn from straight up to straight down.
    if (highest - lowest < (isLeast ? 2.6 : 0.3)) {
      at = next
      points.push(at)
      step = Math.min(ds, 1.5 * step)
    } else if (isLeast) break
    else step /= 2
  }
  return points
}

/** The window with so many times its own size added on every side. */
export function widenBox([x0, x1, y0, y1]: Box, times = 1): Box {
  const [dx, dy] = [times * (x1 - x0), times * (y1 - y0)]
  return [x0 - dx, x1 + dx, y0 - dy, y1 + dy]
}

export const isInside = (x: number, y: number, box?: Box) =>
  !box || (x >= box[0] && x <= box[1] && y >= box[2] && y <= box[3])
