import { type DimensionVector, isDimensionless } from '../dimensions.ts'
import { UNIT_FAMILIES, unitFamilyOfDimension } from '../units/families.ts'
import { findUnit, parseUnit } from '../units/unit.ts'

/** The numbers that have a letter in the calculator. */
const MATH_CONSTANTS: ReadonlySet<string> = new Set(['pi', 'e', 'i', 'phi', 'tau'])

/** What an arrow takes beside units: 72 km/h → si. */
export const TARGET_WORDS: ReadonlySet<string> = new Set(['si', 'SI', 'base', 'SIbase', 'auto', 'natural'])

/** Units alone, with no number but in exponents, and none of the user's variables. */
export function isPureUnit(text: string, vars: ReadonlySet<string>): boolean {
  const bare = text.replace(/\^\s*\(?-?\d+(?:\/\d+)?\)?/g, '')
  const names = bare.match(/[\p{L}_]+/gu) ?? []
  return names.length > 0 && !/\d/.test(bare) && !names.some((name) => vars.has(name)) && !!dimensionOf(text)
}

export function dimensionOf(unit: string): DimensionVector | undefined {
  try {
    return unit.trim() ? parseUnit(unit).dim : undefined
  } catch {
    return undefined
  }
}

/** Whether there is something to measure in a unit: in g/cm³ and N·cm, and not in F/mg. */
export function isQuantity(unit: string): boolean {
  const dimension = dimensionOf(unit)
  return !!dimension && !isDimensionless(dimension, true) && !!unitFamilyOfDimension(dimension)
}

/**
 * Units that nobody means where their letters have values, as in 2as, 3RT and dV: those that no list of the converter has, but
 * the multiples of metre, gram and litre.
 */
export function isUnusualUnit(name: string): boolean {
  const unit = findUnit(name)
  const isUsual =
    !unit || !!unit.compound || LISTED_UNITS.has(unit.show) || /^(?:da|[hkdc])[mgLl]$/.test(name)
  return !isUsual || FORMULAS.has(name)
}

const LISTED_UNITS: ReadonlySet<string> = new Set(UNIT_FAMILIES.flatMap(({ units }) => units))

/** Units with the name of a usual product: ½at², c·t, p·h, ⅓Ah, r·d and the 2hl of a box. */
const FORMULAS: ReadonlySet<string> = new Set(['at', 'ct', 'ph', 'Ah', 'hl', 'rd'])

/** The factors of names written together: with x and y among the variables, xy and pix. */
export function factorsOf(name: string, vars: ReadonlySet<string>): string[] | null {
  const ways: (string[] | undefined)[] = [[]]
  const hasVariable = (way?: string[]) => way?.some((piece) => vars.has(piece)) ?? false
  for (let at = 0; at < name.length; at++) {
    const way = ways[at]
    if (!way) continue
    for (const piece of [...vars, ...MATH_CONSTANTS]) {
      const end = at + piece.length
      if (piece && name.startsWith(piece, at) && !hasVariable(ways[end])) ways[end] = [...way, piece]
    }
  }
  const whole = ways[name.length]
  return whole && hasVariable(whole) ? whole : null
}
