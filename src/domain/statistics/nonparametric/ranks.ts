import { listSum, type Numbers } from '../lists.ts'

/** The ranks 1 … n of a list, equal values sharing their mean rank. */
export function midranks(values: Numbers): number[] {
  const ranks = new Array<number>(values.length)
  forEachTie(values, (rows, first) => {
    for (const row of rows) ranks[row] = first + (rows.length + 1) / 2
  })
  return ranks
}

/** Σ(t³ − t) over the groups of equal values: what ties take from the variance of a rank statistic. */
export function tieSum(values: Numbers): number {
  const terms: number[] = []
  forEachTie(values, (rows) => terms.push(rows.length ** 3 - rows.length))
  return listSum(terms)
}

/** Calls `visit` with the rows of each distinct value, ascending, and the number of lesser values. */
function forEachTie(values: Numbers, visit: (rows: Uint32Array, first: number) => void) {
  const order = Uint32Array.from(values, (_, i) => i).sort((i, j) => values[i]! - values[j]!)
  for (let start = 0, end = 0; start < order.length; start = end) {
    while (end < order.length && values[order[end]!] === values[order[start]!]) end++
    visit(order.subarray(start, end), start)
  }
}
