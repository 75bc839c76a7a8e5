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
  const [maxDepth, budget] = fast ? [6, 8000] : [9, 40_000]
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

  let a = at(t0)
  let pause = 0
  add(a)
  for (let step = 1; step <= steps; step++) {
    // Each step has its share of what is left: a wild stretch must not leave the rest of the curve coarse.
    const allowed = evaluations + Math.max(4, (6 * (budget - evaluations)) / (steps - step + 6))
    const ahead = [at(step === steps ? t1 : t0 + ((t1 - t0) * step) / steps)]
    for (let b = ahead.at(-1); b; b = ahead.at(-1)) {
      const middle = at(a.t + SPLIT * (b.t - a.t), b.depth + 1)
      const isDone = isSettled(a, middle, b)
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
  return lines
}

/** Whether three values in a row lie further beyond one bound than they differ. */
function staysOutside(a: number, m: number, b: number, lo: number, hi: number): boolean {
  const least = Math.min(a, m, b)
  const most = Math.max(a, m, b)
  return Math.max(least - hi, lo - most) > most - least
}
