/** The ways to quote a rate. The effective annual rate is the pivot between them. */
import { type DecimalNumber, ONE } from '../numbers/decimal.ts'
import { checkRate, growthFactor } from './factors.ts'

export interface RateSpec {
  kind: 'nominal' | 'periodica' | 'efectiva' | 'continua'
  /** Periods in a year, for a nominal or a periodic rate. */
  m: number
  /** Charged at the start of the period. A continuous rate has no periods. */
  anticipada?: boolean
}

export function toEffectiveAnnual(rate: DecimalNumber, { kind, m, anticipada }: RateSpec): DecimalNumber {
  if (kind === 'continua') return rate.exp().minus(1)
  const quoted = kind === 'nominal' ? rate.div(m) : rate
  if (anticipada && quoted.gte(1))
    throw new Error('Una tasa anticipada por periodo debe ser menor que 100 %.')
  const periodic = anticipada ? quoted.div(ONE.minus(quoted)) : quoted
  if (kind === 'efectiva') return checkRate(periodic, 'La tasa efectiva')
  return growthFactor(checkRate(periodic, 'La tasa por periodo'), m).minus(1)
}

export function fromEffectiveAnnual(
  effective: DecimalNumber,
  { kind, m, anticipada }: RateSpec,
): DecimalNumber {
  checkRate(effective, 'La tasa efectiva')
  if (kind === 'continua') return effective.plus(1).ln()
  const periodic = kind === 'efectiva' ? effective : growthFactor(effective, ONE.div(m)).minus(1)
  const quoted = anticipada ? discountRate(periodic) : periodic
  return kind === 'nominal' ? quoted.times(m) : quoted
}

/** What is charged in advance in place of the rate i at the period's end. */
export const discountRate = (i: DecimalNumber) => i.div(i.plus(1))

/** The four rates with m periods in a year that give this effective annual rate. */
export function equivalentRates(effective: DecimalNumber, m: number) {
  const periodic = fromEffectiveAnnual(effective, { kind: 'periodica', m })
  const periodicAnt = discountRate(periodic)
  return { periodic, nominal: periodic.times(m), periodicAnt, nominalAnt: periodicAnt.times(m) }
}
