import type { Viewport } from '../../../kit/plot/viewport.ts'
import {
  type Branch,
  branchIntervals,
  type EndpointDot,
  findHoles,
  piecewiseEndpoints,
} from '../geometry/branches.ts'
import { slopeFieldSegments, traceSolutionCurve, vectorFieldArrows } from '../geometry/fields.ts'
import { type PlaneFunction, traceImplicitCurve } from '../geometry/implicit.ts'
import type { LogAxes } from '../geometry/log-axes.ts'
import { polarSector, polygonsBetween, type SignedPolygon } from '../geometry/polygons.ts'
import type { Polyline, Work } from '../geometry/polylines.ts'
import { sampleCurve, sampleParametric } from '../geometry/sampler.ts'
import { shadeInequalitySystem } from '../geometry/shading.ts'
import { withinTime } from '../geometry/time-limit.ts'
import { isStrict } from '../language/conditions.ts'
import type { Figure } from './figure.ts'
import type { RegionFigure } from './region.ts'

/** What is drawn of an object in one view, in the coordinates of that view. */
export interface PlotGeometry {
  segs?: Polyline[]
  /** Dashed whatever the style: the border of a strict inequality. */
  dashed?: Polyline[]
  dots?: EndpointDot[]
  /** The shade of an inequality: left, bottom, right, top, … */
  rects?: number[]
  /** The shade of y against a function: all that lies on this side of the lines. */
  fill?: 'above' | 'below'
  polys?: SignedPolygon[]
  /** Slope marks, and the arrows of a field with their relative magnitudes: x1, y1, x2, y2, … */
  field?: number[]
  arrows?: number[]
  mag?: number[]
  /** Markers, x, y, …; and their error bars, x1, y1, x2, y2, … */
  points?: number[]
  bars?: number[]
  /** Tail and head. */
  vector?: number[]
}

/** Coarse with `fast`. `seeds` are where the solution curves of a field begin. */
export function* objectGeometry(
  figure: Figure | RegionFigure,
  vp: Viewport,
  axes: LogAxes,
  fast: boolean,
  seeds: readonly [number, number][] = [],
): Work<PlotGeometry> {
  const { fx, fy, ix, iy } = axes
  const graphOf = (f: (x: number) => number) => (axes.active ? (u: number) => fy(f(ix(u))) : f)
  const overPlane = (F: PlaneFunction): PlaneFunction => (axes.active ? (u, v) => F(ix(u), iy(v)) : F)
  const inView = (places: number[]) => places.map((value, k) => (k % 2 ? fy(value) : fx(value)))

  switch (figure.kind) {
    case 'function': {
      if (figure.upright !== undefined)
        return { segs: [[fx(figure.upright), vp.ymin, fx(figure.upright), vp.ymax]] }
      const branches = figure.branches?.map(({ f, when }) => ({
        f: graphOf(f),
        when: when?.map((tests) => tests.map(({ g, op }) => ({ g: (u: number) => g(ix(u)), op }))) ?? null,
      }))
      const f = graphOf(figure.f)
      const holes = fast
        ? []
        : holesOf(
            f,
            (figure.divisors ?? []).map((g) => (u: number) => g(ix(u))),
            vp,
          )
      const { segs, dots = [] } = (branches && (yield* piecewiseGeometry(branches, vp, fast))) || {
        segs: yield* sampleCurve(f, vp, fast),
      }
      return { segs, dots: [...dots, ...holes] }
    }
    case 'parametric':
    case 'polar': {
      const { x, y, tmin, tmax } = figure
      return {
        segs: yield* sampleParametric(
          (t) => fx(x(t)),
          (t) => fy(y(t)),
          tmin,
          tmax,
          vp,
          fast,
        ),
      }
    }
    case 'implicit':
      return { segs: yield* traceImplicitCurve(overPlane(figure.F), vp, fast) }
    case 'inequality': {
      const { system, explicit } = figure
      // On a logarithmic y axis a border at y ≤ 0 has no place, but its shade has.
      if (!explicit || axes.ly) {
        return yield* shadeInequalitySystem(
          system.map(({ g, op }) => ({ g: overPlane(g), op })),
          vp,
          fast,
        )
      }
      const border = yield* sampleCurve(graphOf(explicit.g as (x: number) => number), vp, fast)
      return {
        [isStrict(explicit.op) ? 'dashed' : 'segs']: border,
        fill: explicit.op[0] === '>' ? 'above' : 'below',
      }
    }
    case 'region': {
      const { polar, f, g, limits, strips } = figure
      if (typeof limits === 'string') return {}
      return {
        polys: yield* polar ? polarSector(f, limits, axes) : polygonsBetween(f, g, limits, vp, axes, strips),
      }
    }
    case 'slopefield':
    case 'vectorfield': {
      if (axes.active) return {}
      const { P, Q } = figure
      const segs: Polyline[] = []
      for (const seed of seeds) segs.push(yield* traceSolutionCurve(P, Q, seed, vp, fast))
      const marks =
        figure.kind === 'slopefield'
          ? { field: yield* slopeFieldSegments(Q, vp) }
          : yield* vectorFieldArrows(P, Q, vp)
      return { segs: segs.filter((line) => line.length > 2), ...marks }
    }
    case 'point':
      return { points: inView([figure.x, figure.y]) }
    case 'vector':
      return { vector: inView(figure.ends) }
    case 'scatter':
      return {
        points: inView(figure.pts.flatMap((point) => point.slice(0, 2))),
        bars: inView(figure.pts.flatMap(errorBars)),
      }
  }
}

export const linesOf = ({ segs = [], dashed = [] }: PlotGeometry) => [...segs, ...dashed]

/** Null when the conditions are too costly to be solved: the function is then sampled like any other. */
function* piecewiseGeometry(branches: Branch[], vp: Viewport, fast: boolean): Work<PlotGeometry | null> {
  const [lo, hi] = [vp.toWorldX(-10), vp.toWorldX(vp.width + 10)]
  const intervals = withinTime((timed) => branchIntervals(branches, lo, hi, timed), 60)
  if (!intervals) return null
  const segs: Polyline[] = []
  for (const { f, a, b } of intervals) segs.push(...(yield* sampleCurve(f, vp, fast, a, b)))
  return { segs, dots: piecewiseEndpoints(intervals, lo, hi, 0.01 / vp.sy).dots }
}

const holesOf = (f: (x: number) => number, divisors: ((x: number) => number)[], vp: Viewport) =>
  (divisors.length && withinTime((timed) => findHoles(f, divisors, vp.xmin, vp.xmax, timed), 60)) || []

function errorBars([x = 0, y = 0, ...uncertainties]: number[]): number[] {
  const [ux = 0, uy = 0] = [0, 0, ...uncertainties].slice(-2)
  return [...(uy > 0 ? [x, y - uy, x, y + uy] : []), ...(ux > 0 ? [x - ux, y, x + ux, y] : [])]
}
