/** The largest and the least value of f(x, y) on a closed region. */
import { type Differentiable, distance, moved, type Point } from './derivatives.ts'
import { sizeOf } from './newton.ts'
import { parseNumberList, type Range, splitList } from './reading.ts'
import { findCriticalPoints } from './stationary.ts'

export const REGION_KINDS = {
  rect: { name: 'Rectángulo', data: 'xmin, xmax, ymin, ymax' },
  disk: { name: 'Disco', data: 'centro x, centro y, radio' },
  tri: { name: 'Triángulo', data: 'x1, y1, x2, y2, x3, y3' },
}

export interface Region {
  box: [Range, Range]
  centre: Point
  hasCorners: boolean
  /** The boundary, each piece for t from 0 to 1. */
  pieces: { name: string; map(t: number): Point }[]
  /** How far inside a point is; negative outside. */
  depth(p: Point): number
}

/** Null when the numbers give no region. Those of a triangle may be written as three points: `0,0; 1,0; 0,1`. */
export function readRegion(kind: keyof typeof REGION_KINDS, text: string): Region | null {
  const items = splitList(text)
  const isOfPoints = kind === 'tri' && items.length === 3
  const entries = isOfPoints ? items.flatMap(splitList).join('; ') : text
  const numbers = parseNumberList(entries, REGION_KINDS[kind].data.split(',').length)
  if (!numbers) return null
  const [a = 0, b = 0, c = 0, d = 0, e = 0, f = 0] = numbers
  if (kind === 'rect')
    return b > a && d > c
      ? polygon([
          [a, c],
          [b, c],
          [b, d],
          [a, d],
        ])
      : null
  if (kind === 'tri')
    return (c - a) * (f - b) !== (e - a) * (d - b)
      ? polygon([
          [a, b],
          [c, d],
          [e, f],
        ])
      : null
  if (!(c > 0)) return null
  const map = (t: number) => [a + c * Math.cos(2 * Math.PI * t), b + c * Math.sin(2 * Math.PI * t)]
  return {
    box: [
      [a - c, a + c],
      [b - c, b + c],
    ],
    centre: [a, b],
    hasCorners: false,
    pieces: [{ name: 'circunferencia', map }],
    depth: (p) => c - distance(p, [a, b]),
  }
}

/**
 * The candidates, by decreasing f. With a `fault`, a point where f is undefined, unbounded or jumps, the first and the
 * last of them need not be its extremes.
 */
export function* absoluteExtrema(f: Differentiable, region: Region) {
  const size = sizeOf(region.box)
  const candidates: { p: Point; f: number; where: string }[] = []
  let fault: Point | undefined
  const inward = (p: Point, share: number) => moved(p, moved(region.centre, p, -1), share)
  function valueAt(p: Point) {
    let value = f.value(p)
    // A point of the boundary may be rounded to just outside the domain, as for √(1 − x² − y²).
    if (Number.isNaN(value)) value = f.value(inward(p, 1e-15))
    if (Number.isNaN(value)) value = f.value(inward(p, 1e-13))
    if (!Number.isFinite(value)) fault ??= p
    return value
  }
  const inside = (p: Point) => (region.depth(p) >= 0 ? valueAt(p) : Number.NaN)

  const [[x0, x1], [y0, y1]] = region.box
  const grid = Array.from({ length: (CELLS + 1) ** 2 }, (_, k) => [
    x0 + ((x1 - x0) * (k % (CELLS + 1))) / CELLS,
    y0 + ((y1 - y0) * Math.floor(k / (CELLS + 1))) / CELLS,
  ])
  const samples = grid.map(inside)
  const sorted = samples.filter(Number.isFinite).sort((a, b) => a - b)
  const spread = sorted[Math.floor(0.9 * sorted.length)]! - sorted[Math.floor(0.1 * sorted.length)]! || 0

  function add(at: Point, where: string) {
    const value = valueAt(at)
    if (!Number.isFinite(value)) return
    const around = [
      [1, 0],
      [0, 1],
      [-1, 0],
      [0, -1],
    ].map((direction) => inside(moved(at, direction, 1e-10 * size)))
    const jumps = (other: number) => Math.abs(other - value) > 0.02 * spread + 1e-6 * Math.abs(value)
    if ([...around, valueAt(inward(at, 1e-10))].some(jumps)) fault ??= at
    else if (candidates.every((other) => distance(other.p, at) > 1e-5 * size)) {
      const p = at.map((x) => (Math.abs(x) < 1e-7 * size ? 0 : x))
      candidates.push({ p, f: Math.abs(value) < 1e-12 * spread ? 0 : value, where })
    }
  }

  const isInterior = (p: Point) => region.depth(p) > 1e-9 * size
  for (const { p, type } of yield* findCriticalPoints(f, region.box, isInterior)) add(p, `interior (${type})`)
  for (const { name, map } of region.pieces) add(map(0), region.hasCorners ? 'vértice' : `frontera (${name})`)
  for (const { name, map } of region.pieces) {
    const along = ([t]: Point) => (region.hasCorners && (t! < 0 || t! > 1) ? Number.NaN : valueAt(map(t!)))
    const values = Array.from({ length: 401 }, (_, k) => along([k / 400]))
    for (const sign of [1, -1]) {
      yield
      for (const k of peaks(values, sign, [1], 1e-7 * spread)) {
        add(map(climb(along, [k / 400], sign, 1 / 400)[0]!), `frontera (${name})`)
      }
    }
  }
  // Peaks without a gradient, such as the tip of a cone, and poles.
  for (const sign of [1, -1]) {
    for (const k of peaks(samples, sign, [1, CELLS + 1], 0)) {
      yield
      const p = climb(inside, grid[k]!, sign, size / CELLS)
      const value = valueAt(p)
      const isBest = candidates.every((other) => sign * (value - other.f) > 1e-7 * spread)
      if (isBest)
        add(p, region.depth(p) > 1e-9 * size ? 'interior (por muestreo)' : 'frontera (por muestreo)')
    }
  }
  candidates.sort((a, b) => b.f - a.f)
  /**
   * Whether f has its greatest value (`sign` 1) or its least (−1) not only at p, but along a whole line. It then crosses
   * any small circle about p; one alone could meet another extreme by chance.
   */
  const isOnLine = (p: Point, sign: number) =>
    [0.041, 0.047].every((share) => {
      const radius = share * Math.min(x1 - x0, y1 - y0)
      const around = ([angle]: Point) => inside(moved(p, [Math.cos(angle!), Math.sin(angle!)], radius))
      return reachesSingly(around, sign, candidates.at(sign === 1 ? 0 : -1)!.f)
    })
  return { candidates, fault, isOnLine }
}

const CELLS = 60

/** The places of the highest local maxima of sign·values; `strides` lead to the neighbours. Level ground has none. */
function peaks(values: number[], sign: number, strides: number[], noise: number): number[] {
  const isPeak = (k: number) => {
    const drops = strides
      .flatMap((by) => [k - by, k + by])
      .map((other) => sign * (values[k]! - values[other]!))
    return !drops.some((drop) => drop < 0) && drops.some((drop) => drop > noise)
  }
  return [...values.keys()]
    .filter(isPeak)
    .sort((a, b) => sign * (values[b]! - values[a]!))
    .slice(0, 10)
}

/** A pattern search for a maximum of sign·f, which needs no derivative. In the plane its pattern turns, to follow ridges. */
function climb(f: (p: Point) => number, start: Point, sign: number, firstStep: number): Point {
  let [p, best, step] = [start, sign * f(start), firstStep]
  for (let round = 0; round < 400 && step > 1e-13 * firstStep; round++) {
    const angles = Array.from({ length: p.length === 1 ? 2 : 12 }, (_, k) =>
      p.length === 1 ? k * Math.PI : round + (k * Math.PI) / 6,
    )
    const from = p
    for (const angle of angles) {
      const trial = moved(from, [Math.cos(angle), Math.sin(angle)], step)
      const value = sign * f(trial)
      if (value > best) [p, best] = [trial, value]
    }
    if (p === from) step *= 0.7
  }
  return p
}

/**
 * Whether f, given on a circle by the angle, reaches its `extreme` to rounding at single points. Where their neighbours
 * look level with them, as far from a bell, that can't be told.
 */
function reachesSingly(f: (p: Point) => number, sign: number, extreme: number): boolean {
  const angles = Array.from({ length: 181 }, (_, k) => [(k * Math.PI) / 90])
  const [highest] = peaks(angles.map(f), sign, [1], 0)
  if (highest === undefined) return false
  const [best] = climb(f, angles[highest]!, sign, Math.PI / 90)
  const gap = (turn: number) => Math.abs(f([best! + turn]) - extreme)
  const rounding = [-1e-11, 1e-11].map((turn) => Math.abs(gap(turn) - gap(0)) || 0)
  const noise = 4 * Math.max(1e-15 * Math.abs(extreme), ...rounding)
  return gap(0) <= noise && ![-0.05, 0.05].some((turn) => gap(turn) <= noise)
}

function polygon(corners: Point[]): Region {
  const range = (axis: number): Range => [
    Math.min(...corners.map((p) => p[axis]!)),
    Math.max(...corners.map((p) => p[axis]!)),
  ]
  const centre = [0, 1].map((axis) => corners.reduce((sum, p) => sum + p[axis]!, 0) / corners.length)
  const sides = corners.map((from, k) => ({ from, run: moved(corners[(k + 1) % corners.length]!, from, -1) }))
  const leftOf = ({ from, run }: (typeof sides)[number], p: Point) =>
    (run[0]! * (p[1]! - from[1]!) - run[1]! * (p[0]! - from[0]!)) / Math.hypot(...run)
  const turn = Math.sign(leftOf(sides[0]!, centre))
  return {
    box: [range(0), range(1)],
    centre,
    hasCorners: true,
    pieces: sides.map(({ from, run }, k) => ({ name: `lado ${k + 1}`, map: (t) => moved(from, run, t) })),
    depth: (p) => Math.min(...sides.map((side) => turn * leftOf(side, p))),
  }
}
