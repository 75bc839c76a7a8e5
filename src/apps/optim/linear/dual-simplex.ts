/*
 * Solves a linear model whose starting basis already has the right cost signs but may break some
 * constraints. Constraints become ≤ rows, each with its own slack, and the costs are put in
 * maximising form. Each pass reads the current tableau, records one step for display, and then
 * either returns or pivots to the tableau of the next pass. Whatever the outcome, the result
 * carries the steps recorded so far.
 */
import { fractionOne, fractionZero } from '../../../engines/exact/fraction.ts'
import { dot, indexOfLeast } from '../fractions.ts'
import type { LpModel } from './model.ts'
import type { Optimum } from './simplex.ts'
import { addedName } from './standard-form.ts'
import { columnValues, pivotTableau, reducedCosts, type Tableau, type TableauStep } from './tableau.ts'
import { BigMValue, formatLpValue } from './values.ts'

export interface DualSimplexResult {
  status: 'optimal' | 'infeasible' | 'not-applicable' | 'error'
  message: string
  steps: TableauStep[]
  optimum?: Optimum
}

/** Starts from the slacks, with a Z row that is optimal already, and pivots until the point is feasible. */
export function* solveDualSimplex({
  vars,
  sign,
  cons,
  c,
  sense,
}: LpModel): Generator<void, DualSimplexResult> {
  const steps: TableauStep[] = []
  const result = (status: DualSimplexResult['status'], message: string) => ({ status, message, steps })
  if (sign.some((kind) => kind !== 'pos')) {
    return result('not-applicable', 'El simplex dual de esta app requiere todas las variables ≥ 0.')
  }
  const rows = cons.flatMap(({ a, op, b }) =>
    FACTORS[op].map((factor) => ({ a: a.map((entry) => entry.mul(factor)), b: b.mul(factor) })),
  )
  const cols = [...vars, ...rows.map((_, i) => addedName('s', i, vars))]
  // Slack columns lie past the end of `c`, so they cost 0. Minimising 3x + y becomes maximising
  // −3x − y, with costs −3 and −1.
  const costs = cols.map((_, j) => c[j]?.mul(sense === 'min' ? -1 : 1) ?? fractionZero)
  let tableau: Tableau = {
    T: rows.map(({ a }, i) => [...a, ...rows.map((_, k) => (k === i ? fractionOne : fractionZero))]),
    rhs: rows.map(({ b }) => b),
    basis: rows.map((_, i) => vars.length + i),
  }
  // The starting basis holds only slacks of cost 0, so each zⱼ − cⱼ starts as −cⱼ, and costs ≤ 0
  // give a Z row ≥ 0.
  const isDualFeasible = costs.every((cost) => cost.sign() <= 0)

  // A pass records exactly one step before it pivots, so the number of steps also bounds the
  // pivots.
  while (steps.length < MOST_ITERATIONS) {
    yield
    const { T, rhs, basis } = tableau
    const [reduced, values] = [reducedCosts(tableau, costs), columnValues(tableau)]
    const record = (note: string, marks?: Partial<TableauStep>) =>
      steps.push({
        ...tableau,
        phase: 0,
        cols,
        zrow: reduced.map((cost) => new BigMValue(cost)),
        zval: new BigMValue(dot(costs, values)),
        ...marks,
        note: isDualFeasible && !steps.length ? `${INTRO} ${note}` : note,
      })
    // Tested inside the loop so that the unsuitable first table is recorded before the refusal.
    if (!isDualFeasible) {
      record(
        'La fila Z tiene coeficientes negativos: la tabla inicial no es dual factible, así que el simplex dual no se puede aplicar directamente (usa gran M o dos fases).',
      )
      return result(
        'not-applicable',
        'La tabla inicial no es dual factible (hace falta cⱼ ≤ 0 en la forma de máximo; p. ej. minimizar con costos ≥ 0).',
      )
    }
    const leaving = indexOfLeast(rhs)
    if (rhs[leaving]!.sign() >= 0) {
      record('Todos los lados derechos son ≥ 0: la tabla es factible y óptima.')
      const x = values.slice(0, vars.length)
      // The value is taken from `c`, not `costs`, so a minimum comes out with its own sign.
      return { ...result('optimal', 'Solución óptima por simplex dual.'), optimum: { x, z: dot(c, x) } }
    }
    // Only a negative entry can turn the negative right side positive. The smallest ratio keeps
    // the Z row ≥ 0: with entries −1, −2 and reduced costs 3, 4 the ratios are 3 and 2, so the
    // second column enters and the first cost becomes 3 − 4/2 = 1. Entering the first would leave
    // 4 − 3·2 = −2.
    const colRatios = T[leaving]!.map((entry, j) => (entry.sign() < 0 ? reduced[j]!.div(entry).abs() : null))
    const entering = indexOfLeast(colRatios)
    const leaves = `Sale ${cols[basis[leaving]!]} (lado derecho más negativo`
    if (entering < 0) {
      record(`${leaves}), pero su fila no tiene coeficientes negativos: el problema es infactible.`, {
        leaving,
        colRatios,
      })
      return result('infeasible', 'Problema infactible (detectado por el simplex dual).')
    }
    record(
      `${leaves} = ${formatLpValue(rhs[leaving]!)}); entra ${cols[entering]} (mínimo |(zⱼ − cⱼ)/aᵣⱼ| = ${formatLpValue(colRatios[entering]!)}).`,
      { leaving, entering, colRatios },
    )
    tableau = pivotTableau(tableau, leaving, entering)
  }
  return result('error', 'Demasiadas iteraciones.')
}

/** What turns a constraint into rows with ≤. */
const FACTORS = { '<=': [1], '>=': [-1], '=': [1, -1] }
const MOST_ITERATIONS = 300
const INTRO =
  'Tabla inicial: las restricciones ≥ se multiplican por −1 para usar holguras; la fila Z es dual factible (todos ≥ 0).'
