import { derivative5Point } from '../../engines/numeric/numerical-tools.ts'
import { writeNumber } from '../../engines/text/write-number.ts'

export type RealFunction = (x: number) => number

/** f′(x) by five-point differences, with steps short enough to stay clear of a pole or an edge nearby. */
export function slopeAt(f: RealFunction, x: number): number {
  let step = 0.001 * Math.max(1, Math.abs(x))
  let coarse = derivative5Point(f, x, step)
  let best = { slope: coarse, doubt: Number.POSITIVE_INFINITY }
  for (let round = 0; round < 16; round++) {
    step /= 8
    const fine = derivative5Point(f, x, step)
    const doubt = Math.abs(fine - coarse)
    if (doubt <= 1e-9 * Math.abs(coarse) && (coarse || !round)) return coarse
    if (doubt < best.doubt && fine) best = { slope: coarse, doubt }
    // From here on, shorter steps only add rounding.
    else if (best.doubt < 0.01 * Math.abs(best.slope)) break
    coarse = fine
  }
  return best.slope
}

/**
 * Whether `claimed` can be the derivative of f, by their values around a point. A pole or a corner spoils one of them; another
 * function's derivative differs almost everywhere.
 */
export function canBeSlopeOf(f: RealFunction, claimed: RealFunction, near: number): boolean {
  const places = [0, 0.13, -0.29, 0.57, -0.83].map((by) => near + by * Math.max(1, Math.abs(near)))
  const known = places.flatMap((x) => {
    const [slope, given] = [slopeAt(f, x), claimed(x)]
    const size = Math.max(Math.abs(slope), Math.abs(given)) + 1e-9 * Math.abs(f(x))
    return Number.isFinite(f(x) + slope) ? [Math.abs(slope - given) <= 0.01 * size] : []
  })
  return !known.length || known.filter(Boolean).length > known.length / 2
}

/** Whether f is small at x against its values at that distance: so it is near a root, and not near a pole or a jump. */
export function isSmallBeside(f: RealFunction, x: number, distance: number): boolean {
  return [x - distance, x + distance].some((beside) => Math.abs(f(x)) <= Math.abs(f(beside)) / 2)
}

/** The same function, which throws where it has no value: a rule cannot do without one of its nodes. */
export const definedAtNodes = (f: RealFunction) => (x: number) => {
  const value = f(x)
  if (!Number.isFinite(value)) throw new Error(`f no está definida en el nodo x = ${writeNumber(x).text}.`)
  return value
}
