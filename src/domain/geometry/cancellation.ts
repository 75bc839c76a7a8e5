import { gcd } from '../../engines/exact/divisors.ts'

/** The sum of the terms, or 0 when all that is left of them is rounding. It holds at any scale. */
export function netSum(...terms: number[]): number {
  let [total, size] = [0, 0]
  for (const term of terms) {
    total += term
    size += Math.abs(term)
  }
  return Number.isFinite(size) && Math.abs(total) <= 2e-14 * size ? 0 : total
}

/** The smallest whole numbers in the proportion of the values, if a multiplier up to `most` makes them whole. */
export function wholeProportion(values: readonly number[], most: number): number[] | null {
  const isWhole = (x: number) => Math.abs(x - Math.round(x)) <= Math.min(1e-6, 1e-14 * Math.abs(x))
  for (let k = 1; k <= most; k++) {
    if (!values.every((value) => isWhole(value * k))) continue
    const wholes = values.map((value) => Math.round(value * k))
    const divisor = wholes.reduce(gcd) || 1
    return wholes.map((whole) => whole / divisor + 0)
  }
  return null
}
