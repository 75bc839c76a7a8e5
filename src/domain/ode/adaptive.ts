import { writeNumber } from '../../engines/text/write-number.ts'
import { advance, type OdeField } from './runge-kutta.ts'

export interface AdaptiveOptions {
  /** Of the error of one step, divided by 1 + |y|. */
  tol?: number
  hMax?: number
  h0?: number
  maxSteps?: number
  /** Asked after each accepted step; true ends the run there. */
  stop?(t: number, y: readonly number[]): boolean
}

/** The accepted points, each with the size and the estimated error of the step that led to it (0 at the start). */
export interface AdaptiveSolution {
  t: number[]
  y: (readonly number[])[]
  h: number[]
  err: number[]
  rejected: number
  /** Why it ended early, if it did. */
  note?: string
}

/**
 * Dormand–Prince 5(4) from t0 to tEnd, which may lie before it. A step that fails at the least size ends the run: there
 * is no solution beyond a pole. For `runAtOnce` or `runInSlices`; a tolerance that is not positive throws.
 */
export function* integrateAdaptive(
  field: OdeField,
  t0: number,
  y0: readonly number[],
  tEnd: number,
  options: AdaptiveOptions = {},
): Generator<void, AdaptiveSolution> {
  const length = Math.abs(tEnd - t0)
  const { tol = 1e-8, hMax = length / 10, h0 = length / 200, maxSteps = 50_000, stop } = options
  if (!(tol > 0)) throw new Error('La tolerancia debe ser positiva.')
  const direction = tEnd < t0 ? -1 : 1
  const solution: AdaptiveSolution = { t: [t0], y: [y0], h: [0], err: [0], rejected: 0 }
  let [t, y, slope, h] = [t0, y0, field(t0, y0), Math.min(h0, hMax) || 0.001]

  for (let trial = 1; direction * (tEnd - t) > 0; trial++) {
    if (solution.t.length > maxSteps)
      return { ...solution, note: `Se alcanzó el máximo de ${maxSteps} pasos.` }
    const least = Math.max(1e-14 * Math.abs(t), 1e-18 * length)
    const left = Math.abs(tEnd - t)
    const isLast = h >= left * (1 - 1e-9)
    if (isLast) h = left
    const { next, slopes, error } = tryStep(field, t, y, slope, direction * h)
    if (error <= tol) {
      ;[t, y, slope] = [isLast ? tEnd : t + direction * h, next, slopes[6]!]
      solution.t.push(t)
      solution.y.push(y)
      solution.h.push(h)
      solution.err.push(error)
      if (stop?.(t, y)) break
    } else {
      solution.rejected++
      if (h <= least) return { ...solution, note: whyStuck(t, y0, y, error) }
    }
    const factor = Number.isNaN(error) ? 0.2 : Math.min(5, Math.max(0.2, 0.9 * (tol / error) ** 0.2))
    h = Math.max(least, Math.min(hMax, h * factor))
    if (trial % 128 === 0) yield
  }
  return solution
}

/** The error is NaN where the step leaves the domain of the field. */
function tryStep(field: OdeField, t: number, y: readonly number[], slope: readonly number[], h: number) {
  const slopes = [slope]
  let next = y
  for (let stage = 0; stage < NODES.length; stage++) {
    next = advance(y, h, STAGES[stage]!, slopes)
    slopes.push(field(t + NODES[stage]! * h, next))
  }
  let error = 0
  for (let i = 0; i < y.length; i++) {
    let [sum, steepest] = [0, 0]
    for (let j = 0; j < slopes.length; j++) {
      sum += ERROR_WEIGHTS[j]! * slopes[j]![i]!
      steepest = Math.max(steepest, Math.abs(slopes[j]![i]!))
    }
    // Across a pole the two formulas may agree by chance. A slope that grows and then changes its sign gives it away.
    const [first, last] = [slope[i]!, slopes[6]![i]!]
    const isPole = first * last < 0 && steepest > 1.5 * Math.max(Math.abs(first), Math.abs(last))
    const size = 1 + Math.max(Math.abs(y[i]!), Math.abs(next[i]!))
    error = Math.max(
      error,
      Number.isFinite(size) ? Math.abs(h * (isPole ? steepest : sum)) / size : Number.NaN,
    )
  }
  return { next, slopes, error }
}

function whyStuck(t: number, y0: readonly number[], y: readonly number[], error: number): string {
  const near = `cerca de t ≈ ${writeNumber(t, 4).text}`
  if (y.some((value, i) => Math.abs(value) > 1e5 * (1 + Math.abs(y0[i]!)))) {
    return `La solución se hizo infinita ${near}.`
  }
  return Number.isNaN(error)
    ? `La ecuación deja de estar definida ${near}.`
    : `Ni el paso mínimo cumple la tolerancia ${near}: puede haber un polo, y la solución no sigue.`
}

const NODES = [1 / 5, 3 / 10, 4 / 5, 8 / 9, 1, 1]
/** The last row gives the new point, so its slope is the first of the next step. */
const STAGES = [
  [1 / 5],
  [3 / 40, 9 / 40],
  [44 / 45, -56 / 15, 32 / 9],
  [19372 / 6561, -25360 / 2187, 64448 / 6561, -212 / 729],
  [9017 / 3168, -355 / 33, 46732 / 5247, 49 / 176, -5103 / 18656],
  [35 / 384, 0, 500 / 1113, 125 / 192, -2187 / 6784, 11 / 84],
]
/** The weights of order 5 less those of order 4. */
const ERROR_WEIGHTS = [71 / 57600, 0, -71 / 16695, 71 / 1920, -17253 / 339200, 22 / 525, -1 / 40]
