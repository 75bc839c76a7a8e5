import { asOperand } from '../../../engines/text/write-number.ts'
/** How amounts and rates are written. What is not finite is refused here, so that no screen can show it as a result. */

import { withoutDoubt } from '../../../engines/text/own-numbers.ts'
import type { DecimalNumber } from './decimal.ts'

/** With so many decimals, and the digits of a long one in threes. */
export const formatAmount = (x: DecimalNumber, decimals = 2) => forReading(fixedText(x, decimals))

/** With at most so many decimals, unless it is too small for them. */
export const formatPlain = (x: DecimalNumber, decimals: number) => forReading(trimmedText(x, decimals))

/** A fraction as a percentage. */
export const formatRate = (x: DecimalNumber, decimals: number) =>
  `${formatPlain(x.times(100), decimals)}\u00a0%`

export const latexNumber = (x: DecimalNumber, decimals = 6) =>
  trimmedText(x, decimals).replace(/e(.+)/, '\\times10^{$1}')

/** A result after its sign: "=1.5", or "≈1.333333" where digits are missing. */
export function equalTo(x: DecimalNumber, decimals = 6): string {
  const missing = x.minus(trimmedText(x, decimals)).abs()
  return `${missing.gt(x.abs().times(1e-25)) ? '\\approx ' : '='}${latexNumber(x, decimals)}`
}

/** For a number that follows an operator. */
export const latexOperand = (x: DecimalNumber, decimals = 6) => asOperand(latexNumber(x, decimals))

/** A solved value for its field: with enough digits to solve the others from it again, and never without its cents. */
export function fieldText(x: DecimalNumber): string {
  const digits = isHuge(x) ? 15 : Math.max(15, x.e + 3)
  return withoutDoubt(finite(x).toSignificantDigits(digits).toString())
}

/** For files: no groups, and the keyboard's minus. */
export function fixedText(x: DecimalNumber, decimals: number): string {
  // Rounded first, or a small negative amount would keep its sign.
  return isHuge(finite(x)) ? exponentText(x, 10) : x.toDecimalPlaces(decimals).toFixed(decimals)
}

function trimmedText(x: DecimalNumber, decimals: number): string {
  if (isHuge(finite(x))) return exponentText(x, 10)
  if (x.e < -9) return exponentText(x, 3)
  return x.toDecimalPlaces(x.e < 1 - decimals ? 2 - x.e : decimals).toFixed()
}

const isHuge = (x: DecimalNumber) => x.e >= 21

const exponentText = (x: DecimalNumber, digits: number) =>
  x.toSignificantDigits(digits).toExponential().replace('+', '')

const forReading = (text: string) =>
  text
    .replace(/(?<=^-?)\d{5,}/, (digits) => digits.replace(/\B(?=(\d{3})+$)/g, '\u202f'))
    .replaceAll('-', '−')

function finite(x: DecimalNumber): DecimalNumber {
  if (!x.isFinite()) throw new Error('El resultado no es un número finito: revisa los datos.')
  return x
}
