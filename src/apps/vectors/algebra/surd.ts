import { greatestCommonDivisor } from '../../../engines/exact/divisors.ts'
import {
  ExactFraction,
  fractionZero,
  sqrtFraction,
  sqrtLatex,
  writeApprox,
} from '../../../engines/exact/fraction.ts'
import { VectorError } from './error.ts'

type SurdLike = SurdNumber | ExactFraction | bigint | number | string

/**
 * A number that stays exact while it is a rational times a square root, and is a decimal from then on.
 * Whatever its kind, it has a finite double, which is 0 only for zero itself.
 */
export class SurdNumber {
  private constructor(
    /** The coefficient; null for a decimal. */
    readonly q: ExactFraction | null,
    /** The radicand, free of squares. */
    readonly r: bigint,
    private readonly v: number,
    /** It comes from a number written with a point, and is shown with one where that is exact. */
    readonly dec: boolean,
  ) {}

  static exact(q: ExactFraction, r = 1n, dec = false): SurdNumber {
    if (q.isZero()) return new SurdNumber(fractionZero, 1n, 0, dec)
    const decimal = SurdNumber.nonZero(q.toNumber() * Math.sqrt(Number(r)))
    const isTooLong = q.n > LONGEST || -q.n > LONGEST || q.d > LONGEST || r > LARGEST_RADICAND
    return isTooLong ? decimal : new SurdNumber(q, r, decimal.v, dec)
  }

  static approx(value: number): SurdNumber {
    if (!Number.isFinite(value)) throw new VectorError('El resultado no es finito (¿una división por cero?).')
    return new SurdNumber(null, 1n, value + 0, false)
  }

  /** A decimal that is known not to be 0: where the double says so, it has run out of range. */
  static nonZero(value: number): SurdNumber {
    if (value === 0) throw new VectorError('El resultado es demasiado pequeño para representarlo.')
    return SurdNumber.approx(value)
  }

  static from(value: SurdLike): SurdNumber {
    if (value instanceof SurdNumber) return value
    if (typeof value === 'number' && !Number.isInteger(value)) return SurdNumber.approx(value)
    if (typeof value === 'string' && /e[+-]?0*[1-9]\d{3}/i.test(value))
      return SurdNumber.nonZero(Number(value))
    return SurdNumber.exact(ExactFraction.from(value), 1n, typeof value === 'string' && /[.e]/i.test(value))
  }

  /** A decimal sum is 0 when what is left of its terms is only their rounding. */
  static sum(terms: readonly SurdNumber[]): SurdNumber {
    const dec = terms.some((term) => term.dec)
    const byRadicand = new Map<bigint, ExactFraction>()
    for (const { q, r } of terms) if (q) byRadicand.set(r, byRadicand.get(r)?.add(q) ?? q)
    const left = [...byRadicand].filter(([, q]) => !q.isZero()).map(([r, q]) => SurdNumber.exact(q, r, dec))
    left.push(...terms.filter((term) => !term.exact))
    if (left.length < 2) return left[0] ?? SurdNumber.exact(fractionZero, 1n, dec)
    const total = left.reduce((sum, { v }) => sum + v, 0)
    const largest = left.reduce((most, { v }) => Math.max(most, Math.abs(v)), 0)
    return SurdNumber.approx(Math.abs(total) <= ROUNDING * largest ? 0 : total)
  }

  get exact() {
    return this.q !== null
  }
  get rational() {
    return this.exact && this.r === 1n
  }

  toNumber() {
    return this.v
  }
  isZero() {
    return this.v === 0
  }
  isInt() {
    return this.rational && this.q!.isInt()
  }
  sign() {
    return Math.sign(this.v)
  }
  eq(other: SurdLike): boolean {
    const y = SurdNumber.from(other)
    return this.q && y.q ? this.r === y.r && this.q.eq(y.q) : this.sub(y).isZero()
  }

  neg() {
    return new SurdNumber(this.q?.neg() ?? null, this.r, 0 - this.v, this.dec)
  }
  abs() {
    return this.v < 0 ? this.neg() : this
  }
  add(other: SurdLike) {
    return SurdNumber.sum([this, SurdNumber.from(other)])
  }
  sub(other: SurdLike) {
    return this.add(SurdNumber.from(other).neg())
  }

  mul(other: SurdLike): SurdNumber {
    const y = SurdNumber.from(other)
    if (this.q && y.q) {
      const shared = greatestCommonDivisor(this.r, y.r)
      return SurdNumber.exact(
        this.q.mul(y.q).mul(shared),
        (this.r / shared) * (y.r / shared),
        this.dec || y.dec,
      )
    }
    return this.isZero() ? this : y.isZero() ? y : SurdNumber.nonZero(this.v * y.v)
  }

  div(other: SurdLike): SurdNumber {
    const y = SurdNumber.from(other)
    if (y.isZero()) throw new VectorError('División por cero.')
    if (this.q && y.q) return this.mul(SurdNumber.exact(y.q.mul(y.r).inv(), y.r, y.dec))
    return this.isZero() ? this : SurdNumber.nonZero(this.v / y.v)
  }

  square() {
    return this.mul(this)
  }

  sqrt(): SurdNumber {
    if (this.v < 0) throw new VectorError('Raíz cuadrada de un número negativo.')
    if (!this.rational) return SurdNumber.approx(Math.sqrt(this.v))
    const { coef, rad } = sqrtFraction(this.q!)
    return rad > LARGEST_RADICAND
      ? SurdNumber.approx(Math.sqrt(this.v))
      : SurdNumber.exact(coef, rad, this.dec)
  }

  toApprox(digits = 6) {
    return writeApprox(this.v, digits).text
  }

  toText() {
    if (this.isTiny) return this.toApprox(MOST_TINY_DIGITS)
    return this.q ? this.written(this.q, `√${this.r}`, '').replace(/^-/, '−') : this.toApprox()
  }

  /** What the command language reads back as the same value. */
  toInput() {
    return this.q ? this.written(this.q, `sqrt(${this.r})`, '*') : writeApprox(this.v, 12).typed
  }

  toLatex() {
    if (!this.q) return writeApprox(this.v).latex
    if (this.isTiny) return writeApprox(this.v, MOST_TINY_DIGITS).latex
    return this.decCoef
      ? this.written(this.q, `\\sqrt{${this.r}}`, '')
      : sqrtLatex({ coef: this.q, rad: this.r })
  }

  /** The coefficient is shown as a decimal, all of whose digits are there. */
  get decCoef() {
    return this.dec && this.q !== null && 10n ** BigInt(MOST_DECIMALS) % this.q.d === 0n
  }

  /** An elementary charge is written with a power of ten, when that has all of its digits. */
  private get isTiny() {
    const size = Math.abs(this.v)
    const isSmall = this.decCoef && this.rational && size > 0 && size < 1e-6
    return isSmall && SurdNumber.from(writeApprox(this.v, MOST_TINY_DIGITS).typed).eq(this)
  }

  private written(q: ExactFraction, root: string, times: string): string {
    const size = q.abs()
    const [top, bottom] = this.decCoef
      ? [decimalText(size), '']
      : [`${size.n}`, size.isInt() ? '' : `/${size.d}`]
    const numerator = this.r === 1n ? top : top === '1' ? root : top + times + root
    return (q.n < 0n ? '-' : '') + numerator + bottom
  }
}

export function surdPower(base: SurdNumber, exponent: SurdNumber): SurdNumber {
  const [x, n] = [base.toNumber(), exponent.toNumber()]
  if (exponent.isInt() && Math.abs(n) <= 64) {
    const factor = n < 0 ? ONE.div(base) : base
    return Array.from({ length: Math.abs(n) }).reduce<SurdNumber>((power) => power.mul(factor), ONE)
  }
  if (exponent.eq('1/2')) return base.sqrt()
  // A double of more than 53 bits has forgotten whether it was odd.
  if (x < 0 && exponent.isInt()) return SurdNumber.nonZero((-x) ** n * (exponent.q!.n % 2n ? -1 : 1))
  if (Number.isNaN(x ** n)) throw new VectorError('Potencia no real (base negativa con exponente no entero).')
  return x === 0 ? SurdNumber.approx(x ** n) : SurdNumber.nonZero(x ** n)
}

const LONGEST = 10n ** 400n
/** Up to here the search for square factors is complete. */
const LARGEST_RADICAND = 10n ** 15n
const ROUNDING = 1e-13
const MOST_DECIMALS = 60
const MOST_TINY_DIGITS = 12

export const ZERO = SurdNumber.from(0)
export const ONE = SurdNumber.from(1)

function decimalText({ n, d }: ExactFraction): string {
  const digits = String((n * 10n ** BigInt(MOST_DECIMALS)) / d).padStart(MOST_DECIMALS + 1, '0')
  return `${digits.slice(0, -MOST_DECIMALS)}.${digits.slice(-MOST_DECIMALS)}`.replace(/\.?0*$/, '')
}
