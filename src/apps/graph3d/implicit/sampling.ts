import { clamp } from '../../../engines/numeric/clamp.ts'
import { AXES, between, type Interval, spaced, type Vec3 } from '../geometry/box.ts'
import { findCrossing } from '../geometry/crossing.ts'
import { compilePiece } from '../piece.ts'
import { type Crossing, type ImplicitMesh, MarchingCubes } from './marching-cubes.ts'

/** The surface F = 0 within the bounds: the text of F, the values of its parameters, and the lattice points along a side. */
export interface ImplicitJob {
  src: string
  pv: Record<string, number>
  bounds: Interval[]
  n: number
}

type SpaceFunction = (...point: Vec3) => number

/** Throws the compiler's sentence for a text that is no formula. */
export function extractSurface({ src, pv, bounds, n: asked }: ImplicitJob): ImplicitMesh {
  const F: SpaceFunction = compilePiece(src, AXES).bind(pv)
  const n = clamp(Math.trunc(asked) || 8, 8, 96)
  const counts: Vec3 = [n, n, n]
  const values = sampled(F, bounds, n)

  // Where F is far from straight the zero is sought: 1/x changes its sign too, but has no surface there.
  const crossing: Crossing = (a, b, va, vb) => {
    const along = (t: number) => F(...pointBetween(a, b, t))
    const straight = va / (va - vb)
    const isNear = Math.abs(along(straight)) <= 0.05 * Math.min(Math.abs(va), Math.abs(vb))
    return isNear ? straight : findCrossing(along, va, vb)
  }
  const crossed = MarchingCubes(values, counts, bounds, 0, crossing, F)
  if (!hasDips(values, n)) return crossed

  // (x + y + z)² only touches zero: there its slope changes the sign.
  const step = bounds.map(([lo, hi], k) => (SLANT[k]! * (hi - lo)) / n) as Vec3
  const slope: SpaceFunction = (x, y, z) =>
    F(x + step[0], y + step[1], z + step[2]) - F(x - step[0], y - step[1], z - step[2])
  const touched = MarchingCubes(sampled(slope, bounds, n), counts, bounds, 0, (a, b, atA) => {
    let [from, to] = [0, 1]
    for (let round = 0; round < 26; round++) {
      const middle = (from + to) / 2
      if (slope(...pointBetween(a, b, middle)) < 0 === atA < 0) from = middle
      else to = middle
    }
    const [va, vb] = [F(...a), F(...b)]
    const isZero = Math.abs(F(...pointBetween(a, b, from))) <= 1e-7 * Math.max(Math.abs(va), Math.abs(vb))
    return isZero && va * vb >= 0 ? from : Number.NaN
  })
  return joined(crossed, touched)
}

/** Along no axis and no diagonal, in parts of a cell. */
const SLANT = [1.1e-4, 0.7e-4, 0.4e-4]

const pointBetween = (a: Vec3, b: Vec3, part: number) =>
  a.map((value, k) => between(value, b[k]!, part)) as Vec3

function sampled(F: SpaceFunction, bounds: Interval[], n: number): Float64Array {
  const [xs, ys, zs] = bounds.map((interval) => spaced(interval, n))
  const values = new Float64Array(n ** 3)
  let at = 0
  for (const z of zs!) for (const y of ys!) for (const x of xs!) values[at++] = F(x, y, z)
  return values
}

/** Whether the values come near to zero somewhere and turn back, with no crossing next to it: a sphere only grazes its tangents. */
function hasDips(values: Float64Array, n: number): boolean {
  const strides = [1, n, n * n]
  const turns = (at: number, stride: number) => {
    const size = 2 * Math.abs(values[at]!)
    const [before, after] = [Math.abs(values[at - stride]!), Math.abs(values[at + stride]!)]
    const row = Math.floor(at / stride) % n
    return size < Math.max(before, after) && size <= 2 * Math.min(before, after) && row > 0 && row < n - 1
  }
  const crosses = (at: number, stride: number) => {
    const [before, after] = [values[at - stride]!, values[at + stride]!]
    return before * after < 0 || before * values[at]! < 0
  }
  for (const stride of strides)
    for (let at = stride; at < values.length - stride; at++)
      if (turns(at, stride) && !strides.some((other) => crosses(at, other))) return true
  return false
}

function joined(one: ImplicitMesh, other: ImplicitMesh): ImplicitMesh {
  const shift = one.positions.length / 3
  return {
    positions: new Float32Array([...one.positions, ...other.positions]),
    indices: new Uint32Array([...one.indices, ...other.indices.map((at) => at + shift)]),
  }
}
