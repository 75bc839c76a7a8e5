import { builtinConstantNames, builtinFunctionNames } from '../../../engines/tree/names.ts'
import { findConstant } from '../constants.ts'
import { isConstantName } from '../language/evaluate.ts'
import { parseUnitsExpression, UNITS_FUNCTIONS, type UnitInPlace } from '../language/parser.ts'
import { findUnit } from '../units/unit.ts'
import { splitConversion } from '../units-engine.ts'
import { comparedIn, differenceOf } from './comparison.ts'
import { dimensionOf, factorsOf, isQuantity, isUnusualUnit, TARGET_WORDS } from './names.ts'
import { makesSense, READINGS, SINGLE_LETTER_UNITS, variablesIn } from './readings.ts'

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
  /** The variables of a line without units that could as well be its units: the g of 70 g + 30 g. */
  hiddenUnits: string[]
  /** The sides of a comparison, with the signs between them. Then `expr` is the difference of its sides. */
  compared?: readonly string[]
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
  const { vars = [], functions = [], unitAns = false } = names
  const usesAnswer = (expr: string) => unitAns && /(?<!\w)ans(?!\w)/.test(expr)
  const line = text.trim()
  const numeric = { units: false, expr: line, target: null, usedVars: [], readings: [], hiddenUnits: [] }
  if (line.includes(':=')) return numeric
  const compared = comparedIn(line)
  if (compared) {
    const found = classifyUnitsLine(differenceOf(compared), names)
    const hasKind =
      usesAnswer(found.expr) || found.readings.some((way) => makesSense(found.expr, 'si', vars, way))
    // 2m + 3 > 5 is there to be solved.
    return found.units && hasKind ? { ...found, compared } : { ...numeric, hiddenUnits: found.hiddenUnits }
  }

  const [expr, target] = splitConversion(line)
  const own = new Set(vars)
  const isOwn = (name: string) => own.has(name) || functions.includes(name) || !!factorsOf(name, own)
  const readings = READINGS.map(
    (reading): UnitInPlace =>
      (name, place) =>
        isOwn(name) && reading(name, place),
  )
  const { measures, others } = readNames(expr, own, isOwn)
  const units = [...new Set(measures.flatMap(({ names }) => names))]
  // With F, m and g among the variables, 2F/mg is a formula; g/cm³ is a density whatever c and m hold.
  const isFormula = ({ unit, names }: Measure) =>
    own.has(names[0]!) &&
    names.every((name) => own.has(name) || factorsOf(name, own)) &&
    (!isQuantity(unit) || names.some(isUnusualUnit))
  const foreign = measures
    .filter((measure) => !isFormula(measure))
    .flatMap(({ names }) => names.filter((name) => !own.has(name)))
  const measured = (chosen: readonly UnitInPlace[]): UnitsClassification => ({
    ...{ units: true, expr, target, readings: chosen, hiddenUnits: [] },
    usedVars: variablesIn(expr, isOwn, chosen),
  })
  const hasUnits = foreign.some(isClear) || usesAnswer(expr)
  const beside = variablesIn(expr, isOwn, [NUMBERS]).filter((name) => name !== 'ans')
  const hasConstants =
    others.some((name) => !/^[A-Za-z]$/.test(name) && findConstant(name)) ||
    ((!beside.length || isAboutLight(expr, beside)) &&
      others.some((name) => /^[ch]$/.test(name)) &&
      others.every(findConstant) &&
      foreign.every(isClear))
  if (target === null) {
    if (hasUnits) return measured(readings)
    if (hasConstants) return measured([NUMBERS])
  } else if (TARGET_WORDS.has(target) || dimensionOf(target)) {
    const isName = /^[\p{Script=Greek}A-Za-z_][\p{Script=Greek}\w]*$/u.test(target)
    const fits = () => readings.some((reading) => makesSense(expr, target, vars, reading))
    if (!isName || hasUnits || hasConstants || (units.length && fits())) return measured(readings)
    // 2m*g → F is a force of letters; 100 m → s would keep metres under the name of a second.
    const isMeasure = target.length > 1 || !variablesIn(expr, isOwn, readings.slice(0, 1)).length
    const asNumber =
      target.length === 1 && foreign.length < units.length && `${target} := ${expr.replaceAll(' ', '')}`
    if (isMeasure && units.some((name) => !ANGLES.includes(name)))
      return { ...measured(readings), ...(asNumber && { asNumber }) }
  }
  const known = inItsWords(expr)
  if (known !== expr)
    return { ...numeric, expr, target, hiddenUnits: classifyUnitsLine(known, names).hiddenUnits }
  const terms = measures.filter(({ names }) => names.every(isClear))
  const couldBeMeasures =
    (terms.length > 1 || terms.some(({ unit }) => isKnownRate(unit))) &&
    makesSense(expr, 'si', vars, readings[0]!)
  // The ms of 9 W/ms are an m and an s there.
  const letters = terms.flatMap(({ names }) => names.flatMap((name) => factorsOf(name, own) ?? name))
  const hiddenUnits = couldBeMeasures ? [...new Set(letters)] : []
  return { ...numeric, expr, target, hiddenUnits }
}

/** Beside variables, h and c are constants in hf, hc/λ and mc². In bh/2, mgh and abc they are letters that have got no value yet. */
const isAboutLight = (expr: string, variables: readonly string[]) =>
  variables.some((name) => /^(?:f|nu|lambda|ν|λ)(?:_?\d)?$/.test(name)) ||
  (variables.includes('m') && /(?<!\w)c *(?:²|\^ *\(?2)/.test(expr))

/** A single 3 m is written for the variable, and so is the 2 h/g of a fall; 10 m/s is a speed, too. */
const isKnownRate = (unit: string) => unit.includes('/') && isQuantity(unit)

/** Lists and functions that the units engine does not know hold values of one kind, as max(2 m, 3 m) does. */
const inItsWords = (expr: string) =>
  expr
    .replace(/\p{L}\w*(?=\()/gu, (name) => (UNITS_FUNCTIONS.has(name) ? name : 'max'))
    .replace(/[[{]/g, 'max(')
    .replace(/[\]}]/g, ')')
    .replaceAll(' mod ', '-')

/** Every letter that has a value stands for it. */
const NUMBERS: UnitInPlace = () => false

const ANGLES = '°′″'

/** No sign of an angle, and no letter that stands for a variable more often than for its unit, as t does. */
const isClear = (name: string) => (name.length > 1 || SINGLE_LETTER_UNITS.has(name)) && !ANGLES.includes(name)

interface Measure {
  unit: string
  names: string[]
}

/**
 * The names in each unit of an expression, where every variable behind a number is one that can be one; and the others that
 * are no variables. As far as it reads: whoever computes the line says what is wrong with it.
 */
function readNames(expr: string, own: ReadonlySet<string>, isOwn: (name: string) => boolean) {
  const measures: Measure[] = []
  const others: string[] = []
  try {
    parseUnitsExpression(expr, {
      isVar: isOwn,
      isUnitInPlace: READINGS[1],
      isConstant: isConstantName,
      onUnit(unit) {
        const names = unit.match(/\*?[^\s\d*/^()+-][^\s*/^()+-]*/g) ?? []
        // With m = 5, the g of 2m*g is a letter that has got no value yet.
        const isFactor = (name: string) => /^\*.$/u.test(name) && !own.has(name.slice(1))
        const counted = own.has(names[0]!) ? names.filter((name) => !isFactor(name)) : names
        measures.push({ unit, names: counted.map((name) => name.replace('*', '')) })
      },
      fallbackVar(name) {
        // Nobody writes a letter alone for its unit, and m2 is a name.
        const isOther = isConstantName(name) || [...name].length === 1 || /\d/.test(name) || !findUnit(name)
        if (isOther && !builtinConstantNames.has(name) && !builtinFunctionNames.has(name)) others.push(name)
        return isOther
      },
    })
  } catch {}
  return { measures, others }
}
