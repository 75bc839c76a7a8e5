/** The u-v method: from a basic solution of a transport problem to an optimal one. */
import { type ExactFraction, fractionZero } from '../../../engines/exact/fraction.ts'
import { indexOfLeast } from '../fractions.ts'
import { type Allocation, type Cell, type Costs, cellName, costOf, formatAmount } from './table.ts'

export interface ModiStep {
  /** Before the change. */
  alloc: Allocation
  cost: ExactFraction
  /** As in "costo 435", or "ganancia 145" when maximising. */
  total: string
  u: ExactFraction[]
  v: ExactFraction[]
  /** cᵢⱼ − uᵢ − vⱼ */
  delta: Costs
  /** The entering cell first; cells at even places gain, the others give. Empty in the last step. */
  cycle: Cell[]
  text: string
}

/** `toMin` is −1 where the costs are negated profits, which the steps give as they are. */
export function* modiOptimize(
  costs: Costs,
  start: Allocation,
  toMin: number,
): Generator<void, { steps: ModiStep[]; multiple: boolean }> {
  const steps: ModiStep[] = []
  const width = costs[0]!.length
  for (let alloc = start; steps.length <= MOST_ITERATIONS; ) {
    yield
    const { u, v } = modiPotentials(costs, alloc)
    const delta = costs.map((row, i) => row.map((cost, j) => cost.sub(u[i]!).sub(v[j]!)))
    const cost = costOf(costs, alloc).mul(toMin)
    const total = `${toMin < 0 ? 'ganancia' : 'costo'} ${formatAmount(cost)}`
    const step = { alloc, cost, total, u, v, delta }
    const at = indexOfLeast(delta.flat())
    const entering: Cell = [Math.floor(at / width), at % width]
    const gain = delta[entering[0]]![entering[1]]!
    if (gain.sign() >= 0) {
      const multiple = hasOtherOptimum(alloc, delta)
      const remark = multiple ? ' Hay un Δ = 0: existen óptimos alternativos.' : ''
      const text = `Todos los cᵢⱼ − uᵢ − vⱼ ≥ 0: solución óptima con ${total}.${remark}`
      return { steps: [...steps, { ...step, cycle: [], text }], multiple }
    }

    const amountAt = ([i, j]: Cell) => step.alloc[i]![j]
    const isBasic = (cell: Cell) => Boolean(amountAt(cell))
    const cycle = findTransportCycle(alloc, entering, isBasic, isBasic)
    if (!cycle) throw new Error('No se encontró el ciclo (solución básica degenerada no conexa).')
    const leaving = cycle[indexOfLeast(cycle.map((cell, place) => (place % 2 ? amountAt(cell)! : null)))]!
    const theta = amountAt(leaving)!
    const text =
      `Entra ${cellName(entering)} con Δ = ${formatAmount(gain)}; ` +
      `ciclo de ${cycle.length} celdas, θ = ${formatAmount(theta)}; sale ${cellName(leaving)}.`
    steps.push({ ...step, cycle, text })
    alloc = alloc.map((row) => [...row])
    for (const [place, [i, j]] of cycle.entries()) {
      alloc[i]![j] = (alloc[i]![j] ?? fractionZero).add(place % 2 ? theta.neg() : theta)
    }
    alloc[leaving[0]]![leaving[1]] = null
  }
  throw new Error(`MODI no convergió en ${MOST_ITERATIONS} iteraciones.`)
}

const MOST_ITERATIONS = 200

/** u₁ = 0, and uᵢ + vⱼ = cᵢⱼ in every basic cell. */
function modiPotentials(costs: Costs, alloc: Allocation) {
  const u = [fractionZero]
  const v: ExactFraction[] = []
  const rows = [0]
  for (const i of rows) {
    for (const [j, amount] of alloc[i]!.entries()) {
      if (!amount || v[j]) continue
      v[j] = costs[i]![j]!.sub(u[i]!)
      for (const k of alloc.keys()) {
        if (!alloc[k]![j] || u[k]) continue
        u[k] = costs[k]![j]!.sub(v[j])
        rows.push(k)
      }
    }
  }
  return { u, v }
}

/** A loop through the cell in which cells that can give and cells that can gain take turns; breadth first. */
function findTransportCycle(
  alloc: Allocation,
  entering: Cell,
  canGive: (cell: Cell) => boolean,
  canGain: (cell: Cell) => boolean,
): Cell[] | undefined {
  const pathToColumn = new Map<number, Cell[]>([[entering[1], []]])
  const seenRows = new Set<number>()
  for (const [j, path] of pathToColumn) {
    for (const [i, row] of alloc.entries()) {
      if (seenRows.has(i) || !canGive([i, j])) continue
      if (i === entering[0]) return [entering, [i, j], ...path]
      seenRows.add(i)
      for (const k of row.keys()) {
        if (!pathToColumn.has(k) && canGain([i, k])) pathToColumn.set(k, [[i, k], [i, j], ...path])
      }
    }
  }
  return undefined
}

/** An empty cell with Δ = 0 is not enough: some loop through it must move a positive amount at no cost. */
function hasOtherOptimum(alloc: Allocation, delta: Costs): boolean {
  const carries = ([i, j]: Cell) => alloc[i]![j]?.sign() === 1
  const isFree = ([i, j]: Cell) => delta[i]![j]!.isZero()
  return alloc.some((row, i) =>
    row.some((amount, j) => !amount && isFree([i, j]) && findTransportCycle(alloc, [i, j], carries, isFree)),
  )
}
