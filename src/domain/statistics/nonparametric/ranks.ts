import type { Numbers } from '../lists.ts'

/**
 * The ranks 1 … n of a list, equal values sharing their mean rank. `ties` is Σ(t³ − t) over the groups of equal values:
 * what they take from the variance of a rank statistic.
 */
export function rankValues(values: Numbers): { ranks: number[]; ties: number } {
  // Sorting the numbers and looking each one up is several times as fast as sorting their rows by a comparison.
  const sorted = new Float64Array(values).sort()
  const rankAt = new Float64Array(sorted.length)
  let ties = 0
  for (let start = 0, end = 1; start < sorted.length; start = end++) {
    while (sorted[end] === sorted[start]) end++
    rankAt[start] = (start + end + 1) / 2
    ties += (end - start) ** 3 - (end - start)
  }
  return { ranks: values.map((x) => rankAt[countBelow(sorted, x)]!), ties }
}

function countBelow(sorted: Float64Array, x: number): number {
  let low = 0
  for (let high = sorted.length; low < high; ) {
    const middle = (low + high) >>> 1
    if (sorted[middle]! < x) low = middle + 1
    else high = middle
  }
  return low
}
