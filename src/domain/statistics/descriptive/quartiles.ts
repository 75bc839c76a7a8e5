import { type Numbers, sortedCopy } from '../lists.ts'

/** Quartiles and percentiles in the conventions that textbooks, calculators and spreadsheets use. */

/** The halves of the TI-84 and Casio calculators, and the sample quantiles of types 7 and 6. */
export type QuartileMethod = 'mitades' | 'r7' | 'r6'

export interface Quartiles {
  q1: number
  q2: number
  q3: number
}

export function quartiles(values: Numbers, method: QuartileMethod): Quartiles {
  return sortedQuartiles(sortedCopy(values), method)
}

/** As `quartiles`, of values already in ascending order. */
export function sortedQuartiles(sorted: Numbers, method: QuartileMethod): Quartiles {
  const n = sorted.length
  const q2 = medianOf(sorted, 0, n)
  if (method !== 'mitades') {
    return { q1: sortedQuantile(sorted, 0.25, method), q2, q3: sortedQuantile(sorted, 0.75, method) }
  }
  // A single value has no halves.
  if (n === 1) return { q1: q2, q2, q3: q2 }
  return { q1: medianOf(sorted, 0, Math.floor(n / 2)), q2, q3: medianOf(sorted, Math.ceil(n / 2), n) }
}

/** The value below which `percentage` % of the data lie. */
export function percentile(values: Numbers, percentage: number, method: 'r7' | 'r6' = 'r7'): number {
  return sortedQuantile(sortedCopy(values), percentage / 100, method)
}

/** The sample quantile of type 7 or 6, of values already in ascending order. */
export function sortedQuantile(sorted: Numbers, p: number, method: 'r7' | 'r6' = 'r7'): number {
  const last = sorted.length - 1
  const position = method === 'r6' ? (last + 2) * p - 1 : last * p
  const at = Math.min(last, Math.max(0, position))
  const low = Math.floor(at)
  const below = sorted[low]!
  return low === last ? below : below + (at - low) * (sorted[low + 1]! - below)
}

function medianOf(sorted: Numbers, from: number, to: number): number {
  const middle = Math.floor((from + to) / 2)
  return (to - from) % 2 ? sorted[middle]! : (sorted[middle - 1]! + sorted[middle]!) / 2
}
