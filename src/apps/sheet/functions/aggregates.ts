/*
 * Turns the arguments of a sheet function into amounts and reduces them to one figure. An
 * aggregate carries two ways of computing, one for plain numbers and one for measures, and
 * `aggregate` picks between them after checking units and count. Trouble is signalled with `fail`
 * or `sound`, which leave the computation at once; the exported functions are wrapped by
 * `takesAny`, whose `attempt` ends it there, while other callers must run inside an `attempt` of
 * their own. Measures are worked on through `x`, their value in SI units, and the result is then
 * shown in a unit taken from the first one.
 */
import { powQuantity } from '../../../domain/quantities/quantity.ts'
import { percentile } from '../../../domain/statistics/descriptive/quartiles.ts'
import { extent, listMean, listSum, type Numbers, sumOfSquares } from '../../../domain/statistics/lists.ts'
import { type Contributions, combineContributions } from '../values/contributions.ts'
import {
  type Amount,
  finishMeasure,
  inUnitOf,
  isAmount,
  isMeasure,
  isSameKind,
  type SheetMeasure,
  toMeasure,
  unitStep,
} from '../values/measure.ts'
import { type Arithmetic, calculate } from '../values/operators.ts'
import { fail, isBlank, isRange, isSheetError, type SheetValue, sound, toAmount } from '../values/value.ts'
import { amountOf, flatten, rangeOf, type SheetFunction, takesAny } from './arguments.ts'

/** One figure out of many values. */
export interface Aggregate {
  /** How many values it needs. */
  least: number
  /**
   * Used only when no amount is a measure. With `least` 0 the list can be empty.
   */
  ofNumbers(numbers: Numbers): number
  /** Of measures of one kind, at least one. */
  ofMeasures(measures: SheetMeasure[]): Amount
}

/**
 * `fold` has no starting value and would throw on an empty list; `ofMeasures` is reached only with
 * at least one measure, so `least` can be 0.
 */
export const SUM: Aggregate = { least: 0, ofNumbers: listSum, ofMeasures: (measures) => fold('+', measures) }
export const MEAN: Aggregate = { least: 1, ofNumbers: listMean, ofMeasures: meanOf }

/** To run in an `attempt`. */
export function aggregate({ least, ofNumbers, ofMeasures }: Aggregate, amounts: readonly Amount[]): Amount {
  // One measure is enough to turn all the amounts into measures, so plain numbers among them must
  // pass the same check of kind. An empty list goes on to the numbers below.
  if (amounts.some(isMeasure)) {
    const measures = amounts.map(toMeasure)
    if (!measures.every((measure) => isSameKind(measure, measures[0]!))) {
      fail(
        '#DIM!',
        'Los valores tienen unidades de distinta clase (no se pueden juntar metros con segundos).',
      )
    }
    if (measures.length < least) fail('#DIV/0!', `Hacen falta al menos ${least} valores.`)
    return ofMeasures(measures)
  }
  if (amounts.length < least) fail('#DIV/0!', `Hacen falta al menos ${least} número${least > 1 ? 's' : ''}.`)
  const result = ofNumbers(amounts as Numbers)
  // Sums can overflow: 1e308 + 1e308 is Infinity, which becomes #NUM! instead of reaching a cell.
  return Number.isFinite(result) ? result : fail('#NUM!', 'Resultado no válido.')
}

const makeAggregate = (kind: Aggregate): SheetFunction =>
  takesAny((args) => aggregate(kind, collectAmounts(args)))

/** A spread is a difference, in the first value's unit or with `power` 2 in its square. */
function makeSpread(least: number, power: 1 | 2, ofNumbers: (numbers: Numbers) => number): SheetFunction {
  return makeAggregate({
    least,
    ofNumbers,
    // The spread comes from the values alone: `finishMeasure` gets no contributions, so the
    // readings' own uncertainties do not enter.
    ofMeasures(measures) {
      const step = unitStep(measures[0]!)
      const unit = power === 1 ? step : powQuantity(step, 2)
      return finishMeasure(inUnitOf(unit, ofNumbers(measures.map(({ x }) => x))))
    },
  })
}

/**
 * Divides by n − 1, which is 0 for one reading; the functions built on it therefore ask for at
 * least 2.
 */
const sampleVariance = (numbers: Numbers) => sumOfSquares(numbers) / (numbers.length - 1)
const populationVariance = (numbers: Numbers) => sumOfSquares(numbers) / numbers.length
const DESVEST = makeSpread(2, 1, (numbers) => Math.sqrt(sampleVariance(numbers)))
const DESVESTP = makeSpread(1, 1, (numbers) => Math.sqrt(populationVariance(numbers)))
const VAR = makeSpread(2, 2, sampleVariance)
const VARP = makeSpread(1, 2, populationVariance)

export const AGGREGATES = {
  SUMA: makeAggregate(SUM),
  PROMEDIO: makeAggregate(MEAN),
  MEDIANA: makeAggregate({
    least: 1,
    ofNumbers: (numbers) => percentile(numbers, 50),
    // Picks the middle ranks: of 5 measures the slice is 2 to 3, one measure; of 4 it is 1 to 3,
    // the two central ones, which are averaged.
    ofMeasures: (measures) => meanOfRanks(measures, (measures.length - 1) >> 1, (measures.length >> 1) + 1),
  }),
  MODA: makeAggregate({
    least: 1,
    ofNumbers: (numbers) => numbers[placeOfMode(numbers)]!,
    // Counted by `x`, so 1 m and 100 cm are the same value; the measure returned keeps its own
    // unit and uncertainty.
    ofMeasures: (measures) => measures[placeOfMode(measures.map(({ x }) => x))]!,
  }),
  MAX: makeAggregate({
    least: 0,
    ofNumbers: (numbers) => extent(numbers)[1],
    ofMeasures: (measures) => meanOfRanks(measures, -1),
  }),
  MIN: makeAggregate({
    least: 0,
    ofNumbers: (numbers) => extent(numbers)[0],
    ofMeasures: (measures) => meanOfRanks(measures, 0, 1),
  }),
  DESVEST,
  'DESVEST.M': DESVEST,
  DESVESTP,
  'DESVEST.P': DESVESTP,
  VAR,
  'VAR.S': VAR,
  VARP,
  'VAR.P': VARP,
  'INCERT.A': makeSpread(2, 1, (numbers) => Math.sqrt(sampleVariance(numbers) / numbers.length)),
  PRODUCTO: takesAny((args) => {
    const factors = collectAmounts(args)
    // An empty product is 1; `fold` would throw here.
    return factors.length ? fold('*', factors) : 1
  }),
  'SUMA.CUADRADOS': takesAny((args) => {
    // Goes through SUM and not `fold`, so that no arguments give an empty sum instead of an
    // exception.
    const squares = collectAmounts(args).map((amount) => sound(calculate('^', amount, 2)))
    return aggregate(SUM, squares)
  }),
  SUMAPRODUCTO: takesAny(sumOfProducts),
  CONTAR: takesAny((args) => {
    // Text given directly counts if it reads as an amount, so "5" counts and "a" does not; text
    // inside a range does not count, even "5".
    const values = flatten(args.map((arg) => (typeof arg === 'string' && arg ? numberOrNothing(arg) : arg)))
    return values.map(sound).filter(isAmount).length
  }),
  CONTARA: takesAny((args) => flatten(args).filter((value) => !isBlank(value)).length),
  'CONTAR.BLANCO': takesAny((args) => flatten(args).filter(isBlank).length),
}

/** Of several values that are as frequent, the one that comes first. */
function placeOfMode(numbers: Numbers): number {
  const counts = new Map<number, number>()
  for (const x of numbers) counts.set(x, (counts.get(x) ?? 0) + 1)
  const most = extent([...counts.values()])[1]
  if (most < 2) fail('#N/A', 'Ningún valor se repite: no hay moda.')
  // In 3, 5, 5, 3 both values occur twice; the search runs through the original order and finds 3.
  return numbers.findIndex((x) => counts.get(x) === most)
}

/** The numbers and measures of the ranges, and the other arguments read as such. An empty cell is never a zero. */
function collectAmounts(args: readonly SheetValue[]): Amount[] {
  // Text in a range is skipped, while text given directly must read as an amount or the function
  // fails. An error in a range cell ends the whole collection.
  const amounts: Amount[] = []
  for (const arg of args) {
    if (isRange(arg)) {
      for (const value of arg.cells)
        if (typeof value === 'number' || isMeasure(sound(value))) amounts.push(value as Amount)
    } else if (!isBlank(arg)) amounts.push(amountOf(arg))
  }
  return amounts
}

function numberOrNothing(text: string): Amount | null {
  const amount = toAmount(text)
  return isSheetError(amount) ? null : amount
}

const fold = (op: Arithmetic, amounts: readonly Amount[]) =>
  amounts.reduce((a, b) => sound(calculate(op, a, b)))

/** Not a sum divided by a count: temperatures on a scale have a mean, but no sum. */
function meanOf(measures: readonly SheetMeasure[], shownAs = measures[0]!): Amount {
  // The mean changes by 1/n of any change in one reading, hence the weight. Four independent
  // readings with ± 0.2 bring 0.05 each, together ± 0.1.
  const contributions = measures.reduce<Contributions>(
    (sum, measure) => combineContributions(sum, 1, measure.contributions, 1 / measures.length),
    null,
  )
  return finishMeasure(inUnitOf(shownAs.q, listMean(measures.map(({ x }) => x))), contributions)
}

/** Of a slice of the measures in ascending order. */
function meanOfRanks(measures: readonly SheetMeasure[], start: number, end?: number): Amount {
  // `toSorted` leaves the caller's array as it was. The first measure before sorting is passed on
  // so that the result appears in its unit, not in that of the smallest.
  return meanOf(measures.toSorted((a, b) => a.x - b.x).slice(start, end), measures[0])
}

function sumOfProducts(args: readonly SheetValue[]): Amount {
  const refusal = 'SUMAPRODUCTO pide rangos del mismo tamaño.'
  const { length } = rangeOf(args[0], refusal).cells
  const lists = args.map((arg) => rangeOf(arg, refusal).cells)
  if (lists.some((list) => list.length !== length)) fail('#VALOR!', 'Los rangos deben tener el mismo tamaño.')
  const products: Amount[] = []
  for (let i = 0; i < length; i++) {
    // A row counts only if every list has an amount there: 2, 3, blank with 4, 5, 6 gives 8 + 15 =
    // 23.
    const factors = lists.map((list) => sound(list[i]))
    if (factors.every(isAmount)) products.push(fold('*', factors))
  }
  return aggregate(SUM, products)
}
