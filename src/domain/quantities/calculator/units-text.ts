import { readLatex } from '../../../engines/text/read-latex.ts'
import type { Dialect } from '../../../engines/tree/grammar.ts'
import { hasCurrency } from '../../../engines/tree/money.ts'
import { countingLetterNames, withGreekSigns } from '../../../engines/tree/names.ts'
import { grouped, partsOf, type Tree } from '../../../engines/tree/tree.ts'
import { type Spelling, writeText } from '../../../engines/tree/write-text.ts'
import { findConstant } from '../constants.ts'
import { NAMED_DIMENSIONS, sameDimension } from '../dimensions.ts'
import { partedMeasures } from '../language/mixed-measures.ts'
import type { UnitRecord } from '../units/registry.ts'
import { findUnit, PAID_HOUR } from '../units/unit.ts'
import { checkYears } from '../units-engine.ts'
import { factorsOf, isPureUnit, isUnusualUnit, TARGET_WORDS } from './names.ts'

/** A formula field's LaTeX as text for the units engine. */
export function latexToUnitsText(
  latex: string,
  { vars = [], functions }: { vars?: readonly string[]; functions?: Dialect['functions'] } = {},
): string {
  /** Where a letter may be a unit, what is written for one holds for its value, too. */
  const numbers = new Set(vars.filter((name) => !findUnit(name)))
  const isPaid = hasCurrency(latex) && !vars.includes('h')
  const spelling: Spelling = (tree, write) => {
    if (tree.kind === 'name' && tree.name === 'h' && isPaid) return PAID_HOUR
    if (tree.kind === 'bracket' && /[|‖]/.test(tree.open))
      return `abs(${tree.rows.flat().map(write).join(', ')})`
    if (tree.kind !== 'operation') return undefined
    const [left, right] = tree.parts.map((part) => write(part)) as [string, string?]
    if (tree.sign === '->') return `${left} → ${right}`
    if (tree.sign === '°') return /^\(.*\)$|^[\w.]+$/.test(left) ? `${left}°` : `${left} °`
    if (tree.sign === '/') {
      const [, number, unit = ''] = /^([\d.]*) *(.*)$/.exec(left)!
      // 24 h/7 are hours: the h stays behind its number.
      if (isPureUnit(left, numbers) && !isPureUnit(right!, numbers)) return `${left}/(${right})`
      if (!isPureUnit(unit, numbers) || !isPureUnit(right!, numbers)) return `(${left})/(${right})`
      return `${number} ${unit}/${/[\s*/]/.test(right!) ? `(${right})` : right}`.trim()
    }
    if (tree.sign) return undefined
    // A unit belongs to the number before it: 5 km, 2·10³ h, ½ h and 3 1/min.
    const [, top, bottom] = /^\((\d+)\)\/\((\d+)\)$/.exec(left) ?? []
    const [, inverse] = /^\(1\)\/\((\p{L}+)\)$/u.exec(right!) ?? []
    const number = top ? String(Number(top) / Number(bottom)) : left
    return inverse
      ? `${number} 1/${inverse}`
      : number + (/\d$/.test(number) && /^\d/.test(right!) ? '*' : ' ') + right
  }
  // In 1,5 L : 6 a mL the target is no part of the divisor.
  const [, computed = latex, target] = TO_UNIT.exec(latex) ?? []
  const text = [computed, ...(target ? [target] : [])]
    .map((part) => writeText(treeOf(part, vars, functions), spelling))
    .join(' a ')
    .replace(/(?<!\w)deg([CFR])?(?!\w)/g, '°$1')
    .replace(/(?<!\w)delta(?=[CF](?!\w))/g, 'Δ°')
  // 100 m a km converts. Where all names of units are letters with values, as in 2mad, the a is one, too.
  const units = text.match(/[\p{L}_][\p{L}\w]*/gu)?.filter((word) => findUnit(word)) ?? []
  if (units.every((name) => vars.includes(name))) return text.replaceAll(' a ', '*a*')
  if (!vars.includes('a')) checkYears(text)
  return text
}

const TO_UNIT = /^(.*(?::|\\div).*)\\,a\\,([^+=]+)$/

export interface UnitOfLetters {
  unit: string
  /** c·m, which it is not. */
  product: string
  /** Written with a blank, as one writes a measure: 20 cm, and not 2at. */
  isApart: boolean
}

/** The units behind numbers whose letters all have values: where c and m are variables, the cm of 20 cm is still no product. */
export function unitsOfLetters(
  latex: string,
  vars: readonly string[],
  functions?: Dialect['functions'],
): UnitOfLetters[] {
  const own = new Set(vars)
  const found = new Map<string, UnitOfLetters>()
  const visit = (tree: Tree) => {
    if (tree.kind === 'operation' && !tree.sign && last(tree.parts[0]!).kind === 'number') {
      const { name = '' } = first(tree.parts[1]!) as { name?: string }
      const letters = !own.has(name) && findUnit(name) && factorsOf(name, own)
      const { isApart = false } = tree
      if (letters) found.set(name, { unit: name, product: letters.join('·'), isApart })
    }
    partsOf(tree).forEach(visit)
  }
  visit(treeOf(latex, vars, functions))
  return [...found.values()]
}

const firstFactor = (tree: Tree): Tree =>
  tree.kind === 'operation' && !tree.sign ? firstFactor(tree.parts[0]!) : tree
const first = (tree: Tree): Tree => (tree.kind === 'operation' ? first(tree.parts[0]!) : tree)
/** Of a power its base: behind x², a unit stands behind no number. Of (2+3) and |−5| it is a number. */
function last(tree: Tree): Tree {
  const inside = tree.kind === 'operation' ? tree.parts.at(tree.sign === '^' ? 0 : -1) : grouped(tree)
  return inside ? last(inside) : tree
}

function treeOf(latex: string, vars: readonly string[], functions?: Dialect['functions']): Tree {
  const own = new Set(vars)
  // With an index a letter is a variable: m_s is no millisecond, and m1 no 1 m.
  const isIndexed = (word: string) => /_|^\p{L}\d+$/u.test(word) && !own.has(word.replace('_', ''))
  // A unit is no letter that could be multiplied in C(10,3).
  const isUnit = (word: string) => !countingLetterNames.includes(word) && findUnit(word) !== null
  // After μs := 0.3 that is no microsecond.
  const shown = new Map(
    vars.flatMap((name) => {
      const word = withGreekSigns(name).replace('_', '')
      return /^[A-Za-z]/.test(word) || word.length < 2 ? [] : [[word, { text: name }] as const]
    }),
  )
  const names = (word: string) =>
    !shown.has(word) &&
    (own.has(word) ||
      isIndexed(word) ||
      TARGET_WORDS.has(word) ||
      findConstant(word) !== null ||
      isUnit(word))
  // Where h has a value, 1h30 may be a product; 1h30min is none.
  const parted = own.has('h') && !/:|min/.test(latex) ? latex : partedMeasures(latex, '\\,')
  const source = HABITS.reduce((text, [degrees, name]) => text.replace(degrees, name), parted)
  const read = (isName: (word: string) => boolean) =>
    readLatex(source, {
      names: isName,
      shown,
      functions: { ...OF_QUANTITIES, ...functions },
      keepsUnknown: true,
      hasUnits: true,
    })
  const tree = read(names)
  const formulas = formulasIn(tree, own)
  return formulas.size ? read((word) => names(word) && !formulas.has(word)) : tree
}

/**
 * The words behind numbers that are letters with values or of an equation, though units have these names: nobody measures in those of 2as
 * and 3RT, nor in squares of others than lengths and times, as ½CV² would be. A line that converts has units.
 */
function formulasIn(tree: Tree, vars: ReadonlySet<string>): Set<string> {
  const isEquation = tree.kind === 'operation' && tree.sign === '='
  const own = isEquation ? new Set([...vars, ...LETTERS]) : vars
  const found = new Set<string>()
  const visit = (part: Tree) => {
    if (part.kind === 'operation' && !part.sign && last(part.parts[0]!).kind === 'number') {
      const factor = firstFactor(part.parts[1]!)
      const isPower = factor.kind === 'operation' && factor.sign === '^'
      const { name = '' } = first(factor) as { name?: string }
      const unit = !own.has(name) && factorsOf(name, own) && findUnit(name)
      if (unit && (isUnusualUnit(name) || (isPower && !isLengthOrTime(unit)))) found.add(name)
    }
    partsOf(part).forEach(visit)
  }
  if (!(tree.kind === 'operation' && tree.sign === '->')) visit(tree)
  return found
}

const LETTERS = 'abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ'

const isLengthOrTime = ({ dim }: UnitRecord) =>
  [NAMED_DIMENSIONS.L, NAMED_DIMENSIONS.T].some((one) => sameDimension(dim, one))

const OF_QUANTITIES: Dialect['functions'] = { min: 'list', max: 'list', hypot: 'list' }

const DEGREE = String.raw`(?:\{\}\s*)?(?:\^\s*\{?\s*\\circ\s*\}?|\\degree|°)\s*`
/** °C is one unit, and so is a degree that no number has before it. */
const HABITS: [RegExp, string][] = [
  [new RegExp(`\\\\Delta\\s*${DEGREE}([CF])(?![A-Za-z])`, 'g'), '\\mathrm{delta$1}'],
  [new RegExp(`${DEGREE}([CFR])(?![A-Za-z])`, 'g'), '\\mathrm{deg$1}'],
  [
    /(?:\{\}|(?<=(?:[{(]|\\(?:cdot|to)|\\,(?:a|en|in|to)(?:\\,)?)\s*))\s*(?:\\degree|\^\{\\circ\})/g,
    '\\mathrm{deg}',
  ],
  [/\\hbar(?![A-Za-z])/g, '\\mathrm{hbar}'],
  // 2 m x 3 m
  [/(?<=[A-Za-z\d})]\s*\\,)x(?=\\,(?:\d|\\frac\{\d))/g, '\\times '],
  // In 3·10⁻⁷ J/h, typed on the line, the h is an hour; below a bar it may be Planck's constant.
  [/\//g, '\\div '],
]
