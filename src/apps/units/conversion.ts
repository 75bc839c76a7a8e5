import { convertTo } from '../../domain/quantities/convert.ts'
import { formatQuantity, type QuantityText } from '../../domain/quantities/format.ts'
import { makeQuantity } from '../../domain/quantities/quantity.ts'
import { parseUnit } from '../../domain/quantities/units/unit.ts'
import { evaluateUnits } from '../../domain/quantities/units-engine.ts'
import { evaluateTyped, unitsText } from './line.ts'

/** A number, also 1,5 or 2*pi. Throws the sentence to show for anything else. */
export function readValue(text: string): number {
  if (!text.trim()) throw new Error('Escribe un valor.')
  const result = evaluateTyped(text)
  if (result.kind !== 'value' || result.display.unit || !Number.isFinite(result.quantity.si)) {
    throw new Error('El valor debe ser un número.')
  }
  return result.quantity.si
}

/** As km/L and L/km, which tell the same consumption. */
export function areReciprocal(from: string, to: string): boolean {
  const [one, other] = [parseUnit(from).dim, parseUnit(to).dim]
  return one.some(Boolean) && one.every((exponent, at) => exponent === -other[at]!)
}

/** Throws where the one unit does not become the other. */
export function convert(value: number, from: string, to: string): QuantityText {
  if (!areReciprocal(from, to)) return formatQuantity(convertTo(makeQuantity(value, from), to))
  if (!value) throw new Error('Son unidades inversas, y 0 no tiene inverso.')
  return formatQuantity(convertTo(makeQuantity(1 / value, `1/(${from})`), to))
}

/** The conversion as a line for Calcular. Throws when its value is no number. */
export function conversionLine(typed: string, from: string, to: string): string {
  const value = readValue(typed.trim() || '1')
  const text = unitsText(typed) || '1'
  const line = (number: string) => {
    const quantity = `${number} ${parseUnit(from).text}`
    return `${areReciprocal(from, to) ? `1/(${quantity})` : quantity} → ${parseUnit(to).text}`
  }
  const asTyped = line(Number.isFinite(Number(text)) ? text : `(${text})`)
  // After a bracket, some units are read as the constants of their name.
  const result = evaluateUnits(asTyped)
  return result.kind === 'value' && result.display.text === convert(value, from, to).text
    ? asTyped
    : line(String(value))
}
