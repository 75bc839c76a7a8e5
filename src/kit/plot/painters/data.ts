import { labelRoom, linePen } from '../labels/labels.ts'
import type { Viewport } from '../viewport.ts'
import { drawCurve } from './curve.ts'

/** Draws y = f(x) across the view, or over a part of it. */
export function drawFunction(
  ctx: CanvasRenderingContext2D,
  vp: Viewport,
  f: (x: number) => number,
  color: string,
  width = 2,
  domain?: readonly [number, number],
  dash?: number[],
): void {
  drawCurve(ctx, vp, f, color, width, { domain, dash })
}

/** Joins the points in their order; a point that is not finite leaves a gap. */
export function drawPolyline(
  ctx: CanvasRenderingContext2D,
  vp: Viewport,
  xs: ArrayLike<number>,
  ys: ArrayLike<number>,
  color: string,
  width = 2,
): void {
  const pen = linePen(ctx)
  ctx.beginPath()
  let isDown = false
  for (let i = 0; i < xs.length; i++) {
    const [x, y] = [vp.toScreenX(xs[i]!), vp.toScreenY(ys[i]!)]
    const isNear = Math.abs(x) <= 1e5 && Math.abs(y) <= 1e5
    if (isNear && isDown) pen.lineTo(x, y)
    else if (isNear) pen.moveTo(x, y)
    isDown = isNear
  }
  ctx.strokeStyle = color
  ctx.lineWidth = width
  ctx.lineJoin = 'round'
  ctx.stroke()
}

/** A disc at each point that is finite, with a rim when it has a colour. */
export function drawPoints(
  ctx: CanvasRenderingContext2D,
  vp: Viewport,
  xs: ArrayLike<number>,
  ys: ArrayLike<number>,
  color: string,
  radius = 4,
  rim?: string,
): void {
  const room = labelRoom(ctx)
  ctx.fillStyle = color
  ctx.lineWidth = 1.3
  if (rim) ctx.strokeStyle = rim
  for (let i = 0; i < xs.length; i++) {
    const [x, y] = [vp.toScreenX(xs[i]!), vp.toScreenY(ys[i]!)]
    if (!Number.isFinite(x) || !Number.isFinite(y)) continue
    ctx.beginPath()
    ctx.arc(x, y, radius, 0, 2 * Math.PI)
    ctx.fill()
    if (rim) ctx.stroke()
    room?.mark([x, y], radius)
  }
}

/** The least and the greatest finite value; [0, 1] when there is none. */
export function finiteRange(values: Iterable<number>): [number, number] {
  let [lo, hi] = [Number.POSITIVE_INFINITY, Number.NEGATIVE_INFINITY]
  for (const value of values) {
    if (!Number.isFinite(value)) continue
    if (value < lo) lo = value
    if (value > hi) hi = value
  }
  return lo <= hi ? [lo, hi] : [0, 1]
}

/** Where f runs between a and b, but for what `rangeOfMost` leaves out. */
export const robustRange = (f: (x: number) => number, a: number, b: number, n = 400) =>
  rangeOfMost(Array.from({ length: n + 1 }, (_, i) => f(a + ((b - a) * i) / n)))

/**
 * The heights in which the shape of a curve is seen: all but the last 3 % of evenly taken values at each end; and where
 * a pole or a steep end would flatten everything else, those about which most values lie.
 */
export function rangeOfMost(values: readonly number[]): [number, number] {
  const sorted = values.filter(Number.isFinite).sort((a, b) => a - b)
  if (!sorted.length) return [-1, 1]
  const at = (part: number) => sorted[Math.round(part * (sorted.length - 1))]!
  const [low, high] = [at(0.03), at(0.97)]
  if (low === high) return [low - 1, high + 1]
  const most = Math.round(0.6 * (sorted.length - 1))
  let first = 0
  for (let i = 0; i + most < sorted.length; i++)
    if (sorted[i + most]! - sorted[i]! < sorted[first + most]! - sorted[first]!) first = i
  const [from, to] = [sorted[first]!, sorted[first + most]!]
  // A curve that is flat for the most part is looked at for the rest.
  if (high - low < 15 * (to - from) || to - from < 1e-3 * (high - low)) return [low, high]
  const room = 0.75 * (to - from)
  return [Math.max(low, from - room), Math.min(high, to + room)]
}
