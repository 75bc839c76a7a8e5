/** The methods that keep a change of sign between two ends. They throw when there is none at the start. */
import { convergenceOrder } from '../../../engines/numeric/numerical-tools.ts'
import { writeNumber } from '../../../engines/text/write-number.ts'
import type { RealFunction } from '../real-function.ts'
import {
  failure,
  farthestOf,
  foundAt,
  type Iteration,
  iterate,
  judgeRoot,
  type RootOptions,
  type RootResult,
  toleranceFor,
} from './iteration.ts'

/** An interval with the function's values at its ends. */
interface Bracket {
  a: number
  b: number
  fa: number
  fb: number
}

/** The bracket before an iteration, and the point at which that cuts it. */
export type Cut = Bracket & { c: number }

export function bisectionMethod(f: RealFunction, a: number, b: number, options: RootOptions) {
  return enclose(f, a, b, options, ['a', 'b', 'c', 'f(a)', 'f(c)'], function* (bracket) {
    for (;;) {
      const { a, b, fa } = bracket
      const c = (a + b) / 2
      const mark: Cut = { ...bracket, c }
      const fc = cut(bracket, c, f(c))
      yield { row: [a, b, c, fa, fc], mark, x: c, fx: fc, error: (b - a) / 2 }
      if (fc === 0) return ''
    }
  })
}

export function falsePositionMethod(f: RealFunction, a: number, b: number, options: RootOptions) {
  return enclose(f, a, b, options, ['a', 'b', 'c', 'f(c)'], function* (bracket) {
    for (let previous: number | undefined; ; ) {
      const { a, b, fa, fb } = bracket
      const c = b - (b - a) * (fb / (fb - fa))
      const mark: Cut = { ...bracket, c }
      const fc = cut(bracket, c, f(c))
      const error = previous === undefined ? b - a : Math.abs(c - previous)
      yield { row: [a, b, c, fc], mark, x: c, fx: fc, error }
      if (fc === 0) return ''
      previous = c
    }
  })
}

/** R. P. Brent, Algorithms for Minimization without Derivatives, chapter 4: b is the best point, c the other end. */
export function* brentMethod(f: RealFunction, from: number, to: number, options: RootOptions) {
  const tol = toleranceFor(Math.max(Math.abs(from), Math.abs(to)), options)
  const columns = ['a', 'b', 'f(b)', 'método']
  const result = yield* enclose(f, from, to, { ...options, criterion: 'abs' }, columns, function* (bracket) {
    let { a, b, fa, fb } = bracket
    if (Math.abs(fa) < Math.abs(fb)) [a, b, fa, fb] = [b, a, fb, fa]
    let [c, fc, step, stepBefore] = [a, fa, b - a, b - a]
    const turn = (kind: string, half: number) => ({
      row: [Math.min(b, c), Math.max(b, c), fb, kind],
      x: b,
      fx: fb,
      error: Math.abs(half),
    })
    for (;;) {
      if (Math.sign(fb) === Math.sign(fc)) [c, fc, step, stepBefore] = [a, fa, b - a, b - a]
      if (Math.abs(fc) < Math.abs(fb)) [a, b, c, fa, fb, fc] = [b, c, b, fb, fc, fb]
      const least = 2 * Number.EPSILON * Math.abs(b) + tol / 2
      const half = (c - b) / 2
      if (Math.abs(half) <= least || fb === 0) {
        yield { ...turn('fin', fb && half), stop: fb === 0 ? '' : `|c − b|/2 ≤ ${tol}` }
        return ''
      }
      const [s, q, r] = [fb / fa, fa / fc, fb / fc]
      const guess =
        a === c
          ? (2 * half * s) / (s - 1)
          : (-s * (2 * half * q * (q - r) - (b - a) * (r - 1))) / ((q - 1) * (r - 1) * (s - 1))
      const isGood =
        Math.abs(stepBefore) >= least &&
        Math.abs(fa) > Math.abs(fb) &&
        guess / half >= 0 &&
        2 * Math.abs(guess) < Math.min(3 * Math.abs(half) - least, Math.abs(stepBefore))
      const kind = !isGood ? 'bisección' : a === c ? 'secante' : 'interp. cuadrática inversa'
      ;[stepBefore, step] = isGood ? [step, guess] : [half, half]
      ;[a, fa] = [b, fb]
      b += Math.abs(step) > least ? step : Math.sign(half) * least
      fb = cut(bracket, b, f(b))
      yield { ...turn(kind, half), mark: { b, c }, stop: '' }
    }
  })
  // The far end may stay put while b closes in, so the order is that of b's distances to the root.
  const distances = result.trace.map(({ b }) => Math.abs(b - result.root))
  return { ...result, order: convergenceOrder(distances.filter((distance) => distance > tol)) }
}

/**
 * The intervals between two whole numbers in which f crosses 0, those nearest to 0 first; where there are none, shorter or longer
 * ones. That none is found proves nothing.
 */
export function* findBrackets(f: RealFunction): Generator<void, [a: number, b: number][]> {
  for (const length of [1, 0.1, 10, 1000]) {
    const found: [number, number][] = []
    const place = (at: number) => Number((at * length).toPrecision(12))
    for (let at = -100; at < 100; at++) {
      // Where an end is a root, the interval is around it.
      const ends = f(place(at)) === 0 ? [place(at - 0.5), place(at + 0.5)] : [place(at), place(at + 1)]
      const [a, b] = withValues(f, ends[0]!, ends[1]!)
      const bracket = { a, b, fa: f(a), fb: f(b) }
      const crosses = Math.sign(bracket.fa) * Math.sign(bracket.fb) < 0
      if (crosses && examine(f, bracket, noiseOf(bracket)).kind === 'raíz') found.push([a, b])
      yield
    }
    const distance = ([a, b]: [number, number]) => Math.abs(a + b)
    if (found.length) return found.sort((one, other) => distance(one) - distance(other) || other[0] - one[0])
  }
  return []
}

/** An end at which f has no value, as ln x at 0, moves inwards until it has one, and f crosses 0 from there on. */
function withValues(f: RealFunction, a: number, b: number): [a: number, b: number] {
  const move = (from: number, to: number) => {
    const places = INWARDS.map((part) => Number((from + part * (to - from)).toPrecision(12)))
    return places.find((x) => Math.sign(f(x)) * Math.sign(f(to)) < 0) ?? from
  }
  const [hasLeft, hasRight] = [Number.isFinite(f(a)), Number.isFinite(f(b))]
  if (hasLeft === hasRight) return [a, b]
  return hasLeft ? [a, move(b, a)] : [move(a, b), b]
}
const INWARDS = [0.1, 0.2, 0.3, 0.4, 0.5, 0.6, 0.7, 0.8, 0.9, 0.01, 1e-3, 1e-4, 1e-5, 1e-6, 1e-8, 1e-10]

/** Runs a method that narrows the bracket that it is given, and looks at what the change of sign is due to. */
function* enclose<Mark>(
  f: RealFunction,
  from: number,
  to: number,
  options: RootOptions,
  columns: string[],
  narrow: (bracket: Bracket) => Iterator<Iteration<Mark>, string>,
): Generator<void, RootResult<Mark>> {
  const starts = [Math.min(from, to), Math.max(from, to)]
  const [a, b] = starts as [number, number]
  const bracket = { a, b, fa: f(a), fb: f(b) }
  if (Math.sign(bracket.fa) * Math.sign(bracket.fb) > 0) {
    const [x1, x2, y1, y2] = [a, b, bracket.fa, bracket.fb].map((value) => writeNumber(value, 6).text)
    throw new Error(`No hay cambio de signo en [${x1}, ${x2}]: f(a) = ${y1}, f(b) = ${y2}.`)
  }
  const noise = noiseOf(bracket)
  const judge = (x: number, reason: string) => {
    const { kind, at } = examine(f, bracket, noise)
    const isNear = kind === 'raíz' && Math.abs(at - x) <= farthestOf(x, options, starts)
    return isNear ? foundAt(at, x, reason, options) : judgeRoot(f, x, reason, options, starts)
  }
  const iterations = narrow(bracket)
  const result = yield* iterate(
    { f, starts, columns, iterations, judge, zero: columns.includes('c') ? 'c' : 'b' },
    options,
  )
  if (result.fx === 0 || Number.isNaN(result.fx) || !result.rows.length) return result
  const { kind, at } = examine(f, bracket, noise)
  if (kind === 'raíz') return result
  const place = Number((Math.abs(at) < 1e-20 * (b - a) ? 0 : at).toPrecision(8))
  return {
    ...result,
    note: undefined,
    ...failure(`f cambia de signo en x ≈ ${place} por ${kind}, no por una raíz`),
  }
}

/** Moves to c the end at which f has the sign of fc. Answers fc. */
function cut(bracket: Bracket, c: number, fc: number): number {
  if (Math.sign(fc) === Math.sign(bracket.fa)) Object.assign(bracket, { a: c, fa: fc })
  else if (!Number.isNaN(fc)) Object.assign(bracket, { b: c, fb: fc })
  return fc
}

const noiseOf = ({ fa, fb }: Bracket) => 1e-9 * Math.min(Math.abs(fa), Math.abs(fb))

/** Halves a bracket as far as doubles go. At a root the values at its ends fall, at a pole they grow, at a jump they stay. */
function examine(f: RealFunction, start: Bracket, noise: number) {
  const brackets = [start]
  for (let round = 0; round < 120; round++) {
    const next = { ...brackets.at(-1)! }
    const c = (next.a + next.b) / 2
    if (!(next.a < c && c < next.b) || Number.isNaN(cut(next, c, f(c)))) break
    brackets.push(next)
  }
  const [before, last] = [brackets.at(-20) ?? start, brackets.at(-1)!]
  const least = ({ fa, fb }: Bracket) => Math.min(Math.abs(fa), Math.abs(fb))
  const most = ({ fa, fb }: Bracket) => Math.max(Math.abs(fa), Math.abs(fb))
  const at = Math.abs(last.fa) < Math.abs(last.fb) ? last.a : last.b
  if (least(last) <= noise) return { kind: 'raíz', at }
  if (least(last) > 2 * least(before) || !Number.isFinite(most(last))) return { kind: 'un polo', at }
  if (most(last) <= most(before) / 2) return { kind: 'raíz', at }
  // Too few halvings were left to see the values fall: look from further away.
  const wide = Math.max(1e6 * (last.b - last.a), 1e-9 * Math.abs(at))
  const far = Math.min(Math.abs(f(at - wide)), Math.abs(f(at + wide)))
  return { kind: most(last) <= far / 2 ? 'raíz' : far < least(last) / 2 ? 'un polo' : 'un salto', at }
}
