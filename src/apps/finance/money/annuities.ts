/** Series of payments: level, growing by an amount, or growing by a rate. */
import { type DecimalNumber, decimal, netSum } from '../numbers/decimal.ts'
import { accumulationFactor, annuityFactor, growthFactor, type Timing, timingFactor } from './factors.ts'

/** `n` payments at the rate `i`, after `deferral` periods without any. */
export interface Series {
  i: DecimalNumber
  n: number
  type: Timing
  deferral: number
}

export const annuityPresentValue = (A: DecimalNumber, series: Series) =>
  A.times(annuityFactor(series.i, series.n)).times(toToday(series))

export const annuityFutureValue = (A: DecimalNumber, { i, n, type }: Series) =>
  A.times(accumulationFactor(i, n)).times(timingFactor(i, type))

export const annuityPayment = (PV: DecimalNumber, series: Series) =>
  PV.div(annuityFactor(series.i, series.n)).div(toToday(series))

export function perpetuityPresentValue(A: DecimalNumber, g: DecimalNumber, series: Omit<Series, 'n'>) {
  if (series.i.lte(g))
    throw new Error('La perpetuidad no converge: la tasa i debe ser mayor que el crecimiento g.')
  return A.div(series.i.minus(g)).times(toToday(series))
}

/** The payments A, A + G, A + 2G… */
export function arithmeticGradient(A: DecimalNumber, G: DecimalNumber, series: Series) {
  const { i, n } = series
  const level = annuityFactor(i, n)
  // So near to zero the limit has more right digits than the formula.
  const rising = i.abs().times(n).lt(1e-18)
    ? decimal((n * (n - 1)) / 2)
    : netSum(level, growthFactor(i, -n).times(-n)).div(i)
  const [base, gradient] = [A.times(level), G.times(rising)]
  const value = netSum(base, gradient)
  return {
    PV: value.times(toToday(series)),
    FV: value.times(toEnd(series)),
    PVbase: base.times(toToday(series)),
    PVgradient: gradient.times(toToday(series)),
    equivalentA: value.div(level),
    last: A.plus(G.times(n - 1)),
  }
}

/** The payments A, A(1 + g), A(1 + g)²… */
export function geometricGradient(A: DecimalNumber, g: DecimalNumber, series: Series) {
  const { i, n } = series
  const value = A.times(accumulationFactor(g.minus(i).div(i.plus(1)), n)).div(i.plus(1))
  return {
    PV: value.times(toToday(series)),
    FV: value.times(toEnd(series)),
    last: A.times(growthFactor(g, n - 1)),
  }
}

/** These two carry a value from one period before the first payment. */
const toToday = ({ i, type, deferral }: Omit<Series, 'n'>) =>
  timingFactor(i, type).div(growthFactor(i, deferral))
const toEnd = ({ i, type, n }: Series) => timingFactor(i, type).times(growthFactor(i, n))
