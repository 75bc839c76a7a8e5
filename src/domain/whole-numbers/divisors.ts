export type PrimePower = [prime: bigint, exponent: number]

/** All positive divisors of the number that has these prime factors, in rising order. */
export function divisorsFrom(factors: readonly PrimePower[]): bigint[] {
  let divisors = [1n]
  for (const [prime, exponent] of factors) {
    const powers = Array.from({ length: exponent + 1 }, (_, i) => prime ** BigInt(i))
    divisors = divisors.flatMap((divisor) => powers.map((power) => divisor * power))
  }
  return divisors.sort((a, b) => (a < b ? -1 : 1))
}
