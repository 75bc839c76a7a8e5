/** The roots and the stretches of zeros among samples between which a function is plain. */
import { type Point, towers } from './breaks.ts'
import { type Probe, plainestIn } from './probe.ts'
import type { Search } from './search.ts'
import type { Sample } from './survey.ts'

export function findZeros(search: Search, points: Point[]): void {
  const { probe, found } = search
  // The measure of noise flickers: with less slack, a blurred root would be missed, or fall into several.
  const isZero = (point: Point | undefined) =>
    point !== undefined &&
    !Number.isNaN(point.y) &&
    (point.y === 0 || point.isFaint || probe.isNoise(Math.abs(point.y) / 16, point.x))
  const zeros = new Set<Point>()
  for (let k = 0, done = -1; k < points.length; k++) {
    const [before, after] = [points[k - 1], points[k + 1]]
    let point = points[k]!
    const isLowest = ![before, after].some((other) => other && Math.abs(other.y) < Math.abs(point.y))
    // Beside a touching root, a function is as small as rounding long before it is nothing else.
    if (isLowest && before && after && Math.abs(point.y) < search.faint && !isZero(point)) {
      const bottom = bottomOf(probe, before, point, after)
      if (isZero(bottom)) points[k] = point = bottom
    }
    const isLevel = before?.y === point.y && after?.y === point.y
    if ((point.y === 0 || (isLowest && !isLevel)) && isZero(point)) {
      let [first, last] = [k, k]
      while (first - 1 > done && isZero(points[first - 1])) first--
      while (isZero(points[last + 1])) last++
      // Rounding makes stairs of a slope, too: their steps are no bottom.
      if ([points[first - 1], points[last + 1]].some((end) => end && Math.abs(end.y) <= Math.abs(point.y)))
        continue
      // Changes of sign that were taken for roots on the way here belong to this stretch.
      while (found.roots.at(-1)! >= points[first]!.x && found.roots.at(-1)! <= point.x) found.roots.pop()
      const run = points.slice(first, last + 1)
      judgeZeros(search, run, points[first - 1], points[last + 1])
      for (const zero of run) zeros.add(zero)
      k = done = last
    } else if (after && Math.sign(point.y) * Math.sign(after.y) < 0 && !isZero(after)) {
      noteRoot(search, crossing(probe, point, after))
    }
  }
  found.zeroThroughout =
    found.zeroSpans.length > 0 && zeros.size === points.filter(({ y }) => !Number.isNaN(y)).length
  // The stairs of rounding around a threefold root, as that of cos x·(1 − sen x), hide nothing.
  const isBesideRoot = ({ x }: Point) => found.roots.some((root) => Math.abs(x - root) < probe.cell / 1000)
  if (points.some((point) => point.isFaint && !zeros.has(point) && !isBesideRoot(point)))
    found.complete = false
}

/** Roots with nothing but rounding between them are one, and so are those that only rounding can have parted. */
export function mergeBlurredRoots(probe: Probe, roots: number[]): number[] {
  const groups: number[][] = []
  for (const x of roots) {
    const last = groups.at(-1)?.at(-1) ?? Number.NaN
    const between = last + 0.4 * (x - last)
    const isSame =
      x - last < probe.cell / 10_000 ||
      (x - last < probe.cell && probe.isNoise(Math.abs(probe.at(between)) / 16, between))
    if (isSame) groups.at(-1)!.push(x)
    else groups.push([x])
  }
  return groups.map((group) => (group.length > 1 ? plainestIn(group[0]!, group.at(-1)!) : group[0]!))
}

const UNDERFLOW = 1e-290

/** A run of samples that cannot be told from zero is one root, a stretch of zeros, or a function that fades away. */
function judgeZeros(search: Search, run: Point[], before?: Point, after?: Point): void {
  const { probe, found, lo, hi } = search
  const [from, to] = [before?.isBreak ? before.x : run[0]!.x, after?.isBreak ? after.x : run.at(-1)!.x]
  const touchesBreak = before?.isBreak || after?.isBreak
  const width = to - from
  if (width >= probe.cell / 2) {
    const blur = run.reduce((most, { y }) => Math.max(most, Math.abs(y)), UNDERFLOW)
    const size = (x: number) => Math.abs(probe.at(x))
    // From a stretch of zeros a function rises at once. From a blurred root, or where it fades, it goes on as it came.
    const isGradual = (neighbour: Point | undefined, step: number) => {
      if (!neighbour || Number.isNaN(neighbour.y)) return false
      const [near, far] = [size(neighbour.x + step), size(neighbour.x + 2 * step)]
      return near * (near / far) <= 64 * blur
    }
    if (!isGradual(before, -probe.cell / 4) && !isGradual(after, probe.cell / 4)) {
      found.zeroSpans.push([from, to])
      return
    }
    const returns = (before || size(from - 2 * width) > blur) && (after || size(to + 2 * width) > blur)
    if (!returns || blur === UNDERFLOW || width > (hi - lo) / 10) {
      found.complete = false
      return
    }
  }
  if (touchesBreak) return
  if (run.length === 1 && (run[0]!.knot || !before || !after)) noteRoot(search, from)
  else if (!before || !after) noteRoot(search, before ? to : from)
  else if (Number.isNaN(before.y + after.y)) noteRoot(search, Number.isNaN(before.y) ? from : to)
  else if (run.length === 1 && Math.sign(before.y) !== Math.sign(after.y))
    noteRoot(search, run[0]!.y ? crossing(probe, before, after) : from)
  else {
    const { x, doubt } = centreOf(probe, from, to)
    const plain = plainestIn(Math.max(before.x, x - doubt), Math.min(after.x, x + doubt), Number.NaN)
    const y = probe.at(plain)
    const isPlain = !Number.isNaN(plain) && (Number.isNaN(y) || probe.isNoise(16 * Math.abs(y), plain))
    noteRoot(search, isPlain ? plain : x)
  }
}

/**
 * Where a root lies that is blurred over half its digits or more. The sides of |x − r|ⁿ, compared well outside of the blur,
 * tell it; at two distances, since the function is only nearly such a power.
 */
function centreOf(probe: Probe, from: number, to: number): { x: number; doubt: number } {
  const middle = from + (to - from) / 2
  const step = Math.max(4 * (to - from), Math.abs(middle) * 1e-6)
  const [left, right, farLeft, farRight] = [-1, 1, -2, 2].map((k) => Math.abs(probe.at(middle + k * step)))
  const order = Math.log2((farLeft! + farRight!) / (left! + right!))
  const shift = (one: number, other: number) => {
    const ratio = (one / other) ** (1 / order)
    return (step * (ratio - 1)) / (ratio + 1)
  }
  const [near, far] = [shift(left!, right!), 2 * shift(farLeft!, farRight!)]
  const x = middle + (4 * near - far) / 3
  if (!(x >= from && x <= to)) return { x: middle, doubt: to - from }
  const rounding = Math.abs(x) * 1e-8 + probe.cell * 1e-7
  return { x, doubt: Math.max(Math.abs(near - far), (to - from) / 8 ** (order - 1), rounding) }
}

/** The lowest point of the parabola through three samples, where the function is nearer to zero there. */
function bottomOf(probe: Probe, before: Sample, lowest: Sample, after: Sample): Sample {
  const [left, right] = [before, after].map(({ x, y }) => (y - lowest.y) / (x - lowest.x))
  const bend = (right! - left!) / (after.x - before.x)
  const x = lowest.x - (left! + bend * (lowest.x - before.x)) / (2 * bend)
  const y = x > before.x && x < after.x ? probe.at(x) : Number.NaN
  return Math.abs(y) < Math.abs(lowest.y) ? { x, y } : lowest
}

/** The root between two samples of opposite signs, by false position with the Illinois rule. */
function crossing(probe: Probe, p: Sample, q: Sample): number {
  let [a, ya, b, yb] = [p.x, p.y, q.x, q.y]
  for (let round = 0; round < 60 && yb !== 0; round++) {
    const x = b - (b - a) * (yb / (yb - ya))
    if (x === a || x === b) return x
    const y = probe.at(x)
    if (Number.isNaN(y)) return x
    if (Math.sign(y) === Math.sign(yb)) ya /= 2
    else [a, ya] = [b, yb]
    ;[b, yb] = [x, y]
  }
  return b
}

/** Where the sides of an equation have no value, or a pole in common, their difference may vanish: that is a hole. */
function noteRoot({ probe, found, lo, hi }: Search, near: number): void {
  const blur = Math.abs(near) * 1e-7
  const plain = plainestIn(near - blur, near + blur, near)
  const between = near + 0.4 * (plain - near)
  if (Number.isNaN(probe.at(plain)) && probe.isNoise(Math.abs(probe.at(between)) / 16, between)) {
    found.holes.push(plain)
    return
  }
  const reach = Math.abs(near) * 4 * Number.EPSILON
  const x = plainestIn(Math.max(lo, near - reach), Math.min(hi, near + reach), near)
  const around = Math.max(probe.terms(x - probe.cell), probe.terms(x + probe.cell))
  if (Number.isNaN(probe.at(x)) || probe.terms(x) > 1e3 * around) found.holes.push(x)
  else if (!towers(probe, x)) found.roots.push(x)
}
