import { stepRk4 } from '../../../domain/ode/runge-kutta.ts'
import type { Viewport } from '../../../kit/plot/viewport.ts'
import type { PlaneFunction } from './implicit.ts'
import type { Polyline, Work } from './polylines.ts'

/** Marks of one length along y′ = F(x, y), as x1, y1, x2, y2, … */
export function* slopeFieldSegments(F: PlaneFunction, vp: Viewport): Work<number[]> {
  const { arrows } = yield* layMarks(vp, 26, 0.36, (x, y) => {
    const slope = F(x, y)
    return Math.abs(slope) === Number.POSITIVE_INFINITY ? [0, 1] : [1, slope]
  })
  return arrows
}

/** Arrows of one length, tail to head, each with the field's magnitude as a part of the largest in view. */
export function vectorFieldArrows(P: PlaneFunction, Q: PlaneFunction, vp: Viewport) {
  return layMarks(vp, 34, 0.4, (x, y) => [P(x, y), Q(x, y)])
}

/** The curve that follows the field both ways from a seed, until it closes, leaves the view or meets a singularity. */
export function* traceSolutionCurve(
  P: PlaneFunction,
  Q: PlaneFunction,
  seed: readonly [number, number],
  vp: Viewport,
  fast: boolean,
): Work<Polyline> {
  const stepPx = fast ? 4 : 1.5
  const pixels = (dx: number, dy: number) => Math.hypot(dx * vp.sx, dy * vp.sy)
  const heading = (_: number, [x = 0, y = 0]: readonly number[]) => {
    const [p, q] = [P(x, y), Q(x, y)]
    const length = pixels(p, q)
    return [p / length, q / length]
  }

  function* follow(step: number): Work<{ points: number[][]; isClosed: boolean }> {
    const points: number[][] = []
    let [x, y, dx, dy] = [...seed, 0, 0]
    while (points.length < 4000) {
      const [toX = 0, toY = 0] = stepRk4(heading, 0, [x, y], step)
      // Stages that disagree, or a step back: the field turns round here, as y′ = −x/y does on the x axis.
      const turns = (toX - x) * dx * vp.sx ** 2 + (toY - y) * dy * vp.sy ** 2 < 0
      if (turns || !(pixels(toX - x, toY - y) > 0.8 * stepPx)) break
      ;[x, y, dx, dy] = [toX, toY, toX - x, toY - y]
      points.push([x, y])
      if (points.length > 20 && pixels(x - seed[0], y - seed[1]) < 0.75 * stepPx)
        return { points, isClosed: true }
      if (Math.abs(x - vp.cx) * vp.sx > 0.75 * vp.width || Math.abs(y - vp.cy) * vp.sy > 0.75 * vp.height)
        break
      if (points.length % 8 === 0) yield
    }
    return { points, isClosed: false }
  }

  const { points, isClosed } = yield* follow(stepPx)
  if (isClosed) return [seed, ...points, seed].flat()
  return [...(yield* follow(-stepPx)).points.reverse(), seed, ...points].flat()
}

function* layMarks(
  vp: Viewport,
  spacing: number,
  halfLength: number,
  field: (x: number, y: number) => [number, number],
): Work<{ arrows: number[]; mag: number[] }> {
  const places = (size: number) => {
    const length = Math.ceil(size / spacing)
    return Array.from({ length }, (_, k) => (size - (length - 1) * spacing) / 2 + k * spacing)
  }
  const arrows: number[] = []
  const sizes: number[] = []
  for (const py of places(vp.height)) {
    for (const px of places(vp.width)) {
      const [x, y] = [vp.toWorldX(px), vp.toWorldY(py)]
      const [p, q] = field(x, y)
      const scale = (halfLength * spacing) / Math.hypot(p * vp.sx, q * vp.sy)
      if (!(scale > 0 && Number.isFinite(scale))) continue
      arrows.push(x - p * scale, y - q * scale, x + p * scale, y + q * scale)
      sizes.push(Math.hypot(p, q))
    }
    yield
  }
  const largest = sizes.reduce((most, size) => Math.max(most, size), 1e-300)
  return { arrows, mag: sizes.map((size) => size / largest) }
}
