import { findLandmarks } from '../../../engines/numeric/analysis/landmarks.ts'
import type { TaylorModel } from './model.ts'

export const MAX_DEGREE = 40

interface LagrangeBound {
  bound: number
  /** The largest |f⁽ⁿ⁺¹⁾| found between the centre and the interval. */
  M: number
  /** How far the interval reaches from the centre. */
  dist: number
}

/** What is left of f after its polynomial of one degree, on an interval. */
export interface Remainder {
  /** Null where Lagrange's theorem does not apply. */
  lagrange: LagrangeBound | null
  /** The largest |f − Tₙ| on a grid; +∞ where f has a pole or no value. */
  error: number
}

/** The remainders of the degrees 0 … 40. One jet at each point serves them all. */
export function remainders(model: TaylorModel, x1: number, x2: number): Remainder[] {
  const { a, f, isEntire } = model
  const [lo, hi] = [Math.min(x1, x2, a), Math.max(x1, x2, a)]
  const breaks =
    isEntire || lo === hi ? null : findLandmarks(f, lo, hi, { samples: 240, maxEvaluations: 8000 })
  const bounds = lagrangeBounds(model, lo, hi)
  const { errors, rounding } = maxTaylorErrors(model, x1, x2)
  if (breaks?.poles.some((x) => (x - x1) * (x - x2) <= 0)) errors.fill(Infinity)
  // A corner between two samples shows itself only so: at some degree the error is beyond its bound.
  const isRefuted = bounds.some(({ bound }, n) => errors[n]! > bound * (1 + 1e-6) + rounding[n]!)
  const applies = isEntire || !(isRefuted || breaks?.poles.length || breaks?.jumps.length)
  return bounds.map((lagrange, n) => ({
    lagrange: applies && (isEntire || Number.isFinite(lagrange.bound)) ? lagrange : null,
    error: errors[n]!,
  }))
}

/** The smallest degrees at which the bound and the true error are within ε; null when none is. */
export function degreeNeeded(
  all: Remainder[],
  eps: number,
): { byBound: number | null; byError: number | null } {
  const first = (size: (remainder: Remainder) => number) => {
    const n = all.findIndex((remainder) => size(remainder) <= eps)
    return n < 0 ? null : n
  }
  return {
    byBound: first(({ lagrange }) => lagrange?.bound ?? Infinity),
    byError: first(({ error }) => error),
  }
}

function lagrangeBounds({ jet, a, isEntire, hasGaps }: TaylorModel, lo: number, hi: number): LagrangeBound[] {
  let largest: number[] = new Array(MAX_DEGREE + 1).fill(0)
  let steepest = { x: a, size: 0 }
  function visit(x: number) {
    const c = jet(x, MAX_DEGREE + 1)
    for (let n = 0; n <= MAX_DEGREE; n++) largest[n] = Math.max(largest[n]!, sizeOf(c[n + 1]!))
    const size = sizeOf(c[12]!)
    if (size > steepest.size) steepest = { x, size }
  }
  for (const x of [a, ...grid(lo, hi, 240)]) visit(x)
  if (!isEntire && !hasGaps) {
    // Between two samples there may be a peak or, as for ∛x, a place that derivatives outgrow any bound towards.
    const approach = (from: number, halvings: number) => {
      for (let k = 1; k <= halvings; k++) {
        const [{ x }, step] = [steepest, (hi - lo) / 240 / 2 ** (from + k)]
        for (const near of [x - step, x + step]) if (near >= lo && near <= hi) visit(near)
      }
    }
    approach(0, 32)
    const before = [...largest]
    approach(32, 10)
    largest = largest.map((size, n) => (size > 1.1 * before[n]! ? Infinity : size))
  }
  const dist = Math.max(a - lo, hi - a)
  let factorial = 1
  return largest.map((size, n) => {
    factorial *= n + 1
    return { bound: size && size * dist ** (n + 1), M: size * factorial, dist }
  })
}

function maxTaylorErrors({ jet, c, a }: TaylorModel, x1: number, x2: number) {
  const errors: number[] = new Array(MAX_DEGREE + 1).fill(0)
  const rounding = [...errors]
  for (const x of grid(x1, x2, 400)) {
    // The jet's value keeps its digits where the formula's loses them, as (1 − cos x)/x² does near 0.
    let rest = jet(x, 0)[0]!
    let size = Math.abs(rest)
    for (let n = 0, power = 1; n <= MAX_DEGREE; n++, power *= x - a) {
      rest -= c[n]! * power
      size += Math.abs(c[n]! * power)
      errors[n] = Math.max(errors[n]!, sizeOf(rest))
      if (Number.isFinite(size)) rounding[n] = Math.max(rounding[n]!, 1e-11 * size)
    }
  }
  return { errors, rounding }
}

const sizeOf = (value: number) => (Number.isNaN(value) ? Infinity : Math.abs(value))
const grid = (from: number, to: number, steps: number) =>
  Array.from({ length: steps + 1 }, (_, i) => (from * (steps - i) + to * i) / steps)
