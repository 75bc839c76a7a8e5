import { clamp } from '../../../engines/numeric/clamp.ts'
import { finiteRange, robustRange } from '../../../kit/plot/painters/data.ts'
import { lerpView, type Viewport, type ViewportState } from '../../../kit/plot/viewport.ts'
import { type Timed, withinTime } from '../geometry/time-limit.ts'
import { linesOf } from '../objects/geometry.ts'
import type { PlotRuntime } from '../objects/runtime.ts'
import type { Graph2dController } from './controller.ts'
import { curveOf, functionOf } from './tracer.ts'

export type ZoomPreset = 'standard' | 'trig' | 'square' | 'fit' | 'fit-equal'
export type ViewWindow = Record<'xmin' | 'xmax' | 'ymin' | 'ymax', number>

export const ZOOM_STEP = 1.5

/** Changes of the view that glide. */
export function createViewAnimator(graph: Graph2dController) {
  const { vp } = graph
  let frame = 0
  const cancel = () => cancelAnimationFrame(frame)

  function animate(change: (target: Viewport) => void) {
    const [from, to, began] = [vp.toJSON(), vp.clone(), performance.now()]
    const duration = matchMedia('(prefers-reduced-motion: reduce)').matches ? 0 : 220
    change(to)
    cancel()
    const advance = () => {
      const part = Math.min(1, (performance.now() - began + 1) / duration)
      vp.assign(part < 1 ? lerpView(from, to, 1 - (1 - part) ** 3) : to)
      if (part < 1) frame = requestAnimationFrame(advance)
      graph.viewMoved()
    }
    advance()
  }

  /** A fit looks at `only` these objects. */
  function zoomPreset(name: ZoomPreset, only = graph.drawn) {
    if (name === 'trig')
      graph.setSettings({ piX: true, ...(graph.axes.active && { logX: false, logY: false }) })
    // The multiples of π are the trigonometric view's: x² − 4 is read in whole numbers.
    else if (name === 'standard') graph.setSettings({ piX: false })
    const mean = Math.sqrt(vp.sx * vp.sy)
    const views: Record<ZoomPreset, () => Partial<ViewportState>> = {
      standard: () => graph.standardView(),
      trig: () => ({ cx: 0, cy: 0, sx: vp.width / (4 * Math.PI), sy: vp.height / 8 }),
      square: () => ({ sx: mean, sy: mean }),
      fit: () => fitted(graph, only),
      'fit-equal': () => fitted(graph, only, true),
    }
    animate((target) => target.assign(views[name]()))
  }

  /** Works on all curves of this view; false when some take too long. */
  function isWorkedOut(): boolean {
    const end = performance.now() + 1000
    while (!graph.advanceGeometry(true)) if (performance.now() > end) return false
    return true
  }

  /**
   * Shows new objects: those out of sight are looked for in the standard view, and farther and farther away. What was looked at
   * before may be far from them: 1/(x − 50) was a mere slope where √(x − 300) begins.
   */
  function reveal(rts: PlotRuntime[]) {
    // On a busy device a curve may not be there yet, and is not out of sight for that.
    if (!isWorkedOut() || rts.some((rt) => isInSight(rt, vp) && !isFlattened(graph, rt))) return
    const [before, standard] = [vp.toJSON(), graph.standardView()]
    vp.assign(standard)
    let found: ViewportState | null = isWorkedOut() && rts.some((rt) => isInSight(rt, vp)) ? standard : null
    for (let wider = 1; wider <= 1000 && !found; wider *= 10) {
      vp.assign({ ...standard, sx: standard.sx / wider, sy: standard.sy / wider })
      if (isWorkedOut() && rts.some((rt) => boundsOf(graph, rt)))
        // A circle is round.
        found = fitted(
          graph,
          rts,
          rts.every(({ info }) => info?.kind === 'implicit'),
        )
    }
    vp.assign(before)
    if (found) animate((target) => target.assign(found))
  }

  /** A part of the plane, with equal scales. */
  function showPart(part: PlanePart) {
    if (graph.axes.active) graph.setSettings({ logX: false, logY: false })
    animate((target) => fitBesideToolbar(target, part, true))
  }

  return {
    cancel,
    zoomPreset,
    reveal,
    showPart,
    zoomBy: (factor: number) => animate((target) => target.zoomAt(vp.width / 2, vp.height / 2, factor)),
    /** In the coordinates of the view. */
    setWindow: ({ xmin, xmax, ymin, ymax }: ViewWindow) =>
      animate((target) => target.fit(xmin, xmax, ymin, ymax, 0)),
  }
}

function fitted(graph: Graph2dController, rts: PlotRuntime[], hasEqualScales = false): ViewportState {
  graph.advanceGeometry()
  const boxes = rts.map((rt) => boundsOf(graph, rt)).filter((box) => box !== null)
  if (!boxes.length) return graph.standardView()
  const [low, high] = finiteRange(boxes.flatMap(({ y }) => y))
  // What has but one height is seen above its axis, or below.
  const room = high - low <= 1e-9 * Math.abs(high) ? Math.max(1, Math.abs(low)) : 0
  const part = [...finiteRange(boxes.flatMap(({ x }) => x)), low - room, high + room] as const
  return fitBesideToolbar(graph.vp.clone(), part, hasEqualScales)
}

type PlanePart = readonly [x0: number, x1: number, y0: number, y1: number]

/** The toolbar floats over the right edge, where it would hide the last point. */
function fitBesideToolbar(target: Viewport, part: PlanePart, hasEqualScales: boolean): Viewport {
  const { width } = target
  target.setSize(widthToFit(target), target.height)
  target.fit(...part, MARGIN)
  if (hasEqualScales) target.sx = target.sy = Math.min(target.sx, target.sy)
  target.pan((target.width - width) / 2, 0)
  return target
}
const widthToFit = ({ width }: Viewport) => Math.max(width / 2, width - 40)
const MARGIN = 0.08

/** Whether a part of it lies in the view. */
function isInSight({ geometry }: PlotRuntime, { xmin, xmax, ymin, ymax }: Viewport) {
  const { points = [], vector = [], polys = [], rects = [], field = [], arrows = [] } = geometry
  const overlaps = (a: number, b: number, lo: number, hi: number) =>
    Math.max(a, b) >= lo && Math.min(a, b) <= hi
  const meets = (line: ArrayLike<number>, step: 2 | 4) => {
    for (let k = 0; k + 1 < line.length; k += step) {
      const [x0, y0, x1 = x0, y1 = y0] = [line[k]!, line[k + 1]!, line[k + 2], line[k + 3]]
      if (overlaps(x0, x1, xmin, xmax) && overlaps(y0, y1, ymin, ymax)) return true
    }
    return false
  }
  const lines = [...linesOf(geometry), vector, ...polys.map(({ pts }) => pts)]
  return (
    lines.some((line) => meets(line, 2)) ||
    [rects, field, arrows].some((marks) => meets(marks, 4)) ||
    points.some((x, k) => k % 2 === 0 && meets([x, points[k + 1]!], 2))
  )
}

/** A sine beside thousands lies on the axis: it is there, and shows nothing. A constant is flat at any scale. */
function isFlattened({ vp, axes }: Graph2dController, rt: PlotRuntime): boolean {
  const f = functionOf(rt)
  const heights =
    f &&
    withinTime((timed) =>
      evenly(
        vp,
        timed((u) => axes.fy(f(axes.ix(u)))),
      ),
    )
  const [low = 0, high = 0] = heights?.length ? finiteRange(heights) : []
  return high > low && (high - low) * vp.sy < 4
}

/** What a function of the view's coordinates takes on across it. */
const evenly = ({ xmin, xmax }: Viewport, height: (u: number) => number) =>
  Array.from({ length: 201 }, (_, k) => height(xmin + ((xmax - xmin) * k) / 200)).filter(Number.isFinite)

/** Functions and curves are looked at evenly: their drawn points crowd at the poles. */
function boundsOf({ vp, axes }: Graph2dController, rt: PlotRuntime) {
  const { figure, geometry } = rt
  // What fitting would show as it is seen now: a function without ends keeps its x axis, however often it is fitted.
  const [left, right] = [MARGIN, 1 + MARGIN].map((part) =>
    vp.toWorldX((part / (1 + 2 * MARGIN)) * widthToFit(vp)),
  )
  const border = geometry.fill && figure?.kind === 'inequality' && figure.explicit?.g
  const f = functionOf(rt) ?? (border && ((x: number) => border(x, 0)))
  const curve = curveOf(rt)
  if (curve) {
    const along = (timed: Timed, u: (t: number) => number) =>
      robustRange(timed(u), curve.tmin, curve.tmax, 600)
    return withinTime((timed) => ({
      x: along(timed, (t) => axes.fx(curve.x(t))),
      y: along(timed, (t) => axes.fy(curve.y(t))),
    }))
  }
  if (f) {
    return withinTime((timed) => {
      const height = timed((u) => axes.fy(f(axes.ix(u))))
      const places = Array.from({ length: 601 }, (_, k) => vp.xmin + ((vp.xmax - vp.xmin) * k) / 600)
      const xs = places.filter((u) => Number.isFinite(height(u)))
      const x = finiteRange(xs.map((u) => clamp(u, left!, right!)))
      return xs.length ? { x, y: robustRange(height, vp.xmin, vp.xmax, 600) } : null
    })
  }
  const { points = [], bars = [], vector = [], polys = [] } = geometry
  const flat = [points, bars, vector, ...polys.map(({ pts }) => pts), ...linesOf(geometry)].flat()
  const along = (axis: 0 | 1) =>
    flat.filter((_, k) => k % 2 === axis && Number.isFinite(flat[k - axis]! + flat[k - axis + 1]!))
  const [xs, ys] = [along(0), along(1)]
  return xs.length ? { x: finiteRange(xs), y: finiteRange(ys) } : null
}
