import { absBig } from '../../../domain/whole-numbers/modular.ts'
import { greatestCommonDivisor } from '../../../engines/exact/divisors.ts'

export const lcmBig = (a: bigint, b: bigint): bigint => absBig((a / greatestCommonDivisor(a, b)) * b)

/** The binary digits of |n|; 0 has none. */
export function bitLength(n: bigint): number {
  const hex = absBig(n).toString(16)
  return 4 * (hex.length - 1) + 32 - Math.clz32(Number.parseInt(hex[0]!, 16))
}

/** ⌊∛n⌋ of a positive number, by Newton's method from above. */
export function integerCubeRoot(n: bigint): bigint {
  let root = 1n << BigInt(Math.ceil(bitLength(n) / 3))
  for (;;) {
    const next = (2n * root + n / (root * root)) / 3n
    if (next >= root) return root
    root = next
  }
}

/** n = rest · p^times, for n ≠ 0. Dividing by p², p⁴… takes twenty divisions for 2^1000000, not a million. */
export function divideOut(n: bigint, p: bigint): { rest: bigint; times: number } {
  if (n % p) return { rest: n, times: 0 }
  const { rest, times } = divideOut(n / p, p * p)
  return rest % p ? { rest, times: 2 * times + 1 } : { rest: rest / p, times: 2 * times + 2 }
}
