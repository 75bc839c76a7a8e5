import { runAtOnce } from '../../slices.ts'
import { sumTowards } from './improper.ts'
import { type Integrand, type Sum, sumPanels, total, unequalCuts } from './panels.ts'

/** What is known of a definite integral. Only a `value` may be shown as its result. */
export type Integral =
  /** `error` bounds it generously, and is at most 10⁻⁷ (or `tol`, if larger) of the integral of |f|. */
  | { kind: 'value'; value: number; error: number }
  /** `at` is the pole, or the infinite limit. A principal value is no value: 1/x on [−1, 1] diverges. */
  | { kind: 'diverges'; at: number }
  /** The function has no real value on a stretch around `at`. A single missing point does no harm. */
  | { kind: 'undefined'; at: number }
  /** The method could not decide. `estimate` may be far off, or NaN. */
  | { kind: 'unreliable'; estimate: number }

export interface IntegralOptions {
  /** The error aimed at, relative to the integral of |f|. */
  tol?: number
  /** Points that must be looked at: joins of pieces, narrow peaks. */
  breaks?: number[]
  /** The panels to start from, 17 values each. The levels of an iterated integral want few: 2 or 3. */
  panels?: number
  maxEvaluations?: number
}

/**
 * The integral of f from a to b, in either order, which may be infinite. Jumps and singular points are found, at the ends
 * and inside. As with any sampling, a lone peak much narrower than a thousandth of the interval can go unseen.
 */
export const integrate = (f: (x: number) => number, a: number, b: number, options?: IntegralOptions) =>
  runAtOnce(integrateInTurns(f, a, b, options))

/** The same for `runInSlices`: a wild function takes a quarter of a second. */
export function* integrateInTurns(
  f: (x: number) => number,
  a: number,
  b: number,
  { tol = 1e-10, breaks = [], panels = 32, maxEvaluations = 200_000 }: IntegralOptions = {},
): Generator<void, Integral> {
  if (Number.isNaN(a) || Number.isNaN(b)) return { kind: 'undefined', at: Number.NaN }
  if (a === b) return { kind: 'value', value: 0, error: 0 }
  const task = { f, left: maxEvaluations, tol: Math.max(tol, 1e-14), breaks, panels }
  const end = (x: number) => ({ x, isOpen: !Number.isFinite(x) })
  const sum = yield* sumBetween(task, end(Math.min(a, b)), end(Math.max(a, b)))
  if ('kind' in sum) return sum
  const value = a < b ? sum.value : -sum.value
  const error = sum.error + 4 * Number.EPSILON * sum.size
  if (!(error <= Math.max(2 * tol, 1e-7) * sum.size)) return { kind: 'unreliable', estimate: value }
  return { kind: 'value', value: Math.abs(value) <= error ? 0 : value, error }
}

type Task = Integrand & Required<Omit<IntegralOptions, 'maxEvaluations'>>
type Failure = Exclude<Integral, { kind: 'value' }>

/** An open end is approached, never evaluated. */
interface End {
  x: number
  isOpen: boolean
}

const UNRELIABLE: Failure = { kind: 'unreliable', estimate: Number.NaN }

function* sumBetween(task: Task, lo: End, hi: End): Generator<void, Sum | Failure> {
  if (task.left <= 0) return UNRELIABLE
  const [from, to] = bodyOf(lo, hi)
  if (!(from < to && Number.isFinite(to - from))) return UNRELIABLE
  const body = yield* sumPanels(task, firstCuts(task, from, to), task.tol)
  if ('obstacle' in body) return yield* sumAround(task, lo, hi, body.obstacle, to - from)
  const sums = [body]
  for (const [end, start] of [
    [lo, from],
    [hi, to],
  ] as const) {
    if (!end.isOpen) continue
    const rest = yield* sumTowards(task, start, end.x, task.tol, body.size)
    if (rest === 'diverges') return { kind: 'diverges', at: end.x }
    if ('obstacle' in rest) return yield* sumAround(task, lo, hi, rest.obstacle, to - from)
    sums.push(rest)
  }
  return total(sums)
}

/** What is left of an interval without the last stretch before each open end. */
function bodyOf(lo: End, hi: End): [number, number] {
  const far = 2 * Math.max(1, ...[lo.x, hi.x].filter(Number.isFinite).map(Math.abs))
  const [from, to] = [Math.max(lo.x, -far), Math.min(hi.x, far)]
  const margin = (end: End) => (end.isOpen && Number.isFinite(end.x) ? (to - from) / 29 : 0)
  return [from + margin(lo), to - margin(hi)]
}

/** Functions have their features near the origin and the ends, however wide the interval: panels shrink towards them. */
function firstCuts({ panels, breaks }: Task, lo: number, hi: number): number[] {
  const towards = (point: number, levels: number) =>
    Array.from({ length: levels }, (_, k) => (hi - lo) / panels / 13 ** (k + 1)).flatMap((distance) => [
      point - distance,
      point + distance,
    ])
  const inner = [
    0,
    ...breaks,
    ...towards(0, panels >> 2),
    ...[lo, hi].flatMap((x) => towards(x, panels >> 4)),
  ]
  const cuts = [...unequalCuts(lo, hi, panels), ...inner.filter((x) => x > lo && x < hi)]
  return [...new Set(cuts)].sort((one, other) => one - other)
}

/** Starts again with the obstacle as an open end, unless it is a whole stretch without values. */
function* sumAround(task: Task, lo: End, hi: End, x: number, width: number): Generator<void, Sum | Failure> {
  const rounding = Math.abs(x) * 2 ** -46
  const step = Math.max(width * 1e-9, 2 * rounding)
  const beside = [x - step, x + step].filter((near) => near > lo.x && near < hi.x)
  const missing = beside.find((near) => Number.isNaN(task.f(near)))
  if (missing !== undefined) return { kind: 'undefined', at: missing }
  const end = [lo, hi].find((one) => Math.abs(one.x - x) <= Math.max(rounding, width * 2 ** -90))
  if (end?.isOpen) return UNRELIABLE
  const open = { x: end?.x ?? x, isOpen: true }
  if (end) return yield* end === lo ? sumBetween(task, open, hi) : sumBetween(task, lo, open)
  // Values too large for doubles are no pole, but there may be one at the origin.
  if ([x - width * 1e-6, x + width * 1e-6].some((near) => Math.abs(task.f(near)) > 1e300)) {
    if (!(lo.x < 0 && hi.x > 0)) return UNRELIABLE
    open.x = 0
  }
  const left = yield* sumBetween(task, lo, open)
  if ('kind' in left && left.kind !== 'unreliable') return left
  const right = yield* sumBetween(task, open, hi)
  return 'kind' in right ? right : 'kind' in left ? left : total([left, right])
}
