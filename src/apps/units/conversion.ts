import { convertTo } from '../../domain/quantities/convert.ts'
import { sameDimension } from '../../domain/quantities/dimensions.ts'
import { formatQuantity, type QuantityText } from '../../domain/quantities/format.ts'
import { unitsNumerals, unitsText } from '../../domain/quantities/language/typed-text.ts'
import { makeQuantity } from '../../domain/quantities/quantity.ts'
import { readTypedMeasure } from '../../domain/quantities/typed-measure.ts'
import { UNIT_FAMILIES, unitFamilyById } from '../../domain/quantities/units/families.ts'
import { isSameUnit, parseUnit, type Unit } from '../../domain/quantities/units/unit.ts'
import { evaluateUnits, splitConversion } from '../../domain/quantities/units-engine.ts'
import { withoutDoubt } from '../../engines/text/own-numbers.ts'
import { guessTexts, settleAmount } from '../../engines/tree/number-marks.ts'
import { evaluateTyped } from './line.ts'
import { MAX_FAVORITES, type UnitsState } from './state.ts'

/** A number, also 1,5, 2*pi or 12 €. Throws the sentence to show for anything else. */
export function readValue(text: string): number {
  if (!text.trim()) throw new Error('Escribe un valor.')
  const result = evaluateTyped(withoutCurrency(text))
  if (result.kind !== 'value' || result.display.unit || !Number.isFinite(result.quantity.si)) {
    throw new Error('El valor debe ser un número.')
  }
  return result.quantity.si
}

const isPrice = (text: string) => /[$€£¥]/.test(text)
const withoutCurrency = (text: string) => (isPrice(text) ? settleAmount(text).text : text)

/** Throws where the one unit does not become the other. */
export const convert = (value: number, from: string, to: string): QuantityText =>
  formatQuantity(convertTo(makeQuantity(value, from), to))

/** The conversion as a line for Calcular. Throws when its value is no number. */
export function conversionLine(typed: string, from: string, to: string): string {
  const value = readValue(typed.trim() || '1')
  const text = unitsText(withoutCurrency(typed)) || '1'
  const line = (number: string) => `${withoutDoubt(number)} ${parseUnit(from).text} → ${parseUnit(to).text}`
  const asTyped = line(Number.isFinite(Number(text)) ? text : `(${text})`)
  // After a bracket, some units are read as the constants of their name.
  const result = evaluateUnits(asTyped)
  return result.kind === 'value' && result.display.text === convert(value, from, to).text
    ? asTyped
    : line(String(value))
}

export type Conversion = Pick<UnitsState['convert'], 'family' | 'from' | 'to'>

export const unitsOf = (family: string) => unitFamilyById(family)!.units

/**
 * Units that the magnitude does not have give way to its first ones. Whoever takes the target as the source wants to go
 * the other way.
 */
export function choose(state: Conversion, change: Partial<Conversion>): void {
  if (change.from === state.to && !change.to) state.to = state.from
  Object.assign(state, change)
  const units = unitsOf(state.family)
  if (!units.includes(state.from)) state.from = units[0]!
  if (!units.includes(state.to)) state.to = units.find((unit) => unit !== state.from) ?? state.from
}

/**
 * A unit that was typed with the value is the one to convert from, and no more part of the value; one that follows it, as in
 * 90 km/h a m/s, is the one to convert to.
 */
export function withTypedUnits<State extends Conversion & { value: string }>(state: State): State {
  const { value, family } = state
  const [source, target] = splitConversion(value)
  // Also 1/2 kg and 1,013·10⁵ Pa.
  const [, number, rest] = /^([\s\d.,+−·×x*/^⁰¹²³⁴-⁻-]*[\d⁰¹²³⁴-⁹](?:e[-+]?\d+)?)(.+)$/i.exec(source) ?? []
  const unit = rest && readTypedMeasure(`1${rest}`)?.unit
  const wanted = target && readTypedMeasure(`1 ${target}`)?.unit
  if (!unit || (target && !wanted)) return state
  const own = UNIT_FAMILIES.filter(({ id }) => id === family)
  for (const { id, units } of [...own, ...UNIT_FAMILIES]) {
    const listed = (unit: Unit) => units.find((one) => isSameUnit(parseUnit(one), unit))
    const from = listed(unit)
    const to = wanted ? listed(wanted) : state.to
    if (from && to) return { ...state, value: number!, family: id, from, to }
  }
  return state
}

/** Where the conversion stands among the favourites, or −1. */
export const favoriteAt = ({ family, from, to, favorites }: UnitsState['convert']) =>
  favorites.findIndex((one) => one.family === family && one.from === from && one.to === to)

export function toggleFavorite(state: UnitsState['convert']): void {
  const { family, from, to, favorites } = state
  const at = favoriteAt(state)
  state.favorites =
    at < 0 ? [{ family, from, to }, ...favorites].slice(0, MAX_FAVORITES) : favorites.toSpliced(at, 1)
}

/** The typed value in a unit, or why it has none. */
export function valueIn(state: UnitsState['convert'], unit: string): QuantityText | Error {
  const { value, from, family } = withTypedUnits(state)
  if (family !== state.family) return new Error(`Pulsa Enter para convertir desde ${parseUnit(from).text}.`)
  try {
    return convert(readValue(value), from, unit)
  } catch (error) {
    return error as Error
  }
}

/** How a value with two readings was read. */
export function valueNote(state: UnitsState['convert']): string {
  const { value } = withTypedUnits(state)
  return (isPrice(value) ? guessTexts(settleAmount(value).guesses) : unitsNumerals(value)).join(' ')
}

/** What one unit is of the other. */
export function rateText(state: UnitsState['convert']): string {
  const { from, to } = withTypedUnits(state)
  if ([from, to].some((unit) => parseUnit(unit).offset))
    return 'Escala con origen desplazado (temperatura absoluta).'
  if (!sameDimension(parseUnit(from).dim, parseUnit(to).dim, true)) return 'Son unidades inversas.'
  return `1 ${parseUnit(from).text} = ${convert(1, from, to).text}`
}
