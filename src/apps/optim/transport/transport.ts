import { type ExactFraction, fractionZero } from '../../../engines/exact/fraction.ts'
import { total } from '../fractions.ts'
import type { Sense } from '../linear/model.ts'
import { type InitialMethod, type InitialStep, initialTransportSolution } from './initial.ts'
import { type ModiStep, modiOptimize } from './modi.ts'
import { type Costs, checkSize } from './table.ts'

export interface TransportProblem {
  costs: Costs
  supply: ExactFraction[]
  demand: ExactFraction[]
}

/** The balanced problem and its solution. Totals are profits when maximising; u, v and Δ are then of their negatives. */
export interface TransportResult extends TransportProblem {
  /** Supply less demand before balancing: when positive a dummy destination was added, when negative an origin. */
  excess: ExactFraction
  initialSteps: InitialStep[]
  /** The first holds the initial solution, the last the optimum. */
  steps: ModiStep[]
  multiple: boolean
}

export function* solveTransport(
  { costs, supply, demand }: TransportProblem,
  method: InitialMethod,
  sense: Sense,
): Generator<void, TransportResult> {
  const [m, n] = [costs.length, costs[0]!.length]
  if (m !== supply.length) throw new Error(`Hay ${m} filas de costos y ${supply.length} ofertas.`)
  if (n !== demand.length) throw new Error(`Hay ${n} columnas de costos y ${demand.length} demandas.`)
  if ([...supply, ...demand].some((amount) => amount.sign() < 0)) {
    throw new Error('Ofertas y demandas deben ser ≥ 0.')
  }
  checkSize(costs)
  const excess = total(supply).sub(total(demand))
  if (excess.sign() > 0) demand = [...demand, excess]
  if (excess.sign() < 0) supply = [...supply, excess.neg()]
  const balanced = supply.map((_, i) => demand.map((_, j) => costs[i]?.[j] ?? fractionZero))
  const toMin = sense === 'max' ? -1 : 1
  const working = balanced.map((row) => row.map((cost) => cost.mul(toMin)))
  const initial = yield* initialTransportSolution(working, supply, demand, method)
  const { steps, multiple } = yield* modiOptimize(working, initial.alloc, toMin)
  return {
    costs: balanced,
    supply,
    demand,
    excess,
    initialSteps: initial.steps,
    steps,
    multiple,
  }
}
