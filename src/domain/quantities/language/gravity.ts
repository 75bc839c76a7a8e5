import { makeQuantity, type Quantity } from '../quantity.ts'
import { unitFamilyOfDimension } from '../units/families.ts'
import { type EvaluationOptions, evaluateQuantity } from './evaluate.ts'
import type { UnitPlace } from './parser.ts'

/**
 * Formulas have a g that is no gram: √(2·g·10 m), 5 kg·g·2 m. Throws the question where a line `measured` nothing that has a
 * name, and would with the gravity.
 */
export function checkGravity(text: string, measured: Quantity, options: EvaluationOptions): void {
  const { vars = {}, isUnitInPlace } = options
  if (!LONE_G.test(text) || Object.hasOwn(vars, 'g') || unitFamilyOfDimension(measured.dim)) return
  const hasName = (gramsStand: (place: UnitPlace) => boolean) => {
    try {
      const { dim } = evaluateQuantity(text, {
        ...options,
        vars: { ...vars, g: makeQuantity(9.8, 'm/s^2') },
        isUnitInPlace: (name, place) =>
          name === 'g' ? gramsStand(place) : (isUnitInPlace?.(name, place) ?? false),
      })
      return unitFamilyOfDimension(dim) !== null
    } catch {
      return false
    }
  }
  // 10 g·cm are what they say.
  const isOneMeasure = /^[\d.]+ ?\p{L}[^\d]*$/u.test(text)
  if (hasName((place) => place !== 'factor') || (!isOneMeasure && hasName(() => false)))
    throw new Error('¿g es la gravedad? Escribe su valor, 9.8 m/s². Si son gramos, escribe gramos.')
}

const LONE_G = /(?<![\p{L}\d_])g(?![\p{L}\d_])|(?<=\d)g(?![\p{L}\d_])/u
