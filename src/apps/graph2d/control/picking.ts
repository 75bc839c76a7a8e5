import type { Viewport } from '../../../kit/plot/viewport.ts'
import { findMinimum } from '../geometry/minimum.ts'
import { isInsidePolygon, nearestOnPolylines, type Polyline } from '../geometry/polylines.ts'
import { holdsAll } from '../geometry/shading.ts'
import { linesOf, type PlotGeometry } from '../objects/geometry.ts'
import type { PlotRuntime } from '../objects/runtime.ts'
import type { Graph2dController } from './controller.ts'

/** The object under a place of the canvas. Lines come before shades, and of two as near, the earlier one. */
export function objectAt({ drawn, vp, axes }: Graph2dController, px: number, py: number, reach = 12) {
  let nearest: PlotRuntime | undefined
  let least = reach
  for (const rt of drawn) {
    const bonus = rt.geometry.points ? 4 : 0
    const found = nearestOnPolylines(touchableLines(rt.geometry), vp, px, py, least + bonus)
    if (found) [nearest, least] = [rt, found.dist - bonus]
  }
  const at = { x: vp.toWorldX(px), y: vp.toWorldY(py) }
  const covers = ({ figure, geometry }: PlotRuntime) =>
    figure?.kind === 'inequality'
      ? holdsAll(figure.system, axes.ix(at.x), axes.iy(at.y))
      : geometry.polys?.some(({ pts }) => isInsidePolygon(pts, at))
  return nearest ?? drawn.find(covers)
}

/** Curves, the shaft of a vector, and each marker as a dot. */
export function touchableLines(geometry: PlotGeometry): Polyline[] {
  const { points = [], vector } = geometry
  const dots = Array.from({ length: points.length / 2 }, (_, k) => points.slice(2 * k, 2 * k + 2))
  return [...linesOf(geometry), ...dots, ...(vector ? [vector] : [])]
}

/** The parameter at which a curve, given in the coordinates of the view, comes nearest to a place of the canvas. */
export function nearestCurveParam(
  place: (t: number) => { x: number; y: number },
  { tmin, tmax }: { tmin: number; tmax: number },
  vp: Viewport,
  px: number,
  py: number,
): number {
  if (!(tmax > tmin)) return tmin
  const distance = (t: number) => {
    const { x, y } = place(t)
    const pixels = Math.hypot(vp.toScreenX(x) - px, vp.toScreenY(y) - py)
    return Number.isNaN(pixels) ? Number.POSITIVE_INFINITY : pixels
  }
  const step = (tmax - tmin) / 720
  const distances = Array.from({ length: 721 }, (_, k) => distance(tmin + k * step))
  const best = tmin + distances.indexOf(Math.min(...distances)) * step
  return findMinimum(distance, Math.max(tmin, best - step), Math.min(tmax, best + step), 20)
}
