/** The cheapest choice of rows that covers all columns of a chart. */

export interface Chart {
  /** For each column, the rows that cover it. */
  columns: number[][]
  /** Of each row. */
  costs: number[]
}

export interface Cover {
  rows: number[]
  method: 'petrick' | 'search'
  /** False when the work was cut short, and a cheaper cover may exist. */
  isMinimal: boolean
}

export function cheapestCover(chart: Chart): Cover {
  const rows = chart.costs.length <= 22 ? byPetrick(chart) : undefined
  return rows ? { rows, method: 'petrick', isMinimal: true } : bySearch(chart)
}

const costOf = (rows: number[], costs: number[]) => rows.reduce((sum, row) => sum + costs[row]!, 0)

/** Multiplies the columns' sums out, a product being a set of bits. Undefined when they become too many. */
function byPetrick({ columns, costs }: Chart): number[] | undefined {
  let products = [0]
  for (const column of columns) {
    const sum = column.reduce((bits, row) => bits | (1 << row), 0)
    const kept = products.filter((product) => product & sum)
    const grown = products
      .filter((product) => !(product & sum))
      .flatMap((product) => column.map((row) => product | (1 << row)))
    // Only a product that did not have to grow can absorb one that did.
    products = [...kept, ...grown.filter((product) => !kept.some((small) => (small & product) === small))]
    if (products.length > 4000) return undefined
  }
  return products
    .map((product) => [...costs.keys()].filter((row) => (product >> row) & 1))
    .reduce((best, rows) => (costOf(rows, costs) < costOf(best, costs) ? rows : best))
}

/** So many entries of the chart may be looked at: some tens of milliseconds. */
const BUDGET = 4_000_000

/** Branch and bound. Its first descent is a greedy cover, which is always finished. */
function bySearch({ columns, costs }: Chart): Cover {
  let best = { rows: [] as number[], cost: Number.POSITIVE_INFINITY }
  let work = 0
  let isMinimal = true

  function search(open: number[][], rows: number[], cost: number) {
    if (!open.length) {
      if (cost < best.cost) best = { rows, cost }
      return
    }
    open.sort((one, other) => one.length - other.length)
    // Columns that share no row need a row each.
    const reach = new Uint16Array(costs.length)
    const isTaken = new Uint8Array(costs.length)
    let bound = cost
    for (const column of open) {
      work += column.length + 10
      for (const row of column) reach[row]!++
      if (column.some((row) => isTaken[row])) continue
      bound += Math.min(...column.map((row) => costs[row]!))
      for (const row of column) isTaken[row] = 1
    }
    let left = open
    for (const row of open[0]!.toSorted(
      (one, other) => reach[other]! - reach[one]! || costs[one]! - costs[other]!,
    )) {
      if (bound >= best.cost) return
      if (work > BUDGET && best.rows.length) {
        isMinimal = false
        return
      }
      search(
        left.filter((column) => !column.includes(row)),
        [...rows, row],
        cost + costs[row]!,
      )
      // Every cover with this row has been seen.
      left = left.map((column) => column.filter((other) => other !== row))
    }
  }
  search([...columns], [], 0)
  return { rows: best.rows, method: 'search', isMinimal }
}
