import type { CasPlotSpec, CurveRole } from '../../../engines/engine.ts'
import { robustRange, wholeRange } from '../../../kit/plot/painters/data.ts'
import type { Viewport } from '../../../kit/plot/viewport.ts'
import { engineFunction } from '../tools/reading.ts'

type Real = (x: number) => number
type Span = readonly [number, number]

/** x0, x1, y0, y1. */
export type Box = readonly [number, number, number, number]

/** A plot with its formulas compiled. Those that do not compile are left out. */
export interface Scene {
  spec: CasPlotSpec
  curves: { expr: string; f: Real; role: CurveRole; domain: Span; label?: string }[]
  params: { x: Real; y: Real; role: CurveRole; t: Span; label?: string }[]
  implicit?: (x: number, y: number) => number
  shade?: { upper: Real; lower: Real; a?: number; b?: number }
}

export function compileScene(spec: CasPlotSpec): Scene {
  const curves = (spec.curves ?? []).flatMap(({ expr, role = 'f', domain, label }) => {
    const f = avoidingHoles(engineFunction(expr), spec)
    return f
      ? [{ expr, f, role, label, domain: [domain?.[0] ?? -Infinity, domain?.[1] ?? Infinity] as const }]
      : []
  })
  const params = (spec.params ?? []).flatMap(
    ({ role = 'f', t = [-2 * Math.PI, 2 * Math.PI], label, ...texts }) => {
      const [x, y] = [engineFunction(texts.x, ['t']), engineFunction(texts.y, ['t'])]
      return x && y ? [{ x, y, role, t: t as Span, label }] : []
    },
  )
  const upper = curves.find(({ expr }) => expr === spec.shade?.expr)?.f
  return {
    spec,
    curves,
    params,
    implicit: engineFunction(spec.implicit, ['x', 'y']),
    shade: upper && { ...spec.shade, upper, lower: engineFunction(spec.shade?.lower) ?? (() => 0) },
  }
}

/** What to show of a scene: the x axis, every marked point, a shaded area, and the curves but for their steepest ends. */
export function fitScene({ spec, curves, params, shade }: Scene): Box {
  const marks = (spec.points ?? []).filter(({ x, y }) => Number.isFinite(x) && Number.isFinite(y))
  const traced = params
    .flatMap(({ x, y, t }) => spread(t).map((at) => ({ x: x(at), y: y(at) })))
    .filter(({ x, y }) => Number.isFinite(x) && Number.isFinite(y))
  const isGiven = spec.xrange && spec.xrange[0] < spec.xrange[1]
  const followsTrace = traced.length > 0 && !curves.some(({ role }) => role === 'f')
  const [x0, x1] = hull([
    ...(isGiven ? spec.xrange! : followsTrace ? traced.map(({ x }) => x) : [-6, 6]),
    ...marks.flatMap(({ x }) => (isGiven || followsTrace ? [x] : [x - 2, x + 2])),
  ])
  const heights = [
    ...curves
      .filter(({ role, domain }) => (role === 'f' || role === 'g') && domain[0] <= x1 && domain[1] >= x0)
      .map(({ f, domain }) => robustRange(f, Math.max(x0, domain[0]), Math.min(x1, domain[1]))),
    ...params.map(({ y, t }) => robustRange(y, ...t)),
    ...(shade
      ? [shade.upper, shade.lower].map((f) =>
          wholeRange(f, Math.max(x0, shade.a ?? x0), Math.min(x1, shade.b ?? x1)),
        )
      : []),
  ].flat()
  let [y0, y1] = heights.length ? hull(heights) : (spec.yrange ?? [-4, 4])
  if (y1 - y0 <= 1e-9 * Math.abs(y1)) [y0, y1] = [y0 - 1, y1 + 1]
  const [least, most] = spec.ylimits ?? [-Infinity, Infinity]
  const held = [y0, y1].map((y) => Math.min(Math.max(y, least), most))
  return [x0, x1, ...hull([...held, 0, ...(spec.yrange ?? []), ...marks.map(({ y }) => y)])]
}

/** The `ylimits` that hold these heights and the x axis with room to spare, so that a steep end does not flatten the rest. */
export function limitsAround(heights: number[]): [number, number] {
  const [low, high] = hull([0, ...heights.filter(Number.isFinite)])
  const room = Math.max(3, (high - low) / 2)
  return [low - room, high + room]
}

/** Whether a point that can be dragged has to be looked for. */
export const isOutside = ({ xmin, xmax, ymin, ymax }: Viewport, x: number, y: number) =>
  x < xmin || x > xmax || y < ymin || y > ymax

/** The ends of a span and the points that cut it into equal parts. */
export const spread = ([lo, hi]: Span, parts = 300): number[] =>
  Array.from({ length: parts + 1 }, (_, i) => lo + ((hi - lo) * i) / parts)

const hull = (values: number[]): Span => [
  values.reduce((a, b) => Math.min(a, b)),
  values.reduce((a, b) => Math.max(a, b)),
]

/** Right beside the hole of (eˣ − 1 − x)/x² the values are rounding noise, which would be drawn as a spike. */
function avoidingHoles(f: Real | undefined, { points = [] }: CasPlotSpec): Real | undefined {
  const holes = points.filter(({ kind }) => kind === 'hole')
  return f && holes.length
    ? (x) => (holes.some((hole) => Math.abs(x - hole.x) < 1e-4) ? Number.NaN : f(x))
    : f
}
