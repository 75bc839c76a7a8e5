/*
 * Relates nominal rates, real rates and inflation, all as fractions, and carries amounts through
 * rising prices. The first two functions are inverses of each other for the same inflation.
 */
import { type DecimalNumber, netSum, ONE } from '../numbers/decimal.ts'
import { growthFactor } from './factors.ts'

/** Fisher's equation: 1 + i = (1 + r)(1 + π). */
export const realRate = (i: DecimalNumber, inflation: DecimalNumber) =>
  i.minus(inflation).div(inflation.plus(1))

export const nominalRateNeeded = (real: DecimalNumber, inflation: DecimalNumber) =>
  real.plus(1).times(inflation.plus(1)).minus(1)

export function inflationAdjust(amount: DecimalNumber, inflation: DecimalNumber, n: DecimalNumber) {
  const growth = growthFactor(inflation, n)
  return {
    futurePrice: amount.times(growth),
    realValue: amount.div(growth),
    purchasingLoss: ONE.minus(ONE.div(growth)),
  }
}

export function meanInflation(inflations: readonly DecimalNumber[]) {
  if (!inflations.length) throw new Error('Escribe la inflación de al menos un periodo.')
  const growth = inflations.reduce((product, inflation) => product.times(inflation.plus(1)), ONE)
  // The average is geometric, the constant rate that gives the same total: 10 % and 21 % compound
  // to 1.331, whose square root gives about 15.37 %.
  return { average: netSum(growth.pow(ONE.div(inflations.length)), ONE.neg()), cumulative: growth.minus(1) }
}
