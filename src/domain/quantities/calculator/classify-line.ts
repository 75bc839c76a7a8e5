import { builtinConstantNames, builtinFunctionNames } from '../../../engines/tree/names.ts'
import { findConstant } from '../constants.ts'
import { NAMED_DIMENSIONS, sameDimension } from '../dimensions.ts'
import { tokenizeUnits, type UnitsToken } from '../language/tokens.ts'
import { findUnit } from '../units/unit.ts'
import { splitAtLast } from '../units-engine.ts'
import { dimensionOf, factorsOf, isPureUnit, MATH_CONSTANTS } from './names.ts'

/** What the calculator makes of a line. */
export interface UnitsClassification {
  /** The line goes to the units engine. */
  units: boolean
  expr: string
  target: string | null
  /** The calculator's variables that `expr` names. */
  usedVars: string[]
  /** Why, in a few Spanish words. */
  reason: string
}

/** One-letter symbols that are units after a number. Any other letter there is a variable. */
export const SINGLE_LETTER_UNITS: ReadonlySet<string> = new Set('msghKNJWVACFTHLΩ')

/** Tells lines with units and physical constants from those of the numeric engine: "2x", "sin(π)" and "e" are its own. */
export function classifyUnitsLine(
  text: string,
  { vars = [], unitAns = false }: { vars?: readonly string[]; unitAns?: boolean } = {},
): UnitsClassification {
  const line = text.trim()
  const numeric = (reason: string): UnitsClassification => ({
    units: false,
    expr: line,
    target: null,
    usedVars: [],
    reason,
  })
  if (!line) return numeric('vacía')
  if (line.includes(':=') || /(?<![<>=!-])=(?![=>])/.test(line)) return numeric('asignación o ecuación')

  const [expr, target] = splitUnitsArrow(line)
  let tokens: UnitsToken[]
  try {
    tokens = tokenizeUnits(expr)
  } catch {
    return { ...numeric('sintaxis no admitida por el motor de unidades'), expr, target }
  }
  if (!tokens.length) return { ...numeric('vacía'), expr, target }

  const { evidence, usedVars } = readNames(tokens, new Set(vars), unitAns)
  const hasUnits = evidence.units > 0 || (evidence.constants > 0 && evidence.ambiguous === 0)
  const decided = (units: boolean, reason: string) => ({ units, expr, target, usedVars, reason })
  if (target === null) {
    if (hasUnits) return decided(true, evidence.units ? 'unidades o constantes' : 'constante c/h')
    return decided(false, evidence.ambiguous ? 'letras ambiguas sin señal de unidades' : 'sin unidades')
  }
  const dim = KEYWORDS.has(target) ? null : dimensionOf(target)
  if (dim === undefined) return decided(false, 'destino que no es unidad (se guarda en variable)')
  // 2 t → kg: what could be a letter in a formula is a unit where it is converted.
  const isConverted = dim !== null && evidence.letters > 0 && evidence.letters === evidence.ambiguous
  const isAngle =
    dim !== null && sameDimension(dim, NAMED_DIMENSIONS.ang) && tokens.some(({ v }) => '°′″'.includes(v))
  return /^[\p{Script=Greek}A-Za-z_][\p{Script=Greek}\w]*$/u.test(target) &&
    !hasUnits &&
    !isAngle &&
    !isConverted
    ? decided(false, '«→ nombre» sin unidades a la izquierda: se guarda en variable')
    : decided(true, 'conversión de unidades')
}

/** Cuts a line at its last arrow outside parentheses: [what is computed, the target or null]. */
export const splitUnitsArrow = (text: string) => splitAtLast(text, /→|->/g)

const KEYWORDS = new Set(['si', 'SI', 'base', 'SIbase', 'auto', 'natural'])

interface Evidence {
  units: number
  constants: number
  ambiguous: number
  /** Of the ambiguous ones, those that stand where a unit does and are the letter of one. */
  letters: number
}

/** What the names of a line speak for. */
function readNames(tokens: UnitsToken[], vars: ReadonlySet<string>, unitAns: boolean) {
  const evidence: Evidence = { units: 0, constants: 0, ambiguous: 0, letters: 0 }
  const usedVars = new Set<string>()
  const units = new Set<number>()
  const isOp = (index: number, signs: string) => tokens[index]?.t === 'op' && signs.includes(tokens[index].v)
  const followsUnit = (at: number): boolean =>
    tokens[at - 1]?.t === 'num' ||
    units.has(at - 1) ||
    (isOp(at - 1, '*/') && units.has(at - 2)) ||
    (isOp(at - 1, '(') && followsUnit(at - 1) && isUnitGroup(at - 1))
  const isUnitGroup = (start: number) => {
    let end = start
    for (let depth = 1; depth > 0 && end < tokens.length; ) {
      end++
      depth += Number(isOp(end, '(')) - Number(isOp(end, ')'))
    }
    const inside = tokens.slice(start + 1, end)
    return isPureUnit(inside.map(({ t, v }) => (t === 'ident' ? ` ${v}` : v)).join(''), vars)
  }

  tokens.forEach(({ t, v: name }, at) => {
    if (t !== 'ident' || isOp(at + 1, '(')) return
    if (vars.has(name)) {
      usedVars.add(name)
      if (name === 'ans' && unitAns) evidence.units++
      return
    }
    if (MATH_CONSTANTS.has(name) || factorsOf(name, vars)) return
    const isOneLetter = [...name].length === 1
    if (followsUnit(at) && findUnit(name)) {
      if ('°′″'.includes(name))
        units.add(at) // 30° is a number's business, 30°/s is not
      else if (isOneLetter && !SINGLE_LETTER_UNITS.has(name)) {
        evidence.ambiguous++
        evidence.letters++
      } else {
        units.add(at)
        evidence.units++
      }
      return
    }
    const next = tokens[at + 1]
    const isCall = builtinFunctionNames.has(name) && next !== undefined && next.t !== 'op'
    if (isCall || builtinConstantNames.has(name) || (builtinFunctionNames.has(name) && !findUnit(name)))
      return
    if (findConstant(name)) {
      if (!/^[A-Za-z]$/.test(name)) evidence.units++
      else if (name === 'c' || name === 'h') evidence.constants++
    } else if (findUnit(name) && !isOneLetter && !/\d/.test(name)) {
      units.add(at)
      evidence.units++
    } else {
      evidence.ambiguous++
    }
  })
  return { evidence, usedVars: [...usedVars] }
}
