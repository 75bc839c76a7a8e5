/** Derivatives by differences, and what they can be trusted to say. */
import { jacobiEigen } from '../../../domain/linear-algebra/jacobi.ts'
import { solveLinearSystem } from '../../../domain/linear-algebra/lu.ts'
import { derivative5Point } from '../../../engines/numeric/numerical-tools.ts'

export type Objective = (...x: number[]) => number
export type PointKind = 'minimum' | 'maximum' | 'saddle' | 'inconclusive'

export function numericGradient(f: Objective, x: number[]): number[] {
  return stepsAt(x).map((h, i) =>
    derivative5Point((t) => f(...x.map((value, k) => (k === i ? t : value))), x[i]!, h),
  )
}

/** Whether a gradient is no more than what the rounding of a large f leaves in its differences. */
export const isRoundingNoise = (gradient: number[], x: number[], value: number) =>
  stepsAt(x).every((h, i) => Math.abs(gradient[i]!) * h <= Number.EPSILON * Math.abs(value))

function numericHessian(f: Objective, x: number[], h = stepsAt(x)): number[][] {
  const centre = f(...x)
  const H = x.map((): number[] => [])
  for (let i = 0; i < x.length; i++) {
    for (let j = i; j < x.length; j++) {
      const at = (p: number, q = 0) =>
        f(...x.map((value, k) => value + h[k]! * (k === i ? p : k === j ? q : 0)))
      const difference =
        i === j ? at(1) - 2 * centre + at(-1) : (at(1, 1) - at(1, -1) - at(-1, 1) + at(-1, -1)) / 4
      H[i]![j] = H[j]![i] = difference / (h[i]! * h[j]!)
    }
  }
  return H
}

/** The point to which Newton's method goes from x; null when the Hessian cannot be told from a singular one. */
export function newtonStep(f: Objective, x: number[], gradient: number[]): number[] | null {
  const H = numericHessian(f, x)
  const size = x.reduce((sum, value, i) => sum + Math.abs(value * gradient[i]!), Math.abs(f(...x)))
  const bends = curvatures(H, stepsAt(x))
  const noise = 4 * Number.EPSILON * (size + Math.max(...bends.map(Math.abs)))
  if (!bends.every((bend) => Math.abs(bend) > noise)) return null
  return solveLinearSystem(H, gradient)?.map((step, i) => x[i]! - step) ?? null
}

/**
 * What a point with a small gradient is. The Hessian is believed only when the stationary point is really near, and
 * it is much the same there and with a wider step: on x³ it is positive all the way to 0, but keeps fading. A coarse tolerance
 * ends further off: near is then what is less than half of the way from the start.
 */
export function classifyPoint(f: Objective, x: number[], start: number[]): PointKind {
  const h = stepsAt(x)
  const next = newtonStep(f, x, numericGradient(f, x))
  const distance = (from: number[]) => Math.hypot(...from.map((value, i) => value - next![i]!))
  const isNear = next?.every((value, i) => Math.abs(value - x[i]!) < 10 * h[i]!)
  if (!next || !(isNear || distance(x) < distance(start) / 2)) return 'inconclusive'
  const bends = curvatures(numericHessian(f, x), h)
  const wider = h.map((step) => 2 * step)
  const isSteady = [numericHessian(f, next), numericHessian(f, x, wider)].every((H) =>
    curvatures(H, h).every((bend, i) => Math.abs(bend / bends[i]! - 1) < 0.1),
  )
  if (!isSteady) return 'inconclusive'
  return bends.every((bend) => bend > 0) ? 'minimum' : bends.every((bend) => bend < 0) ? 'maximum' : 'saddle'
}

/**
 * A stationary point with the digits that the next step of Newton's method would leave standing: 0 for 4·10⁻⁸. Where that stands still,
 * differences over such steps tell no more than a billionth of them.
 */
export function settledPoint(f: Objective, x: number[]): number[] {
  const next = newtonStep(f, x, numericGradient(f, x)) ?? x
  const h = stepsAt(x)
  return x.map((value, i) => knownDigits(value, Math.max(2 * Math.abs(next[i]! - value), 1e-9 * h[i]!)))
}

/** A value without the decimals that an uncertainty of that size leaves to chance. */
export function knownDigits(value: number, uncertainty: number): number {
  const decimals = Math.floor(-Math.log10(uncertainty))
  return Number(value.toFixed(Math.min(Math.max(decimals, 0), 20))) + 0
}

const stepsAt = (x: number[]) => x.map((value) => 1e-4 * Math.max(1, Math.abs(value)))

/** The Hessian's eigenvalues with the steps as units, in which all its entries have the rounding noise of f. */
function curvatures(H: number[][], h: number[]): number[] {
  const scaled = H.map((row, i) => row.map((entry, j) => entry * (h[i]! * h[j]!)))
  return scaled.flat().every(Number.isFinite) ? jacobiEigen(scaled).values : h.map(() => Number.NaN)
}
