/** The volume that a region sweeps, by slices across either variable. What both sides of the axis sweep counts once. */
import { type Integral, integrate } from '../../../engines/numeric/analysis/integral.ts'
import { integrateOver, TOLERANCE } from './measures.ts'
import { ascending, type Fn, type Interval, type RegionSample, regionSliceAt } from './region.ts'

/** The line w = k, parallel to the u direction, or else the line u = k. */
export interface RevolutionAxis {
  par: boolean
  k: number
}

export function volumeAlongU(region: RegionSample, { par, k }: RevolutionAxis): Integral {
  const { F, G, a, b, cuts } = region
  const slice = (u: number): Interval[] => {
    const [f, g] = [F(u), G(u)]
    return [[Math.min(f, g), Math.max(f, g)]]
  }
  if (par) return integrateOver(region, (u) => washers(slice(u), k))
  if (k <= a || k >= b)
    return integrateOver(region, (u) => 2 * Math.PI * Math.abs(u - k) * Math.abs(F(u) - G(u)))
  return shells(slice, [a, ...cuts, b], k, 200_000)
}

export function volumeAlongW(region: RegionSample, { par, k }: RevolutionAxis): Integral {
  const { levels, turns } = region
  // Each cross-section solves an equation on every branch of the curves.
  const branches = turns.F.length + turns.G.length - 2
  if (branches > 24) return { kind: 'unreliable', estimate: Number.NaN }
  const most = Math.max(3000, 60_000 / branches)
  const slice = (w: number) => regionSliceAt(region, w).map(({ p, q }): Interval => [p, q])
  return par ? shells(slice, levels, k, most) : integrateStages((w) => washers(slice(w), k), levels, most)
}

/** The area that intervals sweep about the point k of their line. */
function washers(intervals: Interval[], k: number): number {
  const radii = intervals.map(([p, q]): Interval => [Math.max(0, p - k, k - q), Math.max(k - p, q - k)])
  return union(radii).reduce((sum, [r, R]) => sum + Math.PI * (R - r) * (R + r), 0)
}

function shells(slice: (at: number) => Interval[], stages: number[], k: number, most: number): Integral {
  const [lo, hi] = [stages[0]!, stages.at(-1)!]
  const radii = ascending([...stages.map((at) => Math.abs(at - k)), ...(lo < k && k < hi ? [0] : [])])
  const height = (radius: number) =>
    union([k - radius, k + radius].filter((at) => at >= lo && at <= hi).flatMap(slice)).reduce(
      (sum, [p, q]) => sum + q - p,
      0,
    )
  return integrateStages((radius) => 2 * Math.PI * radius * height(radius), radii, most)
}

/**
 * The integral from the first stage to the last. The variable slows down at each of them, which makes the jumps there
 * harmless and the square roots at a curve's summit smooth.
 */
function integrateStages(f: Fn, stages: number[], maxEvaluations: number): Integral {
  const count = stages.length - 1
  const slowed = (t: number) => {
    const i = Math.floor(t)
    if (t === i) return 0
    const [from, width, angle] = [stages[i]!, stages[i + 1]! - stages[i]!, Math.PI * (t - i)]
    return f(from + width * Math.sin(angle / 2) ** 2) * width * (Math.PI / 2) * Math.sin(angle)
  }
  return integrate(slowed, 0, count, {
    tol: TOLERANCE,
    breaks: [...stages.keys()],
    panels: 3,
    maxEvaluations,
  })
}

function union(intervals: Interval[]): Interval[] {
  const merged: [number, number][] = []
  for (const [from, to] of intervals.sort((one, other) => one[0] - other[0])) {
    const last = merged.at(-1)
    if (last && from <= last[1]) last[1] = Math.max(last[1], to)
    else merged.push([from, to])
  }
  return merged
}
