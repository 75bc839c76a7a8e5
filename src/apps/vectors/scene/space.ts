import { cross, dot } from '../../../domain/geometry/space.ts'
import type { Components } from '../algebra/components.ts'

/** A point or a direction of the drawing. The plane is z = 0. */
export type Point = readonly [x: number, y: number, z: number]

export const ORIGIN: Point = [0, 0, 0]
export const BASIS: readonly [Point, Point, Point] = [
  [1, 0, 0],
  [0, 1, 0],
  [0, 0, 1],
]

export const padTo3 = ([x, y, z]: Components): Point => [x!.toNumber(), y!.toNumber(), z?.toNumber() ?? 0]

/** `p` moved by `times` the vector `v`. */
export const add = (p: Point, v: Point, times = 1): Point => [
  p[0] + times * v[0],
  p[1] + times * v[1],
  p[2] + times * v[2],
]
export const sub = (p: Point, q: Point) => add(p, q, -1)
export const scale = (v: Point, k: number) => add(ORIGIN, v, k)
export const lerp = (p: Point, q: Point, t: number) => add(p, sub(q, p), t)
export const length = (v: Point) => Math.hypot(...v)
export const unit = (v: Point) => scale(v, 1 / (length(v) || 1))

/** A unit vector at right angles to a unit vector; a level one where that can be. */
export const across = (d: Point) => unit(cross(d, Math.abs(d[2]) < 0.9 ? BASIS[2] : BASIS[0]))

/** From the unit vector `a` towards the perpendicular one `n`, through `angle`. */
export function arcPoints(centre: Point, a: Point, n: Point, radius: number, angle: number): Point[] {
  const segments = Math.max(6, Math.ceil(24 * angle))
  return Array.from({ length: segments + 1 }, (_, i) => {
    const turned = (angle * i) / segments
    return add(add(centre, a, radius * Math.cos(turned)), n, radius * Math.sin(turned))
  })
}

/** The arc of the angle from u to v; no points where there is no angle. */
export function angleArcPoints(centre: Point, u: Point, v: Point, radius: number): Point[] {
  if (!length(u) || !length(v)) return []
  const [a, b] = [unit(u), unit(v)]
  const n = add(b, a, -dot(a, b))
  if (length(n) >= 1e-9) return arcPoints(centre, a, unit(n), radius, Math.atan2(length(n), dot(a, b)))
  return dot(a, b) > 0 ? [] : arcPoints(centre, a, across(a), radius, Math.PI)
}
