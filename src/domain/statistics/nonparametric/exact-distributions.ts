import { type Region, tailPValue } from '../inference/test-result.ts'
import { listSum, type Numbers } from '../lists.ts'
import type { Tail } from '../readers.ts'

/** Rank statistics of small samples: their exact distributions under H₀, counted out. */

/** The critical values that a statistic with the probabilities `pmf` of 0, 1, 2, … reaches at level α. */
export function exactRegion(
  pmf: Numbers,
  tail: Tail,
  alpha: number,
): { critical: number[]; region: Region | null } {
  const c = (tail === 'two' ? alpha / 2 : alpha) * (1 + 1e-9)
  const low = tail === 'greater' ? -1 : longestRun(pmf, c) - 1
  const high = tail === 'less' ? pmf.length : pmf.length - longestRun(pmf.toReversed(), c)
  const critical = [low, high].filter((value) => value >= 0 && value < pmf.length)
  if (!critical.length) return { critical, region: null }
  if (tail === 'less') return { critical, region: { type: 'le', a: low } }
  if (tail === 'greater') return { critical, region: { type: 'ge', a: high } }
  const a = low < 0 ? -Infinity : low
  const b = high === pmf.length ? Infinity : high
  return { critical, region: { type: 'outside', a, b, inclusive: true } }
}

/** The p-value of a whole number `value` of the statistic. */
export function exactP(pmf: Numbers, value: number, tail: Tail): number {
  return tailPValue(
    Math.min(1, listSum(pmf.slice(0, value + 1))),
    Math.min(1, listSum(pmf.slice(value))),
    tail,
  )
}

/** How many of the 2ⁿ patterns of signs give each sum 0 … n(n + 1)/2 of positive ranks. */
export function signedRankCounts(n: number): number[] {
  const counts = new Array<number>((n * (n + 1)) / 2 + 1).fill(0)
  counts[0] = 1
  for (let rank = 1; rank <= n; rank++) {
    for (let sum = counts.length - 1; sum >= rank; sum--) counts[sum]! += counts[sum - rank]!
  }
  return counts
}

/** The probabilities of U = 0 … m·n for samples of m and n. */
export function mannWhitneyPmf(m: number, n: number): number[] {
  // byN[j][u]: the orders of i values of one sample and j of the other that give u; i grows round by round.
  let byN = Array.from({ length: n + 1 }, () => Float64Array.of(1))
  for (let i = 1; i <= m; i++) {
    const next = [Float64Array.of(1)]
    for (let j = 1; j <= n; j++) {
      // The largest value is one of the i, above all j others, or one of the j.
      const counts = new Float64Array(i * j + 1)
      counts.set(next[j - 1]!)
      const others = byN[j]!
      for (let u = 0; u < others.length; u++) counts[u + j]! += others[u]!
      next.push(counts)
    }
    byN = next
  }
  const counts = [...byN[n]!]
  const total = listSum(counts)
  return counts.map((count) => count / total)
}

/** The probabilities of each sum Σ xᵢ·y_π(i) of whole numbers, when every order π of the second list is as likely. */
export function permutationPmf(xs: Numbers, ys: Numbers): number[] {
  const n = xs.length
  const most = listSum(xs.toSorted((a, b) => a - b).map((x, i) => x * ys.toSorted((a, b) => a - b)[i]!))
  // By the set of places that the first values of xs have taken.
  const byTaken = Array.from({ length: 2 ** n }, () => new Float64Array(most + 1))
  byTaken[0]![0] = 1
  for (const [taken, counts] of byTaken.entries()) {
    const x = xs[bitCount(taken)]!
    for (let place = 0; place < n; place++) {
      if (taken & (1 << place)) continue
      const next = byTaken[taken | (1 << place)]!
      const step = x * ys[place]!
      for (let sum = 0; sum + step <= most; sum++) next[sum + step]! += counts[sum]!
    }
  }
  const counts = [...byTaken.at(-1)!]
  const total = listSum(counts)
  return counts.map((count) => count / total)
}

function bitCount(bits: number): number {
  let count = 0
  for (let rest = bits; rest; rest &= rest - 1) count++
  return count
}

/** How many values from the start add up to no more than `most`. */
function longestRun(pmf: Numbers, most: number): number {
  let sum = 0
  let count = 0
  for (; count < pmf.length; count++) {
    sum += pmf[count]!
    if (sum > most) break
  }
  return count
}
