import { builtinConstantNames, builtinFunctionNames } from '../../../engines/tree/names.ts'
import { findConstant } from '../constants.ts'
import { NAMED_DIMENSIONS, sameDimension } from '../dimensions.ts'
import type { UnitInPlace } from '../language/parser.ts'
import { tokenizeUnits, type UnitsToken } from '../language/tokens.ts'
import { findUnit } from '../units/unit.ts'
import { splitConversion } from '../units-engine.ts'
import { dimensionOf, factorsOf, isPureUnit, MATH_CONSTANTS, TARGET_WORDS } from './names.ts'
import { isMeasure, makesSense, READINGS, SINGLE_LETTER_UNITS, variablesIn } from './readings.ts'

/** What the calculator makes of a line. */
export interface UnitsClassification {
  /** The line goes to the units engine. */
  units: boolean
  expr: string
  target: string | null
  /** The calculator's variables that count in `expr`. */
  usedVars: string[]
  /** How the letters may be read that are a variable and a unit. */
  readings: readonly UnitInPlace[]
  /** Where such a conversion does not fit, the line that keeps the number of its letters. */
  asNumber?: string
  /** Why, in a few Spanish words. */
  reason: string
}

export interface UsersNames {
  vars?: readonly string[]
  functions?: readonly string[]
  /** The last answer has a unit. */
  unitAns?: boolean
}

/**
 * Tells lines with units and physical constants from those of the numeric engine: "2x", "sin(π)" and "e" are its own. A
 * letter that has a value is the unit of its name behind a number, and in the rest of that unit, where the line converts or
 * has another unit that is nobody's letter: with m = 5, 100 m → km and 5 m + 20 cm have metres, and 3 m is 15.
 */
export function classifyUnitsLine(text: string, names: UsersNames = {}): UnitsClassification {
  const { vars = [], functions = [] } = names
  const line = text.trim()
  const numeric = (reason: string): UnitsClassification => ({
    units: false,
    expr: line,
    target: null,
    usedVars: [],
    readings: [],
    reason,
  })
  if (!line) return numeric('vacía')
  if (line.includes(':=') || /(?<![<>=!-])=(?![=>])/.test(line)) return numeric('asignación o ecuación')

  const [expr, target] = splitConversion(line)
  let tokens: UnitsToken[]
  try {
    tokens = tokenizeUnits(expr)
  } catch {
    return { ...numeric('sintaxis no admitida por el motor de unidades'), expr, target }
  }
  if (!tokens.length) return { ...numeric('vacía'), expr, target }

  const own = new Set(vars)
  const evidence = readNames(tokens, names)
  const isOwn = (name: string) => own.has(name) || functions.includes(name) || !!factorsOf(name, own)
  const decided = (
    units: boolean,
    reason: string,
    readings: readonly UnitInPlace[] = [NUMBERS],
  ): UnitsClassification => ({
    units,
    expr,
    target,
    usedVars: units ? variablesIn(expr, isOwn, readings) : [],
    readings,
    reason,
  })
  const isMeasured = evidence.units > 0
  const hasUnits = isMeasured || evidence.quantities > 0 || (evidence.constants > 0 && !evidence.ambiguous)
  if (target === null) {
    if (isMeasured) return decided(true, 'unidades', READINGS.slice(0, 2))
    if (hasUnits) return decided(true, 'constantes')
    return decided(false, evidence.ambiguous ? 'letras ambiguas sin señal de unidades' : 'sin unidades')
  }
  const dim = TARGET_WORDS.has(target) ? null : dimensionOf(target)
  if (dim === undefined) return decided(false, 'destino que no es unidad (se guarda en variable)')
  const converts = () => decided(true, 'conversión de unidades', READINGS)
  const isName = /^[\p{Script=Greek}A-Za-z_][\p{Script=Greek}\w]*$/u.test(target)
  if (!isName || hasUnits) return converts()
  if (evidence.own) {
    // 2m*g → F is a force of letters; 100 m → s would keep metres under the name of a second.
    const fits = READINGS.some((reading) => makesSense(expr, target, vars, reading))
    if (fits || target.length > 1) return converts()
    if (isMeasure(expr, isOwn)) return { ...converts(), asNumber: `${target} := ${expr.replaceAll(' ', '')}` }
  }
  // 2 t → kg: what could be a letter in a formula is a unit where it is converted.
  const isConverted = dim !== null && evidence.letters > 0 && evidence.letters === evidence.ambiguous
  const isAngle =
    dim !== null && sameDimension(dim, NAMED_DIMENSIONS.ang) && tokens.some(({ v }) => '°′″'.includes(v))
  return isAngle || isConverted
    ? converts()
    : decided(false, '«→ nombre» sin unidades a la izquierda: se guarda en variable')
}

/** Every letter that has a value stands for it. */
const NUMBERS: UnitInPlace = () => false

/** 5, π, (2+3) and √4 are numbers for a unit behind them. */
function endsInNumber(tokens: UnitsToken[]): boolean {
  const last = tokens.at(-1)
  if (last?.v !== ')') return last?.t === 'num' || last?.v === 'pi'
  let start = tokens.length - 1
  for (let depth = 1; depth > 0 && start > 0; ) {
    const { v } = tokens[--start]!
    depth += Number(v === ')') - Number(v === '(')
  }
  const isValue = ({ t, v }: UnitsToken) => t !== 'ident' || v === 'pi' || builtinFunctionNames.has(v)
  return tokens.slice(start).every(isValue)
}

/** What the names of a line speak for. */
function readNames(tokens: UnitsToken[], { vars = [], functions = [], unitAns = false }: UsersNames) {
  const known = new Set(vars)
  const evidence = {
    /** Units that are nobody's letters. */
    units: 0,
    /** Physical constants that nobody takes for a letter, as k_B. */
    quantities: 0,
    /** c and h. */
    constants: 0,
    /** Letters that may be anything. */
    ambiguous: 0,
    /** Of the ambiguous ones, those that stand where a unit does and are the letter of one. */
    letters: 0,
    /** Variables that do so. */
    own: 0,
  }
  const units = new Set<number>()
  /** Variables that are read as units if another one stands in the line. */
  const perhaps = new Set<number>()
  const isOp = (index: number, signs: string) => tokens[index]?.t === 'op' && signs.includes(tokens[index].v)
  const followsUnit = (at: number): boolean =>
    endsInNumber(tokens.slice(0, at)) ||
    units.has(at - 1) ||
    perhaps.has(at - 1) ||
    (isOp(at - 1, '*/') && units.has(at - 2)) ||
    (isOp(at - 1, '/') && perhaps.has(at - 2)) ||
    (isOp(at - 1, '(') && followsUnit(at - 1) && isUnitGroup(at - 1))
  const isUnitGroup = (start: number) => {
    let end = start
    for (let depth = 1; depth > 0 && end < tokens.length; ) {
      end++
      depth += Number(isOp(end, '(')) - Number(isOp(end, ')'))
    }
    const inside = tokens.slice(start + 1, end)
    return isPureUnit(inside.map(({ t, v }) => (t === 'ident' ? ` ${v}` : v)).join(''), known)
  }

  tokens.forEach(({ t, v: name }, at) => {
    if (t !== 'ident' || isOp(at + 1, '(')) return
    const isUnit = followsUnit(at) && findUnit(name) !== null
    const isOneLetter = [...name].length === 1
    const isClear = !isOneLetter || SINGLE_LETTER_UNITS.has(name)
    // Behind a number km is no k·m, though both have values; 2mg may be a weight.
    const isThousands = isUnit && /^k\p{L}/u.test(name)
    if (known.has(name) || (!isThousands && !MATH_CONSTANTS.has(name) && factorsOf(name, known))) {
      if (name === 'ans' && unitAns) evidence.units++
      else if (isUnit) {
        evidence.own++
        if (isClear) perhaps.add(at)
      }
      return
    }
    if (MATH_CONSTANTS.has(name)) return
    if (isUnit) {
      if ('°′″'.includes(name))
        units.add(at) // 30° is a number's business, 30°/s is not
      else if (isClear) {
        units.add(at)
        evidence.units++
      } else {
        evidence.ambiguous++
        evidence.letters++
      }
      return
    }
    const next = tokens[at + 1]
    const isCall = builtinFunctionNames.has(name) && next !== undefined && next.t !== 'op'
    if (isCall || builtinConstantNames.has(name) || (builtinFunctionNames.has(name) && !findUnit(name)))
      return
    if (functions.includes(name)) return
    if (findConstant(name)) {
      if (!/^[A-Za-z]$/.test(name)) evidence.quantities++
      else if (name === 'c' || name === 'h') evidence.constants++
    } else if (findUnit(name) && !isOneLetter && !/\d/.test(name)) {
      units.add(at)
      evidence.units++
    } else {
      evidence.ambiguous++
    }
  })
  return evidence
}
