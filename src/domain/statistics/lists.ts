import { StatsError } from './stats-error.ts'

/** Lists of numbers: cleaning what was typed, and the sums that every statistic starts from. */

export type Numbers = readonly number[]

/** A sample as the tests and intervals take it. */
export interface SampleSummary {
  n: number
  mean: number
  sd: number
}

/** The entries that are finite numbers, in order: an empty cell or a text is no datum. */
export function finiteNumbers(list: readonly unknown[]): number[] {
  // Copying a clean list whole is eight times as fast as gathering it.
  return list.every(isFiniteNumber) ? (list.slice() as number[]) : list.filter(isFiniteNumber)
}

/** The rows of two lists where both entries are finite numbers. */
export function pairClean(xs: readonly unknown[], ys: readonly unknown[]): { x: number[]; y: number[] } {
  const rows = completeRows([xs, ys])
  return { x: rows.map((i) => xs[i] as number), y: rows.map((i) => ys[i] as number) }
}

/** The row numbers where every list holds a finite number, up to the end of the shortest. */
export function completeRows(lists: readonly (readonly unknown[])[]): number[] {
  const length = lists.reduce((least, list) => Math.min(least, list.length), lists[0]?.length ?? 0)
  const rows: number[] = []
  for (let i = 0; i < length; i++) if (lists.every((list) => isFiniteNumber(list[i]))) rows.push(i)
  return rows
}

/**
 * a − b as the decimals that were typed give it. In binary, 2.3 − 2.1 and 3.4 − 3.2 differ in their last digits, which
 * would part their tie in a ranking and give equal differences a spread.
 */
export function decimalDifference(a: number, b: number): number {
  if (Number.isInteger(a) && Number.isInteger(b)) return a - b
  const decimals = 14 - Math.floor(Math.log10(Math.max(Math.abs(a), Math.abs(b))))
  const digits = Math.round((a - b) * 10 ** decimals)
  if (decimals >= 0 && decimals <= 22) return digits / 10 ** decimals
  // Other powers of ten are not exact.
  return Number.isFinite(digits) ? Number(`${digits}e${-decimals}`) : a - b
}

/** x − y, for each row where both lists hold a number. */
export function pairedDifferences(xs: readonly unknown[], ys: readonly unknown[]): number[] {
  return completeRows([xs, ys]).map((i) => decimalDifference(xs[i] as number, ys[i] as number))
}

/** Σ of(x), with the rounding errors carried along (Neumaier): long lists lose no digits. */
export function listSum(values: Numbers, of: (x: number, i: number) => number = (x) => x): number {
  let sum = 0
  let lost = 0
  for (let i = 0; i < values.length; i++) {
    const x = of(values[i]!, i)
    const next = sum + x
    lost += Math.abs(sum) >= Math.abs(x) ? sum - next + x : x - next + sum
    sum = next
  }
  return Number.isFinite(sum) ? sum + lost : sum
}

/** The mean, counted from the first value: that of a constant list is exactly its value. */
export function listMean(values: Numbers): number {
  const first = values[0] ?? Number.NaN
  return first + listSum(values, (x) => x - first) / values.length
}

/** Σ(x − x̄)². */
export function sumOfSquares(values: Numbers, mean = listMean(values)): number {
  return listSum(values, (x) => (x - mean) ** 2)
}

/** The standard deviation with divisor n − 1; NaN for a single value. */
export function sampleSd(values: Numbers, mean = listMean(values)): number {
  return Math.sqrt(sumOfSquares(values, mean) / (values.length - 1))
}

export function sampleSummary(values: Numbers): SampleSummary {
  const mean = listMean(values)
  return { n: values.length, mean, sd: sampleSd(values, mean) }
}

export function sortedCopy(values: Numbers): number[] {
  // A typed array sorts numbers ten times as fast as a list with a comparison; copying by hand is the quickest way there and back.
  const ordered = new Float64Array(values.length)
  for (let i = 0; i < ordered.length; i++) ordered[i] = values[i]!
  ordered.sort()
  const copy = values.slice()
  for (let i = 0; i < copy.length; i++) copy[i] = ordered[i]!
  return copy
}

/** The least and the greatest value. */
export function extent(values: Numbers): [min: number, max: number] {
  let [min, max] = [Infinity, -Infinity]
  for (const x of values) {
    if (x < min) min = x
    if (x > max) max = x
  }
  return [min, max]
}

/** Refuses a list with fewer than `least` values; `operation` reads on from "para", as in "el resumen". */
export function requireCount(values: Numbers, least: number, operation: string) {
  if (values.length >= least) return
  const needed = least === 1 ? 'Hace falta al menos 1 dato' : `Hacen falta al menos ${least} datos`
  throw new StatsError(`${needed} para ${operation}; hay ${values.length}.`)
}

function isFiniteNumber(x: unknown): x is number {
  return Number.isFinite(x)
}
