/*
 * Compares the extent of single points, segments or triangles with the box, axis by axis, and
 * stops at the first that overlaps. A slanted piece that just passes a corner can give a yes, so
 * the answer is "may", not "does".
 */
import { AXES, type Box, type Vec3 } from '../geometry/box.ts'
import type { Drawable } from './drawings.ts'

/** Whether some piece of a drawing may lie in the box. */
export function reaches(geo: Drawable, box: Box): boolean {
  const limits = AXES.map((axis) => box[axis])
  const mayMeet = (corners: Vec3[]) =>
    limits.every(([min, max], k) => {
      const places = corners.map((corner) => corner[k]!)
      return Math.min(...places) <= max && Math.max(...places) >= min
    })
  const meshMeets = ({ positions, indices }: { positions: Float32Array; indices: Uint32Array }) => {
    const corner = (at: number) => [...positions.subarray(3 * indices[at]!, 3 * indices[at]! + 3)] as Vec3
    for (let at = 0; at < indices.length; at += 3)
      if (mayMeet([corner(at), corner(at + 1), corner(at + 2)])) return true
    return false
  }
  switch (geo.type) {
    case 'point':
      return mayMeet([geo.p])
    case 'curve':
      // Pairs each point with the one before it; a piece of one point has no segment and never
      // meets.
      return geo.pieces.some((piece) => piece.some((point, k) => k > 0 && mayMeet([piece[k - 1]!, point])))
    case 'field':
      // Where the samples lie is not looked at.
      return geo.samples.length > 0
    case 'implicitMesh':
      return meshMeets(geo)
    default:
      return meshMeets(geo.mesh)
  }
}
