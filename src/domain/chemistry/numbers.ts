import { replaceSuperscripts } from '../quantities/dimensions.ts'
import { formatNumber } from '../quantities/number-text.ts'

/** Rounded to so many significant digits, without zeros at its end; a dash for a missing value. */
export const formatSignificant = (x: number | null, sig = 5): string =>
  x === null ? '—' : formatNumber(x, { sig, notation: Math.abs(x) < 0.001 ? 'sci' : 'auto' }).text

/** Reads 0.5, −0,5, 5e-1, 5*10^-1 and 5×10⁻¹. Null for a blank text and for any other. */
export function readNumber(text: string): number | null {
  const plain = replaceSuperscripts(text.trim(), (exponent) => `^${exponent}`)
    .replaceAll('−', '-')
    .replace(',', '.')
    .replace(/^10\^/, '1*10^')
    .replace(/ ?[*×·] ?10\^\(?([+-]?\d+)\)?$/, 'e$1')
  const isNumber = /^[+-]?(\d+(\.\d*)?|\.\d+)(e[+-]?\d+)?$/i.test(plain) && Number.isFinite(Number(plain))
  return isNumber ? Number(plain) : null
}

/** Null only for a blank text: one that is no number is refused by the name of its quantity. */
export function readOptional(text: string, label: string): number | null {
  const value = readNumber(text)
  if (value === null && text.trim()) throw new Error(`${label}: «${text.trim()}» no es un número.`)
  return value
}

export function requirePositive(value: number | null | undefined, label: string): number {
  if (value && value > 0) return value
  throw new Error(`${label} tiene que ser un número positivo.`)
}

/** A result that has to be positive, unless it was too large or too small to be computed. */
export function inRange(result: number): number {
  if (result > 0 && result < Infinity) return result
  throw new Error('Con esos datos el resultado se sale de los números que se pueden calcular.')
}

/** Whether `a` is greater than `b` by more than rounding. Neither is negative. */
export const exceeds = (a: number, b: number) => a - b > 1e-12 * a
