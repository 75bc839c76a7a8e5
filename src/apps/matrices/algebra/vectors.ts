import { commonDenominator, greatestCommonDivisor } from '../../../engines/exact/divisors.ts'
import { ExactFraction, fractionZero, type Scalar } from '../../../engines/exact/fraction.ts'
import { digitsOf, MOST_DIGITS, refuseDigits } from './size.ts'

export type Vector = readonly Scalar[]

export function sumOf(terms: Vector): Scalar {
  return terms.reduce<Scalar>((sum, term) => {
    // Unlike denominators multiply, and each addition costs the square of their length.
    if (!term.isInt()) refuseDigits(digitsOf([sum, term]), MOST_DIGITS / 4)
    return sum.add(term)
  }, fractionZero)
}

export const productOf = (factors: Vector) => factors.reduce((product, factor) => product.mul(factor))

export const innerProduct = (u: Vector, v: Vector) => sumOf(u.map((entry, i) => entry.mul(v[i]!)))

/** u + k·v */
export const plusMultiple = (u: Vector, k: Scalar, v: Vector) =>
  u.map((entry, i) => (v[i]!.isZero() ? entry : entry.add(k.mul(v[i]!))))

export const isZeroVector = (v: Vector) => v.every((entry) => entry.isZero())

export const isExact = (v: Vector): v is readonly ExactFraction[] => v.every((entry) => entry.exact)

/** Fractions over their least common denominator. */
export function overOneDenominator(v: readonly ExactFraction[]): { whole: bigint[]; denominator: bigint } {
  const denominator = commonDenominator(v)
  return { whole: v.map(({ n, d }) => n * (denominator / d)), denominator }
}

/** Whole numbers divided by all that they have in common. */
export function withoutCommonFactor(whole: readonly bigint[]): bigint[] {
  const common = whole.reduce((found, n) => (n ? greatestCommonDivisor(found, n) : found), 0n) || 1n
  return whole.map((n) => n / common)
}

/** The shortest vector of whole numbers that points the same way. */
export function integerMultiple(v: Vector): Vector {
  return isExact(v) ? withoutCommonFactor(overOneDenominator(v).whole).map((n) => new ExactFraction(n)) : v
}
