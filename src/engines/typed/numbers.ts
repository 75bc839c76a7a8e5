import { angleInUse } from '../numeric/angle-in-use.ts'
import { readFormula } from '../numeric/formula.ts'
import { readLine } from '../tree/grammar.ts'
import { isCurrency } from '../tree/money.ts'
import { inverseTrigFunctionNames } from '../tree/names.ts'
import { wholeNumeral } from '../tree/number-marks.ts'
import { numberTree } from '../tree/tokens.ts'
import { grouped, operation, partsOf, type Tree, withParts } from '../tree/tree.ts'
import { writeText } from '../tree/write-text.ts'
import { type NumberOptions, readNumeral } from './numerals.ts'

/**
 * What is typed into a field for a number: all that `readNumeral` takes, and arithmetic such as `√2/2`, `log(50)` or
 * `5 cos(60)`, in the angle unit in use. Null when it is no number, or no finite one. It brings the expression library,
 * which not every app needs.
 */
export function readNumber(text: string, options: NumberOptions = {}): number | null {
  const written = readNumeral(text, options)
  if (written !== null) return written
  // An amount of money is none of a measure; fields for money have readers of their own.
  if ([...text].some(isCurrency)) return null
  const sum = options.unit === 'degrees' ? plainDegrees(text) : text
  const formula = readFormula(sum ?? '', [], { angle: angleInUse() })
  const value = formula.ok ? formula.fn() : Number.NaN
  return Number.isFinite(value) ? value : null
}

/** The same in a field for whole numbers: there 1.024 is a thousand and twenty-four. */
export const readWhole = (text: string): number | null => readNumber(wholeNumeral(text))

/**
 * The degrees of an angle in a field that takes them, as numbers and marks give them; `7π/6` and `2 rad` are in radians, and
 * `arctg(1)` comes in the unit in use.
 */
export function readDegrees(text: string): number | null {
  const [, marked] = RADIANS.exec(text) ?? []
  const isInRadians = unitWrittenIn(text) === 'rad'
  const unit = isInRadians ? 'rad' : angleInUse()
  if (!isInRadians && !isMultipleOf(text, ({ name }) => inverseTrigFunctionNames.has(name)))
    return readNumber(text, { unit: 'degrees' })
  const angle = readNumber(marked ?? text)
  return angle === null ? null : Number((angle * DEGREES_IN[unit]).toPrecision(15))
}

/** The unit of an angle that tells it itself, whatever is chosen beside it: 30° 15′, or 7π/6. */
export function unitWrittenIn(text: string): 'deg' | 'rad' | undefined {
  if (RADIANS.test(text) || isMultipleOf(text, ({ name }) => name === 'pi')) return 'rad'
  return /\d\s*[°º'’′]/.test(text) ? 'deg' : undefined
}

const RADIANS = /^(.*\d.*)rad(?:ianes)?\s*$/i

const DEGREES_IN = { deg: 1, grad: 0.9, rad: 180 / Math.PI }

/** Nobody writes degrees as 7π/6. In cos(π/3) and 180/π the number is what was written. */
function isMultipleOf(text: string, isAngle: (tree: Extract<Tree, { name: string }>) => boolean): boolean {
  const isMultiple = (tree: Tree): boolean => {
    if (tree.kind === 'name' || tree.kind === 'call') return isAngle(tree)
    if (tree.kind === 'bracket') return grouped(tree) !== undefined && isMultiple(grouped(tree)!)
    if (tree.kind !== 'operation') return false
    if (/^[-+]$/.test(tree.sign)) return tree.parts.every(isMultiple)
    if (/^[/÷:]$/.test(tree.sign)) return isMultiple(tree.parts[0]!)
    return /^[*·×]?$/.test(tree.sign) && tree.parts.some(isMultiple)
  }
  try {
    return isMultiple(readLine(text))
  } catch {
    return false
  }
}

/** Sums and multiples of angles as text for a reader of plain numbers: `90° - 12°30'` is 90-(12+30/60). */
function plainDegrees(text: string): string | null {
  try {
    const plain = writeText(withoutMarks(readLine(text)))
    // Inside a function, as in sin(30°), a marked angle would not stand for its number of degrees.
    return plain.includes('°') ? null : plain
  } catch {
    return null
  }
}

function withoutMarks(tree: Tree): Tree {
  if (tree.kind === 'call') return tree
  if (tree.kind === 'angle') return tree.parts.map(inDegrees).reduce((sum, part) => operation('+', sum, part))
  const place = tree.kind === 'operation' ? ['°', "'", "''"].indexOf(tree.sign) : -1
  const [marked] = partsOf(tree)
  // The marks of 20'30° are out of order.
  const isNumber = place >= 0 && !(marked!.kind === 'number' && marked!.written.includes("'"))
  return isNumber ? operation('/', marked!, numberTree(`${60 ** place}`)) : withParts(tree, withoutMarks)
}

const inDegrees = (digits: string, place: number) =>
  operation('/', numberTree(digits), numberTree(`${60 ** place}`))

/** A typed end of an interval: a number, or `∞`, `-oo`, `inf`. */
export function readBound(text: string): number | null {
  const sign = /^\s*([+−-]?)\s*(?:∞|oo|inf|infinito|infinity)\s*$/i.exec(text)?.[1]
  if (sign === undefined) return readNumber(text)
  return sign === '' || sign === '+' ? Number.POSITIVE_INFINITY : Number.NEGATIVE_INFINITY
}
