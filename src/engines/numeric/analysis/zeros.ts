/** The roots and the stretches of zeros among samples between which a function is plain. */
import { type Point, towers } from './breaks.ts'
import { type Probe, plainestIn } from './probe.ts'
import type { Search } from './search.ts'
import type { Sample } from './survey.ts'

export function findZeros(search: Search, points: Point[]): void {
  const { probe, found } = search
  const isZero = (point: Point | undefined, slack = 1) =>
    point !== undefined &&
    !Number.isNaN(point.y) &&
    (point.y === 0 || probe.isNoise(Math.abs(point.y) / slack, point.x))
  let zeros = 0
  for (let k = 0, done = -1; k < points.length; k++) {
    const [before, point, after] = [points[k - 1], points[k]!, points[k + 1]]
    const isLowest = ![before, after].some((other) => other && Math.abs(other.y) < Math.abs(point.y))
    const isLevel = before?.y === point.y && after?.y === point.y
    if ((point.y === 0 || (isLowest && !isLevel)) && isZero(point)) {
      // The measure of noise flickers: with less slack, one blurred root would fall into several.
      let [first, last] = [k, k]
      while (first - 1 > done && isZero(points[first - 1], 16)) first--
      while (isZero(points[last + 1], 16)) last++
      // Changes of sign that were taken for roots on the way here belong to this stretch.
      while (found.roots.at(-1)! >= points[first]!.x && found.roots.at(-1)! <= point.x) found.roots.pop()
      judgeZeros(search, points.slice(first, last + 1), points[first - 1], points[last + 1])
      zeros += last - first + 1
      k = done = last
    } else if (after && Math.sign(point.y) * Math.sign(after.y) < 0 && !isZero(after)) {
      noteRoot(search, crossing(probe, point, after))
    }
  }
  found.zeroThroughout =
    found.zeroSpans.length > 0 && zeros === points.filter(({ y }) => !Number.isNaN(y)).length
}

/** Roots with nothing but rounding between them are one. */
export function mergeBlurredRoots(probe: Probe, roots: number[]): number[] {
  const groups: number[][] = []
  for (const x of roots) {
    const last = groups.at(-1)?.at(-1) ?? Number.NaN
    const between = last + 0.4 * (x - last)
    const isSame = x - last < probe.cell && probe.isNoise(Math.abs(probe.at(between)) / 16, between)
    if (isSame) groups.at(-1)!.push(x)
    else groups.push([x])
  }
  return groups.map((group) => (group.length > 1 ? plainestIn(group[0]!, group.at(-1)!) : group[0]!))
}

/** A run of samples that cannot be told from zero is one root, a stretch of zeros, or a function that fades away. */
function judgeZeros(search: Search, run: Point[], before?: Point, after?: Point): void {
  const { probe, found, lo, hi, faint } = search
  const [from, to] = [before?.isBreak ? before.x : run[0]!.x, after?.isBreak ? after.x : run.at(-1)!.x]
  const touchesBreak = before?.isBreak || after?.isBreak
  if (to - from >= probe.cell / 2) {
    const fades = ([neighbour, side]: readonly [Point | undefined, number]) => {
      if (!neighbour || Number.isNaN(neighbour.y)) return neighbour?.isFaint
      const x = neighbour.x + (side * probe.cell) / 2
      const size = Math.abs(probe.at(x))
      return (
        size < 1e-290 || probe.isNoise(size / 100, x) || (size < faint && size < 1e3 * Math.abs(neighbour.y))
      )
    }
    if (!fades([before, -1]) && !fades([after, 1])) {
      found.zeroSpans.push([from, to])
      return
    }
    if (!before || !after || to - from > (hi - lo) / 10) {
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
    const plain = plainestIn(before.x, after.x, Number.NaN)
    const y = probe.at(plain)
    const isPlain = !Number.isNaN(plain) && (Number.isNaN(y) || probe.isNoise(16 * Math.abs(y), plain))
    noteRoot(search, isPlain ? plain : bottomOf(probe, from, to, Math.sign(before.y) === Math.sign(after.y)))
  }
}

/** A touching root is blurred over half the digits; the vertex of a parabola through points well outside is not. */
function bottomOf(probe: Probe, from: number, to: number, touches: boolean): number {
  const x = from + (to - from) / 2
  const step = Math.max(8 * (to - from), Math.abs(x) * 1e-6)
  const [left, middle, right] = [probe.at(x - step), probe.at(x), probe.at(x + step)]
  const shift = (step * (left - right)) / (2 * (left - 2 * middle + right))
  return touches && step < probe.cell && Math.abs(shift) < step / 4 ? x + shift : x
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
