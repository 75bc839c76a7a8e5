import { listSum, type Numbers } from '../../../domain/statistics/lists.ts'
import { fitModel } from '../../../domain/statistics/regression/fit-model.ts'

/** The least-squares line y = m·x + b. Two points say nothing of the scatter: `um`, `ub` and `sy` are then NaN. */
export interface LineFit {
  m: number
  b: number
  r: number
  r2: number
  /** The standard uncertainties of m and b. */
  um: number
  ub: number
  /** The standard deviation of the points about the line. */
  sy: number
  n: number
}

/** Null without two points of different x. */
export function linearFitWithUncertainty(points: readonly Numbers[]): LineFit | null {
  const [xs, ys] = [points.map(([x]) => x!), points.map(([, y]) => y!)]
  if (xs.every((x) => x === xs[0])) return null
  const { params, r = 1, r2, s, n } = fitModel('linear', xs, ys)
  const [b, m] = [params[0]!, params[1]!]
  // What is left of points that lie on a line is rounding, not scatter.
  const scatter = s <= (1e-14 * listSum(ys, Math.abs)) / n ? 0 : 1
  return { m: m.value, b: b.value, r, r2, um: m.se * scatter, ub: b.se * scatter, sy: s * scatter, n }
}
