/*
 * Turns a solved triangle into coordinates and derived quantities. `placeTriangle` builds vertices
 * from two sides and an angle; `triangleMeasures` takes a full record with vertices that must
 * belong to it, and mixes both. One area, taken at the smallest angle, feeds the heights and both
 * radii, while the four textbook areas are kept apart for display. Nothing here checks for a flat
 * triangle, so the divisions by area and by side count on a record that was already accepted.
 */
import type { Point } from '../../../domain/geometry/points.ts'
import { heronArea } from '../../../domain/geometry/triangles.ts'
import { withoutNoise } from '../numbers.ts'
import {
  ANGLES,
  cross,
  isRight,
  othersOf,
  sideOpposite,
  type TriangleRecord,
  type Vertex,
  type Vertices,
} from './solver.ts'

export type TriangleMeasures = ReturnType<typeof triangleMeasures>

/** A at the origin, B along the x axis, C above it. */
export function placeTriangle({ b, c, A }: TriangleRecord): Vertices {
  // cos(π/2) is about 6e-17 in doubles, so the x of C is cleaned on the scale of b; a right angle
  // at A then does not lean.
  return { A: [0, 0], B: [c, 0], C: [withoutNoise(b * Math.cos(A), b), b * Math.sin(A)] }
}

/** Lists of three go with the vertices A, B and C. */
export function triangleMeasures(t: TriangleRecord, points: Vertices) {
  const { a, b, c } = t
  const perimeter = a + b + c
  const areas = {
    byHeight: (c * b * Math.sin(t.A)) / 2,
    byAngle: (a * b * Math.sin(t.C)) / 2,
    byHeron: heronArea(a, b, c),
    byCoordinates: Math.abs(cross(points.A, points.B, points.C)) / 2,
  }
  // The sides of a very flat triangle no longer hold its height, but its smallest angle does.
  const sharpest = ANGLES.reduce((least, vertex) => (t[vertex] < t[least] ? vertex : least))
  // The sides that meet at a vertex are those opposite the other two: b and c for A.
  const adjacent = (vertex: Vertex) =>
    othersOf(vertex).map((other) => t[sideOpposite(other)]) as [number, number]
  const atEach = (measure: (angle: number, y: number, z: number) => number) =>
    ANGLES.map((vertex) => measure(t[vertex], ...adjacent(vertex)))
  const area = atEach((angle, y, z) => (y * z * Math.sin(angle)) / 2)[ANGLES.indexOf(sharpest)]!
  return {
    perimeter,
    area,
    areas,
    heights: [a, b, c].map((side) => (2 * area) / side),
    medians: atEach((angle, y, z) => Math.hypot(y + z * Math.cos(angle), z * Math.sin(angle)) / 2),
    bisectors: atEach((angle, y, z) => (2 * y * z * Math.cos(angle / 2)) / (y + z)),
    inradius: (2 * area) / perimeter,
    circumradius: (a * b * c) / (4 * area),
    type: classify(t),
    notable: notablePoints(points, t),
  }
}

function classify({ a, b, c, A, B, C }: TriangleRecord) {
  // The tolerance is relative, so the size of the triangle does not change its class.
  const equal = (x: number, y: number) => Math.abs(x - y) <= 1e-9 * Math.max(x, y)
  const pairs = [equal(a, b), equal(b, c), equal(c, a)]
  const largest = Math.max(A, B, C)
  return {
    bySides: pairs.every(Boolean) ? 'equilátero' : pairs.some(Boolean) ? 'isósceles' : 'escaleno',
    byAngles: isRight(largest) ? 'rectángulo' : largest > Math.PI / 2 ? 'obtusángulo' : 'acutángulo',
  }
}

/** Centroid, circumcentre, orthocentre, incentre and the centre of the nine points. */
function notablePoints({ A, B, C }: Vertices, { a, b, c }: TriangleRecord) {
  const [bx, by, cx, cy] = [B[0] - A[0], B[1] - A[1], C[0] - A[0], C[1] - A[1]]
  const fromA = (x: number, y: number): Point => {
    const size = Math.max(a, b, c, Math.hypot(x, y))
    return [withoutNoise(A[0] + x, size), withoutNoise(A[1] + y, size)]
  }
  const twice = 2 * cross(A, B, C)
  // Offsets from A keep the squares small. With A (0, 0), B (4, 0) and C (0, 3), `twice` is 24 and
  // O is (48/24, 36/24) = (2, 1.5), the middle of the hypotenuse. The sign of `twice` cancels, so
  // clockwise vertices work too.
  const [ox, oy] = [(cy * c * c - by * b * b) / twice, (bx * b * b - cx * c * c) / twice]
  const [hx, hy] = [bx + cx - 2 * ox, by + cy - 2 * oy]
  return {
    G: fromA((bx + cx) / 3, (by + cy) / 3),
    O: fromA(ox, oy),
    H: fromA(hx, hy),
    I: fromA((b * bx + c * cx) / (a + b + c), (b * by + c * cy) / (a + b + c)),
    N: fromA((ox + hx) / 2, (oy + hy) / 2),
  }
}
