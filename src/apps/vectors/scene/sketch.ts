import { dot } from '../../../domain/geometry/space.ts'
import type { Look, VectorScene } from './primitives.ts'
import { add, angleArcPoints, length, lerp, type Point, unit } from './space.ts'

/** The part of an animation during which something is drawn. */
export type Phase = readonly [start: number, end: number]
export type Sketch = ReturnType<typeof createSketch>

/** Draws into a scene as a hand would: each stroke grows during its phase, and is named when it is whole. */
export function createSketch({ prims, pts }: VectorScene, t: number) {
  const ramp = ([start, end]: Phase) => Math.min(1, Math.max(0, (t - start) / (end - start)))

  /** An arrow that goes from one place and size to another. */
  function slide(phase: Phase, [a0, b0]: [Point, Point], [a1, b1]: [Point, Point], look: Look) {
    pts.push(a1, b1)
    const done = ramp(phase)
    const label = done === 1 ? look.label : undefined
    if (done) prims.push({ k: 'arrow', a: lerp(a0, a1, done), b: lerp(b0, b1, done), ...look, label })
  }

  /** An auxiliary line. It may leave the view: the fit does not mind it. */
  function line(phase: Phase, path: Point[], look: Look) {
    const reach = ramp(phase) * (path.length - 1)
    if (reach <= 0) return
    const whole = Math.ceil(reach) - 1
    const end = lerp(path[whole]!, path[whole + 1]!, reach - whole)
    prims.push({ k: 'line', pts: [...path.slice(0, whole + 1), end], ...look })
  }

  function text(phase: Phase, p: Point, look: Look) {
    if (ramp(phase) === 1) prims.push({ k: 'text', p, ...look })
  }

  /** Keeps points in view. */
  const show = (...points: Point[]) => void pts.push(...points)

  return {
    slide,
    line,
    text,
    show,
    arrow: (phase: Phase, a: Point, b: Point, look: Look) => slide(phase, [a, a], [a, b], look),

    dot(phase: Phase, p: Point, look: Look) {
      show(p)
      if (t >= phase[0]) prims.push({ k: 'dot', p, ...look })
    },

    /** The side u sweeps along v. */
    parallelogram(phase: Phase, corner: Point, u: Point, v: Point, look: Look) {
      const corners = (swept: number) => [
        corner,
        add(corner, u),
        add(add(corner, u), v, swept),
        add(corner, v, swept),
      ]
      show(...corners(1))
      if (ramp(phase)) prims.unshift({ k: 'poly', pts: corners(ramp(phase)), ...look })
    },

    /** The arc between two directions, or the square of a right angle. */
    angle(phase: Phase, centre: Point, u: Point, v: Point, radius: number, look: Look) {
      const [a, b, side] = [unit(u), unit(v), 0.6 * radius]
      const isRight = length(u) > 0 && length(v) > 0 && Math.abs(dot(a, b)) < 1e-12
      const square = [add(centre, a, side), add(add(centre, a, side), b, side), add(centre, b, side)]
      const path = isRight ? square : angleArcPoints(centre, u, v, radius)
      line(phase, path, { w: 2, ...look })
      if (look.label) text(phase, path[path.length >> 1] ?? add(centre, a, radius), look)
    },
  }
}
