/** What happens where sampling could not make a function plain: a pole, a jump, a hole, an edge, or only a corner. */

import { HUGE, type Limit, type Probe, plainestIn } from './probe.ts'
import type { Search } from './search.ts'
import type { Sample } from './survey.ts'

/** A sample, or a break: a point without a value, across which a change of sign means nothing. */
export type Point = Sample & { isBreak?: boolean; isFaint?: boolean }

/** Notes what happens at each knot, and puts one point in the place of the samples that crowd around it. */
export function untieKnots(search: Search, samples: Sample[]): Point[] {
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

/** A denominator that cancels, as 1 + cos x, is zero here and there over half the digits: all that is one pole. */
export function mergeBlurredPoles({ probe, found }: Search, samples: Sample[]): void {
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
export function towers(probe: Probe, x: number): boolean {
  return [x - probe.cell, x + probe.cell].every((near) => {
    const size = Math.abs(probe.at(near))
    return Math.abs(probe.at(x)) > 1e4 * size && !probe.isNoise(size / 16, near)
  })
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
      return { x, y: Math.abs(left.value) > Math.abs(right.value) ? left.value : right.value, isFaint: true }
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
