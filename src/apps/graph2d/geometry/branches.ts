import { findLandmarks } from '../../../engines/numeric/analysis/landmarks.ts'
import { type Comparator, holds } from '../language/conditions.ts'
import type { Point } from './polylines.ts'
import type { Timed } from './time-limit.ts'

type OfX = (x: number) => number

/** One piece of a function. It holds where all the tests of some alternative do; without alternatives, everywhere. */
export interface Branch {
  f: OfX
  when: { g: OfX; op: Comparator }[][] | null
}

/** Where a branch rules; `ca` and `cb` say whether the ends belong to it. It may be a single point. */
export interface ConditionInterval {
  f: OfX
  a: number
  b: number
  ca: boolean
  cb: boolean
}

export interface EndpointDot extends Point {
  open: boolean
}

/** The first branch that holds at x. `onBorder` are the tests that are known to be 0 there, whatever rounding says. */
export function branchAt(
  branches: readonly Branch[],
  x: number,
  onBorder?: readonly OfX[],
): Branch | undefined {
  return branches.find(
    ({ when }) =>
      !when || when.some((tests) => tests.every(({ g, op }) => holds(onBorder?.includes(g) ? 0 : g(x), op))),
  )
}

/** The stretches from `lo` to `hi` in order, each with the one branch that rules there. */
export function branchIntervals(
  branches: readonly Branch[],
  lo: number,
  hi: number,
  timed: Timed,
  samples = 400,
): ConditionInterval[] {
  const cuts = branches
    .flatMap(({ when }) => when?.flat() ?? [])
    .flatMap(({ g }) => {
      const { roots, poles, jumps, edges, zeroSpans } = findLandmarks(timed(g), lo, hi, {
        samples,
        maxEvaluations: 20_000,
      })
      const others = [...poles, ...jumps, ...edges, ...zeroSpans.flat()]
      return [...roots.map((x) => ({ x, zeros: [g] })), ...others.map((x) => ({ x, zeros: [] as OfX[] }))]
    })
    .sort((one, other) => one.x - other.x)
  const points = [{ x: lo, zeros: [] as OfX[] }]
  for (const cut of [...cuts, { x: hi, zeros: [] }]) {
    if (cut.x - points.at(-1)!.x > 1e-11 * (hi - lo)) points.push(cut)
    else points.at(-1)!.zeros.push(...cut.zeros)
  }

  const intervals: ConditionInterval[] = []
  let ruling: Branch | undefined
  const extend = (branch: Branch | undefined, a: number, b: number) => {
    if (branch && branch === ruling) Object.assign(intervals.at(-1)!, { b, cb: a === b })
    else if (branch) intervals.push({ f: branch.f, a, b, ca: a === b, cb: a === b })
    ruling = branch
  }
  points.forEach(({ x, zeros }, k) => {
    extend(branchAt(branches, x, zeros), x, x)
    const next = points[k + 1]?.x
    if (next !== undefined) extend(branchAt(branches, (x + next) / 2), x, next)
  })
  return intervals
}

/** The dots at the ends of the stretches, but where two join; and the abscissas at which they fail to. */
export function piecewiseEndpoints(intervals: readonly ConditionInterval[], lo: number, hi: number, tol = 0) {
  const byPlace = new Map<number, EndpointDot[]>()
  for (const { f, a, b, ca, cb } of intervals) {
    for (const [x, isClosed, inwards] of [
      [a, ca, b - a],
      [b, cb, a - b],
    ] as const) {
      const y = x === lo || x === hi ? Number.NaN : approach(f, x, inwards)
      if (Number.isFinite(y))
        byPlace.set(x, [...(byPlace.get(x) ?? []), { x, y, open: !isClosed || !Number.isFinite(f(x)) }])
    }
  }
  const dots: EndpointDot[] = []
  const jumps: number[] = []
  const isLevel = (p: Point, q: Point) =>
    Math.abs(p.y - q.y) <= tol + 1e-7 * Math.max(Math.abs(p.y), Math.abs(q.y))
  for (const [x, group] of byPlace) {
    const filledFirst = group.sort((p, q) => Number(p.open) - Number(q.open))
    const distinct = filledFirst.filter(
      (dot, k) => !filledFirst.slice(0, k).some((other) => isLevel(dot, other)),
    )
    const isAlone = intervals.filter(({ a, b }) => a === x || b === x).length === 1
    if (distinct.length > 1) jumps.push(x)
    if (distinct.length > 1 || isAlone || distinct[0]!.open || group.length === 1) dots.push(...distinct)
  }
  return { dots, jumps }
}

/** The value at the end of a stretch, or its limit from inside where it has none; NaN at a pole. */
function approach(f: OfX, x: number, inwards: number): number {
  const step = Math.sign(inwards) * Math.min(Math.abs(inwards), Math.max(1, Math.abs(x))) * 1e-5
  const [y, near, far] = [f(x), f(x + step), f(x + 2 * step)]
  if (Math.abs(near - far) > 1e-2 * (1 + Math.abs(near))) return Number.NaN
  return Number.isFinite(y) ? y : 2 * near - far
}

/** The points that a curve lacks: a divisor is 0 there, and yet the function nears one value from both sides. */
export function findHoles(
  f: OfX,
  divisors: readonly OfX[],
  lo: number,
  hi: number,
  timed: Timed,
): EndpointDot[] {
  const zeros = divisors.flatMap(
    (divisor) => findLandmarks(timed(divisor), lo, hi, { samples: 300, maxEvaluations: 10_000 }).roots,
  )
  return [...new Set(zeros)].flatMap((x) => {
    const without: OfX = (at) => (at === x ? Number.NaN : f(at))
    const [left, right] = [approach(without, x, lo - x), approach(without, x, hi - x)]
    return Math.abs(left - right) <= 1e-6 * (1 + Math.abs(left)) ? [{ x, y: left, open: true }] : []
  })
}
