/** One amount moved through time: forwards by interest, backwards by discount. */
import { type DecimalNumber, netSum, ONE } from '../numbers/decimal.ts'
import { checkRate, growthFactor } from './factors.ts'

export const INTEREST_KEYS = ['P', 'F', 'i', 't'] as const
export type InterestKey = (typeof INTEREST_KEYS)[number]

/** Capital, amount, rate per period and time in periods. */
export type Interest = Record<InterestKey, DecimalNumber>

/** Finds the one value that is not given. */
export const simpleInterest = (given: Partial<Interest>) =>
  solveInterest(given, {
    F: ({ P, i, t }) => P.times(i.times(t).plus(1)),
    P: ({ F, i, t }) => {
      const factor = netSum(ONE, i.times(t))
      // A negative rate above −100 % can still get here: −0.5 over 2 periods makes the factor 0.
      if (factor.isZero()) throw new Error('1 + i·t no puede ser 0.')
      return F.div(factor)
    },
    i: ({ P, F, t }) => {
      if (P.isZero() || t.isZero()) throw new Error('P y t deben ser distintos de 0.')
      const rate = F.div(P).minus(1).div(t)
      // The shared check covers only a rate that was given, so a computed one is tested here. P =
      // 100, F = −100 and t = 2 would give exactly −1.
      if (rate.lte(-1)) throw new Error('No hay solución con una tasa mayor que −100 %.')
      return rate
    },
    t: ({ P, F, i }) => {
      if (P.isZero() || i.isZero()) throw new Error('P e i deben ser distintos de 0.')
      return F.div(P).minus(1).div(i)
    },
  })

/** Finds the one value that is not given. */
export const compoundInterest = (given: Partial<Interest>) =>
  solveInterest(given, {
    F: ({ P, i, t }) => P.times(growthFactor(i, t)),
    P: ({ F, i, t }) => F.div(growthFactor(i, t)),
    i: ({ P, F, t }) => {
      if (t.isZero()) throw new Error('n debe ser distinto de 0.')
      // The growth is known to be positive, so a fractional power of it is defined. From 100 to
      // 121 in 2 periods, the square root of 1.21 less 1 gives 0.1.
      return growthOf(P, F).pow(ONE.div(t)).minus(1)
    },
    t: ({ P, F, i }) => {
      if (i.isZero()) throw new Error('Con i = 0 el capital no crece: n no está determinado.')
      // A given rate has already been checked to be above −1, so its logarithm exists, and a rate
      // other than 0 keeps that logarithm from being a zero divisor.
      return growthOf(P, F).ln().div(i.plus(1).ln())
    },
  })

/** Finds the one value that is not given. */
export const continuousInterest = (given: Partial<Interest>) =>
  solveInterest(given, {
    // Here i is the continuous rate, δ in the messages, so the growth is e^(i·t) instead of a
    // power of 1 + i.
    F: ({ P, i, t }) => P.times(i.times(t).exp()),
    P: ({ F, i, t }) => F.div(i.times(t).exp()),
    i: ({ P, F, t }) => {
      if (t.isZero()) throw new Error('t debe ser distinto de 0.')
      return growthOf(P, F).ln().div(t)
    },
    t: ({ P, F, i }) => {
      if (i.isZero()) throw new Error('Con δ = 0 el capital no crece: t no está determinado.')
      return growthOf(P, F).ln().div(i)
    },
  })

export interface Discount {
  F: DecimalNumber
  rate: DecimalNumber
  t: DecimalNumber
  /** The rate applies to the face value, or to the cash value. */
  type: 'comercial' | 'racional'
}

/** The cash value, and the rate of the other type that gives the same. */
export function simpleDiscount({ F, rate, t, type }: Discount) {
  // Commercial discount takes rate × t off the face value; rational discount divides by 1 + rate ×
  // t. For 1000 at 0.1 over 2 periods, the commercial factor is 0.8, the cash value 800 and the
  // equivalent rational rate 0.1 / 0.8 = 0.125, since 1000 / 1.25 is also 800.
  const factor = netSum(ONE, rate.times(type === 'comercial' ? t.neg() : t))
  if (factor.lte(0)) throw new Error('d·t debe ser menor que 1 (el descuento superaría al nominal).')
  return { P: type === 'comercial' ? F.times(factor) : F.div(factor), equivalentRate: rate.div(factor) }
}

/**
 * Unlike with simple discount, the equivalent rate doesn't depend on t: a commercial 0.2 matches a
 * rational 0.25 for any time, as 1 − 0.2 = 1 / 1.25.
 */
export function compoundDiscount({ F, rate, t, type }: Discount) {
  if (type === 'racional') return { P: F.div(growthFactor(rate, t)), equivalentRate: rate.div(rate.plus(1)) }
  if (rate.gte(1)) throw new Error('La tasa de descuento debe ser menor que 100 %.')
  return { P: F.times(growthFactor(rate.neg(), t)), equivalentRate: rate.div(ONE.minus(rate)) }
}

function solveInterest(
  given: Partial<Interest>,
  formulas: { [Key in InterestKey]: (others: Omit<Interest, Key>) => DecimalNumber },
): Interest & { unknown: InterestKey } {
  // A value of 0 counts as given, because a decimal object is truthy even then. `unknown` is
  // missing when all four are given, and `another` is set when two or more are absent.
  const [unknown, another] = INTEREST_KEYS.filter((key) => !given[key])
  if (!unknown || another) throw new Error('Deja vacía solo la variable que quieres calcular.')
  if (given.i) checkRate(given.i)
  // The computed value comes after the spread, so it replaces an entry that was present but
  // undefined.
  return { ...(given as Interest), [unknown]: formulas[unknown](given as Interest), unknown }
}

/**
 * Two negative amounts are accepted, since only their ratio matters; it must be positive for the
 * roots and logarithms of the callers.
 */
function growthOf(P: DecimalNumber, F: DecimalNumber) {
  if (P.isZero()) throw new Error('P debe ser distinto de 0.')
  if (F.div(P).lte(0)) throw new Error('P y F deben tener el mismo signo.')
  return F.div(P)
}
