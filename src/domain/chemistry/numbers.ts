import { digitsFor, writeNumber } from '../../engines/text/write-number.ts'
import { readNumeral } from '../../engines/typed/numerals.ts'
import { readTypedMeasure } from '../quantities/typed-measure.ts'
import { isSameUnit, parseUnit } from '../quantities/units/unit.ts'

/** Rounded to so many significant digits, without zeros at its end; a dash for a missing value. */
export const formatSignificant = (x: number | null, sig = 5): string =>
  x === null ? '—' : writeNumber(x, { digits: digitsFor(x, sig), full: [-3, 12] }).text

/**
 * Null only for a blank text: one that is no number is refused by the name of its quantity. The `unit` that the field's label
 * names may be typed.
 */
export function readOptional(text: string, label: string, unit?: string): number | null {
  const value = readNumeral(text)
  if (value !== null || !text.trim()) return value
  const measure = unit === undefined ? null : readMeasure(text)
  if (!measure || measure.uncertainty) throw new Error(`${label}: «${text.trim()}» no es un número.`)
  if (isSameUnit(measure.unit, parseUnit(unit!))) return measure.value
  throw new Error(`${label}: el valor va en ${unit}, no en ${measure.unit.text}.`)
}

const readMeasure = (text: string) => readTypedMeasure(text.replace(/M\s*$/, 'mol/L'))

/** The text with its thousands `settled`, but as it was typed where it is no number: there it is quoted. */
export const settledOrTyped = (settled: string, typed: string): string =>
  readNumeral(settled) !== null || readMeasure(settled) ? settled : typed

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
