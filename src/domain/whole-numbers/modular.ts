export const absBig = (n: bigint): bigint => (n < 0n ? -n : n)

/** The remainder from 0 to m − 1, of a negative number too. */
export function modPos(a: bigint, m: bigint): bigint {
  const remainder = a % m
  return remainder < 0n ? remainder + m : remainder
}

/**
 * base^exponent modulo `modulus`, by squaring: no number grows beyond the square of the modulus.
 * Whoever takes them from a user checks that the modulus is positive and the exponent is not negative.
 */
export function modPow(base: bigint, exponent: bigint, modulus: bigint): bigint {
  const reduced = modPos(base, modulus)
  let result = 1n % modulus
  for (const bit of exponent.toString(2)) {
    result = (result * result) % modulus
    if (bit === '1') result = (result * reduced) % modulus
  }
  return result
}
