/** A plain bond, valued on the day of a coupon. Yields are nominal, compounded as often as the coupons are paid. */
import { runAtOnce } from '../../../engines/slices.ts'
import { type DecimalNumber, decimal, mapWithPauses, ZERO } from '../numbers/decimal.ts'
import { findRoot } from '../numbers/root-finder.ts'
import { discounted, MOST_PERIODS } from './cash-flows.ts'
import { annuityFactor, checkRate, growthFactor } from './factors.ts'

/**
 * The coupon rate is a fraction of the face value, and years may be fractional as long as years
 * times freq comes to a whole number.
 */
export interface BondSpec {
  face: DecimalNumber
  /** Per year. */
  couponRate: DecimalNumber
  years: DecimalNumber
  /** Coupons in a year. */
  freq: number
}

/**
 * Both the pricing and the yield search start here, so they agree on the count and on the coupon.
 * A term of 2.3 years with 2 coupons a year gives 4.6, which rounds to 5, misses it by 0.4 and is
 * refused.
 */
export function bondTerms({ face, couponRate, years, freq }: BondSpec) {
  const count = years.times(freq)
  if (count.gt(MOST_PERIODS)) throw new Error('El bono no puede tener más de 10 000 cupones.')
  const periods = count.round().toNumber()
  // Ten months, typed as 10/12 of a year, are ten coupons.
  if (periods < 1 || count.minus(periods).abs().gt(1e-9)) {
    throw new Error('Los años al vencimiento deben dar un número entero de cupones.')
  }
  return { periods, coupon: face.times(couponRate).div(freq) }
}

/**
 * Solves for the rate per coupon period at which the coupons, as an annuity, and the discounted
 * face add up to the price. That rate x becomes nominal by multiplying and effective by
 * compounding: 0.06 with two coupons a year gives 0.12 and 0.1236.
 */
export function bondYield(bond: BondSpec, price: DecimalNumber) {
  const { periods, coupon } = bondTerms(bond)
  const excess = (x: DecimalNumber) =>
    coupon
      .times(annuityFactor(x, periods))
      .plus(bond.face.div(growthFactor(x, periods)))
      .minus(price)
  // The coupon over the face is the exact answer for a bond at par, hence a close start for
  // others. Without coupons it would be 0, so 2 % takes its place.
  const guess = coupon.isZero() ? decimal(0.02) : coupon.div(bond.face)
  const root = runAtOnce(findRoot(excess, { guess, lo: decimal(-0.5), hi: decimal(10) }))
  if (!root) throw new Error('No se encontró un rendimiento que dé ese precio.')
  return { ...root, ytm: root.x.times(bond.freq), effective: growthFactor(root.x, bond.freq).minus(1) }
}

export interface BondAnalysis {
  price: DecimalNumber
  /** Those that pay something. */
  flows: { k: number; cf: DecimalNumber; pv: DecimalNumber }[]
  coupon: DecimalNumber
  periods: number
  periodicYield: DecimalNumber
  currentYield: DecimalNumber
  /** In years. */
  macaulay: DecimalNumber
  modified: DecimalNumber
  convexity: DecimalNumber
  kind: 'a la par' | 'con prima' | 'con descuento'
  /** The change of price for a change of the yearly yield, to second order. */
  estimate(change: number): DecimalNumber
}

export function* analyzeBond(bond: BondSpec, ytm: DecimalNumber): Generator<void, BondAnalysis> {
  const { face, freq } = bond
  const { periods, coupon } = bondTerms(bond)
  const periodicYield = checkRate(ytm.div(freq), 'El rendimiento por periodo')
  // The zero in front makes the index equal the number of the period, which the weights k and k(k
  // + 1) below rely on. A single period leaves the filled part empty and pays coupon and face
  // together.
  const payments = [ZERO, ...Array<DecimalNumber>(periods - 1).fill(coupon), coupon.plus(face)]
  let [price, first, second] = [ZERO, ZERO, ZERO]
  const flows = yield* mapWithPauses(yield* discounted(periodicYield, payments), (pv, k) => {
    price = price.plus(pv)
    first = first.plus(pv.times(k))
    second = second.plus(pv.times(k * (k + 1)))
    return { k, cf: payments[k]!, pv }
  })
  const growth = periodicYield.plus(1)
  const macaulay = first.div(price).div(freq)
  const modified = macaulay.div(growth)
  // The sum is in squared periods; the freq inside the square turns it into squared years, to
  // match a change of the yearly yield.
  const convexity = second.div(price).div(growth.times(freq).pow(2))
  const premium = price.div(face).minus(1)
  return {
    price,
    flows: flows.filter(({ cf }) => !cf.isZero()),
    coupon,
    periods,
    periodicYield,
    currentYield: coupon.times(freq).div(price),
    macaulay,
    modified,
    convexity,
    kind: premium.abs().lt(1e-12) ? 'a la par' : premium.gt(0) ? 'con prima' : 'con descuento',
    // This is price × (convexity × change² / 2 − modified × change), factored. With price 1000,
    // modified 1.7355, convexity 4.658 and a change of 0.01, it gives −17.355 + 0.233, about
    // −17.12.
    estimate: (change) => convexity.times(change).div(2).minus(modified).times(change).times(price),
  }
}
