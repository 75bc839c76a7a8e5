import { type Interval, spaced, type Vec3 } from './box.ts'

type Path = (t: number) => Vec3

/** The curve as lines of two points or more. It is broken where it has no value, and where it jumps further than `limit`. */
export function sampleCurve(path: Path, range: Interval, count: number, limit = Infinity): Vec3[][] {
  const pieces: Vec3[][] = [[]]
  let before = range[0]
  for (const t of spaced(range, count)) {
    const point = path(t)
    const isDefined = point.every(Number.isFinite)
    const last = pieces.at(-1)!.at(-1)
    if (last && (!isDefined || (distance(last, point) > limit && jumps(path, before, t, limit))))
      pieces.push([])
    if (isDefined) pieces.at(-1)!.push(point)
    before = t
  }
  return pieces.filter((piece) => piece.length > 1)
}

const distance = (a: Vec3, b: Vec3) => Math.hypot(a[0] - b[0], a[1] - b[1], a[2] - b[2])

/** A curve that is merely fast closes the gap when the step is halved again and again. */
function jumps(path: Path, from: number, to: number, limit: number): boolean {
  for (let round = 0; round < 12; round++) {
    const middle = (from + to) / 2
    if (distance(path(from), path(middle)) > distance(path(middle), path(to))) to = middle
    else from = middle
  }
  return !(distance(path(from), path(to)) < limit / 2)
}
