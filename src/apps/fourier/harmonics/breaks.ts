import { findLandmarks } from '../../../engines/numeric/analysis/landmarks.ts'
import { isEntire } from '../../../engines/numeric/formula/entire.ts'
import { compileJet } from '../../../engines/numeric/jets.ts'
import type { Stretch } from './pieces.ts'

export interface JumpPoint {
  x: number
  left: number
  right: number
}

/** Where a stretch is not smooth, in order and with its two ends; `poles` are those where it is unbounded. */
export function findBreaks({ f, formula, shift, a, b }: Stretch): { cuts: number[]; poles: number[] } {
  if (isEntire(formula.tree)) return { cuts: [a, b], poles: [] }
  const look = (g: (x: number) => number) => findLandmarks(g, a, b, { samples: 600, maxEvaluations: 30_000 })
  const { jumps, poles } = look(f)
  let corners: number[] = []
  try {
    const jet = compileJet(formula.tree, 'x')
    const slopes = look((x) => jet(x + shift, 1)[1]!)
    corners = [...slopes.jumps, ...slopes.poles, ...slopes.edges]
  } catch {
    // A function without a rule for its slope: the quadrature closes in on its corners by itself.
  }
  const inner = distinct([a, b, ...poles, ...jumps, ...corners], 1e-9 * (b - a))
  return { cuts: inner.sort((p, q) => p - q), poles }
}

/** The jumps among the candidates, the largest first. `size` is the signal's. Unlike a steep slope, a jump does not shrink with δ. */
export function detectJumps(
  f: (x: number) => number,
  candidates: number[],
  L: number,
  size: number,
): JumpPoint[] {
  const jumps = distinct(candidates, 1e-9 * L).flatMap((x) => {
    // No nearer: floor takes what is within 10⁻¹² of a whole number for that number.
    const [wide, narrow] = [1e-7, 1e-9].map((part) => [f(x - part * L), f(x + part * L)] as const)
    const [left, right] = narrow!
      .map((value, side) => value + (value - wide![side]!) / 99)
      .map((limit, side) => (Math.abs(limit) < 1e-9 * size + Math.abs(limit - wide![side]!) ? 0 : limit)) as [
      number,
      number,
    ]
    const [gap, wideGap] = [Math.abs(narrow![1] - narrow![0]), Math.abs(wide![1] - wide![0])]
    return gap > 1e-11 * size && Math.abs(wideGap / gap - 1) < 0.1 ? [{ x, left, right }] : []
  })
  const height = ({ left, right }: JumpPoint) => Number(Math.abs(right - left).toPrecision(8))
  return jumps.sort((p, q) => height(q) - height(p))
}

/** Whether the slope grows without bound beside the point, as that of √|x| does at 0. */
export function isSteep(f: (x: number) => number, x: number, L: number, size: number): boolean {
  return [-L, L].some((side) => {
    const slopes = [1e-3, 1e-4, 1e-5].map(
      (part) => Math.abs(f(x + 2 * part * side) - f(x + part * side)) / part,
    )
    return slopes.slice(1).every((slope, i) => slope > 1.25 * slopes[i]! + 1e-3 * size)
  })
}

const distinct = (values: number[], apart: number) =>
  values.filter((x, i) => values.findIndex((other) => Math.abs(other - x) <= apart) === i)
