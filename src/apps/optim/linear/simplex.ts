/** The primal simplex, by big M or by two phases, in exact arithmetic. */
import { ExactFraction, fractionZero } from '../../../engines/exact/fraction.ts'
import { dot } from '../fractions.ts'
import type { LpModel } from './model.ts'
import { findOtherOptimum } from './optimal-face.ts'
import { type PhaseEnd, type Rule, runSimplexPhase, type SimplexRun } from './phase.ts'
import { buildStandardForm, type StandardForm, variableValuesFromColumns } from './standard-form.ts'
import { columnValues, pivotTableau, type Tableau, type TableauStep } from './tableau.ts'

export interface Optimum {
  x: ExactFraction[]
  /** In the model's own sense. */
  z: ExactFraction
}

export interface SimplexOptimum extends Optimum {
  /** Whether a different point is optimal too. */
  multiple: boolean
  /** Such a point, unless what was found is a ray. */
  alternative?: { x: ExactFraction[]; entering: string }
  form: StandardForm
  /** An optimal tableau without an artificial in its basis. */
  final: Tableau
  /** The rows that were dropped, because they follow from the others. */
  redundant: ExactFraction[][]
}

/**
 * `optimum` is present only when the status is optimal. `steps` is empty when nothing was
 * recorded, and error means that the iteration limit was reached.
 */
export interface SimplexResult {
  status: 'optimal' | 'infeasible' | 'unbounded' | 'error'
  message: string
  steps: TableauStep[]
  pivots: number
  degenerate: boolean
  blandUsed: boolean
  optimum?: SimplexOptimum
}

/**
 * Runs phase 1 or the big M pass, rules out infeasible and unbounded models, drives out the
 * remaining artificials, and then optimises over the real columns. As a generator it yields
 * between pivots, so the caller can pause it, and the result is its return value.
 */
export function* solveSimplex(
  model: LpModel,
  {
    method = 'bigM',
    rule = 'auto',
    record = true,
  }: { method?: 'bigM' | 'twoPhase'; rule?: Rule; record?: boolean } = {},
): Generator<void, SimplexResult> {
  const form = buildStandardForm(model)
  const names = form.cols.map(({ name }) => name)
  // This must be a prefix of `names`, because a phase lets the first columns enter and
  // driveOutArtificials compares indices with its length. buildStandardForm ensures it by adding
  // the artificials last.
  const real = names.filter((_, j) => form.cols[j]!.kind !== 'a')
  const penalties = form.cols.map(({ kind }) => (kind === 'a' ? new ExactFraction(-1) : fractionZero))
  const run: SimplexRun = {
    tableau: { T: form.A, rhs: form.b, basis: form.identity },
    rule,
    bland: rule === 'bland',
    degenerate: false,
    pivots: 0,
    steps: record ? [] : undefined,
  }
  const hasZeroBasic = () => run.tableau.rhs.some((value) => value.isZero())
  const result = (status: SimplexResult['status'], message: string): SimplexResult => ({
    status,
    message,
    steps: run.steps ?? [],
    pivots: run.pivots,
    degenerate: run.degenerate || hasZeroBasic(),
    blandUsed: run.bland,
  })

  const hasArtificials = real.length < names.length
  // Without artificials the slacks already give a feasible basis, so there is no phase 1, even
  // when two phases were asked for.
  const hasTwoPhases = hasArtificials && method === 'twoPhase'
  let end: PhaseEnd = yield* runSimplexPhase(
    run,
    hasTwoPhases
      ? { phase: 1, cols: names, costs: penalties, intro: INTROS.first }
      : {
          phase: 0,
          cols: names,
          costs: form.cmax,
          penalties,
          intro: hasArtificials ? INTROS.bigM : INTROS.slacks,
        },
  )
  if (end === 'maxiter') return result('error', MESSAGES.maxiter)
  // The product is minus the sum of the artificials: one left at 2 gives −2, so no feasible point
  // was reached. This comes before the unbounded test, because big M can also end without a
  // leaving row while an artificial is positive.
  if (!dot(penalties, columnValues(run.tableau)).isZero()) {
    return result('infeasible', hasTwoPhases ? MESSAGES.firstPhaseFails : MESSAGES.artificialStays)
  }
  if (end === 'unbounded') return result('unbounded', MESSAGES.unbounded)

  // Big M is done, but its basis may hold an artificial at 0: an unseen second phase then gives a clean final tableau.
  const second: SimplexRun = hasTwoPhases ? run : { ...run, bland: true, steps: undefined }
  // For big M, `second` is a copy, so its pivots and new tableaux leave the recorded run and its
  // count untouched. The artificials must go first, since phase 2 stops them from entering but not
  // from being basic.
  const { redundant, remark } = yield* driveOutArtificials(second, names, real.length)
  end = yield* runSimplexPhase(second, {
    phase: 2,
    cols: real,
    costs: form.cmax,
    intro: INTROS.second + remark,
  })
  if (end !== 'optimal') return result(end === 'maxiter' ? 'error' : end, MESSAGES[end])

  const final = second.tableau
  const x = variableValuesFromColumns(form, columnValues(final))
  const other = yield* findOtherOptimum(form, final)
  // z uses the model's own costs, not `cmax`, so a minimum needs no change of sign.
  const optimum: SimplexOptimum = { x, z: dot(model.c, x), multiple: Boolean(other), form, final, redundant }
  let message = 'Solución óptima encontrada.'
  if (other) {
    // A basis fixes its solution, so another point must use a column outside it. The basis of
    // `run` is the one in the last table shown.
    const entering = names.find((_, j) => !other.values[j]!.isZero() && !run.tableau.basis.includes(j))!
    // For a ray the values are a direction, not a point, so there is no second vertex to give.
    if (!other.isRay) optimum.alternative = { x: variableValuesFromColumns(form, other.values), entering }
    message = other.isRay
      ? `Óptimos múltiples: ${entering} tiene costo reducido 0 y puede crecer sin límite (rayo óptimo).`
      : `Óptimos múltiples: ${entering} es no básica con costo reducido 0; todo el segmento entre los dos vértices es óptimo.`
  }
  if (hasZeroBasic()) message += ' Hay degeneración (alguna básica vale 0).'
  return { ...result('optimal', message), optimum }
}

/**
 * Nothing is solved until the returned generator is run.
 */
export const quickSolveLp = (model: LpModel) => solveSimplex(model, { method: 'twoPhase', record: false })

const INTROS = {
  slacks: 'Tabla inicial: las holguras forman la base.',
  bigM: 'Tabla inicial (gran M): las artificiales tienen costo −M y la fila Z se ajusta para que sean básicas.',
  first: 'Fase 1: se maximiza −Σa (se minimiza la suma de artificiales).',
  second: 'Fase 2: se eliminan las artificiales y se usa la función objetivo original.',
}

/**
 * The keys maxiter and unbounded match the values of PhaseEnd, which look them up directly.
 */
const MESSAGES = {
  maxiter: 'Se superó el número máximo de iteraciones.',
  unbounded:
    'Solución no acotada: la columna que entra no tiene coeficientes positivos (el objetivo crece sin límite).',
  artificialStays: 'Problema infactible: en la tabla óptima queda una artificial con valor positivo.',
  firstPhaseFails:
    'Problema infactible: el óptimo de la fase 1 es menor que 0 (no se pueden anular las artificiales).',
}

/** An artificial that stayed basic at 0 could grow again. The artificials are the columns from `firstArtificial` on. */
function* driveOutArtificials(run: SimplexRun, names: string[], firstArtificial: number) {
  const redundant: ExactFraction[][] = []
  let remark = ''
  // The list is taken before the loop, since each round replaces the tableau. The row is looked up
  // afresh, because dropping one shifts those after it.
  for (const artificial of run.tableau.basis.filter((j) => j >= firstArtificial)) {
    yield
    const { T, rhs, basis } = run.tableau
    const row = basis.indexOf(artificial)
    // The artificial has a 1 in its own row, so an entry is always found. If it lies before
    // `firstArtificial`, a real column can take its place.
    const entering = T[row]!.findIndex((entry) => !entry.isZero())
    if (entering < firstArtificial) {
      // The pivot entry may be negative here. The right-hand side of this row is 0, so the pivot
      // changes no other right-hand side and the point stays feasible.
      run.tableau = pivotTableau(run.tableau, row, entering)
      run.pivots++
      remark += ` ${names[artificial]} seguía en la base con valor 0: entra ${names[entering]} en su lugar.`
    } else {
      const isKept = (_: unknown, i: number) => i !== row
      run.tableau = { T: T.filter(isKept), rhs: rhs.filter(isKept), basis: basis.filter(isKept) }
      // With x + y = 2 and 2x + 2y = 4, the second row ends as 0 for x and y, and −2 and 1 for the
      // artificials. Those entries tell sensitivityAnalysis which constraints depend on each other
      // and cannot move alone.
      redundant.push(T[row]!)
      remark += ` La fila de ${names[artificial]} es redundante y se quita.`
    }
  }
  return { redundant, remark }
}
