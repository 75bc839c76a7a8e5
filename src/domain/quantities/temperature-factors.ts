import { NAMED_DIMENSIONS, sameDimension } from './dimensions.ts'
import { asDifference, onScale, type Quantity, unitText } from './quantity.ts'
import { parseUnit } from './units/unit.ts'

/** One factor of a product or quotient. */
export interface Factor {
  quantity: Quantity
  isBelow: boolean
  /** `name` is a constant of nature; `unit` is a unit without a number, as in 0.000012/°C. */
  from: 'value' | 'name' | 'unit'
}

/**
 * The factors as they are multiplied. In 4.18 J/(g·°C) · 100 g · 20 °C the degrees are a difference, because a unit per
 * degree cancels them; in n·R·27 °C they are a temperature, which counts in kelvin.
 */
export function settleTemperatures(factors: readonly Factor[]): Quantity[] {
  return factors.map((factor) => {
    const { quantity, isBelow, from } = factor
    if (!onScale(quantity)) return quantity
    if (isBelow && from === 'unit') return asDifference(quantity)
    const partner = factors.find((other) => other !== factor && cancelsDegrees(other, isBelow))
    if (!partner) return quantity
    const [degree, per] = [quantity, partner.quantity].map(unitText)
    return asDifference(
      quantity,
      `Los ${degree} que se simplifican con ${partner.from === 'unit' ? `1/${per}` : per} son una diferencia de temperatura: no se pasan a kelvin.`,
    )
  })
}

function cancelsDegrees({ quantity, isBelow, from }: Factor, isTemperatureBelow: boolean): boolean {
  if (from === 'name') return false
  const degrees = quantity.dim[TEMPERATURE]
  if (isBelow === isTemperatureBelow) return degrees === -1 && !isPerKelvin(quantity)
  // 20 °C/(0.5 °C/W), but neither a quotient of temperatures nor the m·K of Wien's law.
  return degrees === 1 && ((from === 'unit' && isBelow) || /^(?:K|Δ?°[CF])\//.test(unitText(quantity)))
}

const TEMPERATURE = NAMED_DIMENSIONS.Th.indexOf(1)

/** Entropies and the constants of gases, which go with temperatures: their units are never written with °C. */
const isPerKelvin = (quantity: Quantity) =>
  !unitText(quantity).includes('°') &&
  (PER_KELVIN.some(({ dim }) => sameDimension(dim, quantity.dim)) ||
    (sameDimension(quantity.dim, SPECIFIC.dim) && Math.abs(quantity.si - DRY_AIR) < 1))

const PER_KELVIN = ['J/K', 'J/(mol*K)'].map(parseUnit)
const SPECIFIC = parseUnit('J/(kg*K)')
/** R/M of air, in J/(kg·K). */
const DRY_AIR = 287
