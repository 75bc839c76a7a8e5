import { clamp } from '../../../engines/numeric/clamp.ts'
import { AXES, between, type Interval, spaced } from '../geometry/box.ts'
import { findCrossing } from '../geometry/crossing.ts'
import { compilePiece } from '../piece.ts'
import { type ImplicitMesh, MarchingCubes } from './marching-cubes.ts'

/** The surface F = 0 within the bounds: the text of F, the values of its parameters, and the lattice points along a side. */
export interface ImplicitJob {
  src: string
  pv: Record<string, number>
  bounds: Interval[]
  n: number
}

/** Throws the compiler's sentence for a text that is no formula. */
export function extractSurface({ src, pv, bounds, n: asked }: ImplicitJob): ImplicitMesh {
  const F = compilePiece(src, AXES).bind(pv)
  const n = clamp(Math.trunc(asked) || 8, 8, 96)
  const [xs, ys, zs] = bounds.map((interval) => spaced(interval, n))
  const values = new Float64Array(n ** 3)
  let at = 0
  for (const z of zs!) for (const y of ys!) for (const x of xs!) values[at++] = F(x, y, z)

  // Where F is far from straight the zero is sought: 1/x changes its sign too, but has no surface there.
  return MarchingCubes(values, [n, n, n], bounds, 0, (a, b, va, vb) => {
    const along = (t: number) => F(between(a[0], b[0], t), between(a[1], b[1], t), between(a[2], b[2], t))
    const straight = va / (va - vb)
    const isNear = Math.abs(along(straight)) <= 0.05 * Math.min(Math.abs(va), Math.abs(vb))
    return isNear ? straight : findCrossing(along, va, vb)
  })
}
