/*
 * Joins the graph with its tracer, analysis, moving point and view animator, and turns their state
 * into what is shown. Taps and steps back change that state; the scene and the status line are
 * computed afresh from it at each call and store nothing. A tap is offered in a fixed order: to a
 * bound being asked for, to the analysis, to a field, and last to tracing or selecting. Figures
 * are evaluated in real coordinates, and the scene holds view coordinates.
 */
import { roundingAt } from '../../../engines/numeric/rounding.ts'
import { runAtOnce } from '../../../engines/slices.ts'
import { writeNumber } from '../../../engines/text/write-number.ts'
import { formatAtScale, formatValueAtScale } from '../../../kit/plot/ticks.ts'
import type { GraphScene } from '../drawing/frame.ts'
import { polarSector, polygonsBetween } from '../geometry/polygons.ts'
import type { Point } from '../geometry/polylines.ts'
import { formatNumber } from '../numbers.ts'
import type { PlotRuntime } from '../objects/runtime.ts'
import { themeColor } from '../objects/style.ts'
import { Analysis } from './analysis.ts'
import type { Graph2dController } from './controller.ts'
import { objectAt } from './picking.ts'
import { createPointAnimation } from './point-animation.ts'
import { curveOf, functionOf, pointAt, type TraceParam, Tracer } from './tracer.ts'
import { createViewAnimator } from './view-animator.ts'

/** The graph with what the user is doing on it: all that the views read and call. */
export type GraphSession = ReturnType<typeof createSession>

/**
 * The analysis gets the same tracer that the session returns, so both work with one cursor.
 */
export function createSession(graph: Graph2dController) {
  const tracer = new Tracer(graph)
  const analysis = new Analysis(graph, tracer)
  return { graph, tracer, analysis, point: createPointAnimation(graph), view: createViewAnimator(graph) }
}

/** A tap places the bound that is asked for, traces what it hits, or else starts a solution curve of a field. */
export function tap({ graph, tracer, analysis }: GraphSession, at: Point) {
  if (graph.settings.mode === 'move') return
  const picked = analysis.result?.pick?.rt
  // With no bound being asked for, the analysis may take the tap for itself, and then nothing is
  // traced or selected.
  if (!picked && analysis.visit(at)) return
  const hit = picked ?? objectAt(graph, at.x, at.y)
  // The selected field comes first, then the one drawn last.
  const field = [graph.selected, ...graph.drawn.toReversed()].find((rt) => rt?.isDrawn && rt.isField)
  // A tap on another kind of object traces that object instead. Seeds are stored as world
  // coordinates of the viewport, which are real ones only while no axis is logarithmic.
  if (field && !graph.axes.active && (!hit || hit.isField)) {
    return graph.setSeeds(field, [...field.model.seeds, [graph.vp.toWorldX(at.x), graph.vp.toWorldY(at.y)]])
  }
  // While a bound is asked for, the tap counts for that object however far away it is; otherwise
  // objects without a formula must lie within 18 pixels.
  const u = hit ? tracer.paramNear(hit, at, picked ? undefined : 18) : null
  if (!picked && analysis.result?.marks) analysis.escape()
  if (hit && u !== null) {
    tracer.place(hit, u)
    if (!picked) analysis.meet(at)
  } else {
    tracer.stop()
    graph.select(hit)
  }
  if (picked) analysis.confirm()
}

/** Gives up one thing at a time: the answer, the trace, the selection. False when there was none. */
export function stepBack({ graph, tracer, analysis }: GraphSession): boolean {
  // The order matters: a trace needs its object selected, so the selection is given up only after
  // the trace.
  if (analysis.escape()) return true
  if (tracer.current) tracer.stop()
  else if (graph.selected) graph.select(undefined)
  else return false
  return true
}

/** `series` are the theme's colours for curves. */
export function sceneOf(
  { graph, tracer, analysis, point }: GraphSession,
  series: readonly string[],
): GraphScene {
  const { vp, axes, settings, selected } = graph
  const colorOf = ({ model }: PlotRuntime) => themeColor(model.color, series)
  // On a logarithmic x axis a point at x = 100 stands at 2 in the view.
  const inView = ({ x, y }: Point) => ({ x: axes.fx(x), y: axes.fy(y) })
  const { marks = [], area, pick } = analysis.result ?? {}
  const scene: GraphScene = {
    settings,
    objects: graph.drawn.map((rt) => ({
      label: graph.labelOf(rt),
      kind: rt.figure!.kind,
      geometry: rt.geometry,
      color: colorOf(rt),
      style: graph.styleOf(rt),
      isSelected: rt === selected,
    })),
    marks: marks.map((mark) => ({ ...mark, ...inView(mark) })),
  }
  // A polar bound is a parameter and not an x, so it has no upright line to show.
  if (pick?.first !== undefined && pick.kind !== 'polar') scene.bound = axes.fx(pick.first)
  if (area) {
    // A function's area reaches down to y = 0; anything else here has to be a curve with an `r`,
    // whose sector is taken.
    const f = functionOf(area.rt)
    const shape = f
      ? polygonsBetween(f, () => 0, area.limits, vp, axes)
      : polarSector(curveOf(area.rt)!.r!, area.limits, axes)
    scene.area = { polys: runAtOnce(shape), color: colorOf(area.rt) }
  }
  const running = point.current()
  if (running) {
    const { rt, at, velocity } = running
    // The tip is converted as a point, because a velocity alone has no place on a logarithmic
    // axis: from x = 10 with velocity 90 the arrow runs from 1 to 2 in the view.
    const ahead = graph.styleOf(rt).velocity ? inView({ x: at.x + velocity.x, y: at.y + velocity.y }) : null
    scene.anim = { ...inView(at), ahead, color: colorOf(rt) }
  }
  const cursor = tracer.current ?? tracer.hover
  if (cursor) {
    const at = pointAt(cursor.rt, cursor.u)
    // Only a hovered point carries its coordinates; those of a running trace are in the status.
    const text = tracer.current ? undefined : `(${coordinates(tracer, cursor.rt, cursor.u, 1).join(', ')})`
    scene.trace = { ...inView(at), color: colorOf(cursor.rt), text }
  }
  return scene
}

export interface GraphStatus {
  label: string
  /** As it is stored. */
  color?: string
  x?: string
  y?: string
  msg: string
}

/** Null when there is nothing to say. */
export function statusOf({ graph, tracer, analysis, point }: GraphSession): GraphStatus | null {
  const running = point.current()
  // The selection goes before the moving point, whose speed is therefore shown only when it is the
  // selected one or nothing is selected.
  const rt = graph.selected ?? running?.rt
  let msg = analysis.result?.message ?? ''
  if (!rt && !msg) return null
  if (running && running.rt.model === rt?.model && !msg) {
    const speed = Math.hypot(running.velocity.x, running.velocity.y)
    const parameter = `${curveOf(running.rt)?.r ? 'θ' : 't'} = ${writeNumber(running.t, { decimals: 3 }).text}`
    msg = `${parameter} · |v| = ${formatNumber(speed, 4)}`
  }
  const u = tracer.current?.u
  const curve = curveOf(rt)
  if (curve && typeof u === 'number') {
    // The whole range of the parameter counts as 60,000 pixels, so from 0 to 2π the scale is about
    // 9549 per unit.
    const parameter = formatAtScale(u, 60_000 / (curve.tmax - curve.tmin))
    const radius = curve.r && formatValueAtScale(curve.r(u), 20 * graph.vp.sx, roundingAt(curve.r, u))
    // An answer of the analysis or the speed of the moving point stays; the parameter only fills
    // an empty message.
    msg ||= radius ? `r = ${radius} · θ = ${parameter}` : `t = ${parameter}`
  }
  // A current trace is always on the selected object, so `u` belongs to `rt`.
  const [x, y] = rt && u !== undefined ? coordinates(tracer, rt, u, 20) : []
  return { label: rt ? graph.labelOf(rt) : '', color: rt?.model.color, x, y, msg }
}

/** To half a pixel, or so many times finer. What is computed or was typed is shown however small it is. */
function coordinates(tracer: Tracer, rt: PlotRuntime, u: TraceParam, fineness: number): string[] {
  const at = pointAt(rt, u)
  const scales = tracer.scalesAt(at)
  // A function's x is a chosen place and gets no formula here; its y, and both coordinates of a
  // curve, are computed.
  const { x, y } = curveOf(rt) ?? { x: undefined, y: functionOf(rt) }
  const isTyped = rt.figure?.kind === 'point' || rt.figure?.kind === 'scatter'
  const write = (value: number, scale: number, f?: (u: number) => number) =>
    f || isTyped
      ? formatValueAtScale(value, fineness * scale, f && typeof u === 'number' ? roundingAt(f, u) : 0)
      : formatAtScale(value, fineness * scale)
  return [write(at.x, scales.x, x), write(at.y, scales.y, y)]
}
