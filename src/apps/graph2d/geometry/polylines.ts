import type { Viewport } from '../../../kit/plot/viewport.ts'

/** x0, y0, x1, y1, … in the coordinates of the view. A single point is drawn as a dot. */
export type Polyline = number[]

export interface Point {
  x: number
  y: number
}

/** A computation that offers to pause every few values, so that no line can hold the page. */
export type Work<Result> = Generator<void, Result, void>

export interface NearestPoint extends Point {
  /** In pixels. */
  dist: number
  /** The polyline that it lies on, and the nearest of its vertices. */
  line: Polyline
  vertex: number
}

/** The point of the lines that is nearest to a place of the canvas, when one is within `reach` pixels. */
export function nearestOnPolylines(
  lines: readonly Polyline[],
  vp: Viewport,
  px: number,
  py: number,
  reach = Number.POSITIVE_INFINITY,
): NearestPoint | null {
  let nearest: NearestPoint | null = null
  for (const line of lines) {
    let [x1, y1] = [vp.toScreenX(line[0]!) - px, vp.toScreenY(line[1]!) - py]
    for (let k = Math.min(2, line.length - 2); k < line.length; k += 2) {
      const x0 = x1
      const y0 = y1
      x1 = vp.toScreenX(line[k]!) - px
      y1 = vp.toScreenY(line[k + 1]!) - py
      if (Math.min(x0, x1) > reach || Math.max(x0, x1) < -reach) continue
      const [dx, dy] = [x1 - x0, y1 - y0]
      const part = Math.min(1, Math.max(0, -(x0 * dx + y0 * dy) / (dx * dx + dy * dy) || 0))
      const [x, y] = [x0 + part * dx, y0 + part * dy]
      const dist = Math.sqrt(x * x + y * y)
      if (!(dist < reach)) continue
      reach = dist
      const vertex = Math.max(0, k / 2 - (part < 0.5 ? 1 : 0))
      nearest = { dist, x: vp.toWorldX(px + x), y: vp.toWorldY(py + y), line, vertex }
    }
  }
  return nearest
}

export function isInsidePolygon(outline: Polyline, { x, y }: Point): boolean {
  let isInside = false
  for (let k = 0, j = outline.length - 2; k < outline.length; j = k, k += 2) {
    const [x0, y0, x1, y1] = [outline[j]!, outline[j + 1]!, outline[k]!, outline[k + 1]!]
    if (y0 > y !== y1 > y && x < x0 + ((y - y0) / (y1 - y0)) * (x1 - x0)) isInside = !isInside
  }
  return isInside
}
