/*
 * Measures an amortization schedule and the search for a rate of return, each run to its end
 * without pauses. The helpers return functions, so the inputs are also built anew within each
 * measured call.
 */
import { runAtOnce } from '../../../engines/slices.ts'
import { decimal } from '../numbers/decimal.ts'
import { buildAmortizationSchedule } from './amortization.ts'
import { findIrr } from './irr.ts'

const schedule = (n: number) => () => {
  runAtOnce(
    buildAmortizationSchedule({
      principal: decimal(200_000),
      rate: decimal(0.005),
      n,
      system: 'frances',
      round: 2,
    }),
  )
}
const irr = (n: number) => () => {
  runAtOnce(findIrr([-200_000, ...Array(n).fill(1199.1)].map(decimal)))
}

export default {
  'a schedule of 360 payments (aim: 50 ms)': schedule(360),
  'the rate of return of 361 flows (aim: 50 ms)': irr(360),
  'the rate of return of 5001 flows, which the app finds in slices': irr(5000),
}
