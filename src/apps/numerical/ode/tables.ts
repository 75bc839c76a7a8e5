/** The integrators' runs as the tables that a course writes. Both are for `runInSlices`; bad arguments throw. */
import { integrateAdaptive } from '../../../domain/ode/adaptive.ts'
import { integrateFixedStep, MOST_FIXED_STEPS, OdeMethodTable } from '../../../domain/ode/fixed-step.ts'
import type { OdeField } from '../../../domain/ode/runge-kutta.ts'

export interface OdeProblem {
  field: OdeField
  t0: number
  y0: number[]
  tf: number
  names: string[]
  /** The first unknown's exact solution. */
  exact?: (t: number) => number
}

/**
 * The cells of `rows` line up with `columns`, and an undefined cell stands where a row has no such
 * value. `t` and `y` keep the same points by row index.
 */
export interface OdeTable {
  t: number[]
  y: (readonly number[])[]
  columns: string[]
  rows: (number | undefined)[][]
  /** Why the run ended before tf, if it did. */
  note?: string
  /**
   * Only the adaptive run can fill this: `fixedStepOde` hands on just t, y and note.
   */
  rejected?: number
}

/** The step is changed a little where that makes the last one end at tf. */
export function* fixedStepOde(
  problem: OdeProblem,
  h: number,
  method: 'euler' | 'heun' | 'midpoint' | 'rk4',
): Generator<void, OdeTable> {
  const { field, t0, y0, tf, names } = checked(problem)
  // Rounding to whole steps is what shifts h: from 0 to 1 with h = 0.3, 3.33 becomes 3 steps of
  // 0.333. An h longer than twice the interval would round to 0, hence the minimum of 1.
  const steps = Math.max(1, Math.round((tf - t0) / h))
  if (steps > MOST_FIXED_STEPS) throw new Error('Demasiados pasos (máx. 200 000): aumenta h.')
  const { t, y, k, note } = yield* integrateFixedStep(field, t0, y0, (tf - t0) / steps, steps, method)
  // Stages get columns for a single unknown only, since each cell holds just component 0 of a
  // stage.
  const stages =
    names.length > 1 ? [] : method === 'euler' ? ['k₁ = f(tₙ, yₙ)'] : OdeMethodTable[method].stages
  return yield* tabulate(problem, { t, y, note }, [...stateColumns(names), ...stages], (n) => [
    ...y[n]!,
    ...stages.map((_, stage) => k[n]?.[stage]?.[0]),
  ])
}

export function* adaptiveOde(problem: OdeProblem, tol: number): Generator<void, OdeTable> {
  const { field, t0, y0, tf, names } = checked(problem)
  const options = { tol, hMax: (tf - t0) / 4, h0: (tf - t0) / 100, maxSteps: 100_000 }
  const { h, err, ...run } = yield* integrateAdaptive(field, t0, y0, tf, options)
  // Row 0 is the starting point, to which no step has led, so it has neither h nor local error.
  return yield* tabulate(problem, run, ['h', ...stateColumns(names), 'error local'], (n) =>
    n ? [h[n], ...run.y[n]!, err[n]] : [undefined, ...y0, undefined],
  )
}

const stateColumns = (names: string[]) => names.map((name) => `${name}ₙ`)

function checked(problem: OdeProblem): OdeProblem {
  // Negated so that a NaN at either end is refused too.
  if (!(problem.tf > problem.t0)) throw new Error('tf debe ser mayor que t₀.')
  return problem
}

function* tabulate(
  { exact }: OdeProblem,
  run: Omit<OdeTable, 'columns' | 'rows'>,
  columns: string[],
  cells: (n: number) => (number | undefined)[],
): Generator<void, OdeTable> {
  const rows: OdeTable['rows'] = []
  for (const [n, t] of run.t.entries()) {
    const value = exact?.(t)
    rows.push([n, t, ...cells(n), ...(value === undefined ? [] : [value, Math.abs(value - run.y[n]![0]!)])])
    // Hands control back after rows 1023, 2047 and so on, so that a long table is built in slices.
    if (n % 1024 === 1023) yield
  }
  return { ...run, rows, columns: ['n', 'tₙ', ...columns, ...(exact ? ['exacta', '|error|'] : [])] }
}
