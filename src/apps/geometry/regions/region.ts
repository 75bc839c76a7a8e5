/** The region between two functions of u over [a, b]; w is the other coordinate. Neither need lie above the other. */
import { findLandmarks } from '../../../engines/numeric/analysis/landmarks.ts'
import { continuedFractionApprox } from '../../../engines/numeric/closed-form.ts'
import { writeNumber } from '../../../engines/text/write-number.ts'
import { demand } from '../measures.ts'

export type Fn = (u: number) => number
export type Interval = readonly [from: number, to: number]

export interface Region {
  F: Fn
  G: Fn
  a: number
  b: number
  /** Where the curves meet, part or jump, strictly between a and b. */
  cuts: number[]
}

/** A bounded region, ready to be cut at any level w. */
export interface RegionSample extends Region {
  /** From a to b, the places between which each curve only rises or only falls. */
  turns: Record<Curve, number[]>
  /** In order, the levels at which the cross-sections may change their form. */
  levels: number[]
  wmin: number
  wmax: number
}

export type Curve = 'F' | 'G'

/** One interval of a cross-section, and the boundaries on which its ends lie. */
export interface SlicePart {
  p: number
  q: number
  left: Curve | 'a' | 'b'
  right: Curve | 'a' | 'b'
}

export const spread = (a: number, b: number, steps: number) =>
  Array.from({ length: steps + 1 }, (_, j) => (j === steps ? b : a + ((b - a) * j) / steps))

export const ascending = (values: readonly number[]) => [...new Set(values)].sort((one, other) => one - other)

export const undefinedAt = (u: number) =>
  new Error(`La función no está definida en ${writeNumber(u, 4).text} (dentro de [a, b]).`)

/** A region that may still be unbounded, or have stretches without values: its integrals will tell. */
export function regionBetween(f: Fn, g: Fn, a: number, b: number): Region {
  demand(b > a && Number.isFinite(b - a), 'El intervalo [a, b] no es válido (a < b).')
  const [F, G] = [mended(f, a, b), mended(g, a, b)]
  return { F, G, a, b, cuts: meetings(F, G, a, b) }
}

/** Where two functions meet, begin or cease to coincide, or break, strictly between a and b. */
export function meetings(F: Fn, G: Fn, a: number, b: number): number[] {
  const { roots, zeroSpans, jumps, poles } = findLandmarks(F, a, b, { minus: G, samples: 600 })
  return innerCuts([...roots, ...zeroSpans.flat(), ...jumps, ...poles], a, b)
}

/** Where a region begins and ends: as written, or else where its curves meet, next to what is written or first and last near 0. */
export function endsOf(F: Fn, G: Fn, a?: number, b?: number): Interval {
  if (a !== undefined && b !== undefined) return [a, b]
  const [first, last] = [a ?? Math.min(b ?? 0, 0) - REACH, b ?? Math.max(a ?? 0, 0) + REACH]
  const { roots } = findLandmarks(F, first, last, { minus: G })
  const others = roots.filter((root) => !(Math.abs(root - (a ?? b)!) < 1e-9 * REACH))
  const [from, to] = [a ?? others.at(b === undefined ? 0 : -1), b ?? others.at(a === undefined ? -1 : 0)]
  demand(
    from !== undefined && to !== undefined && from !== to,
    'No se ve entre qué cortes está la región: escribe dónde empieza y dónde acaba.',
  )
  return [from, to]
}

/** How far beyond what is written, and beyond 0, curves are searched for the places where they meet. */
const REACH = 10

/** Adds to `roots` the ends at which the curves meet: rounding can put one just outside their domain, where no search sees it. */
export function withMeetingEnds({ F, G, a, b }: Region, roots: readonly number[]): number[] {
  const isNew = (end: number) => roots.every((root) => Math.abs(root - end) > 1e-9 * (b - a))
  const meet = (end: number) => F(end) === G(end) && F(inside(end)) !== G(inside(end))
  const inside = (end: number) => end + ((a + b) / 2 - end) * 1e-6
  return ascending([...roots, ...[a, b].filter((end) => isNew(end) && meet(end))])
}

/** The places strictly between a and b, in order; those that only rounding tells apart count once. */
export function innerCuts(places: readonly number[], a: number, b: number): number[] {
  const slack = 1e-9 * (b - a)
  return ascending(places).filter((u, i, all) => u > Math.max(a, all[i - 1] ?? a) + slack && u < b - slack)
}

/** Throws unless both functions are finite all over [a, b]. */
export function sampleRegion(f: Fn, g: Fn, a: number, b: number): RegionSample {
  const region = regionBetween(f, g, a, b)
  const { F, G, cuts } = region
  const places = spread(a, b, 1200)
  const gap = places.find((u) => !Number.isFinite(F(u) + G(u)))
  if (gap !== undefined) throw undefinedAt(gap)
  for (const curve of [f, g]) {
    const { poles, edges } = findLandmarks(curve, a, b, { samples: 600 })
    const [fault] = [...poles, ...innerCuts(edges, a, b)]
    if (fault !== undefined) throw undefinedAt(fault)
  }
  const turns = { F: turningPoints(F, places), G: turningPoints(G, places) }
  const heights = ascending([...turns.F.map(F), ...turns.G.map(G), ...cuts.map(F)])
  const [wmin, wmax] = [heights[0]!, heights.at(-1)!]
  return { ...region, turns, levels: [wmin, ...innerCuts(heights, wmin, wmax), wmax], wmin, wmax }
}

/** The cross-section at the level w. Its ends solve F = w or G = w, so that none is too narrow to be seen. */
export function regionSliceAt(region: RegionSample, w: number): SlicePart[] {
  const { F, G, a, b, turns } = region
  const ends: { u: number; on: SlicePart['left'] }[] = [
    { u: a, on: 'a' },
    { u: b, on: 'b' },
  ]
  for (const on of ['F', 'G'] as const) {
    const [curve, places] = [region[on], turns[on]]
    const isAbove = places.map((u) => curve(u) > w)
    for (let i = 1; i < places.length; i++) {
      const [from, to] = [places[i - 1]!, places[i]!]
      if (isAbove[i] !== isAbove[i - 1])
        ends.push({ u: isAbove[i] ? reach(curve, w, from, to) : reach(curve, w, to, from), on })
    }
  }
  ends.sort((one, other) => one.u - other.u)
  return ends.slice(1).flatMap(({ u: q, on: right }, i) => {
    const { u: p, on: left } = ends[i]!
    const middle = (p + q) / 2
    return p < q && F(middle) > w !== G(middle) > w ? [{ p, q, left, right }] : []
  })
}

/** The bands of levels in which the cross-section keeps its form. */
export function regionStrips(region: RegionSample) {
  return region.levels.slice(1).map((w1, i) => {
    const w0 = region.levels[i]!
    return { w0, w1, parts: regionSliceAt(region, (w0 + w1) / 2) }
  })
}

/**
 * The function without the faults of rounding: a lone point without a value takes its neighbour's, and at an end where
 * the curve stands upright, as √(2 − x²) does at √2, the noise of half the digits gives way to the plain value.
 */
function mended(f: Fn, a: number, b: number): Fn {
  const nudge = 8 * Number.EPSILON * Math.max(Math.abs(a), Math.abs(b))
  const inwards = (u: number, steps = 1) => u + (u < (a + b) / 2 ? steps : -steps) * nudge
  const filled = (u: number) => {
    const value = f(u)
    return Number.isNaN(value) ? f(inwards(u)) : value
  }
  const [first, last] = [a, b].map((end) => {
    const value = filled(end)
    const noise = 2 * Math.abs(f(inwards(end, 4)) - value)
    const plain =
      noise < 1e-5 * Math.abs(filled((a + b) / 2) - value) && continuedFractionApprox(value, 100, noise)
    return plain ? plain[0] / plain[1] : value
  }) as [number, number]
  return (u) => (u <= a ? first : u >= b ? last : filled(u))
}

function turningPoints(f: Fn, places: readonly number[]): number[] {
  const turns = [places[0]!]
  const values = places.map(f)
  let [direction, since] = [0, 0]
  for (let j = 1; j < places.length; j++) {
    const rise = values[j]! - values[j - 1]!
    if (Math.abs(rise) <= 1e-14 * Math.abs(values[j]!)) continue
    if (direction * rise < 0) turns.push(summit((u) => -Math.sign(rise) * f(u), places[since]!, places[j]!))
    ;[direction, since] = [Math.sign(rise), j - 1]
  }
  return ascending([...turns, places.at(-1)!])
}

function summit(f: Fn, from: number, to: number): number {
  let [lo, hi] = [from, to]
  for (let round = 0; round < 80; round++) {
    const third = (hi - lo) / 3
    if (f(lo + third) < f(hi - third)) lo += third
    else hi -= third
  }
  return (lo + hi) / 2
}

/** Where a function passes the level w, between a place at which it is not above it and one at which it is. */
function reach(f: Fn, w: number, notAbove: number, isAbove: number): number {
  let [low, high] = [notAbove, isAbove]
  for (let round = 0; round < 54; round++) {
    const middle = (low + high) / 2
    if (f(middle) > w) high = middle
    else low = middle
  }
  return (low + high) / 2
}
