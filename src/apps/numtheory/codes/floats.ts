/*
 * Turns a typed real into the bit fields of an IEEE 754 single or double, rounding in exact bigint
 * arithmetic. readReal gives a sign and a Decimal, inf or nan; nearest packs the rounded exponent
 * and fraction into one integer; ieeeFields splits it and converts it back to an exact decimal to
 * measure the rounding error. The sign travels apart from the magnitude throughout.
 */
import { writeNumber } from '../../../engines/text/write-number.ts'
import { plainNumeral } from '../../../engines/tree/plain-numeral.ts'
import { bitLength } from '../arithmetic/integers.ts'
import { digitsOf } from './bases.ts'

const FRACTION_BITS = { 32: 23, 64: 52 }
/**
 * Bounds the powers of ten raised below, whose length grows with the exponent typed.
 */
const LARGEST_EXPONENT = 100_000

/** digits / 10^places. */
interface Decimal {
  digits: bigint
  places: number
}

export function ieeeFields(text: string, size: 32 | 64) {
  const fractionBits = FRACTION_BITS[size]
  // For 32 bits 2^(32 − 23 − 2) − 1 = 127, for 64 bits 1023.
  const bias = 2 ** (size - fractionBits - 2) - 1
  const unit = 1n << BigInt(fractionBits)
  // The exponent field all ones over a zero fraction, which is one more than the largest finite
  // magnitude.
  const infinity = BigInt(2 * bias + 1) * unit

  const { negative, value } = readReal(text)
  const rounded =
    value === 'inf' ? infinity : value === 'nan' ? infinity + unit / 2n : nearest(value, fractionBits, bias)
  // A finite value that is too large can land beyond the infinity pattern, where it would read as
  // NaN, so it is brought back.
  const magnitude = value !== 'nan' && rounded > infinity ? infinity : rounded
  const [biased, fraction] = [Number(magnitude / unit), magnitude % unit]
  const fields = {
    sign: Number(negative),
    expBits: digitsOf(biased, 2, size - fractionBits - 1),
    mantBits: digitsOf(fraction, 2, fractionBits),
    hex: digitsOf((BigInt(negative) << BigInt(size - 1)) + magnitude, 16, size / 4),
    biased,
    bias,
  }
  if (typeof value === 'string' || magnitude === infinity) {
    return {
      ...fields,
      kind: fraction ? 'NaN' : 'Infinito',
      exponent: null,
      exact: fraction ? 'NaN' : negative ? '−∞' : '+∞',
      error: typeof value === 'string' ? exponential({ digits: 0n, places: 0 }) : '—',
    }
  }
  // Subnormals and zero have a biased field of 0 but share the exponent of field 1, and lack the
  // implicit leading unit.
  const exponent = Math.max(biased, 1) - bias
  const stored = exactBinaryDecimal(biased ? unit + fraction : fraction, exponent - fractionBits)
  return {
    ...fields,
    kind: biased ? 'Normal' : fraction ? 'Subnormal' : 'Cero',
    exponent,
    exact: (negative ? '-' : '') + written(stored),
    error: exponential(negative ? minus(value, stored) : minus(stored, value)),
  }
}

function readReal(source: string): { negative: boolean; value: Decimal | 'inf' | 'nan' } {
  const text = (plainNumeral(source) ?? source)
    .replace(',', '.')
    .replaceAll('−', '-')
    .replace(/[\u2009\u202f]/g, '')
    .toLowerCase()
  const negative = text.startsWith('-')
  const size = text.replace(/^[-+]/, '')
  if (['inf', '∞', 'oo'].includes(size)) return { negative, value: 'inf' }
  if (size === 'nan') return { negative, value: 'nan' }
  if (/^0(x[\da-f]+|b[01]+|o[0-7]+)$/.test(size))
    return { negative, value: { digits: BigInt(size), places: 0 } }
  // Either side of the point may be missing, as in «.5» or «5.», but not both; text that does not
  // match ends in the same error.
  const [, whole = '', decimals = '', exponent = '0'] = /^(\d*)(?:\.(\d*))?(?:e([-+]?\d+))?$/.exec(size) ?? []
  if (!whole && !decimals) throw new Error('Escribe un número real (admite 1e-5, inf, nan).')
  if (Math.abs(Number(exponent)) > LARGEST_EXPONENT) {
    throw new Error(`La potencia de diez va de −${LARGEST_EXPONENT} a ${LARGEST_EXPONENT}.`)
  }
  const typed = { digits: BigInt(whole + decimals), places: decimals.length - Number(exponent) }
  // A bigint power rejects a negative exponent, so places never stays below 0: 2.5e3 is typed as
  // 25 with −2 places and becomes 2500 with 0.
  const places = Math.max(0, typed.places)
  return { negative, value: { digits: scaled(typed, places), places } }
}

/** The exponent and fraction fields as one number, ties going to the even one. A carry runs into the exponent. */
function nearest({ digits, places }: Decimal, fractionBits: number, bias: number): bigint {
  if (!digits) return 0n
  const over = (power: number): [bigint, bigint] => [
    digits << BigInt(Math.max(0, -power)),
    (10n ** BigInt(places)) << BigInt(Math.max(0, power)),
  ]
  // The bit lengths give the binary exponent or one more, which the comparison of top and bottom
  // settles. For 0.1 the guess is 1 − 4 = −3, and 8 < 10 lowers it to −4.
  const guess = bitLength(digits) - bitLength(10n ** BigInt(places))
  const [top, bottom] = over(guess)
  const exponent = Math.max(top < bottom ? guess - 1 : guess, 1 - bias)
  const [num, den] = over(exponent - fractionBits)
  // The sign of excess tells whether the remainder is above, at or below half a unit, without any
  // division.
  const [floor, excess] = [num / den, 2n * (num % den) - den]
  const significand = excess > 0n || (excess === 0n && floor % 2n) ? floor + 1n : floor
  // The significand of a normal number still holds its leading unit, which adds the 1 taken off
  // here; a subnormal has none and keeps field 0.
  return (BigInt(exponent + bias - 1) << BigInt(fractionBits)) + significand
}

/** m·2^e, which always has a last decimal. */
const exactBinaryDecimal = (m: bigint, e: number): Decimal =>
  e >= 0 ? { digits: m << BigInt(e), places: 0 } : { digits: m * 5n ** BigInt(-e), places: -e }

/**
 * Needs to ≥ places, or the power would throw.
 */
const scaled = ({ digits, places }: Decimal, to: number) => digits * 10n ** BigInt(to - places)

function minus(a: Decimal, b: Decimal): Decimal {
  const places = Math.max(a.places, b.places)
  return { digits: scaled(a, places) - scaled(b, places), places }
}

function written({ digits, places }: Decimal): string {
  // Asking for places + 1 digits keeps a zero before the point: 5 with 2 places is 0.05.
  const all = digitsOf(digits, 10, places + 1)
  const point = all.length - places
  return `${all.slice(0, point)}.${all.slice(point)}`.replace(/\.?0*$/, '')
}

/** With four digits, also far below the range of doubles. */
const exponential = ({ digits, places }: Decimal) =>
  writeNumber(`${digits}e-${places}`, { digits: 4, notation: 'sci' }).text
