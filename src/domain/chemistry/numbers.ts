import { digitsFor, writeNumber } from '../../engines/text/write-number.ts'
import { readNumeral } from '../../engines/typed/numerals.ts'
import { sameDimension } from '../quantities/dimensions.ts'
import { makeQuantity } from '../quantities/quantity.ts'
import { parseUnit, type Unit } from '../quantities/units/unit.ts'

/** Rounded to so many significant digits, without zeros at its end; a dash for a missing value. */
export const formatSignificant = (x: number | null, sig = 5): string =>
  x === null ? '—' : writeNumber(x, { digits: digitsFor(x, sig), full: [-3, 12] }).text

/**
 * Null only for a blank text: one that is no number is refused by the name of its quantity. A value may be typed with a unit: it
 * is converted to `unit`, which the field's label names.
 */
export function readOptional(text: string, label: string, unit?: string): number | null {
  const measure = unit ? readMeasure(text) : null
  if (measure) {
    const wanted = parseUnit(unit!)
    if (sameDimension(measure.unit.dim, wanted.dim))
      return makeQuantity(measure.value, measure.unit).valueIn(wanted)
    throw new Error(`${label}: el valor va en ${unit}, no en ${measure.unit.text}.`)
  }
  const value = readNumeral(text)
  if (value !== null || !text.trim()) return value
  throw new Error(`${label}: «${text.trim()}» no es un número.`)
}

/**
 * Two quantities of one kind whose labels name no unit, in that of the first which is typed with one. Each of `kinds` is a
 * unit of what they may be.
 */
export function readPair(labels: [string, string], texts: [string, string], kinds: readonly string[]) {
  const isOf = (unit: Unit, measure: Measure | null): measure is Measure =>
    measure !== null && sameDimension(measure.unit.dim, unit.dim)
  const measures = texts.map(readMeasure)
  const unit = measures.find((measure) => kinds.some((kind) => isOf(parseUnit(kind), measure)))?.unit
  const [one, other] = texts.map((text, at) => readOptional(text, labels[at]!, unit?.text ?? kinds[0]))
  return { one: one!, other: other!, unit: unit?.text }
}

interface Measure {
  value: number
  unit: Unit
}

/** A number with the unit behind it: 250 mL, 2·10⁻³ M. Null for any other text. */
function readMeasure(text: string): Measure | null {
  const [, number = '', symbols = ''] = /^(.*[\d⁰¹²³⁴-⁹)])\s*([\p{L}°º%].*)$/u.exec(text.trim()) ?? []
  const value = readNumeral(number)
  try {
    return value === null ? null : { value, unit: parseUnit(symbols.replace(/M$/, 'mol/L')) }
  } catch {
    return null
  }
}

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
