import { FormulaError } from '../tree/formula-error.ts'
import { gcd, gcdBig } from './divisors.ts'

/**
 * Exact counts on whole numbers of any size, shared by the calculator's lines and by the counting apps.
 * Arguments are whole numbers that are not negative; whoever takes them from a user checks that, and their size.
 */

/** A count or formula that cannot be computed, with the Spanish sentence that says why. */
export class CombinatoricsError extends FormulaError {
  override name = 'CombinatoricsError'
}

export class DivisionByZero extends CombinatoricsError {}

export function factorial(n: bigint): bigint {
  return productOfRange(2n, n)
}

/** n·(n − 2)·(n − 4)…, down to 1 or 2. */
export function doubleFactorial(n: bigint): bigint {
  return productOfRange(n % 2n ? 3n : 2n, n, 2n)
}

/** n·(n − 1)…, r factors: the ways to arrange r of n different things. */
export function variations(n: bigint, r: bigint): bigint {
  return r > n ? 0n : productOfRange(n - r + 1n, n)
}

export function combinations(n: bigint, r: bigint): bigint {
  if (r > n) return 0n
  const few = r < n - r ? r : n - r
  return variations(n, few) / factorial(few)
}

/** The arrangements of things that repeat, given how often each occurs: MISSISSIPPI is 1, 4, 4, 2. */
export function multinomial(repetitions: bigint[]): bigint {
  let total = 0n
  let count = 1n
  for (const times of repetitions) {
    total += times
    count *= combinations(total, times)
  }
  return count
}

/** Circular arrangements of things that repeat, turned ones being the same (Burnside's lemma). */
export function necklaces(repetitions: bigint[]): bigint {
  const total = repetitions.reduce((sum, times) => sum + times, 0n)
  const common = Number(repetitions.reduce(gcdBig, 0n))
  let fixed = 0n
  for (let d = 1; d <= common; d++) {
    if (common % d) continue
    fixed += BigInt(totient(d)) * multinomial(repetitions.map((times) => times / BigInt(d)))
  }
  return total ? fixed / total : 1n
}

/** Orderings that leave nothing in its place. */
export function derangements(n: bigint): bigint {
  let [before, count] = [0n, 1n]
  for (let i = 1n; i <= n; i++) [before, count] = [count, (i - 1n) * (count + before)]
  return count
}

/** Permutations of n with k cycles (Stirling numbers of the first kind, without sign). */
export function cycleArrangements(n: bigint, k: bigint): bigint {
  return triangleEntry(n, k, (row) => row - 1n)
}

/** Partitions of n different things into k groups (Stirling numbers of the second kind). */
export function setPartitions(n: bigint, k: bigint): bigint {
  return triangleEntry(n, k, (_, column) => column)
}

/** Partitions of n different things into at most k groups. */
export function setPartitionsUpTo(n: bigint, k: bigint): bigint {
  return triangleRow(n, k < n ? k : n, (_, column) => column).reduce((sum, entry) => sum + entry, 0n)
}

/** All partitions of a set of n (Bell numbers). */
export function bellNumber(n: bigint): bigint {
  let row = [1n]
  for (let i = 1n; i <= n; i++) {
    const next = [row.at(-1)!]
    for (const above of row) next.push(next.at(-1)! + above)
    row = next
  }
  return row[0]!
}

export function catalanNumber(n: bigint): bigint {
  return combinations(2n * n, n) / (n + 1n)
}

/** The ways to write n as a sum of positive whole numbers, in any order; with `parts`, of so many. */
export function integerPartitions(n: bigint, parts?: bigint): bigint {
  if (parts === undefined) return allPartitions(Number(n))
  // As many partitions have `parts` parts as have `parts` as their largest one.
  const largest = Number(parts)
  const size = Number(n) - largest
  if (size < 0 || (largest === 0 && size > 0)) return 0n
  const ways = [1n, ...new Array<bigint>(size).fill(0n)]
  for (let part = 1; part <= largest; part++) {
    for (let sum = part; sum <= size; sum++) ways[sum]! += ways[sum - part]!
  }
  return ways[size]!
}

/** Euler's recurrence over the pentagonal numbers 1, 2, 5, 7, 12, 15… */
function allPartitions(n: number): bigint {
  const counts = [1n]
  for (let sum = 1; sum <= n; sum++) {
    let count = 0n
    for (let k = 1, jump = 1; jump <= sum; k++, jump = (k * (3 * k - 1)) / 2) {
      const pair = counts[sum - jump]! + (counts[sum - jump - k] ?? 0n)
      count += k % 2 ? pair : -pair
    }
    counts.push(count)
  }
  return counts[n]!
}

/** Halving the range keeps the factors of each product alike in length, where big products are fast. */
function productOfRange(from: bigint, to: bigint, step = 1n): bigint {
  if (from > to) return 1n
  const count = (to - from) / step
  if (count < 8n) {
    let product = from
    for (let factor = from + step; factor <= to; factor += step) product *= factor
    return product
  }
  const middle = from + (count / 2n) * step
  return productOfRange(from, middle, step) * productOfRange(middle + step, to, step)
}

type Weight = (row: bigint, column: bigint) => bigint

function triangleEntry(n: bigint, k: bigint, weight: Weight): bigint {
  return k > n ? 0n : triangleRow(n, k, weight)[Number(k)]!
}

/** The entries 0 to k of row n, where each is its upper left neighbour plus a multiple of the one above. */
function triangleRow(n: bigint, k: bigint, weight: Weight): bigint[] {
  const row = [1n, ...new Array<bigint>(Number(k)).fill(0n)]
  for (let i = 1n; i <= n; i++) {
    for (let j = Number(k); j > 0; j--) row[j] = row[j - 1]! + weight(i, BigInt(j)) * row[j]!
    row[0] = 0n
  }
  return row
}

function totient(n: number): number {
  let count = 0
  for (let i = 1; i <= n; i++) if (gcd(i, n) === 1) count++
  return count
}
