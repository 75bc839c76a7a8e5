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
    if (Number.isFinite(series)) return series
    const inside = [a, b].filter((end) => end !== x)
    return inside.every((end) => fadesOut(fn, x, end - x)) ? 0 : Number.NaN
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

/** x·ln x has no series at 0, and is as good as 0 long before. */
function fadesOut(f: RealFunction, x: number, reach: number): boolean {
  const sizes = Array.from({ length: 7 }, (_, k) => Math.abs(f(x + reach * 10 ** (-2 * k - 1))))
  return sizes.every((size, k) => !k || size < sizes[k - 1]! / 2) && sizes.at(-1)! < 1e-4 * sizes[0]!
}
