import { isBigNumber, isFraction } from 'mathjs'
import { quotientAsDouble } from '../../exact/fraction.ts'
import type { DecimalClass } from '../library/angle-functions.ts'
import { mathNumber } from '../library.ts'

/** How written numbers and constants become values: doubles, exact fractions or long decimals. */
export interface Arithmetic {
  number(text: string): unknown
  constant(name: string): unknown
  /** Whether a difference that is all rounding counts as zero. */
  isRounded?: boolean
  /** The most entries that products, inverses and the like take; and the most that any function takes. */
  largestMatrix: number
  largestList: number
  /** How long after a line began a calculation in this arithmetic gives up, in milliseconds. */
  patience: number
}

/** The library's class of long decimals. */
export const Decimal = (mathNumber as unknown as { BigNumber: DecimalClass }).BigNumber

/** Runs something with that many digits in every long decimal that it makes. */
export function withPrecision<T>(precision: number, run: () => T): T {
  const usual = Decimal.precision
  Decimal.precision = precision
  try {
    return run()
  } finally {
    Decimal.precision = usual
  }
}

/** A number of any kind as a double; anything else as it is. */
export function toDouble(value: unknown): unknown {
  if (isBigNumber(value)) return value.toNumber()
  if (!isFraction(value)) return value
  const { s, n, d } = value as unknown as { s: bigint; n: bigint; d: bigint }
  return quotientAsDouble(s < 0n ? -n : n, d)
}

/** One degree in each unit. */
export const degreeIn = { rad: Math.PI / 180, deg: 1, grad: 10 / 9 }

/** Plain doubles: quick, and right to about 15 digits. */
export const doubles: Arithmetic = {
  isRounded: true,
  largestMatrix: 2500,
  largestList: 10_000,
  patience: 150,
  number: Number,
  constant: (name) =>
    ({
      pi: Math.PI,
      e: Math.E,
      i: mathNumber.complex(0, 1),
      phi: (1 + Math.sqrt(5)) / 2,
      tau: 2 * Math.PI,
      Infinity: Number.POSITIVE_INFINITY,
      true: true,
      false: false,
      'degree in rad': degreeIn.rad,
      'degree in deg': degreeIn.deg,
      'degree in grad': degreeIn.grad,
    })[name],
}

/** Whole numbers and fractions of any size. */
export const fractions: Arithmetic = {
  largestMatrix: 100,
  largestList: 1000,
  patience: 50,
  number(text) {
    const [, whole = '', decimals = '', power = '0'] = /^(\d*)\.?(\d*)(?:e([+-]?\d+))?$/i.exec(text) ?? []
    const shift = Number(power) - decimals.length
    const digits = BigInt(whole + decimals)
    return shift >= 0
      ? mathNumber.fraction(digits * 10n ** BigInt(shift), 1n)
      : mathNumber.fraction(digits, 10n ** BigInt(-shift))
  },
  constant: (name) =>
    name === 'degree in deg'
      ? mathNumber.fraction(1)
      : name === 'degree in grad'
        ? mathNumber.fraction(10, 9)
        : undefined,
}

/** Decimals of as many digits as `withPrecision` says. */
export const longDecimals: Arithmetic = {
  largestMatrix: 100,
  largestList: 1000,
  patience: 90,
  number: (text) => new Decimal(text),
  constant(name) {
    const pi = () => Decimal.acos(-1)
    switch (name) {
      case 'pi':
        return pi()
      case 'tau':
        return pi().times(2)
      case 'e':
        return new Decimal(1).exp()
      case 'phi':
        return new Decimal(5).sqrt().plus(1).div(2)
      case 'degree in rad':
        return pi().div(180)
      case 'degree in deg':
        return new Decimal(1)
      case 'degree in grad':
        return new Decimal(10).div(9)
      default:
        return doubles.constant(name)
    }
  },
}
