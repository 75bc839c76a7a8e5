import type { Viewport } from '../../../kit/plot/viewport.ts'
import type { Polyline, Work } from './polylines.ts'

type Coordinate = (t: number) => number

/** y = f(x) across the view, or between two abscissas; broken at poles and jumps and where f has no value. */
export function sampleCurve(f: Coordinate, vp: Viewport, fast: boolean, from = vp.xmin, to = vp.xmax) {
  const steps = Math.max(8, Math.ceil(((to - from) * vp.sx) / (fast ? 4 : 2)))
  return samplePath((x) => x, f, from, to, steps, vp, fast)
}

/** (x(t), y(t)) for t from `t0` to `t1`; nothing when that is no finite, rising range. */
export function sampleParametric(
  x: Coordinate,
  y: Coordinate,
  t0: number,
  t1: number,
  vp: Viewport,
  fast: boolean,
) {
  // A prime number of steps does not fall in with the curve's own period.
  return samplePath(x, y, t0, t1, fast ? 211 : 503, vp, fast)
}

/** The least multiple of π, up to 24π, after which a polar curve runs over itself. */
export function detectPolarPeriod(r: Coordinate): number | null {
  const angles = Array.from({ length: 24 }, (_, k) => 0.37 + 0.613 * k)
  const radii = angles.map((angle) => r(angle))
  if (!radii.some(Number.isFinite)) return null
  for (let m = 1; m <= 24; m++) {
    const repeats = radii.every((radius, k) => {
      const later = r(angles[k]! + m * Math.PI) * (m % 2 ? -1 : 1)
      return Number.isFinite(radius)
        ? Math.abs(later - radius) <= 1e-7 * Math.abs(radius) + 1e-14
        : !Number.isFinite(later)
    })
    if (repeats) return m * Math.PI
  }
  return null
}

interface Sample {
  t: number
  x: number
  y: number
  isReal: boolean
  /** How often its step was halved to reach it. */
  depth: number
}

/** In pixels: how far a chord may lie from the curve, how long it may be, and the least step that is a jump. */
const TOLERANCE = 0.3
const LONGEST_CHORD = 40
const JUMP = 1.5

/** Not quite the middle, where sign x would lie on its chord. */
const SPLIT = 0.49

/** Halves each step until its chord lies on the curve. What is left at the limit is looked at for jumps and edges. */
function* samplePath(
  fx: Coordinate,
  fy: Coordinate,
  t0: number,
  t1: number,
  steps: number,
  vp: Viewport,
  fast: boolean,
): Work<Polyline[]> {
  const lines: Polyline[] = []
  if (!(t1 > t0 && Number.isFinite(t1 - t0))) return lines
  const [maxDepth, budget] = fast ? [6, Math.max(8000, 60 * steps)] : [9, Math.max(40_000, 100 * steps)]
  let line: Polyline | null = null
  let evaluations = 0

  const at = (t: number, depth = 0): Sample => {
    evaluations++
    const x = fx(t)
    const y = fy(t)
    return { t, x, y, isReal: Number.isFinite(x) && Number.isFinite(y), depth }
  }
  const add = ({ x, y, isReal }: Sample) => {
    if (!isReal) line = null
    else if (line) line.push(x, y)
    else {
      line = [x, y]
      lines.push(line)
    }
  }
  const { sx, sy } = vp
  const pixels = (dx: number, dy: number) => Math.sqrt((dx * sx) ** 2 + (dy * sy) ** 2)
  const apart = (a: Sample, b: Sample) => pixels(a.x - b.x, a.y - b.y)
  const { xmin, xmax, ymin, ymax } = vp
  const [left, right, bottom, top] = [xmin - 20 / sx, xmax + 20 / sx, ymin - 20 / sy, ymax + 20 / sy]
  const isSeen = ({ x, y }: Sample) => x >= left && x <= right && y >= bottom && y <= top

  /** The two sides of a jump or pole; halving a step halves its rise on a slope, and leaves that of a jump. */
  function findJump(a: Sample, b: Sample): [Sample, Sample] | null {
    for (let round = 0; round < 60 && apart(a, b) > JUMP; round++) {
      const middle = at((a.t + b.t) / 2)
      if (middle.t === a.t || middle.t === b.t) break
      if (!middle.isReal) return [findEdge(a, middle), findEdge(b, middle)]
      if (apart(a, middle) > apart(middle, b)) b = middle
      else a = middle
    }
    return apart(a, b) > JUMP ? [a, b] : null
  }

  /** Goes no nearer than can be seen: beside the hole of (1 − cos x)/x² there is only rounding noise. */
  function findEdge(inside: Sample, { t: outside }: Sample): Sample {
    for (let round = 0; round < 200; round++) {
      const middle = at((inside.t + outside) / 2)
      if (middle.t === inside.t || middle.t === outside) break
      if (!middle.isReal) outside = middle.t
      else if (apart(inside, middle) < 0.01 || !isSeen(middle)) return middle
      else inside = middle
    }
    return inside
  }

  function finishStep(a: Sample, b: Sample) {
    if (a.isReal !== b.isReal) add(a.isReal ? findEdge(a, b) : findEdge(b, a))
    const jump = a.isReal && b.isReal && findJump(a, b)
    if (!jump) return
    add(jump[0])
    line = null
    add(jump[1])
  }

  function isSettled(a: Sample, m: Sample, b: Sample): boolean {
    if (!a.isReal || !m.isReal || !b.isReal) return !a.isReal && !m.isReal && !b.isReal
    if (staysOutside(a.y, m.y, b.y, bottom, top) || staysOutside(a.x, m.x, b.x, left, right)) return true
    return (
      pixels(m.x - a.x - SPLIT * (b.x - a.x), m.y - a.y - SPLIT * (b.y - a.y)) < TOLERANCE &&
      apart(a, b) < LONGEST_CHORD
    )
  }

  /** So many places between two samples, at uneven distances: even ones could fall in with the curve's own period. */
  const between = (a: Sample, b: Sample, count: number) =>
    Array.from({ length: count }, (_, k) =>
      at(a.t + ((b.t - a.t) * (k + ((evaluations * 0.618034) % 1))) / count),
    )

  let a = at(t0)
  let pause = 0
  add(a)
  for (let step = 1; step <= steps; step++) {
    // Each step has its share of what is left: a wild stretch must not leave the rest of the curve coarse.
    const allowed = evaluations + Math.max(4, (6 * (budget - evaluations)) / (steps - step + 6))
    const end = at(step === steps ? t1 : t0 + ((t1 - t0) * step) / steps)
    const probes = between(a, end, 8)
    const turns = Math.max(turnsOf(probes, 'y', JUMP / sy), turnsOf(probes, 'x', JUMP / sx))
    // Faster than the pixels: the stretch is as dark as the band that it fills.
    if (turns > 2) {
      between(a, end, 40).forEach(add)
      add(end)
      a = end
      yield
      continue
    }
    const ahead = [end]
    for (let b = ahead.at(-1); b; b = ahead.at(-1)) {
      const middle = at(a.t + SPLIT * (b.t - a.t), b.depth + 1)
      const isDone = isSettled(a, middle, b) && !(turns && b === end && !b.depth)
      if (!isDone && b.depth < maxDepth && evaluations < allowed) {
        b.depth++
        ahead.push(middle)
        continue
      }
      if (!isDone) finishStep(a, b)
      add(b)
      a = ahead.pop()!
      if (evaluations < pause) continue
      pause = evaluations + 48
      yield
    }
  }
  return lines.map((line) => (line.length > 8 * vp.width ? thinned(line, 1 / sx) : line))
}

/** Of the points that follow each other within one column, the first, the lowest and the highest: the rest is only ink. */
function thinned(line: Polyline, column: number): Polyline {
  const kept: Polyline = []
  for (let k = 0; k < line.length; ) {
    let [first, lowest, highest] = [k, k, k]
    for (; k < line.length && Math.abs(line[k]! - line[first]!) < column; k += 2) {
      if (line[k + 1]! < line[lowest + 1]!) lowest = k
      if (line[k + 1]! > line[highest + 1]!) highest = k
    }
    for (const at of new Set([first, Math.min(lowest, highest), Math.max(lowest, highest)]))
      kept.push(line[at]!, line[at + 1]!)
  }
  return kept
}

/** How often a coordinate changes its direction, by steps of more than `least`. */
function turnsOf(samples: readonly Sample[], coordinate: 'x' | 'y', least: number): number {
  let [turns, direction, last] = [0, 0, Number.NaN]
  for (const { [coordinate]: value, isReal } of samples) {
    if (!isReal || Math.abs(value - last) < least) continue
    const next = Math.sign(value - last) || 0
    if (next && next === -direction) turns++
    direction = next || direction
    last = value
  }
  return turns
}

/** Whether three values in a row lie further beyond one bound than they differ. */
function staysOutside(a: number, m: number, b: number, lo: number, hi: number): boolean {
  const least = Math.min(a, m, b)
  const most = Math.max(a, m, b)
  return Math.max(least - hi, lo - most) > most - least
}
