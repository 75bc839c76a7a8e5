import { between, type Interval, type Vec3 } from '../geometry/box.ts'
import { createCreases } from './creases.ts'
import { CUBE_TABLE } from './cube-table.ts'

export interface ImplicitMesh {
  positions: Float32Array<ArrayBuffer>
  indices: Uint32Array<ArrayBuffer>
}

/** Where the level lies between two lattice points, as a part of the way from the first; NaN when it does not. */
export type Crossing = (a: Vec3, b: Vec3, va: number, vb: number) => number

const [UNSEEN, NONE] = [-1, -2]

/**
 * The surface on which the values (x fastest, then y) reach the level. Next to one that is not finite there is none. With
 * `F` itself, its edges and corners are sharp.
 */
export function MarchingCubes(
  values: ArrayLike<number>,
  counts: Vec3,
  bounds: Interval[],
  level = 0,
  crossing: Crossing = (_a, _b, va, vb) => (level - va) / (vb - va),
  F?: (...point: Vec3) => number,
): ImplicitMesh {
  const [nx, ny, nz] = counts
  const strides = [1, nx, nx * ny]
  const offsets = Int32Array.from({ length: 8 }, (_, k) => (k & 1) + nx * ((k >> 1) & 1) + nx * ny * (k >> 2))
  const vertexOn = new Int32Array(3 * values.length).fill(UNSEEN)
  const positions: number[] = []
  const indices: number[] = []
  const cell = Math.min(...bounds.map(([lo, hi], k) => (hi - lo) / (counts[k]! - 1)))
  const creases = F && createCreases(F, cell, positions, indices)
  const pointAt = (at: number) =>
    bounds.map(([lo, hi], k) =>
      between(lo, hi, (Math.floor(at / strides[k]!) % counts[k]!) / (counts[k]! - 1)),
    ) as Vec3

  function vertex(cube: number, edge: number): number {
    const axis = edge % 3
    const from = cube + offsets[(edge - axis) / 3]!
    const key = 3 * from + axis
    if (vertexOn[key] !== UNSEEN) return vertexOn[key]!
    const to = from + strides[axis]!
    const [a, b] = [pointAt(from), pointAt(to)]
    a[axis] = between(a[axis]!, b[axis]!, crossing(a, b, values[from]!, values[to]!))
    vertexOn[key] = Number.isNaN(a[axis]) ? NONE : positions.push(...a) / 3 - 1
    return vertexOn[key]
  }

  function addCube(cube: number) {
    let inside = 0
    for (let k = 0; k < 8; k++) if (values[cube + offsets[k]!]! < level) inside |= 1 << k
    if (inside === 0 || inside === 255) return
    for (const offset of offsets) if (!Number.isFinite(values[cube + offset]!)) return
    for (const edges of CUBE_TABLE[inside]!) {
      const corners = edges.map((edge) => vertex(cube, edge))
      if (!corners.includes(NONE) && creases?.add(corners)) continue
      for (let at = 2; at < corners.length; at++) {
        const triangle = [corners[0]!, corners[at - 1]!, corners[at]!]
        if (!triangle.includes(NONE)) indices.push(...triangle)
      }
    }
  }

  for (let k = 0; k < nz - 1; k++)
    for (let j = 0; j < ny - 1; j++) for (let i = 0; i < nx - 1; i++) addCube(i + nx * (j + ny * k))
  creases?.part()
  return { positions: new Float32Array(positions), indices: new Uint32Array(indices) }
}
