import { divideQuantities } from '../../../domain/quantities/quantity.ts'
import { type LineFit, linearFitWithUncertainty } from '../values/line-fit.ts'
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
import { fail, type SheetValue, sound } from '../values/value.ts'
import { rangeOf, type SheetFunction, takes } from './arguments.ts'

const INTERSECCION = makeFitFunction(({ b }, y) => finishMeasure(inUnitOf(y.q, b)))

export const FITS = {
  PENDIENTE: makeFitFunction(({ m }, y, x) =>
    finishMeasure(inUnitOf(divideQuantities(unitStep(y), unitStep(x)), m)),
  ),
  INTERSECCION,
  'INTERSECCION.EJE': INTERSECCION,
  'COEF.DE.CORREL': makeFitFunction(({ r }) => r),
  'COEFICIENTE.R2': makeFitFunction(({ r2 }) => r2),
}

/** A function of the known y and the known x. `pick` gets their line in SI units, and a sample of each for its unit. */
function makeFitFunction(pick: (line: LineFit, y: SheetMeasure, x: SheetMeasure) => Amount): SheetFunction {
  return takes(2, 2, ([first, second]) => {
    const [ys, xs] = pairRanges(first, second)
    const y = sampleOf(ys, 'El primer rango mezcla unidades de distinta clase.')
    const x = sampleOf(xs, 'El segundo rango mezcla unidades de distinta clase.')
    // The intercept is taken where x is 0 in its own unit: at 0 °C, not at 0 K.
    const zero = x.q.unit?.offset ?? 0
    const line = linearFitWithUncertainty(xs.map((amount, i) => [inSI(amount) - zero, inSI(ys[i]!)]))
    return line ? pick(line, y, x) : fail('#DIV/0!', 'Hacen falta al menos 2 puntos con x distintas.')
  })
}

const inSI = (amount: Amount) => (isMeasure(amount) ? amount.x : amount)

/** The places where both ranges hold a number or a measure. */
function pairRanges(...args: (SheetValue | undefined)[]): [Amount[], Amount[]] {
  const [first, second] = args.map((arg) => rangeOf(arg, 'Se esperaban dos rangos.').cells)
  if (first!.length !== second!.length) fail('#N/A', 'Los dos rangos deben tener el mismo número de celdas.')
  const paired: [Amount[], Amount[]] = [[], []]
  for (const [i, cell] of first!.entries()) {
    const [a, b] = [sound(cell), sound(second![i])]
    if (!isAmount(a) || !isAmount(b)) continue
    paired[0].push(a)
    paired[1].push(b)
  }
  return paired
}

function sampleOf(amounts: readonly Amount[], mixed: string): SheetMeasure {
  const sample = amounts.find(isMeasure)
  if (sample && !amounts.every((amount) => isSameKind(toMeasure(amount), sample))) fail('#DIM!', mixed)
  return sample ?? toMeasure(1)
}
