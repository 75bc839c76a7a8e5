/** From what a line means to triangles, lines and arrows, in the units of the data. */
import type { ImplicitJob } from '../implicit/sampling.ts'
import type { Bounds, ObjectData, ObjectDescriptor, Region } from '../language.ts'
import type { Piece } from '../piece.ts'
import { AXES, type Box, between, type Interval, spaced, type Vec3, widened, widthsOf } from './box.ts'
import { sampleCurve } from './curves.ts'
import { type GridMesh, rangeOf } from './grid-mesh.ts'
import { type HeightGrid, type Patch, sampleAdaptiveSurface, sampleParametricPatch } from './patches.ts'
import { type RevolutionGeometry, revolve } from './revolution.ts'

/** Samples along a side. One more than a multiple of 16, so that the mesh lines are evenly spaced. */
const RESOLUTIONS = { baja: 33, media: 65, alta: 97 }
export type Quality = keyof typeof RESOLUTIONS

/**
 * Only 'implicit' carries no geometry yet: it is a job that extractSurface still has to run.
 * `grid` is there only for z = f(x, y) over the whole box, and level curves are drawn from it.
 */
export type ObjectGeometry =
  | { type: 'mesh'; mesh: GridMesh; range: Interval; grid?: HeightGrid }
  | { type: 'curve'; pieces: Vec3[][] }
  | ({ type: 'implicit' } & ImplicitJob)
  | { type: 'point'; p: Vec3; name: string }
  | { type: 'field'; samples: { p: Vec3; v: Vec3; m: number }[]; maxM: number }
  | RevolutionGeometry

/**
 * Numbers for the letters of a formula. Formulas receive them as their `this`, so each must be
 * bound before it is called.
 */
type Values = Record<string, number>

/** Throws a Spanish sentence for bounds that are no numbers. Where a formula has no value it leaves a hole. */
export function buildObjectGeometry(
  { kind, data }: ObjectDescriptor,
  values: Values,
  box: Box,
  { quality = 'media', progress = 1 }: { quality?: Quality; progress?: number } = {},
): ObjectGeometry {
  const N = RESOLUTIONS[quality]
  // Passing `widths` is what turns on the search for poles in the patch.
  const patch = (F: Patch, u: Interval, v: Interval, nu = N) =>
    meshOf(
      sampleParametricPatch(F, u, v, { nu, nv: N, clampBox: widened(box, 2), widths: widthsOf(box) }),
      box,
    )

  switch (kind) {
    case 'surface': {
      const f = data.f.bind(values)
      if (data.axis === 'x') return patch((y, z) => [f(y, z), y, z], box.y, box.z)
      if (data.axis === 'y') return patch((x, z) => [x, f(x, z), z], box.x, box.z)
      // The region is mapped from the unit square, so its own bounds replace those of the box.
      if (data.region) return patch(overRegion(f, data.region, values), [0, 1], [0, 1])
      return meshOf(sampleAdaptiveSurface(f, box, { res: N }), box)
    }
    case 'param': {
      const [u, v] = [evaluate(data.u, values), evaluate(data.v, values)]
      // Bounds such as sqrt(-1) or 1/0 reach this point as NaN or Infinity, and no even samples
      // can be laid between them.
      if (![...u, ...v].every(Number.isFinite)) throw new Error('Rango de u o v no válido.')
      return patch(bindVector(data.X, values), u, v, Math.round(1.5 * N))
    }
    case 'curve': {
      const path = bindVector(data.X, values)
      // Without a range for t the path is taken as a straight line and cut to the box.
      if (!data.t) return { type: 'curve', pieces: lineInBox(path, box) }
      const t = evaluate(data.t, values)
      if (!t.every(Number.isFinite)) throw new Error('Rango de t no válido.')
      // A quarter of the box diagonal, about 4.33 for a cube of side 10.
      const limit = Math.hypot(...widthsOf(box)) / 4
      return { type: 'curve', pieces: sampleCurve(path, t, 12 * N, limit) }
    }
    case 'implicit':
      // The formula goes along as its source with the values beside it, because a function cannot
      // be posted to a worker. At 'baja' n is round(29.7) + 4 = 34.
      return {
        type: 'implicit',
        src: data.F.src,
        pv: values,
        bounds: widened(box, 0.02),
        n: Math.round(0.9 * N) + 4,
      }
    case 'plane':
      return meshOf(planeMesh(data.coef, box), box)
    case 'point': {
      const p = bindVector(data.X, values)()
      if (!p.every(Number.isFinite)) throw new Error('Las coordenadas del punto no son números.')
      return { type: 'point', p, name: data.name }
    }
    case 'field':
      return fieldOf(bindVector(data.F, values), box)
    case 'revolution':
      return revolve(data.f.bind(values), evaluate([data.a, data.b], values), data.axis, N, progress)
  }
}

const evaluate = (bounds: Bounds, values: Values) => bounds.map((bound) => bound.bind(values)()) as Interval

/**
 * Arguments left out count as 0, so the same wrapper serves points, curves, surfaces and fields.
 */
function bindVector(pieces: Piece[], values: Values) {
  const [x, y, z] = pieces.map((piece) => piece.bind(values))
  return (p = 0, q = 0, r = 0): Vec3 => [x!(p, q, r), y!(p, q, r), z!(p, q, r)]
}

/** The part of a straight line that lies in the box. */
function lineInBox(path: (t: number) => Vec3, box: Box): Vec3[][] {
  // Two points fix the direction, which holds only for a path that is linear in t.
  const [start, next] = [path(0), path(1)]
  let [from, to] = [-Infinity, Infinity]
  for (const [k, [min, max]] of widened(box, 0).entries()) {
    const slope = next[k]! - start[k]!
    const ends = [(min - start[k]!) / slope, (max - start[k]!) / slope]
    // Each axis narrows the range of t. For (1, 2, 3) + t(1, 1, 2) in a box from −5 to 5, x allows
    // −6 to 4, y −7 to 3 and z −4 to 1, which leaves −4 to 1. An axis without slope narrows
    // nothing, but rules the line out if it lies outside.
    if (slope) [from, to] = [Math.max(from, Math.min(...ends)), Math.min(to, Math.max(...ends))]
    else if (start[k]! < min || start[k]! > max) return []
  }
  // A path that does not move keeps its infinite range and gives no piece, nor does a line that
  // only touches a corner.
  return from < to && Number.isFinite(to - from) ? [[path(from), path(to)]] : []
}

function meshOf(mesh: GridMesh & { grid?: HeightGrid }, box: Box): ObjectGeometry {
  return { type: 'mesh', mesh, range: rangeOf(mesh.values, box.z), grid: mesh.grid }
}

/** The surface over the region, as a function on the unit square. */
function overRegion(f: (x: number, y: number) => number, region: Region, values: Values): Patch {
  const [outer, inner] = region.type === 'polar' ? [region.th, region.r] : [region.o, region.i]
  const ends = evaluate(outer, values)
  const [from, to] = inner.map((bound) => bound.bind(values))
  // The outer variable is placed first, because the inner bounds depend on it. With y=0..1 and
  // x=0..2y, the point (0.5, 0.5) gives y = 0.5, then x halfway from 0 to 1.
  return (s, t) => {
    const c = between(ends[0], ends[1], s)
    const w = between(from!(c), to!(c), t)
    const [x, y] =
      region.type === 'polar' ? [w * Math.cos(c), w * Math.sin(c)] : region.type === 'I' ? [c, w] : [w, c]
    return [x, y, f(x, y)]
  }
}

function planeMesh([a, b, c, d]: ObjectData['plane']['coef'], box: Box): GridMesh {
  const sizes = [a, b, c].map(Math.abs)
  // Solving for the largest coefficient keeps the divisor away from 0 and the slopes within ±1.
  // For 2z = 4 that is z, and on a tie the first axis wins.
  const solved = sizes.indexOf(Math.max(...sizes))
  const solvedFor: Patch[] = [
    (y, z) => [(d - b * y - c * z) / a, y, z],
    (x, z) => [x, (d - a * x - c * z) / b, z],
    (x, y) => [x, y, (d - a * x - b * y) / c],
  ]
  // The two axes left keep their order, which must match the parameters in `solvedFor`.
  const [u, v] = widened(box, 0.05).filter((_, k) => k !== solved)
  return sampleParametricPatch(solvedFor[solved]!, u!, v!, { nu: 13, nv: 13, lines: 12 })
}

function fieldOf(F: (...point: Vec3) => Vec3, box: Box): ObjectGeometry {
  const [xs, ys, zs] = AXES.map((axis) => spaced(box[axis], 7))
  const samples = zs!
    .flatMap((z) => ys!.flatMap((y) => xs!.map((x): Vec3 => [x, y, z])))
    .map((p) => {
      const v = F(...p)
      return { p, v, m: Math.hypot(...v) }
    })
    .filter(({ m }) => Number.isFinite(m))
  // The 0 keeps the maximum finite when no sample has a value.
  return { type: 'field', samples, maxM: Math.max(0, ...samples.map(({ m }) => m)) }
}
