import { writeNumber } from '../text/write-number.ts'
import { greatestCommonDivisor } from './divisors.ts'

/**
 * Scalars of the step-by-step matrix and vector tools: exact rationals for as long as the input allows,
 * decimals from the moment one enters. Both kinds answer the same operations, and mixing them gives a decimal.
 */
export type Scalar = ExactFraction | ApproxNumber

/** What can be read as a number: 3/4, "0,25", 1.5e-3. */
export type NumberLike = Scalar | bigint | number | string

/** An exact rational in lowest terms; `n` carries the sign and `d` is positive. */
export class ExactFraction {
  readonly n: bigint
  readonly d: bigint

  constructor(numerator: bigint | number, denominator: bigint | number = 1n) {
    const n = BigInt(numerator)
    const d = BigInt(denominator)
    if (d === 0n) throw new Error('División por cero.')
    const common = greatestCommonDivisor(n, d) * (d < 0n ? -1n : 1n)
    this.n = n / common
    this.d = d / common
  }

  static from(value: NumberLike): ExactFraction {
    if (value instanceof ExactFraction) return value
    if (typeof value === 'bigint') return new ExactFraction(value)
    if (typeof value === 'number') {
      if (!Number.isFinite(value)) throw new Error('Número no finito.')
      return Number.isInteger(value) ? new ExactFraction(value) : fromText(String(value))
    }
    return fromText(String(value))
  }

  get exact() {
    return true
  }

  add(other: ApproxNumber): ApproxNumber
  add(other: Exclude<NumberLike, ApproxNumber>): ExactFraction
  add(other: NumberLike): Scalar
  add(other: NumberLike): Scalar {
    if (other instanceof ApproxNumber) return ApproxNumber.of(this).add(other)
    const { n, d } = ExactFraction.from(other)
    return new ExactFraction(this.n * d + n * this.d, this.d * d)
  }

  sub(other: ApproxNumber): ApproxNumber
  sub(other: Exclude<NumberLike, ApproxNumber>): ExactFraction
  sub(other: NumberLike): Scalar
  sub(other: NumberLike): Scalar {
    if (other instanceof ApproxNumber) return ApproxNumber.of(this).sub(other)
    const { n, d } = ExactFraction.from(other)
    return new ExactFraction(this.n * d - n * this.d, this.d * d)
  }

  mul(other: ApproxNumber): ApproxNumber
  mul(other: Exclude<NumberLike, ApproxNumber>): ExactFraction
  mul(other: NumberLike): Scalar
  mul(other: NumberLike): Scalar {
    if (other instanceof ApproxNumber) return ApproxNumber.of(this).mul(other)
    const { n, d } = ExactFraction.from(other)
    return new ExactFraction(this.n * n, this.d * d)
  }

  div(other: ApproxNumber): ApproxNumber
  div(other: Exclude<NumberLike, ApproxNumber>): ExactFraction
  div(other: NumberLike): Scalar
  div(other: NumberLike): Scalar {
    if (other instanceof ApproxNumber) return ApproxNumber.of(this).div(other)
    const { n, d } = ExactFraction.from(other)
    return new ExactFraction(this.n * d, this.d * n)
  }

  neg() {
    return new ExactFraction(-this.n, this.d)
  }
  abs() {
    return this.n < 0n ? this.neg() : this
  }
  inv() {
    return new ExactFraction(this.d, this.n)
  }
  floor(): ExactFraction {
    return new ExactFraction(this.n / this.d - (this.n % this.d < 0n ? 1n : 0n))
  }
  ceil(): ExactFraction {
    return this.neg().floor().neg()
  }

  pow(k: number): ExactFraction {
    if (!Number.isInteger(k)) throw new Error('Exponente no entero.')
    if (k < 0) return this.inv().pow(-k)
    const digits = Math.max(String(this.n).length, String(this.d).length) * k
    if (digits > LONGEST_POWER && !this.isZero() && !this.abs().isOne()) {
      throw new Error('La potencia es demasiado grande.')
    }
    return new ExactFraction(this.n ** BigInt(k), this.d ** BigInt(k))
  }

  sign() {
    return this.n > 0n ? 1 : this.n < 0n ? -1 : 0
  }
  isZero() {
    return this.n === 0n
  }
  isOne() {
    return this.n === 1n && this.d === 1n
  }
  isInt() {
    return this.d === 1n
  }

  cmp(other: NumberLike): number {
    return other instanceof ApproxNumber ? ApproxNumber.of(this).cmp(other) : this.sub(other).sign()
  }
  eq(other: NumberLike) {
    return this.cmp(other) === 0
  }

  toNumber() {
    return quotientAsDouble(this.n, this.d)
  }
  toString() {
    return this.d === 1n ? `${this.n}` : `${this.n}/${this.d}`
  }
  toJSON() {
    return this.toString()
  }
  toLatex() {
    return this.d === 1n ? `${this.n}` : `${this.n < 0n ? '-' : ''}\\frac{${this.abs().n}}{${this.d}}`
  }
}

/**
 * A decimal with the same operations. Zero is judged against the terms that cancelled: a sum below 1e-10 of them is 0,
 * so numbers that agree in ten digits are equal, and a number that is merely small is not zero.
 */
export class ApproxNumber {
  readonly v: number

  constructor(value: number) {
    this.v = Number(value)
  }

  static of(value: NumberLike): ApproxNumber {
    return value instanceof ApproxNumber ? value : new ApproxNumber(asDouble(value))
  }

  get exact() {
    return false
  }

  add(other: NumberLike) {
    const sum = this.v + asDouble(other)
    return new ApproxNumber(Math.abs(sum) < TOLERANCE * Math.abs(this.v) ? 0 : sum)
  }
  sub(other: NumberLike) {
    return this.add(-asDouble(other))
  }
  mul(other: NumberLike) {
    return new ApproxNumber(this.v * asDouble(other))
  }
  div(other: NumberLike) {
    const divisor = asDouble(other)
    if (divisor === 0) throw new Error('División por cero.')
    return new ApproxNumber(this.v / divisor)
  }
  neg() {
    return new ApproxNumber(-this.v)
  }
  abs() {
    return new ApproxNumber(Math.abs(this.v))
  }
  inv() {
    return new ApproxNumber(1).div(this)
  }
  pow(k: number) {
    return new ApproxNumber(this.v ** k)
  }

  sign() {
    return this.isZero() ? 0 : Math.sign(this.v)
  }
  isZero() {
    return this.v === 0
  }
  isOne() {
    return Math.abs(this.v - 1) < TOLERANCE
  }
  isInt() {
    return Math.abs(this.v - Math.round(this.v)) < TOLERANCE
  }

  cmp(other: NumberLike): number {
    return this.sub(other).sign()
  }
  eq(other: NumberLike) {
    return this.cmp(other) === 0
  }

  toNumber() {
    return this.v
  }
  toString() {
    return writeApprox(this.v, 12).typed
  }
  toJSON() {
    return this.v
  }
  toLatex() {
    return writeApprox(this.v).latex
  }
}

export const fractionZero = new ExactFraction(0n)
export const fractionOne = new ExactFraction(1n)

/** A scalar of whatever a user or a program gives: exact unless it is a double with decimals. */
export function toScalar(value: NumberLike): Scalar {
  if (value instanceof ApproxNumber) return value
  return typeof value === 'number' && !Number.isInteger(value)
    ? new ApproxNumber(value)
    : ExactFraction.from(value)
}

/** √q as `coef`·√`rad`, with no square left in `rad` (a factor above 100 000 may stay unsplit). */
export function sqrtFraction(q: ExactFraction): { coef: ExactFraction; rad: bigint } {
  if (q.n < 0n) throw new Error('Raíz de un número negativo.')
  if (q.n === 0n) return { coef: fractionZero, rad: 1n }
  let left = q.n * q.d
  let outside = 1n
  let rad = 1n
  for (let prime = 2; prime < 100000 && left >= BigInt(prime) ** 2n; prime += prime === 2 ? 1 : 2) {
    const divisor = BigInt(prime)
    let times = 0
    while (left % divisor === 0n) {
      left /= divisor
      times++
    }
    if (!times) continue
    outside *= divisor ** BigInt(times >> 1)
    if (times % 2) rad *= divisor
  }
  const root = integerSquareRoot(left)
  if (root * root === left) outside *= root
  else rad *= left
  return { coef: new ExactFraction(outside, q.d), rad }
}

export function sqrtLatex({ coef, rad }: { coef: ExactFraction; rad: bigint }): string {
  if (rad === 1n || coef.isZero()) return coef.toLatex()
  const { n, d } = coef.abs()
  const top = `${n === 1n ? '' : n}\\sqrt{${rad}}`
  return (coef.n < 0n ? '-' : '') + (d === 1n ? top : `\\frac{${top}}{${d}}`)
}

/** How a decimal stands among the exact numbers. */
export const writeApprox = (x: number, digits = 6) => writeNumber(x, { digits, full: [-4, 9] })

/** ⌊√n⌋ of a number that is not negative. */
export function integerSquareRoot(n: bigint): bigint {
  if (n < 2n) return n
  let root = 1n << (BigInt(n.toString(2).length + 1) / 2n)
  for (let next = root; ; root = next) {
    next = (root + n / root) >> 1n
    if (next >= root) return root
  }
}

/** n/d as the nearest double, also where n or d alone is beyond the range of doubles. */
export function quotientAsDouble(n: bigint, d: bigint): number {
  if (n < 0n) return -quotientAsDouble(-n, d)
  if (n <= SAFE && d <= SAFE) return Number(n) / Number(d)
  const shift = BigInt(64 - 4 * (n.toString(16).length - d.toString(16).length))
  const [top, bottom] = shift > 0n ? [n << shift, d] : [n, d << -shift]
  const quotient = top / bottom
  const rounded = Number(top % bottom ? quotient | 1n : quotient)
  const half = -Number(shift) / 2
  return rounded * 2 ** Math.floor(half) * 2 ** Math.ceil(half)
}

const TOLERANCE = 1e-10
const LONGEST_POWER = 100000
const SAFE = BigInt(Number.MAX_SAFE_INTEGER)

function asDouble(value: NumberLike): number {
  return value instanceof ExactFraction || value instanceof ApproxNumber ? value.toNumber() : Number(value)
}

function fromText(value: string): ExactFraction {
  const text = value.replace(/\s/g, '').replaceAll('−', '-').replace(',', '.')
  const slash = text.lastIndexOf('/')
  if (slash > 0) return fromText(text.slice(0, slash)).div(fromText(text.slice(slash + 1)))
  const [, sign = '', whole = '', decimals = '', exponent = '0'] =
    /^([+-]?)(\d*)(?:\.(\d*))?(?:e([+-]?\d+))?$/i.exec(text) ?? []
  if (!whole && !decimals) throw new Error(`«${value}» no es un número válido.`)
  if (Math.abs(Number(exponent)) > 1000) {
    throw new Error(`«${value}» no cabe aquí: la potencia de diez va de −1000 a 1000.`)
  }
  const digits = BigInt(sign + whole + decimals)
  const power = Number(exponent) - decimals.length
  return power >= 0
    ? new ExactFraction(digits * 10n ** BigInt(power))
    : new ExactFraction(digits, 10n ** BigInt(-power))
}
