import { cross, dot, type Point3 } from '../../../domain/geometry/space.ts'

/** Faces run anticlockwise as seen from outside. The vertical is z. */
export interface Mesh {
  v: Point3[]
  f: number[][]
}

/** Points of a half section, from the bottom up. */
export type Profile = readonly (readonly [r: number, z: number])[]

export const minus = (p: Point3, q: Point3): Point3 => [p[0] - q[0], p[1] - q[1], p[2] - q[2]]
export const scaled = (p: Point3, by: number): Point3 => [p[0] * by, p[1] * by, p[2] * by]

/** The unit normal of the plane through three points, on the side from which they run anticlockwise. NaN for a line. */
export function normalOf(p: Point3, q: Point3, r: Point3): Point3 {
  const normal = cross(minus(q, p), minus(r, p))
  return scaled(normal, 1 / Math.hypot(...normal))
}

/** The faces of a convex polyhedron from its corners. It tries every three of them: for two dozen corners at most. */
export function convexHullFaces(points: readonly Point3[]): number[][] {
  const center = mean(points)
  const slack = 1e-9 * Math.max(...points.map((p) => Math.hypot(...minus(p, center))))
  const faces = new Map<string, number[]>()
  for (const [i, p] of points.entries()) {
    for (let j = i + 1; j < points.length; j++) {
      for (let k = j + 1; k < points.length; k++) {
        const either = normalOf(p, points[j]!, points[k]!)
        const normal = scaled(either, Math.sign(dot(either, minus(p, center))) || 1)
        const heights = points.map((point) => dot(normal, minus(point, p)))
        if (!heights.every((height) => height <= slack)) continue
        const face = [...points.keys()].filter((at) => heights[at]! >= -slack)
        const middle = mean(face.map((at) => points[at]!))
        const first = minus(points[face[0]!]!, middle)
        const angle = (at: number) => {
          const ray = minus(points[at]!, middle)
          return Math.atan2(dot(ray, cross(normal, first)), dot(ray, first))
        }
        faces.set(
          face.join(),
          [...face].sort((one, other) => angle(one) - angle(other)),
        )
      }
    }
  }
  return [...faces.values()]
}

/**
 * A profile turned about the z axis, with a lid at each end that is off the axis, unless the profile closes. A point on
 * the axis is one vertex, so that few segments give a true prism, pyramid or frustum.
 */
export function latheMesh(profile: Profile, segments = 36): Mesh {
  const v: Point3[] = []
  const rings = profile.map(([r, z]) => {
    const turn = Array.from({ length: segments }, (_, i) => (2 * Math.PI * (i + 0.5)) / segments)
    if (r) return turn.map((angle) => v.push([r * Math.cos(angle), r * Math.sin(angle), z]) - 1)
    const pole = v.push([0, 0, z]) - 1
    return turn.map(() => pole)
  })
  const f = rings.slice(1).flatMap((upper, k) =>
    upper.map((_, i) => {
      const [lower, next] = [rings[k]!, (i + 1) % segments]
      return [...new Set([lower[i]!, lower[next]!, upper[next]!, upper[i]!])]
    }),
  )
  const [first, last] = [profile[0]!, profile.at(-1)!]
  if (first.join() === last.join()) return { v, f }
  if (first[0]) f.push([...rings[0]!].reverse())
  if (last[0]) f.push(rings.at(-1)!)
  return { v, f }
}

/** The three numbers of Euler's relation, as they are in the mesh. */
export function countParts({ v, f }: Mesh) {
  const edges = new Set(f.flatMap((face) => face.map((from, i) => [from, face.at(i - 1)].sort().join())))
  return { faces: f.length, vertices: v.length, edges: edges.size }
}

function mean(points: readonly Point3[]): Point3 {
  const along = (axis: 0 | 1 | 2) => points.reduce((sum, p) => sum + p[axis], 0) / points.length
  return [along(0), along(1), along(2)]
}
