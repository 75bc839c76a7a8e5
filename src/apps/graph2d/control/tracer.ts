import { niceStep } from '../../../kit/plot/ticks.ts'
import { scaleAt } from '../geometry/log-axes.ts'
import { nearestOnPolylines, type Point } from '../geometry/polylines.ts'
import type { CurveFigure } from '../objects/figure.ts'
import type { PlotRuntime } from '../objects/runtime.ts'
import type { Graph2dController } from './controller.ts'
import { nearestCurveParam, objectAt, touchableLines } from './picking.ts'

/** A place on an object: x on a function, the parameter on a curve, and on all else the point itself. */
export type TraceParam = number | Point

export const curveOf = (rt?: PlotRuntime): CurveFigure | undefined =>
  rt?.figure?.kind === 'parametric' || rt?.figure?.kind === 'polar' ? rt.figure : undefined

export const functionOf = (rt?: PlotRuntime) => (rt?.figure?.kind === 'function' ? rt.figure.f : undefined)

export const isPolar = (rt: PlotRuntime): unknown => curveOf(rt)?.r
export const hasFormula = (rt: PlotRuntime): unknown => functionOf(rt) ?? curveOf(rt)

/** One asks about what was written last; about a tangent or a derivative only where nothing else is there. */
export const latest = (rts: readonly PlotRuntime[], fits: (rt: PlotRuntime) => unknown = hasFormula) =>
  rts.findLast((rt) => fits(rt) && !rt.isAboutOthers) ?? rts.findLast(fits)

/** In real coordinates. */
export function pointAt(rt: PlotRuntime, u: TraceParam): Point {
  if (typeof u !== 'number') return u
  const curve = curveOf(rt)
  return curve ? { x: curve.x(u), y: curve.y(u) } : { x: u, y: functionOf(rt)?.(u) ?? Number.NaN }
}

/** The cursor on the selected object, and the point under the mouse. */
export class Tracer {
  hover: { rt: PlotRuntime; u: TraceParam } | null = null
  private cursor: typeof this.hover = null

  constructor(private readonly graph: Graph2dController) {
    graph.on(['curves'], () => {
      this.hover = null
      // Such a point was one of the old curve.
      if (typeof this.cursor?.u === 'object') this.cursor = null
    })
  }

  /** Null when no trace runs: selecting, editing or hiding ends it. */
  get current() {
    const rt = this.cursor?.rt
    return rt && rt === this.graph.selected && rt.isDrawn ? this.cursor : null
  }

  place(rt: PlotRuntime, u: TraceParam) {
    this.cursor = { rt, u }
    this.hover = null
    this.graph.select(rt)
    this.graph.emit('markers')
  }

  stop() {
    this.cursor = null
    this.graph.emit('markers')
  }

  /** Traces the selected object, or else the latest that `fits`, or any; false when there is none. */
  start(fits = hasFormula): boolean {
    if (this.current) return true
    const traceable = this.traceable()
    const rt = traceable.find((one) => one === this.graph.selected) ?? latest(traceable, fits) ?? traceable[0]
    if (rt) this.place(rt, this.startOf(rt))
    return !!rt
  }

  move(direction: 1 | -1) {
    const { current, graph } = this
    if (!current) return
    const u = this.stepped(current.rt, current.u, direction)
    this.place(current.rt, u)
    const px = this.onCanvas(pointAt(current.rt, u)).x
    const beyond = px - Math.min(graph.vp.width - 8, Math.max(8, px))
    if (!beyond || !functionOf(current.rt)) return
    graph.vp.pan(-beyond - (Math.sign(beyond) * graph.vp.width) / 4, 0)
    graph.viewMoved()
  }

  /** From function to function the cursor keeps its x. */
  switchCurve(direction: 1 | -1) {
    const { current } = this
    if (!current) return
    const all = this.traceable()
    const next = all.at((all.indexOf(current.rt) + direction) % all.length)
    if (next && next !== current.rt)
      this.place(next, functionOf(current.rt) && functionOf(next) ? current.u : this.startOf(next))
  }

  /** A running trace follows the mouse; otherwise the object under it shows its point. */
  setHover(at: Point | null) {
    const { current, graph } = this
    const isPicking = at && graph.settings.mode === 'select'
    if (isPicking && current) return this.place(current.rt, this.paramNear(current.rt, at) ?? current.u)
    const rt = isPicking ? objectAt(graph, at.x, at.y, 14) : undefined
    const u = at && rt ? this.paramNear(rt, at, 18) : null
    if (u === null && !this.hover) return
    this.hover = rt && u !== null ? { rt, u } : null
    graph.emit('markers')
  }

  /** The place on an object that belongs to a place of the canvas. */
  paramNear(rt: PlotRuntime, { x: px, y: py }: Point, reach?: number): TraceParam | null {
    const { vp, axes } = this.graph
    const curve = curveOf(rt)
    if (functionOf(rt)) return this.rounded(axes.ix(vp.toWorldX(px)), 1)
    if (curve) {
      return nearestCurveParam((t) => ({ x: axes.fx(curve.x(t)), y: axes.fy(curve.y(t)) }), curve, vp, px, py)
    }
    const near = nearestOnPolylines(touchableLines(rt.geometry), vp, px, py, reach)
    return near && { x: axes.ix(near.x), y: axes.iy(near.y) }
  }

  /** Pixels per real unit around a point. */
  scalesAt({ x, y }: Point): Point {
    const { vp, axes } = this.graph
    return { x: scaleAt(Math.abs(x), vp.sx, axes.lx), y: scaleAt(Math.abs(y), vp.sy, axes.ly) }
  }

  private traceable() {
    this.graph.advanceGeometry()
    return this.graph.drawn.filter(
      (rt) => functionOf(rt) || curveOf(rt) || touchableLines(rt.geometry).length,
    )
  }

  private onCanvas({ x, y }: Point): Point {
    const { vp, axes } = this.graph
    return { x: vp.toScreenX(axes.fx(x)), y: vp.toScreenY(axes.fy(y)) }
  }

  private startOf(rt: PlotRuntime): TraceParam {
    const { vp, axes } = this.graph
    const centre = { x: vp.width / 2, y: vp.height / 2 }
    const f = functionOf(rt)
    if (!f) return curveOf(rt)?.tmin ?? this.paramNear(rt, centre) ?? { x: Number.NaN, y: Number.NaN }
    const x = this.rounded(axes.ix(vp.cx), 3)
    const near = Number.isFinite(f(x))
      ? null
      : nearestOnPolylines(touchableLines(rt.geometry), vp, centre.x, centre.y)
    return near ? this.rounded(axes.ix(near.x), 3) : x
  }

  /** x as a multiple of the round step that is about so many pixels long, moved by `steps` of them. */
  private rounded(x: number, pixels: number, steps = 0): number {
    const { step } = niceStep(pixels / this.scalesAt({ x, y: 1 }).x)
    return Number(((Math.round(x / step) + steps) * step).toPrecision(14))
  }

  private stepped(rt: PlotRuntime, u: TraceParam, direction: 1 | -1): TraceParam {
    const { vp, axes } = this.graph
    const curve = curveOf(rt)
    if (typeof u === 'number') {
      if (!curve) return this.rounded(u, 3, direction)
      return Math.min(curve.tmax, Math.max(curve.tmin, u + (direction * (curve.tmax - curve.tmin)) / 240))
    }
    const { points } = rt.geometry
    const at = this.onCanvas(u)
    const near = nearestOnPolylines(points ? [points] : touchableLines(rt.geometry), vp, at.x, at.y)
    if (!near) return u
    const { line } = near
    const last = line.length / 2 - 1
    const next = near.vertex + direction * (points ? 1 : 2)
    const isLoop = last > 2 && line[0] === line.at(-2) && line[1] === line.at(-1)
    const k = isLoop ? (next + last) % last : Math.min(last, Math.max(0, next))
    return { x: axes.ix(line[2 * k]!), y: axes.iy(line[2 * k + 1]!) }
  }
}
