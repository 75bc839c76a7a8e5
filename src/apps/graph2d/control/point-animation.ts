/*
 * Moves a single point along a curve frame by frame and works out its place and velocity on
 * request. Toggling starts it at `tmin`; each frame adds the time passed, requests the next one
 * and emits 'markers', while starting and stopping emit 'list'. The functions share one `running`
 * record, null when nothing moves.
 */
import type { Point } from '../geometry/polylines.ts'
import type { PlotRuntime } from '../objects/runtime.ts'
import type { Graph2dController } from './controller.ts'
import { curveOf, pointAt } from './tracer.ts'

/** A point that runs along a parametric or polar curve, once in eight seconds. */
export function createPointAnimation(graph: Graph2dController) {
  let running: { rt: PlotRuntime; t: number } | null = null
  let [frame, before] = [0, 0]

  function advance(now: number) {
    // Found again by model, so the point goes on with the runtime that is drawn now, and ends when
    // there is none.
    const rt = graph.drawn.find(({ model }) => model === running?.rt.model)
    const curve = curveOf(rt)
    if (!running || !rt || !curve) return stop()
    // A frame counts for at most 0.1 s, so the point does not leap after a pause: from 0 to 2π it
    // advances by 0.079 at most.
    const t = running.t + ((curve.tmax - curve.tmin) * Math.min(0.1, Math.max(0, now - before) / 1000)) / 8
    running = { rt, t: t >= curve.tmin && t <= curve.tmax ? t : curve.tmin }
    before = now
    frame = requestAnimationFrame(advance)
    graph.emit('markers')
  }

  function stop() {
    cancelAnimationFrame(frame)
    running = null
    graph.emit('list')
  }

  const isOn = (rt: PlotRuntime) => running?.rt.model === rt.model

  /** False when the object is no such curve. */
  function toggle(rt: PlotRuntime | undefined): boolean {
    const curve = curveOf(rt)
    if (!rt || !curve) return false
    const wasOn = isOn(rt)
    stop()
    if (wasOn) return true
    running = { rt, t: curve.tmin }
    before = performance.now()
    frame = requestAnimationFrame(advance)
    graph.emit('list')
    return true
  }

  /** Where the point is, and its velocity, in real coordinates. */
  function current(): { rt: PlotRuntime; t: number; at: Point; velocity: Point } | null {
    if (!running) return null
    const { rt, t } = running
    const step = 1e-6 * Math.max(1, Math.abs(t))
    const [behind, ahead] = [pointAt(rt, t - step), pointAt(rt, t + step)]
    const velocity = { x: (ahead.x - behind.x) / (2 * step), y: (ahead.y - behind.y) / (2 * step) }
    return { rt, t, at: pointAt(rt, t), velocity }
  }

  return { toggle, stop, isOn, current }
}
