/*
 * Finds where a function of one variable is zero between two bounds. Newton's method starts from
 * the guess; if it gives no root, a scan looks for two neighbouring points of opposite sign and
 * bisection narrows them. The searches are generators that yield between evaluations, so a caller
 * can pause the work, and the root is their return value.
 */
import { type DecimalNumber, decimal, ZERO } from './decimal.ts'

export interface RootResult {
  x: DecimalNumber
  iterations: number
  method: 'newton' | 'bisección'
}

export interface RootSearch {
  guess: DecimalNumber
  lo: DecimalNumber
  hi: DecimalNumber
  /** Where to look for a change of sign, ascending. By default the usual rates between `lo` and `hi`. */
  scan?: DecimalNumber[]
}

type Equation = (x: DecimalNumber) => DecimalNumber

/** The rate at which f is zero: by Newton's method, or else by bisection. Where f is not finite it has no value. */
export function* findRoot(f: Equation, search: RootSearch): Generator<void, RootResult | undefined> {
  const root = (yield* newton(f, search)) ?? (yield* scanAndBisect(f, search))
  // A root this close to zero is returned as exactly zero, and a failed search stays undefined.
  return root?.x.abs().lte(TOLERANCE) ? { ...root, x: ZERO } : root
}

const TOLERANCE = decimal('1e-28')

const RATES = [
  1e-6, 1e-4, 0.001, 0.0025, 0.005, 0.01, 0.02, 0.035, 0.05, 0.075, 0.1, 0.15, 0.2, 0.3, 0.5, 0.75,
]
/**
 * Ascending from −0.75 through 0 to 20, as the scan compares each point with the one before it.
 */
const USUAL_RATES = [...RATES.map((rate) => -rate).reverse(), 0, ...RATES, 1, 2, 5, 10, 20].map(decimal)

/**
 * The tolerance is relative for large x and absolute near zero, thanks to the added 1.
 */
const isSettled = (step: DecimalNumber, x: DecimalNumber) => step.abs().lte(x.abs().plus(1).times(TOLERANCE))

function* newton(f: Equation, { guess, lo, hi }: RootSearch): Generator<void, RootResult | undefined> {
  const isInside = (x: DecimalNumber) => x.gt(lo) && x.lt(hi)
  let x = guess
  for (let iterations = 1; iterations <= 80 && isInside(x); iterations++) {
    const value = f(x)
    if (value.isZero()) return { x, iterations, method: 'newton' }
    yield
    // A tiny step for a central difference; forty digits leave enough of them after the
    // subtraction.
    const h = x.abs().plus(1).times('1e-18')
    const ahead = f(x.plus(h))
    yield
    const slope = ahead.minus(f(x.minus(h))).div(h.times(2))
    yield
    if (!slope.isFinite()) break
    const step = value.div(slope)
    x = x.minus(step)
    // A zero slope makes the step infinite, which `isSettled` would accept; `isInside` turns it
    // down.
    if (isSettled(step, x) && isInside(x)) return { x, iterations, method: 'newton' }
  }
  return undefined
}

function* scanAndBisect(f: Equation, { lo, hi, scan }: RootSearch): Generator<void, RootResult | undefined> {
  let previous: { x: DecimalNumber; isNegative: boolean } | undefined
  for (const x of scan ?? [lo, ...USUAL_RATES.filter((rate) => rate.gt(lo) && rate.lt(hi)), hi]) {
    const value = f(x)
    yield
    if (value.isZero()) return { x, iterations: 0, method: 'bisección' }
    if (value.isFinite() && previous && previous.isNegative !== value.isNeg()) {
      return yield* previous.isNegative ? bisect(f, previous.x, x) : bisect(f, x, previous.x)
    }
    // A point without a finite value breaks the chain, so no bracket is formed across it.
    previous = value.isFinite() ? { x, isNegative: value.isNeg() } : undefined
  }
  return undefined
}

/**
 * The ends are named by the sign of f, not by their order. If f is positive at 0.05 and negative
 * at 0.075, `negative` is 0.075 and the first midpoint is 0.0625.
 */
function* bisect(f: Equation, negative: DecimalNumber, positive: DecimalNumber): Generator<void, RootResult> {
  for (let iterations = 1; ; iterations++) {
    const x = negative.plus(positive).div(2)
    const value = f(x)
    if (value.isZero() || isSettled(positive.minus(negative), x))
      return { x, iterations, method: 'bisección' }
    if (value.isNeg()) negative = x
    else positive = x
    yield
  }
}
