import { FormulaError } from '../../engines/tree/formula-error.ts'
import { checkHomogeneity, type Declarations, type HomogeneityResult } from './analysis/homogeneity.ts'
import { autoPrefix, convertTo, toSI } from './convert.ts'
import {
  dimensionFormula,
  dimensionName,
  NAMED_DIMENSIONS,
  sameDimension,
  siBaseUnitText,
} from './dimensions.ts'
import { siBaseUnit } from './display-unit.ts'
import { formatQuantity, type QuantityFormat, type QuantityText } from './format.ts'
import { type EvaluationOptions, evaluateQuantity } from './language/evaluate.ts'
import { checkGravity } from './language/gravity.ts'
import { Quantity } from './quantity.ts'
import { parseUnit } from './units/unit.ts'

export type UnitsResult = UnitsValue | UnitsCheck | UnitsFailure

interface UnitsValue {
  ok: true
  kind: 'value'
  quantity: Quantity
  display: QuantityText
  /** The same in SI, when that reads otherwise. */
  simplified: QuantityText | null
  /** The SI form with the prefix that reads best, when that reads otherwise. */
  natural: QuantityText | null
  dimension: string
  formula: string
  siBase: string
  notes: readonly string[]
  target: string | null
}

/** A formula with "=": `ok` says that there is a verdict, whatever it is. */
interface UnitsCheck {
  ok: boolean
  kind: 'check'
  check: HomogeneityResult
  error?: string
}

interface UnitsFailure {
  ok: false
  kind: 'error'
  error: string
}

export interface UnitsOptions
  extends Pick<QuantityFormat, 'digits' | 'notation'>,
    Pick<EvaluationOptions, 'vars' | 'isUnitInPlace' | 'angle'> {
  /** Units of the letters of a formula with "=". */
  declarations?: Declarations
}

/** Answers one line: "72 km/h → m/s", "m_e*c^2", "F = m*a". Never throws. */
export function evaluateUnits(text: string, options: UnitsOptions = {}): UnitsResult {
  const line = text.trim()
  if (!line) return failure('Escribe una expresión, p. ej. 72 km/h → m/s.')
  if (isEquation(line)) {
    const check = checkHomogeneity(line, options.declarations)
    return { ok: check.ok, kind: 'check', check, ...(!check.ok && { error: check.message }) }
  }
  const [expression, target] = splitConversion(line)
  if (!expression) return failure('Falta la expresión antes de la flecha.')
  try {
    const computed = evaluateQuantity(expression, options)
    checkGravity(expression, computed, options)
    if (!target) return answer(computed, target, options)
    return answer(convertQuantity(inRadians(computed, expression), target), target, options)
  } catch (error) {
    return failure((error as Error).message)
  }
}

/** Where the « a » of a line converts no such quantity, it may be its years: 6 a s. Throws the question. */
export function checkYears(line: string): void {
  const [, expression, target] = BEHIND_NUMBER.exec(line) ?? []
  if (!expression || !isUnit(target!)) return
  const fits = (text: string) => {
    try {
      return !!convertQuantity(text, target!)
    } catch {
      return false
    }
  }
  if (!fits(expression) && fits(`${expression} a`))
    throw new FormulaError(
      `¿Son ${expression} años? Escribe ${expression} a → ${target}. Si no, falta la unidad de ${expression}.`,
    )
}

/** 2π/(24 h) has made radians of its turns already: the unit 1/h must not be taken for turns once more. */
const inRadians = (q: Quantity, expression: string) =>
  /π|\bpi\b/.test(expression) && sameDimension(q.dim, NAMED_DIMENSIONS.freq)
    ? new Quantity(q.si, q.dim, null, q.notes)
    : q

/** Cuts a line at its conversion arrow: [what is computed, the unit wanted or null]. In F = m a t nothing is converted. */
export function splitConversion(text: string): [string, string | null] {
  if (isEquation(text) && !/[\d→]/.test(text)) return [text.trim(), null]
  const [, expression, target] = BEHIND_NUMBER.exec(text) ?? []
  return target && isUnit(target) ? [expression!.trim(), target] : splitAtLast(text, CONVERSIONS)
}

/** 330 mL*6 a L: before a unit that ends the line, nobody means 6 years. */
const BEHIND_NUMBER = /^([^→=]*\d) +a +([\p{L}°Ω][^\s+=→]*) *$/u

function isUnit(text: string): boolean {
  try {
    return !!parseUnit(text)
  } catch {
    return false
  }
}

/** Between two units, "a" and "in" are the words of «36 km/h a m/s» and «60 mi/h in km/h»; elsewhere a year and an inch. */
const CONVERSIONS =
  /→|->|=>|⇒|\s(?:to|en)(?=\s)|(?<=[\p{L}°′″'²³)]\^?\d*)\s+(?:a|in)(?=\s+(?!(?:to|en)\s)(?:1\s*\/\s*)?[\p{L}°])/gu

/** Cuts a text at the last separator that stands outside parentheses. */
export function splitAtLast(text: string, separators: RegExp): [string, string | null] {
  const outside = [...text.matchAll(separators)].filter(({ index }) => {
    const before = text.slice(0, index)
    return before.split('(').length === before.split(')').length
  })
  const last = outside.at(-1)
  if (!last) return [text.trim(), null]
  return [text.slice(0, last.index).trim(), text.slice(last.index + last[0].length).trim()]
}

/** Shows a quantity in a unit, or in what `si`, `base` and `auto` stand for. */
export function convertQuantity(quantity: Quantity | string, target: string): Quantity {
  const q = typeof quantity === 'string' ? evaluateQuantity(quantity) : quantity
  const unit = target.trim()
  if (unit === 'si' || unit === 'SI') return toSI(q)
  if (/^(?:si)?base$/i.test(unit)) {
    return new Quantity(q.si, q.dim, q.dimensionless ? null : siBaseUnit(q.dim), q.notes)
  }
  if (/^(?:auto|natural)$/i.test(unit)) return autoPrefix(toSI(q))
  return convertTo(q, unit)
}

const failure = (error: string): UnitsFailure => ({ ok: false, kind: 'error', error })

const isEquation = (text: string) => !text.includes('=>') && /(?<![=<>])=(?![=>])/.test(text)

function answer(quantity: Quantity, target: string | null, options: UnitsOptions): UnitsValue {
  const { vars, isUnitInPlace, angle, declarations, ...format } = options
  const display = formatQuantity(quantity, format)
  const inSI = toSI(quantity)
  const simplified = formatQuantity(inSI, format)
  const natural = formatQuantity(autoPrefix(inSI), format)
  return {
    ok: true,
    kind: 'value',
    quantity,
    display,
    simplified: simplified.text === display.text ? null : simplified,
    natural: natural.text === simplified.text || natural.text === display.text ? null : natural,
    dimension: dimensionName(quantity.dim),
    formula: dimensionFormula(quantity.dim),
    siBase: siBaseUnitText(quantity.dim) || '1',
    notes: quantity.notes,
    target: target || null,
  }
}
