/** The greatest common divisor of two whole numbers: never negative, and 0 for two zeros. */
export const gcd = (a: number, b: number): number => (b ? gcd(b, a % b) : Math.abs(a))

/** `gcd` for numbers of any length. */
export function gcdBig(a: bigint, b: bigint): bigint {
  let [x, y] = [a < 0n ? -a : a, b < 0n ? -b : b]
  while (y) [x, y] = [y, x % y]
  return x
}

/** What two numbers can be divided by: as `gcdBig`, but 1 for two zeros. */
export const greatestCommonDivisor = (a: bigint, b: bigint): bigint => gcdBig(a, b) || 1n

/** The least number that makes all these fractions whole. */
export const commonDenominator = (fractions: readonly { d: bigint }[]): bigint =>
  fractions.reduce((least, { d }) => (least / greatestCommonDivisor(least, d)) * d, 1n)
