/** Surfaces from functions of two variables, open where the function has a pole and reaching to where it ends. */

import { clamp } from '../../../engines/numeric/clamp.ts'
import { type Box, between, type Interval, spaced, type Vec3, widthsOf } from './box.ts'
import { findCrossing } from './crossing.ts'
import { buildGridMesh, type GridMesh, spreadLines } from './grid-mesh.ts'

export type Patch = (u: number, v: number) => Vec3

/** The samples of z = f(x, y), x fastest, for its level curves. `dropped` is 1 at the first corner of a cell that is left out. */
export interface HeightGrid {
  xs: number[]
  ys: number[]
  vals: Float64Array
  dropped: Uint8Array
}

interface PatchOptions {
  nu?: number
  nv?: number
  lines?: number
  clampBox?: Interval[]
  /** The widths of the box, against which a cell is judged to be steep enough to hide a pole. */
  widths?: Vec3
}

export function sampleParametricPatch(
  F: Patch,
  u: Interval,
  v: Interval,
  { nu = 64, nv = 48, lines = 16, clampBox, widths }: PatchOptions = {},
): GridMesh {
  const samples = sample(F, spaced(u, nu), spaced(v, nv))
  const dropped = widths && findPoles(samples, widths)
  return buildGridMesh(nu, nv, withExactRim(samples), {
    cellOk: (i, j) => !dropped?.[i + nu * j],
    lineEvery: [spreadLines(nu, lines), spreadLines(nv, lines)],
    clampBox,
  })
}

/** z = f(x, y) over the box, with more columns and rows where it bends or ends. */
export function sampleAdaptiveSurface(
  f: (x: number, y: number) => number,
  box: Box,
  { res = 48, maxRes = 2 * res, lines = 16 }: { res?: number; maxRes?: number; lines?: number } = {},
): GridMesh & { grid: HeightGrid } {
  const widths = widthsOf(box)
  const reach: Interval = [box.z[0] - widths[2], box.z[1] + widths[2]]
  const [evenXs, evenYs] = [spaced(box.x, res), spaced(box.y, res)]
  const xs = refine(evenXs, maxRes, bendOf(f, box.y, reach))
  const ys = refine(
    evenYs,
    maxRes,
    bendOf((y, x) => f(x, y), box.x, reach),
  )
  const samples = sample((x, y) => [x, y, f(x, y)], xs, ys)
  const dropped = findPoles(samples, widths)
  const vals = new Float64Array(xs.length * ys.length).map((_, at) => samples.points[3 * at + 2]!)
  const evenLines = (even: number[], all: number[]) =>
    spreadLines(res, lines).map((at) => all.indexOf(even[at]!))
  const mesh = buildGridMesh(xs.length, ys.length, withExactRim(samples), {
    cellOk: (i, j) => !dropped[i + xs.length * j],
    lineEvery: [evenLines(evenXs, xs), evenLines(evenYs, ys)],
    clampBox: [box.x, box.y, reach],
  })
  return { ...mesh, grid: { xs, ys, vals, dropped } }
}

/** How far f is from straight between two values of its first variable, in tolerances, at seven of its second. */
function bendOf(f: (p: number, q: number) => number, across: Interval, [lo, hi]: Interval) {
  const tolerance = (0.0035 * (hi - lo)) / 3
  const places = spaced(across, 7)
  return (from: number, to: number) => {
    let worst = 0
    for (const q of places) {
      const values = [f(from, q), f((from + to) / 2, q), f(to, q)].filter(Number.isFinite)
      if (values.length % 3) return 10
      const [left = 0, middle = 0, right = 0] = values.map((value) => clamp(value, lo, hi))
      worst = Math.max(worst, Math.abs(middle - (left + right) / 2) / tolerance)
    }
    return worst
  }
}

/** Halves the intervals that measure more than 1, round by round and the worst first, while there is room. */
function refine(even: number[], most: number, measure: (from: number, to: number) => number): number[] {
  const all = [...even]
  let open = even.slice(1).map((to, i): Interval => [even[i]!, to])
  for (let round = 0; round < 4; round++) {
    open = open
      .map(([from, to]) => ({ from, to, bend: measure(from, to) }))
      .filter(({ bend }) => bend > 1)
      .sort((a, b) => b.bend - a.bend)
      .slice(0, Math.max(0, most - all.length))
      .flatMap(({ from, to }): Interval[] => {
        const middle = (from + to) / 2
        all.push(middle)
        return [
          [from, middle],
          [middle, to],
        ]
      })
  }
  return all.sort((a, b) => a - b)
}

interface Samples {
  us: number[]
  vs: number[]
  /** x, y, z for each, u fastest; all NaN where one is not finite. */
  points: Float64Array
  /** The surface a part of the way from one sample to another. */
  along(from: number, to: number, part: number): Vec3
}

const isFinitePoint = (point: Vec3) => Number.isFinite(point[0] + point[1] + point[2])

function sample(F: Patch, us: number[], vs: number[]): Samples {
  const nu = us.length
  const points = new Float64Array(3 * nu * vs.length).fill(Number.NaN)
  for (let at = 0; at < nu * vs.length; at++) {
    const point = F(us[at % nu]!, vs[Math.floor(at / nu)]!)
    if (isFinitePoint(point)) for (let k = 0; k < 3; k++) points[3 * at + k] = point[k]!
  }
  const along = (from: number, to: number, part: number) =>
    F(
      between(us[from % nu]!, us[to % nu]!, part),
      between(vs[Math.floor(from / nu)]!, vs[Math.floor(to / nu)]!, part),
    )
  return { us, vs, points, along }
}

/** Marks the cells that would be a wall across a pole. Those across a step stay. */
function findPoles({ us: { length: nu }, vs, points, along }: Samples, widths: Vec3): Uint8Array {
  const dropped = new Uint8Array(nu * vs.length)
  const corners = [0, 1, nu, nu + 1]

  function hidesPole(cell: number, k: number): boolean {
    let [lowest, highest, lo, hi] = [0, 0, Infinity, -Infinity]
    for (const corner of corners) {
      const value = points[3 * (cell + corner) + k]!
      if (value < lo) [lowest, lo] = [cell + corner, value]
      if (value > hi) [highest, hi] = [cell + corner, value]
    }
    if (!(hi - lo >= 0.1 * widths[k]!)) return false
    const level = (lo + hi) / 2
    const centre = along(cell, cell + nu + 1, 0.5)[k]!
    if (hi - lo >= 0.5 * widths[k]! && !(Math.abs(centre - level) <= (hi - lo) / 2 + 0.1 * widths[k]!))
      return true
    // The centre alone misses a pole that cuts off one corner.
    return Number.isNaN(
      findCrossing((part) => along(lowest, highest, part)[k]! - level, lo - level, hi - level),
    )
  }

  for (let cell = 0; cell < nu * (vs.length - 1); cell++) {
    if (cell % nu < nu - 1 && (hidesPole(cell, 2) || hidesPole(cell, 1) || hidesPole(cell, 0)))
      dropped[cell] = 1
  }
  return dropped
}

/** The points, with those next to a hole moved onto the edge of the domain: a dome then ends in a circle, not in a saw. */
function withExactRim({ us: { length: nu }, points, along }: Samples): Float64Array {
  if (!points.includes(Number.NaN)) return points
  const moved = points.slice()
  const isHole = (at: number) => Number.isNaN(points[3 * at])
  for (let at = 0; 3 * at < points.length; at++) {
    if (isHole(at)) continue
    const hole = [at % nu ? at - 1 : at, (at + 1) % nu ? at + 1 : at, at - nu, at + nu].find(isHole)
    if (hole === undefined) continue
    for (let inside = 0, step = 0.5; step > 1e-4; step /= 2) {
      const point = along(at, hole, inside + step)
      if (!isFinitePoint(point)) continue
      inside += step
      moved.set(point, 3 * at)
    }
  }
  return moved
}
