import { linePen } from '../labels/labels.ts'
import type { Pen } from '../labels/room.ts'
import type { Viewport } from '../viewport.ts'
import { strokePath } from './stroke.ts'

export interface CurveOptions {
  dash?: number[]
  /** Draws only this part of the x axis. */
  domain?: readonly [number, number]
  /** Lifts the pen over any step higher than so many pixels, even where the function runs on. */
  jump?: number
}

/**
 * Draws y = f(x) across the view. Branches end where the function does: a root at its first point, a logarithm down
 * at the edge, a step without a riser, and no line joins the two sides of a pole.
 */
export function drawCurve(
  ctx: CanvasRenderingContext2D,
  vp: Viewport,
  f: (x: number) => number,
  color: string,
  width = 2,
  options: CurveOptions = {},
): void {
  ctx.beginPath()
  traceCurve(linePen(ctx), vp, f, options)
  strokePath(ctx, color, width, options.dash)
}

/** The path of `drawCurve`, for a caller that keeps it. */
export function traceCurve(
  ctx: Pen,
  vp: Viewport,
  f: (x: number) => number,
  { domain, jump = Number.POSITIVE_INFINITY }: CurveOptions = {},
): void {
  const from = Math.max(vp.xmin, domain?.[0] ?? Number.NEGATIVE_INFINITY)
  const to = Math.min(vp.xmax, domain?.[1] ?? Number.POSITIVE_INFINITY)
  if (!(to > from)) return
  const steps = Math.max(2, Math.round(((to - from) * vp.sx) / SAMPLE))

  // Far outside the view only the direction matters, and dashes would be counted all the way.
  const height = (value: number) => Math.max(-vp.height, Math.min(2 * vp.height, vp.toScreenY(value)))
  const moveTo = ([x, value]: Sample) => ctx.moveTo(vp.toScreenX(x), height(value))
  const lineTo = ([x, value]: Sample) => ctx.lineTo(vp.toScreenX(x), height(value))
  const smooth = SMOOTH / vp.sy

  let last: Sample = [from, f(from)]
  if (Number.isFinite(last[1])) moveTo(last)
  for (let i = 1; i <= steps; i++) {
    const x = from + ((to - from) * i) / steps
    const next: Sample = [x, f(x)]
    const [had, has] = [Number.isFinite(last[1]), Number.isFinite(next[1])]
    if (had && has) {
      const step = Math.abs(next[1] - last[1])
      const gap = step > smooth && step * vp.sy <= jump ? findGap(f, last, next, smooth) : null
      if (gap) {
        lineTo(gap[0])
        moveTo(gap[1])
      }
      if (step * vp.sy > jump) moveTo(next)
      else lineTo(next)
    } else if (had || has) {
      // Where a branch ends it is often upright, so its last bit takes more samples, closer and closer.
      const [inner, outer] = had ? [last, next] : [next, last]
      const edge = findEdge(f, inner, outer)
      const bit = [0.6, 0.3, 0.1, 0.02].map((part) => edge[0] + (inner[0] - edge[0]) * part)
      const branch = [inner, ...bit.map((x): Sample => [x, f(x)]), edge]
      if (has) moveTo(branch.reverse()[0]!)
      for (const sample of branch) if (Number.isFinite(sample[1])) lineTo(sample)
    }
    last = next
  }
}

type Sample = readonly [x: number, value: number]

/** Pixels between two samples. */
const SAMPLE = 1.25

/** A step of so many pixels from one sample to the next is taken for a slope. */
const SMOOTH = 6

/**
 * The two sides of a jump or pole between the samples; null when the function runs on. Halving the interval halves
 * the step of a slope, and leaves that of a jump.
 */
function findGap(
  f: (x: number) => number,
  left: Sample,
  right: Sample,
  smooth: number,
): [Sample, Sample] | null {
  for (let i = 0; i < 30 && Math.abs(right[1] - left[1]) > smooth; i++) {
    const x = (left[0] + right[0]) / 2
    if (x <= left[0] || x >= right[0]) break
    const middle: Sample = [x, f(x)]
    if (!Number.isFinite(middle[1])) return [findEdge(f, left, middle), findEdge(f, right, middle)]
    if (Math.abs(middle[1] - left[1]) > Math.abs(right[1] - middle[1])) right = middle
    else left = middle
  }
  return Math.abs(right[1] - left[1]) > smooth ? [left, right] : null
}

/** The last point where the function has a value, on the way to one where it has none. */
function findEdge(f: (x: number) => number, inside: Sample, outside: Sample): Sample {
  let beyond = outside[0]
  for (let i = 0; i < 30; i++) {
    const x = (inside[0] + beyond) / 2
    if (x === inside[0] || x === beyond) break
    const value = f(x)
    if (Number.isFinite(value)) inside = [x, value]
    else beyond = x
  }
  return inside
}
