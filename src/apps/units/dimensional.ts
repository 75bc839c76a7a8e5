/** What the tab Dimensional asks, and what it answers. */
import { buckinghamPi } from '../../domain/quantities/analysis/buckingham.ts'
import {
  checkHomogeneity,
  type HomogeneityResult,
  parseDeclarations,
} from '../../domain/quantities/analysis/homogeneity.ts'
import { prettyVariableName } from '../../domain/quantities/analysis/variable-names.ts'
import { checkDivisors, unitsText } from '../../domain/quantities/language/typed-text.ts'
import { withUsualSigns } from '../../domain/quantities/units/unit.ts'
import { optionsOf } from '../../kit/frames/options.ts'

export const MODES = optionsOf({ check: 'Homogeneidad de una fórmula', pi: 'Teorema Π de Buckingham' })

/** What is written: each field's label, its name in full, and an example. */
export const FIELDS = {
  formula: ['Fórmula', 'Fórmula', 'E = m*c^2'],
  decl: ['Unidades', 'Unidades de las variables', 'las usuales, o así: E: J; m: kg'],
  piVars: ['Variables con su unidad', 'Variables y sus unidades', 'T: s; L: m; g: m/s^2'],
} as const

export const HOMOGENEITY_EXAMPLES = [
  ['v = d/t', 'v: m/s; d: m; t: s'],
  ['E = m*c^2', 'E: J; m: kg'],
  ['x = x0 + v0*t + a*t^2/2', 'x: m; x0: m; v0: m/s; a: m/s^2; t: s'],
  ['F = G*M*m/r^2', ''],
  ['P = rho*g*h', 'P: Pa'],
  ['T = 2*pi*sqrt(L/g)', 'T: s'],
  ['E = h*f', 'h: J*s'],
  ['v = sqrt(2*g*h) + t', ''],
] as const

export const PI_EXAMPLES = [
  ['Péndulo simple', 'T: s; L: m; g: m/s^2; m: kg'],
  ['Arrastre de una esfera', 'F: N; rho: kg/m^3; v: m/s; D: m; mu: Pa*s'],
  ['Caída libre', 't: s; h: m; g: m/s^2'],
  ['Flujo en tubería (Δp)', 'dp: Pa; L: m; D: m; rho: kg/m^3; v: m/s; mu: Pa*s'],
  ['Onda en una cuerda', 'v: m/s; T: N; mu: kg/m'],
  ['Radiación de cuerpo negro', 'u: J/m^3; T: K; k_B: J/K; hbar: J*s; c: m/s'],
] as const

/** The declared units. Throws the question for those of c: J/kg·K. */
function unitsOf(declarations: string): Record<string, string> {
  const units = parseDeclarations(declarations)
  for (const unit of Object.values(units)) checkDivisors(unit)
  return units
}

/** The units for the names as they stand in the formula: v₀, v_0 and v0 are one, and so are λ and lambda. */
function withNamesOf(formula: string, units: Record<string, string>): Record<string, string> {
  const names = namesIn(formula)
  return Object.fromEntries(
    Object.entries(units).flatMap(([declared, unit]) => {
      const plain = plainName(declared)
      return [declared, plain, ...names.filter((name) => plainName(name) === plain)].map((name) => [
        name,
        unit,
      ])
    }),
  )
}

const namesIn = (formula: string): string[] => formula.match(/\p{L}\w*/gu) ?? []
const plainName = (name: string) =>
  prettyVariableName(withUsualSigns(name).normalize('NFKC')).replace(/[_'′]/g, '')

/**
 * Units that were declared for E stay when another formula is written, where E may be a field. What is true without them is not called
 * false: `isOpen`, and the message says both.
 */
export function checkFormula(
  formula: string,
  declarations: string,
): HomogeneityResult & { isOpen?: boolean } {
  const declared = judged(formula, unitsOf(declarations))
  const usual = declared.ok && !declared.homogeneous && declarations.trim() ? judged(formula, {}) : declared
  if (!usual.homogeneous || usual === declared) return declared
  const message = `Con las unidades declaradas NO es homogénea. Sin ellas sí, con ${usual.assumed.join(', ')}.`
  return { ...declared, message, assumed: [], isOpen: true }
}

function judged(formula: string, units: Record<string, string>): HomogeneityResult {
  try {
    // Both values of −b ± √Δ are measured in the same, and ΔG° as ΔG is.
    const oneValue = formula.replace(/[±∓](?! ?[\d.])/g, '+').replace(/(?<=\p{L})[°º](?!\p{Lu})/gu, '')
    const written = unitsText(oneValue, units)
    return checkHomogeneity(written, withNamesOf(written, units))
  } catch (error) {
    return { ok: false, homogeneous: false, sides: [], assumed: [], message: (error as Error).message }
  }
}

/** The names of the declared variables, as they were written. */
export const variablesOf = (declarations: string) => Object.keys(parseDeclarations(declarations))

export const findGroups = (declarations: string, dependent?: string) =>
  buckinghamPi(Object.entries(unitsOf(declarations)), { dependent })
