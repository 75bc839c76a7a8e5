/*
 * Lets formulas make measures, convert them and take them apart into value, uncertainty and unit.
 * Arguments pass through the shared readers, which give up at an error, and units are read from
 * text by `unitOf`. Only MEDIDA asks for a new source id, since it alone introduces a fresh
 * uncertainty; the conversions carry on the contributions that are already there.
 */
import { checkDivisors } from '../../../domain/quantities/language/typed-text.ts'
import { makeQuantity } from '../../../domain/quantities/quantity.ts'
import { parseUnit, type Unit } from '../../../domain/quantities/units/unit.ts'
import { tCritical } from '../../../domain/statistics/inference/intervals.ts'
import { combineContributions } from '../values/contributions.ts'
import {
  type Amount,
  convertMeasure,
  displayUncertainty,
  finishMeasure,
  isMeasure,
  makeMeasure,
  toMeasure,
} from '../values/measure.ts'
import { fail, type SheetValue } from '../values/value.ts'
import { amountOf, numberOf, takes, textOf, valueOfArgument } from './arguments.ts'
import { plainFunction } from './mathematics.ts'

/** The two-sided 95 % factor of Student's t; NaN below one degree of freedom. */
export const studentFactor = (freedom: number) =>
  freedom >= 1 ? tCritical(0.95, Math.min(freedom, 1e9)) : Number.NaN

export const LABORATORY = {
  MAGNITUD: takes(2, 2, ([value, unit]) => inUnit(amountOf(value), unitOf(unit))),
  MEDIDA: takes(2, 3, ([value, uncertainty, unit], newSource) =>
    makeMeasure(numberOf(value), numberOf(uncertainty), unitOf(unit), newSource()),
  ),
  CONVERTIR: takes(2, 3, ([value, ...units]) => {
    // With two units the first is where the amount starts and the last is the target: 5, "km", "m"
    // gives 5000 m.
    const amount = units.length === 2 ? inUnit(amountOf(value), unitOf(units[0])) : amountOf(value)
    return convertMeasure(toMeasure(amount), unitOf(units.at(-1)))
  }),
  VALOR: takes(1, 1, ([x]) => numberOf(x)),
  INCERT: takes(1, 1, ([x]) => displayUncertainty(valueOfArgument(x))),
  'INCERT.REL': takes(1, 1, ([x]) => {
    const value = valueOfArgument(x)
    // A plain number has no uncertainty, and a value of 0 would divide by zero; both give 0.
    return isMeasure(value) && value.x ? value.u / Math.abs(value.x) : 0
  }),
  UNIDAD: takes(1, 1, ([x]) => {
    const value = valueOfArgument(x)
    return isMeasure(value) ? value.unitText : ''
  }),
  'T.STUDENT95': plainFunction(1, (freedom) => studentFactor(Math.round(freedom))),
}

function unitOf(arg: SheetValue | undefined): Unit {
  const text = textOf(arg)
  try {
    // Checked before parsing because its own message is shown to the user; a failure of
    // `parseUnit` gets the general one below.
    checkDivisors(text)
  } catch (error) {
    return fail('#DIM!', (error as Error).message)
  }
  try {
    return parseUnit(text)
  } catch {
    return fail('#DIM!', `No conozco la unidad «${text}».`)
  }
}

/** What has no unit gets this one, its uncertainty too; what has one is converted. */
function inUnit(amount: Amount, unit: Unit): Amount {
  const measure = toMeasure(amount)
  if (measure.unitText) return convertMeasure(measure, unit)
  // `makeQuantity` reads the bare number in the unit, so the contributions need the same factor: 5
  // ± 0.1 with km becomes 5000 m ± 100 m.
  return finishMeasure(
    makeQuantity(measure.x, unit),
    combineContributions(measure.contributions, unit.factor),
  )
}
