import type { Formula } from '../../../engines/numeric/formula.ts'
import { compileJet } from '../../../engines/numeric/jets.ts'
import { definedAtNodes, type RealFunction } from '../real-function.ts'

/**
 * The formula at the nodes of a rule between a and b. Where it has no value, but heads for one, as sin(x)/x at 0, it has that one;
 * `filled` then holds the place and the limit.
 */
export function continuedAtNodes({ fn, tree }: Formula, a: number, b: number) {
  const filled = new Map<number, number>()
  const f = definedAtNodes((x) => {
    const value = fn(x)
    if (Number.isFinite(value)) return value
    const limit = filled.get(x) ?? limitAt(x)
    if (Number.isFinite(limit)) filled.set(x, limit)
    return limit
  })

  function limitAt(x: number): number {
    const series = seriesAt(x)
    const reaches = [a, b].flatMap((end) => (end === x ? [] : end - x))
    if (Number.isFinite(series)) {
      return reaches.every((reach) => comesTo(series, gapsBeside(fn, x, reach, series))) ? series : Number.NaN
    }
    return reaches.every((reach) => fadesOut(gapsBeside(fn, x, reach, 0))) ? 0 : Number.NaN
  }
  function seriesAt(x: number): number {
    try {
      return compileJet(tree, 'x')(x, 0)[0]!
    } catch {
      return Number.NaN
    }
  }
  return { f, filled }
}

/** How far f is from a value, nearer and nearer to x. */
const gapsBeside = (f: RealFunction, x: number, reach: number, value: number) =>
  Array.from({ length: 7 }, (_, k) => Math.abs(f(x + reach * 10 ** (-2 * k - 1)) - value))

/** Not so on both sides where f leaps, as atan(1/x) does at 0. Very near, what cancels is only rounding. */
const comesTo = (limit: number, gaps: number[]) =>
  Math.min(...gaps) <= Math.max(1e-9 * Math.abs(limit), 1e-3 * Math.max(...gaps))

/** x·ln x has no series at 0, and is as good as 0 long before. */
const fadesOut = (gaps: number[]) =>
  gaps.every((gap, k) => !k || gap < gaps[k - 1]! / 2) && gaps.at(-1)! < 1e-4 * gaps[0]!
