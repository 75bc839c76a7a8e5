import type { Vec3 } from '../geometry/box.ts'

/** The least cosine between the normals of one cell that is still no edge. */
const FLAT = 0.9

/**
 * The edges and corners of a surface F = 0, which run through the cells of a lattice. A polygon across one gets a further
 * vertex on it, where the planes at its corners meet, and neighbours join these to a line. Vertices and triangles are
 * added to the two lists.
 */
export function createCreases(
  F: (...point: Vec3) => number,
  cell: number,
  positions: number[],
  indices: number[],
) {
  const normals = new Map<number, Vec3>()
  /** For each vertex on an edge, its copies with the normals of the faces that meet there. */
  const apexes = new Map<number, { copy: number; normal: Vec3 }[]>()
  /** The triangle on the far side of each outer edge: where it begins in the list, by the edge's direction. */
  const beyond = new Map<number, number>()
  const step = 1e-4 * cell
  const pointOf = (vertex: number) => positions.slice(3 * vertex, 3 * vertex + 3) as Vec3

  function gradientAt([x, y, z]: Vec3): Vec3 {
    return [
      F(x + step, y, z) - F(x - step, y, z),
      F(x, y + step, z) - F(x, y - step, z),
      F(x, y, z + step) - F(x, y, z - step),
    ]
  }

  function normalOf(vertex: number): Vec3 {
    let normal = normals.get(vertex)
    if (!normal) {
      const gradient = gradientAt(pointOf(vertex))
      const size = Math.hypot(...gradient)
      normal = gradient.map((part) => part / size) as Vec3
      normals.set(vertex, normal)
    }
    return normal
  }

  /** The point next to the middle that lies on all the planes; null when it is far off, or not on the surface. */
  function meetingPoint(corners: number[]): Vec3 | null {
    const points = corners.map(pointOf)
    const middle = [0, 1, 2].map((k) => points.reduce((sum, p) => sum + p[k]!, 0) / points.length) as Vec3
    // Least squares; the little that is added keeps the point near where the planes leave it free.
    const A = [0, 1, 2].map((k) => [0, 1, 2].map((j) => (j === k ? 1e-6 : 0)))
    const b = [0, 0, 0]
    corners.forEach((corner, at) => {
      const n = normalOf(corner)
      const distance = dot(n, points[at]!) - dot(n, middle)
      for (let k = 0; k < 3; k++) {
        b[k]! += n[k]! * distance
        for (let j = 0; j < 3; j++) A[k]![j]! += n[k]! * n[j]!
      }
    })
    const [p, q, r] = A as [Vec3, Vec3, Vec3]
    const size = dot(p, cross(q, r))
    const shift = [cross(q, r), cross(r, p), cross(p, q)]
      .map((column, k) => column.map((part) => (part * b[k]!) / size))
      .reduce((sum, column) => sum.map((part, k) => part + column[k]!)) as Vec3
    if (!(Math.hypot(...shift) < 1.5 * cell)) return null
    const point = middle.map((part, k) => part + shift[k]!) as Vec3
    // In units of length: the tangent planes of a small sphere meet outside it.
    const slope = Math.max(...points.map((at) => Math.hypot(...gradientAt(at)))) / (2 * step)
    return Math.abs(F(...point)) < 0.04 * cell * slope ? point : null
  }

  return {
    /** False when the polygon is flat, and nothing has been added. */
    add(corners: number[]): boolean {
      const own = corners.map(normalOf)
      if (!own.some((n, k) => own.slice(k + 1).some((other) => dot(n, other) < FLAT))) return false
      const point = meetingPoint(corners)
      if (!point) return false
      const apex = positions.push(...point) / 3 - 1
      apexes.set(apex, [])
      corners.forEach((from, k) => {
        const to = corners[(k + 1) % corners.length]!
        // Stored as its apex, `to`, `from`: its third corner becomes the new apex.
        const other = beyond.get(to * 2 ** 26 + from)
        if (other === undefined) {
          beyond.set(from * 2 ** 26 + to, indices.length)
          indices.push(apex, from, to)
        } else {
          const otherApex = indices[other]!
          indices[other + 2] = apex
          indices.push(apex, from, otherApex)
        }
      })
      return true
    },

    /** Gives each face its own vertices along its edges, so that light does not run round them. */
    part() {
      for (let at = 0; apexes.size && at < indices.length; at += 3) {
        const triangle = indices.slice(at, at + 3)
        if (!triangle.some((vertex) => apexes.has(vertex))) continue
        const [a, b, c] = triangle.map(pointOf) as [Vec3, Vec3, Vec3]
        const across = cross(minus(b, a), minus(c, a))
        const size = Math.hypot(...across)
        const normal = across.map((part) => part / size) as Vec3
        for (const [k, vertex] of triangle.entries()) {
          const copies = apexes.get(vertex)
          if (!copies) continue
          let known = copies.find((one) => !(dot(one.normal, normal) < FLAT))
          if (!known) {
            const copy = copies.length ? positions.push(...pointOf(vertex)) / 3 - 1 : vertex
            known = { copy, normal }
            copies.push(known)
          }
          indices[at + k] = known.copy
        }
      }
    },
  }
}

const minus = (a: Vec3, b: Vec3): Vec3 => [a[0] - b[0], a[1] - b[1], a[2] - b[2]]

const dot = (a: Vec3, b: Vec3) => a[0] * b[0] + a[1] * b[1] + a[2] * b[2]
const cross = (a: Vec3, b: Vec3): Vec3 => [
  a[1] * b[2] - a[2] * b[1],
  a[2] * b[0] - a[0] * b[2],
  a[0] * b[1] - a[1] * b[0],
]
