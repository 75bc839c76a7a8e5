/*
 * Applies the operators of a formula to two cell values and carries uncertainties through the
 * result. Errors leave first; then the operator leads to joining, to a comparison or to arithmetic
 * on amounts. Plain numbers are computed directly, while a measure on either side turns both into
 * measures, whose contributions are weighted by the partial derivatives of the operation. The
 * measure functions signal refusals by throwing, so they have to run inside `attempt`, which turns
 * the throw back into an error value.
 */
import { isDimensionless } from '../../../domain/quantities/dimensions.ts'
import {
  addQuantities,
  divideQuantities,
  multiplyQuantities,
  numberQuantity,
  powQuantity,
  type Quantity,
} from '../../../domain/quantities/quantity.ts'
import { type Contributions, combineContributions, sourceContribution } from './contributions.ts'
import { formatCellValue, toText } from './format.ts'
import {
  type Amount,
  finishMeasure,
  isAmount,
  isMeasure,
  isSameKind,
  negateMeasure,
  numericValue,
  type SheetMeasure,
  toMeasure,
} from './measure.ts'
import {
  attempt,
  type CellValue,
  fail,
  isSheetError,
  joinTexts,
  type SheetError,
  sheetError,
  sound,
  toAmount,
} from './value.ts'

/** Any operator between two values. An error is passed on, the left one first. */
export function applyOperator(op: string, a: CellValue, b: CellValue): CellValue {
  if (isSheetError(a)) return a
  if (isSheetError(b)) return b
  if (op === '&') return joinTexts([toText(a), toText(b)])
  const holds = COMPARISONS[op]
  if (holds) {
    // «NP» is neither above 5 nor below it.
    const isOrdered = op !== '=' && op !== '<>' && a !== null && b !== null
    // With 5 and «NP», `<` goes through `compareAmounts` and gives the error of a text that is no
    // number, whereas `=` goes to `compareValues`, finds two kinds and answers false.
    const isMixed = isOrdered && (typeof a === 'string') !== (typeof b === 'string')
    const order = isMixed ? compareAmounts(a, b) : compareValues(a, b)
    return isSheetError(order) ? order : holds(order)
  }
  const left = toAmount(a)
  if (isSheetError(left)) return left
  const right = toAmount(b)
  if (isSheetError(right)) return right
  return calculate(op as Arithmetic, left, right)
}

export type Arithmetic = '+' | '-' | '*' | '/' | '^'

export function calculate(op: Arithmetic, a: Amount, b: Amount): Amount | SheetError {
  // Tested before the measure branch, since the weights of a quotient divide by `b.x`.
  if (op === '/' && (isMeasure(b) ? b.x : b) === 0) return sheetError('#DIV/0!', 'División entre cero.')
  if (isMeasure(a) || isMeasure(b)) return attempt(() => MEASURE_OPERATORS[op](toMeasure(a), toMeasure(b)))
  if (op === '^') return Number.isFinite(a ** b) ? a ** b : sheetError('#NUM!', notReal(a, b))
  // A sum is the difference from -b, so that 0.3 + (-0.3) and 0.3 - 0.3 follow the same rounding
  // rule.
  const result = op === '+' ? difference(a, -b) : op === '-' ? difference(a, b) : op === '*' ? a * b : a / b
  return Number.isFinite(result) ? result : NOT_FINITE
}

/** 0 for two numbers that only rounding tells apart, such as 0.1 + 0.2 and 0.3, or 70 cm and 0.7 m. */
function difference(a: number, b: number): number {
  // The tolerance grows with `a`: for 0.1 + 0.2 against 0.3 the gap is about 5.6e-17 and the limit
  // 3e-16, so the answer is 0. Safe integers are exact and stay out of it; otherwise
  // 9007199254740991 and 9007199254740990, 1 apart, would fall under a limit of about 9.
  const isRounding =
    Math.abs(a - b) <= ROUNDING * Math.abs(a) && !(Number.isSafeInteger(a) && Number.isSafeInteger(b))
  return isRounding ? 0 : a - b
}

/** The relative error that a few operations leave in a number. */
export const ROUNDING = 1e-15

export const NOT_FINITE = sheetError('#NUM!', 'El resultado no es un número finito.')

export function negate(value: CellValue): CellValue {
  const amount = toAmount(value)
  return isSheetError(amount) ? amount : isMeasure(amount) ? negateMeasure(amount) : -amount
}

/** value ± uncertainty: a new source, independent of all others. A plain uncertainty is read in the value's unit. */
export function addUncertainty(value: CellValue, uncertainty: CellValue, newSource: () => string): CellValue {
  return attempt(() => {
    const [left, right] = [sound(value), sound(uncertainty)]
    // A text may still hold a numeral, so `toAmount` decides on it below. Blanks and booleans are
    // refused here, because `toAmount` would turn them into 0 or 1.
    if (!isAmount(left) && typeof left !== 'string') fail('#VALOR!', '«±» necesita un número a la izquierda.')
    const measure = toMeasure(sound(toAmount(left)))
    const spread = sound(toAmount(right))
    if (isMeasure(spread) && !isSameKind(measure, spread)) {
      fail('#DIM!', 'La incertidumbre debe tener la misma clase de unidad que el valor.')
    }
    // For 5 m ± 2 cm the number 2 is scaled by the factor of cm, 0.01, which gives 0.02 in SI
    // units. A spread without a unit takes the factor of the value instead. Any uncertainty that
    // the spread itself carries is not used.
    const { factor } = isMeasure(spread) && spread.q.unit ? spread : measure
    const added = sourceContribution(newSource(), Math.abs(numericValue(spread)!) * factor)
    return finishMeasure(measure.q, combineContributions(measure.contributions, 1, added, 1))
  })
}

/** What each comparison makes of the answer of `compareValues`. */
export const COMPARISONS: Readonly<Partial<Record<string, (order: number) => boolean>>> = {
  '=': (order) => order === 0,
  '<>': (order) => order !== 0,
  '<': (order) => order < 0,
  '>': (order) => order > 0,
  '<=': (order) => order <= 0,
  '>=': (order) => order >= 0,
}

type Comparable = Exclude<CellValue, SheetError>

/** Negative, zero or positive. Numbers come before texts, and texts before booleans; letter case does not count. */
export function compareValues(a: Comparable, b: Comparable): number | SheetError {
  const hasText = typeof a === 'string' || typeof b === 'string'
  if (!hasText && (isMeasure(a) || isMeasure(b))) {
    // Blanks and booleans become 0 or 1 here, so a blank cell compares with a measure as a bare
    // zero does.
    return compareMeasures(isMeasure(a) ? a : Number(a), isMeasure(b) ? b : Number(b))
  }
  const plain = (value: Comparable) => {
    // A blank takes the form of its partner: it equals the empty text beside a text, and 0 beside
    // a number.
    if (value === null) return hasText ? '' : 0
    return typeof value === 'string' ? value.toLowerCase() : isMeasure(value) ? value.value : value
  }
  const [x, y] = [plain(a), plain(b)]
  // The position in `KINDS` gives the order: 5 against «abc» is 0 - 1 = -1, so the number comes
  // first.
  if (typeof x !== typeof y) return KINDS.indexOf(typeof x) - KINDS.indexOf(typeof y)
  return x === y
    ? 0
    : typeof x === 'string'
      ? x.localeCompare(y as string, 'es')
      : difference(Number(x), Number(y))
}

/**
 * Converts both sides first, so a text that reads as a numeral is compared by its amount and not
 * by its letters.
 */
function compareAmounts(a: Comparable, b: Comparable): number | SheetError {
  const [left, right] = [toAmount(a), toAmount(b)]
  return isSheetError(left) ? left : isSheetError(right) ? right : compareValues(left, right)
}

/** f of a pure number, or with `angle` of an angle too, and its uncertainty by the derivative. To run in an `attempt`. */
export function measureFunction(
  amount: Amount,
  f: (x: number) => number,
  derivative: (x: number) => number,
  { angle = false, name = 'la función' } = {},
): Amount {
  const measure = toMeasure(amount)
  if (!isDimensionless(measure.q.dim, angle)) {
    const orAngle = angle ? ' o un ángulo' : ''
    fail('#DIM!', `${name} necesita un número sin unidades${orAngle} y llegó «${measure.unitText}».`)
  }
  // The function and its slope both take the SI value, so an angle arrives in radians.
  const y = f(measure.x)
  if (!Number.isFinite(y)) fail('#NUM!', 'El resultado no es un número real (fuera del dominio).')
  return finishMeasure(numberQuantity(y), propagate(measure, derivative(measure.x)))
}

/** The measure's uncertainty through a function of that slope. To run in an `attempt`. */
export function propagate(measure: SheetMeasure, slope: number): Contributions {
  // An infinite slope matters only if there is something to propagate: the square root of an exact
  // 0 passes with no contributions, while that of 0 ± 0.1 fails.
  if (Number.isFinite(slope)) return combineContributions(measure.contributions, slope)
  if (measure.u === 0) return null
  return fail('#NUM!', 'La incertidumbre no se puede propagar en este punto: la derivada es infinita.')
}

const KINDS = ['number', 'string', 'boolean']

const notReal = (base: number, exponent: number) =>
  `${formatCellValue(base)}^${formatCellValue(exponent)} no es un número real.`

const combined = (q: Quantity, a: SheetMeasure, byA: number, b: SheetMeasure, byB: number) =>
  finishMeasure(q, combineContributions(a.contributions, byA, b.contributions, byB))

/**
 * The numbers beside `a` and `b` are the partial derivatives at the SI values. For 6 / 2 they are
 * 1 / 2 = 0.5 and -6 / 2 / 2 = -1.5; for 6 · 2 they are 2 and 6.
 */
const MEASURE_OPERATORS: Record<Arithmetic, (a: SheetMeasure, b: SheetMeasure) => Amount> = {
  '+': (a, b) => combined(addQuantities(a.q, b.q, '+'), a, 1, b, 1),
  '-': (a, b) => combined(addQuantities(a.q, b.q, '-'), a, 1, b, -1),
  '*': (a, b) => combined(multiplyQuantities(a.q, b.q), a, b.x, b, a.x),
  '/': (a, b) => combined(divideQuantities(a.q, b.q), a, 1 / b.x, b, -a.x / b.x / b.x),
  '^'(base, exponent) {
    if (!isDimensionless(exponent.q.dim, true)) fail('#DIM!', 'Un exponente no puede tener unidades.')
    const [a, e] = [base.x, exponent.x]
    const q = powQuantity(base.q, e)
    if (exponent.contributions && !(a > 0 && isDimensionless(base.q.dim, true))) {
      fail('#NUM!', 'Un exponente con incertidumbre necesita una base positiva y sin unidades.')
    }
    // `e &&` keeps the slope at 0 for an exponent of 0; with a base of 0 the product would be 0 ·
    // Infinity, which is NaN and would be refused. For 3² the slope is 2 · 3 = 6.
    const byBase = propagate(base, e && e * a ** (e - 1))
    return finishMeasure(q, combineContributions(byBase, 1, exponent.contributions, Math.log(a) * q.si))
  },
}

/**
 * Against a bare zero the measure counts in its own unit, so 20 °C is compared as 20 and not as
 * its SI value. Any other plain number becomes a measure without a unit, and gives `#DIM!` beside
 * a length.
 */
function compareMeasures(left: Amount, right: Amount): number | SheetError {
  // A bare zero fits every unit: A1>0.
  if (left === 0 || right === 0) return numericValue(left)! - numericValue(right)!
  const [a, b] = [toMeasure(left), toMeasure(right)]
  if (!isSameKind(a, b)) return sheetError('#DIM!', 'No se pueden comparar magnitudes de distinta clase.')
  return difference(a.x, b.x)
}
