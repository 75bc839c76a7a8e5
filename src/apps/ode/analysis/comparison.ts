/** One initial-value problem by several methods, with the checks that say how far to trust them. */
import { type AdaptiveSolution, integrateAdaptive } from '../../../domain/ode/adaptive.ts'
import { doubtAboutSolution } from '../../../domain/ode/claimed-solution.ts'
import {
  type FixedStepMethod,
  type FixedStepSolution,
  integrateFixedStep,
  MOST_FIXED_STEPS,
  OdeMethodTable,
} from '../../../domain/ode/fixed-step.ts'
import type { OdeField } from '../../../domain/ode/runge-kutta.ts'

export type MethodId = FixedStepMethod | 'rk45'
export const METHOD_IDS = [...Object.keys(OdeMethodTable), 'rk45'] as MethodId[]

export interface OdeProblem {
  t0: number
  tf: number
  y0: number[]
  F: OdeField
  /** Of the components. */
  names: string[]
  steps: number
  tol: number
  /** The first component. */
  exact?: (t: number) => number
}

/** The first component of a solution. */
export interface Run {
  method: MethodId
  t: number[]
  values: number[]
  note?: string
}

/** The greatest error on the grid of a step h, and the order that it shows beside that of 2h. */
export interface Level {
  h: number
  error: number
  order?: number
}

export interface Comparison {
  /** Without an exact solution that is none. */
  problem: OdeProblem
  runs: Run[]
  /** All of the main method's solution, if it is among the methods. */
  whole?: FixedStepSolution | AdaptiveSolution
  /** The last values of RK4 with h and with h/2, when they disagree. */
  halving?: [coarse: number, fine: number]
  /** Why the exact solution that was given is not one. */
  doubt?: string
  studies: { method: FixedStepMethod; levels: Level[] }[]
}

export function* compareMethods(
  problem: OdeProblem,
  methods: MethodId[],
  main: MethodId,
  withStudies: boolean,
): Generator<void, Comparison> {
  const { F, t0, y0, tf, steps, tol } = problem
  const doubt = problem.exact && (yield* doubtAboutSolution(problem.exact, F, t0, y0, tf))
  const exact = doubt ? undefined : problem.exact
  const comparison: Comparison = { problem: { ...problem, exact }, runs: [], doubt, studies: [] }
  for (const method of methods) {
    const solution = yield* method === 'rk45'
      ? integrateAdaptive(F, t0, y0, tf, { tol })
      : withSteps(problem, steps, method)
    comparison.runs.push({ method, t: solution.t, values: solution.y.map((y) => y[0]!), note: solution.note })
    if (method === main) comparison.whole = solution
    if (withStudies && exact && method !== 'rk45') {
      comparison.studies.push({ method, levels: yield* convergenceStudy(problem, exact, method) })
    }
  }
  if (2 * steps <= MOST_FIXED_STEPS) {
    const pair = [yield* withSteps(problem, steps, 'rk4'), yield* withSteps(problem, 2 * steps, 'rk4')]
    const [coarse, fine] = pair.map(({ y, note }) => (note ? Number.NaN : y.at(-1)![0]!)) as [number, number]
    if (Math.abs(coarse - fine) > 0.001 * (1 + Math.abs(fine))) comparison.halving = [coarse, fine]
  }
  return comparison
}

/** The order at the finest step that shows one. */
export const estimateOrder = (levels: Level[]) => levels.findLast(({ order }) => order !== undefined)?.order

/** ∂f/∂y at the start of a single equation. */
export function stiffness({ F, t0, y0: [y = 0] }: OdeProblem): number {
  const h = 1e-6 * (Math.abs(y) || 1)
  return (F(t0, [y + h])[0]! - F(t0, [y - h])[0]!) / (2 * h)
}

/** Five halvings of the step, or as many as fit the limit of steps. */
function* convergenceStudy(problem: OdeProblem, exact: (t: number) => number, method: FixedStepMethod) {
  const levels: Level[] = []
  for (let steps = Math.max(4, problem.steps); levels.length < 5 && steps <= MOST_FIXED_STEPS; steps *= 2) {
    const { t, y, note } = yield* withSteps(problem, steps, method)
    let [error, size] = [note ? Number.NaN : 0, 0]
    for (let n = 0; n < t.length; n++) {
      error = Math.max(error, Math.abs(y[n]![0]! - exact(t[n]!)))
      size = Math.max(size, Math.abs(y[n]![0]!))
      if (n % 4096 === 0) yield
    }
    const rounding = 20 * Number.EPSILON * Math.sqrt(steps) * size
    const before = levels.at(-1)?.error ?? 0
    const order = before > rounding && error > rounding ? Math.log2(before / error) : undefined
    levels.push({ h: (problem.tf - problem.t0) / steps, error, order })
  }
  return levels
}

const withSteps = ({ F, t0, y0, tf }: OdeProblem, steps: number, method: FixedStepMethod) =>
  integrateFixedStep(F, t0, y0, (tf - t0) / steps, steps, method)
