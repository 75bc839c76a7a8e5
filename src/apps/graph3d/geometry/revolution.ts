/*
 * Turns the graph of a function about an axis into a side mesh, with a disc at each end where the
 * function has a value. The curve is sampled and searched for poles once; sweptTo then builds the
 * meshes for a given part of the turn from those samples and is handed on with the result, so an
 * animation need not evaluate the function again.
 */
import { clamp } from '../../../engines/numeric/clamp.ts'
import { between, type Interval, spaced, type Vec3 } from './box.ts'
import { findCrossing } from './crossing.ts'
import { sampleCurve } from './curves.ts'
import { buildGridMesh, type GridMesh, rangeOf } from './grid-mesh.ts'
import { sampleParametricPatch } from './patches.ts'

export interface RevolutionGeometry {
  type: 'revolution'
  mesh: GridMesh
  caps: GridMesh[]
  /** The curve that is turned. */
  gen: Vec3[][]
  axisLine: [Vec3, Vec3] | null
  axis: 'x' | 'y'
  range: Interval
  /** The same solid after another part of the turn, from the same samples of its curve. */
  sweptTo(progress: number): RevolutionGeometry
}

/** The graph of f turned about one of its axes. Its y axis stands upright, along z. */
export function revolve(
  f: (x: number) => number,
  [a, b]: Interval,
  axis: 'x' | 'y',
  N: number,
  progress: number,
): RevolutionGeometry {
  if (!Number.isFinite(b - a) || a === b) throw new Error('Los límites a y b no son válidos.')
  // `part` scales the distance from the axis: 1 is on the surface, 0 on the axis, which lets the
  // caps use the same formula.
  const turned = (x: number, y: number, angle: number, part = 1): Vec3 => {
    const [cos, sin] = [part * Math.cos(angle), part * Math.sin(angle)]
    return axis === 'x' ? [x, y * cos, y * sin] : [x * cos, -x * sin, y]
  }
  const profile = spaced([a, b], N).map((x) => [x, f(x)] as const)
  // A change of sign without a crossing of zero is a pole, and that interval is left out for every
  // angle.
  const crossesPole = profile.slice(1).map(([x1, y1], at) => {
    const [x0, y0] = profile[at]!
    return y0 * y1 < 0 && Number.isNaN(findCrossing((part) => f(between(x0, x1, part)), y0, y1))
  })
  const ends = [profile[0]!, profile.at(-1)!].filter(([, y]) => Number.isFinite(y))
  const gen = sampleCurve((x) => turned(x, f(x), 0), [a, b], 200, Math.abs(b - a))
  const axisLine: RevolutionGeometry['axisLine'] =
    axis === 'x'
      ? [
          [Math.min(a, b) - 0.5, 0, 0],
          [Math.max(a, b) + 0.5, 0, 0],
        ]
      : null

  function sweptTo(progress: number): RevolutionGeometry {
    // Even at progress 0 a sliver of the turn remains, so the angles never coincide.
    const swept: Interval = [0, 2 * Math.PI * clamp(progress, 0.002, 1)]
    const steps = Math.round(N * progress)
    const angles = spaced(swept, Math.max(8, steps))
    const points = angles.flatMap((angle) => profile.flatMap(([x, y]) => turned(x, y, angle)))
    // The samples of the curve run fastest, so the first cell index is the interval in
    // `crossesPole`.
    const mesh = buildGridMesh(N, angles.length, points, { cellOk: (at) => !crossesPole[at] })
    const disc = { nu: 6, nv: Math.max(6, steps), lines: 4 }
    const caps = ends.map(([x, y]) =>
      sampleParametricPatch((part, angle) => turned(x, y, angle, part), [0, 1], swept, disc),
    )
    return { type: 'revolution', mesh, caps, gen, axisLine, axis, range: rangeOf(mesh.values), sweptTo }
  }
  return sweptTo(progress)
}
