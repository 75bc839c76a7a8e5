import { dot, type Point3 } from '../../domain/geometry/space.ts'

/** A flat polygon of a model, with whatever its painter has to know. */
export interface Face<Look> {
  corners: readonly Point3[]
  center: Point3
  /** Of length 1; that of a face without an area is 0. */
  normal: Point3
  area: number
  look: Look
  /** How near it is in the current view. */
  depth: number
}

export function createFace<Look>(corners: readonly Point3[], look: Look): Face<Look> {
  const count = corners.length
  const start = corners[0]!
  let [x, y, z, nx, ny, nz] = [0, 0, 0, 0, 0, 0]
  for (let i = 0; i < count; i++) {
    const corner = corners[i]!
    const next = corners[(i + 1) % count]!
    const ax = corner[0] - start[0]
    const ay = corner[1] - start[1]
    const az = corner[2] - start[2]
    const bx = next[0] - start[0]
    const by = next[1] - start[1]
    const bz = next[2] - start[2]
    x += corner[0]
    y += corner[1]
    z += corner[2]
    nx += ay * bz - az * by
    ny += az * bx - ax * bz
    nz += ax * by - ay * bx
  }
  const size = Math.hypot(nx, ny, nz)
  const unit = size || 1
  return {
    corners,
    center: [x / count, y / count, z / count],
    normal: [nx / unit, ny / unit, nz / unit],
    area: size / 2,
    look,
    depth: 0,
  }
}

/** Faces in the rooms between the planes of the largest ones. Made once for a model, it serves every view. */
export type PaintOrder<Look> =
  | { loose: Face<Look>[] }
  | { wall: Face<Look>; inWall: Face<Look>[]; before: PaintOrder<Look>; behind: PaintOrder<Look> }

/**
 * Sorting by depth alone puts long and large faces in the wrong place, such as the ends of a half-turned solid or the
 * base of a flat pyramid.
 */
export function arrangeFaces<Look>(faces: readonly Face<Look>[]): PaintOrder<Look> {
  const largestFirst = [...faces].sort((a, b) => b.area - a.area)
  return divide(largestFirst, new Set(largestFirst.slice(0, MOST_WALLS)))
}

/** Paints the farthest face first. `toViewer` is a direction. */
export function paintBackToFront<Look>(
  order: PaintOrder<Look>,
  toViewer: Point3,
  paint: (face: Face<Look>) => void,
): void {
  if ('loose' in order) {
    for (const face of order.loose) face.depth = dot(face.center, toViewer)
    // In place: the next view finds them nearly sorted.
    order.loose.sort((a, b) => a.depth - b.depth).forEach(paint)
    return
  }
  const { wall, inWall, before, behind } = order
  const isFacing = dot(wall.normal, toViewer) > 0
  paintBackToFront(isFacing ? behind : before, toViewer, paint)
  inWall.forEach(paint)
  paintBackToFront(isFacing ? before : behind, toViewer, paint)
}

const MOST_WALLS = 8

function divide<Look>(faces: Face<Look>[], walls: ReadonlySet<Face<Look>>): PaintOrder<Look> {
  const wall = faces.find((face) => walls.has(face) && face.area > 0)
  if (!wall || faces.length < 2) return { loose: faces }
  const sides: Record<'inWall' | 'before' | 'behind', Face<Look>[]> = { inWall: [], before: [], behind: [] }
  const level = dot(wall.normal, wall.center)
  const flat = 1e-7 * Math.sqrt(wall.area)
  const isInWall = (point: Point3) => Math.abs(dot(wall.normal, point) - level) < flat
  for (const face of faces) {
    // A face that reaches through the wall goes where most of it is.
    const side = dot(wall.normal, face.center) > level ? 'before' : 'behind'
    sides[isInWall(face.center) && face.corners.every(isInWall) ? 'inWall' : side].push(face)
  }
  const { inWall, before, behind } = sides
  return { wall, inWall, before: divide(before, walls), behind: divide(behind, walls) }
}
