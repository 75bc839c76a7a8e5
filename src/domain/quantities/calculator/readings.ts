import { evaluateQuantity, isConstantName } from '../language/evaluate.ts'
import { parseUnitsExpression, type UnitInPlace, type UnitsNode } from '../language/parser.ts'
import { numberQuantity } from '../quantity.ts'
import { unitFamilyOfDimension } from '../units/families.ts'
import { convertQuantity } from '../units-engine.ts'

/** One-letter symbols that are units after a number. Any other letter there is a variable. */
export const SINGLE_LETTER_UNITS: ReadonlySet<string> = new Set('msghlKNJWVACFTHLΩ')

/**
 * The ways to read letters that are a variable and a unit, where a unit may stand; the first that makes sense holds.
 * 2 kg*g is a weight before it is a product of masses, and t a time before it is a tonne.
 */
export const READINGS: readonly UnitInPlace[] = [
  (name, place) => place !== 'factor' && (name.length > 1 || SINGLE_LETTER_UNITS.has(name)),
  (_, place) => place !== 'factor',
  () => true,
]

/** Whether a line whose variables are numbers can be computed, and shown in the unit that it asks for. */
export function makesSense(
  expr: string,
  target: string,
  variables: readonly string[],
  isUnitInPlace: UnitInPlace,
): boolean {
  try {
    convertQuantity(kindOf(expr, variables, isUnitInPlace), target)
    return true
  } catch {
    return false
  }
}

/** Whether somebody could have measured what a line says: 12 m², but no 4 s³ and no 3 l². */
export function isMeasurable(expr: string, variables: readonly string[]): boolean {
  try {
    const { dim } = kindOf(expr, variables, READINGS[0]!)
    return dim.filter(Boolean).length !== 1 || unitFamilyOfDimension(dim) !== null
  } catch {
    return false
  }
}

const kindOf = (expr: string, variables: readonly string[], isUnitInPlace: UnitInPlace) =>
  evaluateQuantity(expr, {
    vars: Object.fromEntries(variables.map((name) => [name, numberQuantity(1)])),
    isUnitInPlace,
    dimensionsOnly: true,
  })

/** The variables that count in an expression, in any of the readings. */
export function variablesIn(expr: string, isVar: IsVariable, readings: readonly UnitInPlace[]): string[] {
  const found = new Set<string>()
  const visit = (node: UnitsNode) => {
    if (node.t === 'name' && isVar(node.name)) found.add(node.name)
    if (node.t === 'call') node.args.forEach(visit)
    if ('a' in node) visit(node.a)
    if ('b' in node) visit(node.b)
  }
  for (const isUnitInPlace of readings) {
    try {
      visit(parseUnitsExpression(expr, { isVar, isUnitInPlace, isConstant: isConstantName }))
    } catch {
      // The units engine says what is wrong, and that is no missing value.
      for (const [name] of expr.matchAll(/[\p{L}_]\w*/gu)) if (isVar(name)) found.add(name)
    }
  }
  return [...found]
}

type IsVariable = (name: string) => boolean
