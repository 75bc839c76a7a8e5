/** The measures by which a project is judged. */
import { type DecimalNumber, mapWithPauses, netSum, ONE, withoutNoise, ZERO } from '../numbers/decimal.ts'
import { growthFactor } from './factors.ts'
import { findIrr, type IrrResult, npvDecimal } from './irr.ts'

export const MOST_PERIODS = 10_000

/** The modified rate of return finances the outlays at one rate and reinvests the incomes at another. */
export type ProjectRates = Record<'rate' | 'financeRate' | 'reinvestRate', DecimalNumber>

export interface CashFlowEvaluation {
  npv: DecimalNumber
  presentValues: DecimalNumber[]
  irr: IrrResult
  /** Absent without flows of both signs. */
  mirr?: { value: DecimalNumber; pvNeg: DecimalNumber; fvPos: DecimalNumber; n: number }
  /** Absent without costs. */
  bc?: { ratio: DecimalNumber; pvBenefits: DecimalNumber; pvCosts: DecimalNumber }
  payback: Payback
  discountedPayback: Payback
}

export interface Payback {
  cumulative: DecimalNumber[]
  /** When the running total stops being negative for good; absent when it ends negative. */
  period?: DecimalNumber
}

/** One flow for each period, from 0 on. */
export function expandCashFlows(rows: readonly { cf: DecimalNumber; count: number }[]): DecimalNumber[] {
  // The sum starts at −1 because the first flow falls at period 0: 10 001 flows span 10 000
  // periods and pass. It is checked before the arrays are filled, so an enormous count never gets
  // allocated.
  if (rows.reduce((periods, { count }) => periods + count, -1) > MOST_PERIODS) {
    throw new Error('Los flujos no pueden abarcar más de 10 000 periodos.')
  }
  return rows.flatMap(({ cf, count }) => Array<DecimalNumber>(count).fill(cf))
}

export function* evaluateCashFlows(
  flows: readonly DecimalNumber[],
  { rate, financeRate, reinvestRate }: ProjectRates,
): Generator<void, CashFlowEvaluation> {
  const irr = yield* findIrr(flows)
  const n = flows.length - 1
  const incomes = flows.map((flow) => (flow.gt(0) ? flow : ZERO))
  // Outlays are held as positive amounts, so their present value is a cost to subtract, and the
  // sign is turned back for `pvNeg`.
  const outlays = flows.map((flow) => (flow.lt(0) ? flow.neg() : ZERO))
  const [pvBenefits, pvCosts, financed, reinvested] = [
    yield* presentValue(rate, incomes),
    yield* presentValue(rate, outlays),
    yield* presentValue(financeRate, outlays),
    yield* presentValue(reinvestRate, incomes),
  ]
  const fvPos = reinvested.times(growthFactor(reinvestRate, n))
  // Kept as a function because it divides by the financed outlays and by n, and either may be
  // zero. It runs only when the flows change sign. Flows of −1000 and three of 500, reinvested at
  // 12 %, give 1687.2 / 1000, whose cube root less 1 is 0.1905.
  const mirr = () => netSum(fvPos.div(financed).pow(ONE.div(n)), ONE.neg())
  const presentValues = yield* discounted(rate, flows)
  return {
    npv: netSum(pvBenefits, pvCosts.neg()),
    presentValues,
    irr,
    mirr: irr.signChanges ? { value: mirr(), pvNeg: financed.neg(), fvPos, n } : undefined,
    bc: pvCosts.isZero() ? undefined : { ratio: pvBenefits.div(pvCosts), pvBenefits, pvCosts },
    payback: yield* payback(flows),
    discountedPayback: yield* payback(presentValues),
  }
}

/** What each flow is worth at period 0. */
export function discounted(rate: DecimalNumber, flows: readonly DecimalNumber[]) {
  const base = rate.plus(1)
  // Flow k is divided by (1 + rate)ᵏ without computing a power: the divisor is 1 for the first
  // flow and grows after each use. The flows must therefore be visited once each and in order.
  let growth = ONE
  return mapWithPauses(flows, (flow) => {
    const value = flow.div(growth)
    growth = growth.times(base)
    return value
  })
}

/**
 * The bare yield offers the caller a pause before each of the four sums.
 */
function* presentValue(rate: DecimalNumber, flows: readonly DecimalNumber[]) {
  yield
  return npvDecimal(rate, flows)
}

function* payback(flows: readonly DecimalNumber[]): Generator<void, Payback> {
  let [total, size] = [ZERO, ZERO]
  const cumulative = yield* mapWithPauses(flows, (flow) => {
    // The sum of absolute flows gives the scale of the amounts, against which a rounding residue
    // in the total can be told from a real balance.
    size = size.plus(flow.abs())
    total = total.plus(flow)
    return withoutNoise(total, size)
  })
  // The last negative total counts, not the first recovery. Flows −100, 200, −150, 100 run to
  // −100, 100, −50, 50, so the last is at 2 and the result is 2 + 50/100 = 2.5.
  const last = cumulative.findLastIndex((value) => value.lt(0))
  if (last < 0) return { cumulative, period: ZERO }
  // Undefined when the final total is still negative, and the period then stays absent.
  const recovery = flows[last + 1]
  return { cumulative, period: recovery && cumulative[last]!.neg().div(recovery).plus(last) }
}
