import { HUGE, type Limit, Probe, plainestIn } from './probe.ts'
import { firstPlaces, type Sample, survey } from './survey.ts'

/** Where a function vanishes or breaks on a closed interval. Each list is in order and holds no point twice. */
export interface Landmarks {
  /** Crossing or touching, also at an edge of the domain; never a point without a value, nor one of `zeroSpans`. */
  roots: number[]
  /** Where it is unbounded, on one side at least: 1/x and ln x at 0. */
  poles: number[]
  jumps: number[]
  /** Single points without a value where both sides agree. Only those at round numbers and at roots can be seen. */
  holes: number[]
  /** Where a stretch without values begins or ends. An edge may be a root or a pole too. */
  edges: number[]
  /** Stretches on which it is zero. Whether an end belongs to its stretch, the function's value there says. */
  zeroSpans: [number, number][]
  /** It is zero wherever it has a value: an identity. */
  zeroThroughout: boolean
  /** False when there may be more: the function is too wild for the work allowed, or too faint for doubles. */
  complete: boolean
}

export interface LandmarkOptions {
  /** The other side of an equation f = g. Zero is then judged against both sides, and both must have a value. */
  minus?: (x: number) => number
  /** How many samples to start from. */
  samples?: number
  /** When these are spent, what was found from the left is given as not `complete`. */
  maxEvaluations?: number
}

/** Roots, poles, jumps and edges of the domain between a and b. Zero is judged against the rounding at that very place. */
export function findLandmarks(
  f: (x: number) => number,
  a: number,
  b: number,
  { minus, samples = 2000, maxEvaluations = 400_000 }: LandmarkOptions = {},
): Landmarks {
  const [lo, hi] = [Math.min(a, b), Math.max(a, b)]
  const found: Landmarks = {
    ...{ roots: [], poles: [], jumps: [], holes: [], edges: [], zeroSpans: [] },
    zeroThroughout: false,
    complete: false,
  }
  if (!(lo < hi && Number.isFinite(hi - lo))) return found
  const places = firstPlaces(lo, hi, samples)
  const probe = new Probe(f, minus, places)
  const surveyed = survey(probe, places, maxEvaluations * 0.7)
  found.complete = surveyed.at(-1)!.x === hi
  const search = { probe, found, lo, hi, faint: Math.max(1e-290, 1e-14 * probe.typical) }
  findZeros(search, untieKnots(search, surveyed))
  mergeBlurredPoles(search, surveyed)
  const roots = [...new Set(found.roots)]
    .filter((x) => !found.zeroSpans.some(([from, to]) => x >= from && x <= to))
    .sort((one, other) => one - other)
  return { ...found, roots: mergeBlurredRoots(probe, roots) }
}

interface Search {
  probe: Probe
  found: Landmarks
  lo: number
  hi: number
  /** A step smaller than this may be the last digit of terms that cancelled, as in 1 − tanh x far out. */
  faint: number
}

/** A sample, or a break: a point without a value, across which a change of sign means nothing. */
type Point = Sample & { isBreak?: boolean; isFaint?: boolean }

/** A denominator that cancels, as 1 + cos x, is zero here and there over half the digits: all that is one pole. */
function mergeBlurredPoles({ probe, found }: Search, samples: Sample[]): void {
  samples.forEach(({ x, y }, k) => {
    const size = Math.abs(y)
    const isTop = size > Math.abs(samples[k - 1]?.y ?? 0) && size >= Math.abs(samples[k + 1]?.y ?? 0)
    const isNew = () => !found.poles.some((pole) => Math.abs(x - pole) <= 1e-6 * Math.abs(x))
    if (isTop && size > 1e8 * probe.typical && towers(probe, x) && isNew() && probe.isNoise(size / 1e4, x)) {
      found.poles.push(x)
    }
  })
  found.poles.sort((one, other) => one - other)
  for (let k = 0; k < found.poles.length; k++) {
    const pole = found.poles[k]!
    const isNear = (x: number) => Math.abs(x - pole) <= 1e-6 * Math.abs(pole)
    const blur = [found.poles, found.jumps, found.holes, found.edges].flatMap((list) => list.filter(isNear))
    const isEdge = [1 - 1e-6, 1 + 1e-6].some((factor) => Number.isNaN(probe.at(pole * factor)))
    if (isEdge || blur.length === 1) continue
    for (const name of ['roots', 'poles', 'jumps', 'holes', 'edges'] as const) {
      found[name] = found[name].filter((x) => !isNear(x))
    }
    blur.sort((one, other) => one - other)
    found.poles.splice(k, 0, plainestIn(blur[0]!, blur.at(-1)!))
  }
}

/** Whether the function is far larger at x than a step away, where it is more than rounding. */
function towers(probe: Probe, x: number): boolean {
  return [x - probe.cell, x + probe.cell].every((near) => {
    const size = Math.abs(probe.at(near))
    return Math.abs(probe.at(x)) > 1e4 * size && !probe.isNoise(size / 16, near)
  })
}

/** Roots with nothing but rounding between them are one. */
function mergeBlurredRoots(probe: Probe, roots: number[]): number[] {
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

/** Notes what happens at each knot, and puts one point in the place of the samples that crowd around it. */
function untieKnots(search: Search, samples: Sample[]): Point[] {
  const { probe } = search
  const points: Point[] = []
  for (let k = 0; k < samples.length; ) {
    const first = samples[k]!
    if (!first.knot) {
      points.push(samples[k++]!)
      continue
    }
    const reach = 64 * probe.finest(first.x)
    const crowd: Sample[] = []
    while (points.length && first.x - points.at(-1)!.x <= reach) crowd.unshift(points.pop()!)
    for (let last = first; k < samples.length && samples[k]!.x - last.x <= reach; k++) {
      crowd.push(samples[k]!)
      if (samples[k]!.knot) last = samples[k]!
    }
    const distance = crowd.reduce((most, { knot = 0 }) => Math.max(most, knot), 0)
    if (crowd.length > 400) search.found.complete = false
    const x = Math.min(search.hi, Math.max(search.lo, centreOf(probe, crowd)))
    points.push(crowd.length > 400 ? { x, y: Number.NaN, isBreak: true } : judgeKnot(search, x, distance))
  }
  return points
}

/** The very point of a knot: one without a value, the last with one, or else where the function bends most. */
function centreOf(probe: Probe, crowd: Sample[]): number {
  const missing = crowd.find(({ y }) => Number.isNaN(y))
  if (missing?.knot) return missing.x
  const knots = crowd.filter(({ knot }) => knot)
  const margin = probe.finest(knots[0]!.x)
  let [lo, hi] = [knots[0]!.x - 2 * margin, knots.at(-1)!.x + margin]
  if (lo <= 0 && hi >= 0) return 0
  const plain = plainestIn(lo, hi, Number.NaN)
  if (!Number.isNaN(plain)) return plain
  const ends = [knots[0]!, knots.at(-1)!]
  const border = ends.find(({ x }) => [x - margin, x + margin].some((near) => Number.isNaN(probe.at(near))))
  if (border) return border.x
  for (let round = 0; round < 12; round++) {
    const step = (hi - lo) / 8
    const ys = Array.from({ length: 9 }, (_, k) => probe.at(lo + k * step))
    if (ys.some(Number.isNaN)) return lo + ys.findIndex(Number.isNaN) * step
    const bends = ys.slice(2).map((y, k) => Math.abs(y - 2 * ys[k + 1]! + ys[k]!))
    const centre = lo + (bends.indexOf(Math.max(...bends)) + 1) * step
    ;[lo, hi] = [centre - 1.5 * step, centre + 1.5 * step]
  }
  return lo + (hi - lo) / 2
}

function judgeKnot({ probe, found, faint }: Search, x: number, distance: number): Point {
  const y = probe.at(x)
  const [left, right] = [probe.limit(x, -distance), probe.limit(x, distance)]
  const sides = [left, right].filter(({ value }) => !Number.isNaN(value))
  const gap = Math.abs(left.value - right.value)
  const vanishes = ({ value, doubt }: Limit) => Math.abs(value) <= doubt
  const broken = { x, y: Number.NaN, isBreak: true }
  if (sides.length && sides.every(({ value }) => Math.abs(value) > 1e250 && Number.isFinite(value)))
    return { x, y }
  if (sides.length === 1) found.edges.push(x)
  if (sides.some(({ value }) => !Number.isFinite(value)) || gap > HUGE * 0.99) {
    found.poles.push(x)
    return broken
  }
  if (
    gap > 4 * (left.doubt + right.doubt) + 1e-9 * Math.abs(left.value) &&
    !probe.isNoise(gap, x + distance)
  ) {
    if (gap < faint) {
      found.complete = false
      return { ...broken, isFaint: true }
    }
    found.jumps.push(x)
    if (y === 0) found.roots.push(x)
    return broken
  }
  const isRoot = sides.length > 0 && sides.every(vanishes)
  if (!Number.isNaN(y)) return { x, y: isRoot ? 0 : y, knot: distance }
  if (sides.length === 2) found.holes.push(x)
  return broken
}

function findZeros(search: Search, points: Point[]): void {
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
    const isPlain = !Number.isNaN(plain) && probe.isNoise(16 * Math.abs(probe.at(plain)), plain)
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
  const reach = Math.abs(near) * 4 * Number.EPSILON
  const x = plainestIn(Math.max(lo, near - reach), Math.min(hi, near + reach), near)
  const around = Math.max(probe.terms(x - probe.cell), probe.terms(x + probe.cell))
  if (Number.isNaN(probe.at(x)) || probe.terms(x) > 1e3 * around) found.holes.push(x)
  else if (!towers(probe, x)) found.roots.push(x)
}
