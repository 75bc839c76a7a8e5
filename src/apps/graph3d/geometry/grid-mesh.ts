import { clamp } from '../../../engines/numeric/clamp.ts'
import type { Interval } from './box.ts'

export interface GridMesh {
  /** x, y, z for each vertex. */
  positions: Float32Array
  /** The z of each vertex before it was clamped: what the colour map reads. */
  values: Float32Array
  indices: Uint32Array
  /** Two points for each segment. */
  lines: Float32Array
  triangles: number
}

export interface GridOptions {
  /** False leaves a cell out. */
  cellOk?(i: number, j: number): boolean
  /** The columns and rows that carry mesh lines. */
  lineEvery?: [columns: number[], rows: number[]]
  clampBox?: Interval[]
}

/** About `lines` spaces between lines, over `count` indices. */
export const spreadLines = (count: number, lines = 16) => [
  ...new Set(Array.from({ length: lines + 1 }, (_, k) => Math.round((k * (count - 1)) / lines))),
]

/** Triangles over nu × nv points (x, y, z each, u fastest). A point that is not finite leaves a hole. */
export function buildGridMesh(
  nu: number,
  nv: number,
  points: ArrayLike<number>,
  { cellOk = () => true, lineEvery = [spreadLines(nu), spreadLines(nv)], clampBox }: GridOptions = {},
): GridMesh {
  const isValid = (at: number) => Number.isFinite(points[3 * at]! + points[3 * at + 1]! + points[3 * at + 2]!)
  const positions = new Float32Array(3 * nu * nv)
  const values = new Float32Array(nu * nv)
  const indices = new Uint32Array(6 * nu * nv)
  const vertexOf = new Int32Array(nu * nv).fill(-1)
  let [vertices, corners] = [0, 0]

  function addCorner(at: number) {
    if (vertexOf[at]! < 0) {
      for (let k = 0; k < 3; k++) {
        const [value, limits] = [points[3 * at + k]!, clampBox?.[k]]
        positions[3 * vertices + k] = limits ? clamp(value, limits[0], limits[1]) : value
      }
      values[vertices] = points[3 * at + 2]!
      vertexOf[at] = vertices++
    }
    indices[corners++] = vertexOf[at]!
  }

  for (let j = 0; j < nv - 1; j++) {
    for (let i = 0; i < nu - 1; i++) {
      if (!cellOk(i, j)) continue
      const at = i + nu * j
      const valid = [at, at + 1, at + nu + 1, at + nu].filter(isValid)
      for (let last = 2; last < valid.length; last++) {
        addCorner(valid[0]!)
        addCorner(valid[last - 1]!)
        addCorner(valid[last]!)
      }
    }
  }

  const lines: number[] = []
  function addSegment(i: number, j: number, stride: number) {
    const from = i + nu * j
    if (!isValid(from) || !isValid(from + stride) || !cellOk(Math.min(i, nu - 2), Math.min(j, nv - 2))) return
    for (const at of [from, from + stride])
      lines.push(points[3 * at]!, points[3 * at + 1]!, points[3 * at + 2]!)
  }
  for (const i of lineEvery[0]) for (let j = 0; j < nv - 1; j++) addSegment(i, j, nu)
  for (const j of lineEvery[1]) for (let i = 0; i < nu - 1; i++) addSegment(i, j, 1)

  return {
    positions: positions.subarray(0, 3 * vertices),
    values: values.subarray(0, vertices),
    indices: indices.subarray(0, corners),
    lines: new Float32Array(lines),
    triangles: corners / 3,
  }
}

/** From the least to the greatest value, as far as they lie within the limits. */
export function rangeOf(values: Float32Array, [min, max]: Interval = [-1e38, 1e38]): Interval {
  let [lo, hi] = [Infinity, -Infinity]
  for (const value of values) {
    if (value < lo) lo = value
    if (value > hi) hi = value
  }
  return lo <= hi ? [clamp(lo, min, max), clamp(hi, min, max)] : [0, 0]
}
