import { findLandmarks } from '../../../engines/numeric/analysis/landmarks.ts'

type Coordinate = (t: number) => number
type Place = readonly [t: number, x: number, y: number]

/**
 * The length of (x(t), y(t)) from `a` to `b`, by ever shorter chords: that needs no derivative, so corners and upright
 * tangents do no harm. A jump adds nothing. NaN over a pole, outside the domain, or when the chords do not settle.
 */
export function arcLength(x: Coordinate, y: Coordinate, a: number, b: number): number {
  if (!(a < b)) return a === b ? 0 : Number.NaN
  if ([x, y].some((f) => findLandmarks(f, a, b).poles.length)) return Number.NaN
  let left = 200_000
  const at = (t: number): Place => {
    left--
    const place = [t, x(t), y(t)] as const
    if (!Number.isNaN(place[1] + place[2])) return place
    // A single missing point is stepped over.
    const near = t + (t < b ? 1e-12 : -1e-12) * (b - a)
    return [t, x(near), y(near)]
  }
  const chord = (p: Place, q: Place) => Math.hypot(q[1] - p[1], q[2] - p[2])
  const places = Array.from({ length: STEPS + 1 }, (_, k) => at(k === STEPS ? b : a + ((b - a) * k) / STEPS))
  const sum = (length: typeof chord) =>
    places.slice(1).reduce((total, q, k) => total + length(places[k]!, q), 0)
  const rough = sum(chord)

  function length(p: Place, q: Place, depth = 0): number {
    const middle = at((p[0] + q[0]) / 2)
    const [first, second] = [chord(p, middle), chord(middle, q)]
    const halves = first + second
    if (left < 0 || Number.isNaN(halves)) return Number.NaN
    if (depth === 42) return halves > 1e-4 * rough ? 0 : halves
    const gain = halves - chord(p, q)
    const isEven = Math.abs(first - second) < 0.5 * halves
    if (halves <= 1e-9 * rough || (isEven && gain <= 1e-5 * halves)) return halves + gain / 3
    return length(p, middle, depth + 1) + length(middle, q, depth + 1)
  }
  return sum(length)
}

const STEPS = 997
