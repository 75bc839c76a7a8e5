import { plainestIn } from '../../../engines/numeric/analysis/probe.ts'
import type { EndpointDot } from './branches.ts'

/** Where g is least between a and b, by golden sections; it must fall and then rise there. */
export function findMinimum(g: (x: number) => number, a: number, b: number, rounds: number): number {
  let [left, right] = [b - GOLDEN * (b - a), a + GOLDEN * (b - a)]
  let [atLeft, atRight] = [g(left), g(right)]
  for (let round = 0; round < rounds; round++) {
    if (atLeft < atRight) {
      b = right
      right = left
      atRight = atLeft
      left = b - GOLDEN * (b - a)
      atLeft = g(left)
    } else {
      a = left
      left = right
      atLeft = atRight
      right = a + GOLDEN * (b - a)
      atRight = g(right)
    }
  }
  return atLeft < atRight ? left : right
}

export interface Extremum {
  x: number
  y: number
  type: 'max' | 'min'
}

/** The local extrema strictly between a and b, corners too. Poles and rounding noise are none, and jumps are left to `extremeEnds`. */
export function findExtrema(f: (x: number) => number, a: number, b: number, steps = 2000): Extremum[] {
  const step = (b - a) / steps
  const ys = Array.from({ length: steps + 1 }, (_, k) => f(a + k * step))
  const found: Extremum[] = []
  for (let k = 1; k < steps; k++) {
    const sign = Math.sign(ys[k - 1]! - ys[k]!)
    if (!sign || !(sign * (ys[k + 1]! - ys[k]!) >= 0)) continue
    const g = (x: number) => sign * f(x)
    const x = findMinimum(g, a + (k - 1) * step, a + (k + 1) * step, 80)
    const least = g(x)
    // Around 0, x⁸ + 5 is 5 to the last digit over many steps.
    const isLevel = (y?: number) => Math.abs(sign * y! - least) < 1e-14 * Math.abs(least)
    let [first, last] = [k, k]
    while (isLevel(ys[first - 1])) first--
    while (isLevel(ys[last + 1])) last++
    k = last
    const floor = { middle: a + ((first + last) / 2) * step, half: ((last - first) / 2) * step }
    const reach = 4 * (floor.half + step)
    const ends = [-1, 1].map((side) => endOfFloor(g, x, x + side * reach))
    const risesFrom = (side: number) => {
      // The domain may end sooner: seen from afar, x·ln x begins right beside its minimum.
      let away = reach
      while (Number.isNaN(g(x + side * away)) && away > step / 100) away /= 2
      const far = g(x + side * away) - least
      // What moves as much close by, or where the floor ends, is a pole, a jump or rounding.
      const nearby = [...ends, ...NEARBY.map((steps) => x + side * steps * step)]
      return far > 1e-14 * Math.abs(least) && nearby.every((place) => Math.abs(g(place) - least) < 0.1 * far)
    }
    // A function that is truly level, as max(1, x²), leaves its floor faster than any power that rounding has levelled.
    const leavesFloor = (side: number) => {
      const [near, far] = [2, 4].map((halves) => g(floor.middle + side * halves * floor.half) - least)
      return floor.half > 0 && near! * (near! / far!) > 1e-12 * Math.abs(least)
    }
    const isNew = !(x - (found.at(-1)?.x ?? Number.NaN) < step / 100)
    if (!isNew || ![-1, 1].every((side) => risesFrom(side) && !leavesFloor(side))) continue
    const middle = (ends[0]! + ends[1]!) / 2
    const place = plainestIn(middle - 1e-9 * step, middle + 1e-9 * step, middle)
    found.push({ x: place, y: f(place), type: sign > 0 ? 'min' : 'max' })
  }
  return found
}

/** The extrema among the ends of a function's pieces, where it jumps or has no values beyond. `near` is a little way along x. */
export function extremeEnds(
  f: (x: number) => number,
  ends: readonly EndpointDot[],
  near: number,
): Extremum[] {
  return ends.flatMap(({ x, y, open }) => {
    const rises = [-4, -1, -0.1, 0.1, 1, 4]
      .map((steps) => f(x + steps * near) - y)
      .filter((rise) => !Number.isNaN(rise))
      .map((rise) => (Math.abs(rise) > 1e-13 * Math.abs(y) ? Math.sign(rise) : 0))
    const [way] = rises
    return !open && way && rises.every((each) => each === way)
      ? [{ x, y, type: way > 0 ? 'min' : 'max' }]
      : []
  })
}

/**
 * Where g begins to rise on the way from its minimum at x to a place outside. Rounding makes the bottom of (x − 1)⁴ + 5
 * level over a stretch, and a search ends anywhere on it.
 */
function endOfFloor(g: (x: number) => number, x: number, outside: number): number {
  const level = g(x) + 1e-14 * Math.abs(g(x))
  let inside = x
  for (let round = 0; round < 64; round++) {
    const middle = (inside + outside) / 2
    if (g(middle) <= level) inside = middle
    else outside = middle
  }
  return outside
}

const NEARBY = [1, 2, 3, 5, 6, 7, 9, 10].map((part) => part * 1e-7)
const GOLDEN = (Math.sqrt(5) - 1) / 2
