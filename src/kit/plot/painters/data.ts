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
 * The heights between which f is seen from a to b: all that it takes on, but for what would flatten the rest. Beside a
 * pole it is followed so far that both branches are seen, and an end that runs off leaves the view where its turns, or
 * the place where it meets the y axis, could no longer be told from a flat line. A constant has its one height: what room it needs
 * depends on what is beside it.
 */
export function robustRange(f: (x: number) => number, a: number, b: number, n = 400): [number, number] {
  const samples = besidePoles(f, a, b, n).filter(([, y]) => Number.isFinite(y))
  if (!samples.length) return [-1, 1]
  const [low, high] = finiteRange(samples.map(([, y]) => y))
  const [least, most] = betweenSteepEnds(
    samples,
    high - low,
    [a, b].map((end) => Number.isNaN(f(end))),
  )
  return [Math.max(low, least), Math.min(high, most)]
}

/** All heights of f from a to b but those beside a pole: for a part that has to be seen, however steep it is. */
export const wholeRange = (f: (x: number) => number, a: number, b: number): [number, number] =>
  finiteRange(besidePoles(f, Math.min(a, b), Math.max(a, b), 400).map(([, y]) => y))

/** The heights that f typically takes on about a place: all those of eˣ would make a flat line of it there. */
export function rangeAround(f: (x: number) => number, a: number, reach: number): [number, number] {
  const [middle] = finiteRange([f(a)])
  const near = reach / 1.8
  const rises = sortedSamples((x) => Math.abs(f(x) - middle), a - near, a + near, 200)
  const room = 4 * (rises[rises.length >> 1] ?? 1)
  const [low, high] = finiteRange(sortedSamples(f, a - reach, a + reach, 400))
  return [Math.max(low, middle - room), Math.min(high, middle + room)]
}

export const sortedSamples = (f: (x: number) => number, from: number, to: number, steps: number) =>
  Array.from({ length: steps + 1 }, (_, i) => f(from + ((to - from) * i) / steps))
    .filter(Number.isFinite)
    .sort((p, q) => p - q)

type Sample = readonly [x: number, y: number]

/** Evenly taken places of f, without those right beside a pole, which may also stand just outside. */
function besidePoles(f: (x: number) => number, a: number, b: number, n: number): Sample[] {
  const beyond = Math.ceil(n / 32)
  const samples = Array.from({ length: n + 1 + 2 * beyond }, (_, i): Sample => {
    const x = a + ((b - a) * (i - beyond)) / n
    return [x, f(x)]
  })
  const sorted = samples
    .map(([, y]) => y)
    .filter(Number.isFinite)
    .sort((p, q) => p - q)
  const [low, middle, high] = [0.03, 0.5, 0.97].map((part) => sorted[Math.round(part * (sorted.length - 1))]!)
  const size = (y: number | undefined) => Math.abs(y! - middle!) || 0
  const poles = samples.flatMap(([x, y], i) => {
    if (!(y < low! || y > high!) || !Number.isFinite(y)) return []
    const [before, after] = [samples[i - 1], samples[i + 1]]
    const isPeak = [before, after].every((next) => size(next?.[1]) <= size(y) || size(next?.[1]) === Infinity)
    return isPeak ? poleBetween((at) => size(f(at)), before?.[0] ?? x, x, after?.[0] ?? x) : []
  })
  const apart = (b - a) / 8 / Math.max(4, poles.length)
  const reaches = poles.map(({ at, isSteep }) => {
    // A logarithm rises too slowly to matter, but for a place that rounding has put 1e-16 beside its pole.
    if (!isSteep) return (b - a) / n / 2
    const sizeAbout = (distance: number) =>
      Math.max(...[-distance, distance].map((by) => Math.abs(f(at + by)) || 0))
    let reach = apart
    // e^(1/x) rises faster than any power, and is seen from where it has calmed down.
    if (sizeAbout(apart / 1e9) === Infinity)
      while (8 * poles.length * reach <= b - a && sizeAbout(reach) > 5 * sizeAbout(2 * reach)) reach *= 2
    return reach
  })
  return samples
    .slice(beyond, -beyond)
    .filter(([x]) => poles.every(({ at }, i) => Math.abs(x - at) > reaches[i]!))
}

/** Climbs the peak between two places, and looks whether it still rises there: steeply, or as a logarithm does. */
function poleBetween(size: (x: number) => number, left: number, top: number, right: number) {
  const step = right - left
  for (let halving = 0; halving < 40; halving++) {
    const [before, after] = [(left + top) / 2, (top + right) / 2]
    if (size(before) > size(top)) [top, right] = [before, top]
    else if (size(after) > size(top)) [left, top] = [top, after]
    else [left, right] = [before, after]
  }
  const sizeAbout = (distance: number) => Math.max(size(top - distance), size(top + distance))
  const [near, nearer, nearest] = [
    sizeAbout(step / 2 ** 10),
    sizeAbout(step / 2 ** 20),
    sizeAbout(step / 2 ** 30),
  ]
  const isSteep = nearest === Infinity || nearest > 1.7 * nearer
  return isSteep || nearest - nearer > (nearer - near) / 2 ? [{ at: top, isSteep }] : []
}

/** The heights about what lies between the steep ends of a curve, where these would make a flat line of it. */
function betweenSteepEnds(
  samples: readonly Sample[],
  height: number,
  [beginsInside, endsInside]: boolean[],
): readonly [low: number, high: number] {
  const last = samples.length - 1
  const rise = (i: number) => samples[i]![1] - samples[i - 1]![1]
  const inner = samples.map((_, i) => i).slice(1, -1)
  const step = (i: number) => samples[i]![0] - samples[i - 1]![0]
  /** Turns, and both sides of a pole. */
  const turns = inner.filter(
    (i) => rise(i) * rise(i + 1) < 0 || Math.max(step(i), step(i + 1)) > 1.5 * step(1),
  )
  const marks = turns.length ? turns : inner.filter((i) => samples[i - 1]![0] < 0 && samples[i]![0] >= 0)
  const [first = 0, final = last] = [marks[0], marks.at(-1)]
  // The arm of a parabola, twice as steep, hides nothing but beside other turns, as those of |x² − 4|.
  const steepness = turns.length > 1 ? 1.5 : 2.1
  /** Whether the curve leaves the view much more steeply than it went there. */
  const runsOff = (edge: number, from: number, to: number) =>
    Math.abs(rise(edge)) * (to - from) > steepness * Math.abs(samples[to]![1] - samples[from]![1])
  // Of ln(x)/x, which begins inside, hardly anything would be left when its maximum is near the edge.
  const cuts = [
    runsOff(1, 0, first) && !(beginsInside && first > 0.7 * last),
    runsOff(last, final, last) && !(endsInside && final < 0.3 * last),
  ]
  for (const [from, to] of [
    [first, final],
    [first, last],
    [0, final],
  ] as const) {
    if ((from && !cuts[0]) || (to < last && !cuts[1]) || to - from < last / 50) continue
    const [low, high] = finiteRange(samples.slice(from, to + 1).map(([, y]) => y))
    const size = high - low
    // What is smaller still are the errors of rounding.
    if (size < 0.05 * height && size > 1e-12 * Math.max(high, -low)) return [low - 4 * size, high + 4 * size]
  }
  return [-Infinity, Infinity]
}
