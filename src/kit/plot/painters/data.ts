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

/**
 * The heights between which f is seen from a to b: all that it takes on. Only where it has a pole, or a steep end beside
 * which its turns would lie flat, they are those about which most of it lies.
 */
export function robustRange(f: (x: number) => number, a: number, b: number, n = 400): [number, number] {
  const samples = Array.from({ length: n + 1 }, (_, i): Sample => {
    const x = a + ((b - a) * i) / n
    return [x, f(x)]
  })
  const values = samples.map(([, y]) => y).filter(Number.isFinite)
  if (!values.length) return [-1, 1]
  const most = rangeOfMost(values)
  const isCut = [values, values.toReversed()].some(hidesTurns) || hasPole(f, samples, most)
  const [low, high] = isCut ? most : finiteRange(values)
  return low === high ? [low - 1, high + 1] : [low, high]
}

type Sample = readonly [x: number, y: number]

/** Whether what follows the first run up or down is flat beside it, but no mere rounding. */
function hidesTurns(values: number[]): boolean {
  const isUp = values.find((value) => value !== values[0])! > values[0]!
  const turn = values.findIndex(
    (value, i) => i > 0 && (isUp ? value < values[i - 1]! : value > values[i - 1]!),
  )
  if (turn < 0) return false
  const [low, high] = finiteRange(values.slice(turn - 1))
  const part = (high - low) / Math.abs(values[turn - 1]! - values[0]!)
  return part < 0.01 && part > 1e-6
}

/** Whether f grows without bound beside a sample that lies outside these heights. */
function hasPole(f: (x: number) => number, samples: Sample[], [low, high]: readonly number[]): boolean {
  const sizeAt = (i: number) => Math.abs(samples[i]?.[1] || 0)
  return samples.some(([x, y], i) => {
    if (!(y < low! || y > high!) || !Number.isFinite(y)) return false
    const isPeak = [i - 1, i + 1].every((j) => sizeAt(j) <= sizeAt(i) || sizeAt(j) === Infinity)
    return isPeak && climbsForEver(f, samples[i - 1]?.[0] ?? x, x, samples[i + 1]?.[0] ?? x)
  })
}

/** Climbs the peak between two places, and looks whether it still rises there. A logarithm does so too slowly to matter. */
function climbsForEver(f: (x: number) => number, left: number, top: number, right: number): boolean {
  const size = (x: number) => Math.abs(f(x)) || 0
  const step = right - left
  for (let halving = 0; halving < 40; halving++) {
    const [before, after] = [(left + top) / 2, (top + right) / 2]
    if (size(before) > size(top)) [top, right] = [before, top]
    else if (size(after) > size(top)) [left, top] = [top, after]
    else [left, right] = [before, after]
  }
  const sizeAbout = (distance: number) => Math.max(size(top - distance), size(top + distance))
  return sizeAbout(step * 2 ** -30) > 2 * sizeAbout(step * 2 ** -20)
}

/** All but the last 3 % of the values at each end; and where these would flatten everything else, those about which most lie. */
function rangeOfMost(values: readonly number[]): [number, number] {
  const sorted = values.toSorted((a, b) => a - b)
  const at = (part: number) => sorted[Math.round(part * (sorted.length - 1))]!
  const [low, high] = [at(0.03), at(0.97)]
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
