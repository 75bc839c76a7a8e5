/** The factors of compound interest. Here and in all of this folder, rates are fractions: 0.05, not 5. */
import { type DecimalNumber, decimal, ONE } from '../numbers/decimal.ts'

/** Payments fall at the end of each period, or at its start. */
export type Timing = 'vencida' | 'anticipada'

type Periods = DecimalNumber | number

export const growthFactor = (i: DecimalNumber, n: Periods) => i.plus(1).pow(n)

/** ((1 + i)ⁿ − 1)/i: what n payments of 1 come to. It is n at i = 0. */
export function accumulationFactor(i: DecimalNumber, periods: Periods): DecimalNumber {
  const n = decimal(periods)
  if (i.abs().times(n.abs().plus(1)).gt(1e-10)) return growthFactor(i, n).minus(1).div(i)
  // The subtraction would lose its digits: the binomial series, nested.
  return [3, 2, 1]
    .reduce(
      (rest, k) =>
        rest
          .times(i)
          .times(n.minus(k))
          .div(k + 1)
          .plus(1),
      ONE,
    )
    .times(n)
}

/** (1 − (1 + i)⁻ⁿ)/i: what n payments of 1 are worth today. It is n at i = 0. */
export const annuityFactor = (i: DecimalNumber, n: Periods) => accumulationFactor(i, decimal(n).neg()).neg()

export const timingFactor = (i: DecimalNumber, type: Timing) => (type === 'anticipada' ? i.plus(1) : ONE)

/** Refuses a rate that takes everything away, or more. `name` begins the sentence. */
export function checkRate(rate: DecimalNumber, name = 'La tasa'): DecimalNumber {
  if (rate.lte(-1)) throw new Error(`${name} debe ser mayor que −100 %.`)
  return rate
}
