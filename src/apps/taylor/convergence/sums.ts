import type { Term } from './term.ts'

export interface PartialSums {
  n: number[]
  a: number[]
  /** Not finite from the first term that is not. */
  S: number[]
}

export function partialSums(term: Term, n0: number, count: number): PartialSums {
  const n = Array.from({ length: count }, (_, i) => n0 + i)
  const a = n.map((index) => term(index).value)
  let sum = 0
  return { n, a, S: a.map((value) => (sum += value)) }
}

/** The first index, among the first five thousand, whose term has no value. */
export function firstUndefined(term: Term, n0: number): number | null {
  for (let n = n0; n <= n0 + 5000; n++) {
    const { value, log } = term(n)
    if (Number.isNaN(value)) return n
    // Those that follow, as in 2^(−2ⁿ), are beyond even their logarithms.
    if (Number.isFinite(log) && Math.abs(log) > 1e100) break
  }
  return null
}

/** What the first thousand terms do. */
export interface SequenceSummary {
  /** A constant sequence counts as growing. */
  monotone: 'creciente' | 'decreciente' | 'no monótona'
  min: number
  max: number
}

export function sequenceSummary(term: Term, n0 = 1): SequenceSummary {
  const a = partialSums(term, n0, 1000).a.filter(Number.isFinite)
  const moves = (direction: number) =>
    a.some((value, i) => direction * (value - a[i - 1]!) > 1e-15 * Math.abs(value))
  return {
    monotone: !moves(-1) ? 'creciente' : !moves(1) ? 'decreciente' : 'no monótona',
    min: Math.min(...a),
    max: Math.max(...a),
  }
}
