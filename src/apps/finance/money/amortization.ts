/** The payments of a loan, one by one. */
import { type DecimalNumber, netSum, withoutNoise, ZERO } from '../numbers/decimal.ts'
import { formatAmount } from '../numbers/format.ts'
import { entriesOf, parseAmount } from '../numbers/numerals.ts'
import { annuityFactor, growthFactor } from './factors.ts'

export interface Loan {
  principal: DecimalNumber
  /** Per payment; not negative. */
  rate: DecimalNumber
  n: number
  /** A fixed payment, a fixed share of the principal, or only interest until the end. */
  system: 'frances' | 'aleman' | 'americano'
}

export interface LoanSpec extends Loan {
  /** So many periods at the start, fewer than n, pay only interest. */
  grace?: number
  extras?: readonly ExtraPayment[]
  /** The decimals that every amount keeps; when absent, all. */
  round?: number
}

export interface ExtraPayment {
  period: number
  amount: DecimalNumber
  /** What it lowers: the term or the payment. */
  mode: 'plazo' | 'cuota'
}

/** `payment` is interest and principal, without the extra payment. */
export type Amounts = Record<'payment' | 'interest' | 'principal' | 'extra', DecimalNumber>

type ScheduleRow = Amounts & { k: number; balance: DecimalNumber }

export interface AmortizationSchedule {
  rows: ScheduleRow[]
  totals: Amounts
  notes: string[]
}

export const levelPayment = (principal: DecimalNumber, rate: DecimalNumber, n: number) =>
  principal.div(annuityFactor(rate, n))

export function* buildAmortizationSchedule(loan: LoanSpec): Generator<void, AmortizationSchedule> {
  const { rate, n, system, grace = 0, round } = loan
  const extras = extrasByPeriod(loan)
  const rounded = (x: DecimalNumber) => (round === undefined ? x : x.toDecimalPlaces(round))
  const isPaid = (x: DecimalNumber) => withoutNoise(rounded(x), loan.principal).lte(0)
  const [rows, notes]: [ScheduleRow[], string[]] = [[], []]
  const totals: Amounts = { payment: ZERO, interest: ZERO, principal: ZERO, extra: ZERO }
  let balance = loan.principal
  let plan = createPlan(loan, balance, n - grace, rounded)
  let isShortened = false

  for (let k = 1; k <= n && !isPaid(balance); k++) {
    const interest = rounded(balance.times(rate))
    const scheduled = k <= grace ? ZERO : plan.principal(interest)
    const principal = k === n || isPaid(balance.minus(scheduled)) ? balance : scheduled
    if (principal.lt(0))
      throw new Error('La cuota no cubre los intereses: la deuda crece (amortización negativa).')
    if (k === n && system === 'frances' && round !== undefined && !isShortened && !principal.eq(scheduled)) {
      notes.push(roundingNote(plan.amount, principal.minus(scheduled)))
    }
    balance = balance.minus(principal)

    const due = extras.get(k)
    const extra = !due ? ZERO : due.amount.lt(balance) ? due.amount : balance
    balance = balance.minus(extra)
    plan.repaid(principal.plus(extra))
    if (due && extra.gt(0)) {
      isShortened = due.mode === 'plazo'
      if (!isShortened) plan = createPlan(loan, balance, n - Math.max(k, grace), rounded)
      if (isShortened || balance.gt(0)) notes.push(extraNote(loan, { ...due, amount: extra }, balance))
    }

    const row = { k, payment: interest.plus(principal), interest, principal, extra, balance }
    rows.push(row)
    for (const key of AMOUNTS) totals[key] = totals[key].plus(row[key])
    if (k % 50 === 0) yield
  }
  if (rows.length && rows.length < n)
    notes.push(`La deuda se liquida en ${rows.length} periodos (de ${n} pactados).`)
  return { rows, totals, notes }
}

/** In the order of a table's columns. */
export const AMOUNTS = ['payment', 'interest', 'principal', 'extra'] as const

/** What is owed after k payments, with nothing rounded. */
export function remainingBalance({ principal, rate, n, system }: Loan, k: number): DecimalNumber {
  if (system === 'frances') return levelPayment(principal, rate, n).times(annuityFactor(rate, n - k))
  if (system === 'aleman') return principal.times(n - k).div(n)
  return k < n ? principal : ZERO
}

export type RefinancingComparison = Record<
  'newPrincipal' | 'oldPayment' | 'newPayment' | 'oldInterest' | 'newInterest' | 'saving',
  DecimalNumber
>

/** The rest of a loan after payment k, 0 < k < n, against a new loan of its balance and the cost. Sums are not discounted. */
export function* compareRefinancing(
  { principal, rate, n, system }: Loan,
  k: number,
  offer: { rate: DecimalNumber; n: number; cost: DecimalNumber },
): Generator<void, RefinancingComparison> {
  const balance = remainingBalance({ principal, rate, n, system }, k)
  const newPrincipal = balance.plus(offer.cost)
  if (newPrincipal.lte(0)) throw new Error('El capital debe ser positivo.')
  const before = yield* buildAmortizationSchedule({ principal: balance, rate, n: n - k, system })
  const after = yield* buildAmortizationSchedule({
    principal: newPrincipal,
    rate: offer.rate,
    n: offer.n,
    system,
  })
  return {
    newPrincipal,
    oldPayment: before.rows[0]!.payment,
    newPayment: after.rows[0]!.payment,
    oldInterest: before.totals.interest,
    newInterest: after.totals.interest,
    saving: netSum(before.totals.payment, after.totals.payment.neg()),
  }
}

/** Entries such as `3 2000 plazo`. */
export function parseExtraPayments(text: string): ExtraPayment[] {
  return entriesOf(text).map((entry, at) => {
    const [, period, written = '', mode] =
      /^(\d+)\s*[:=,\s]\s*([+−-]?[\d.,]+(?: \d[\d.,]*)*)(?:\s+(plazo|cuota))?$/i.exec(entry) ?? []
    const amount = parseAmount(written)
    if (!amount) {
      throw new Error(
        `Abono extraordinario ${at + 1} no se entiende: «${entry}». Usa «periodo monto plazo|cuota», p. ej. «3 2000 plazo».`,
      )
    }
    if (amount.lte(0))
      throw new Error(`El monto del abono extraordinario ${at + 1} debe ser positivo: «${entry}».`)
    return { period: Number(period), amount, mode: mode?.toLowerCase() === 'cuota' ? 'cuota' : 'plazo' }
  })
}

/** How a balance is to be repaid in so many payments. */
interface Plan {
  /** What stays the same in each of them. */
  amount: DecimalNumber
  /** The part of the next payment that lowers the balance. */
  principal(interest: DecimalNumber): DecimalNumber
  repaid(amount: DecimalNumber): void
}

function createPlan(
  { system, rate, round }: LoanSpec,
  balance: DecimalNumber,
  payments: number,
  rounded: (x: DecimalNumber) => DecimalNumber,
): Plan {
  if (system !== 'frances') {
    const amount = system === 'aleman' ? rounded(balance.div(payments)) : ZERO
    return { amount, principal: () => amount, repaid() {} }
  }
  const amount = rounded(levelPayment(balance, rate, payments))
  if (round !== undefined) return { amount, principal: (interest) => amount.minus(interest), repaid() {} }
  // In a long loan, payment and interest agree in all forty digits. The principal grows by the interest that is saved.
  let principal = amount.div(growthFactor(rate, payments))
  return {
    amount,
    principal: () => principal,
    repaid(part) {
      principal = principal.plus(part.times(rate))
    },
  }
}

/** Those of one period are added up, and the last one says how. */
function extrasByPeriod({ extras = [], n }: LoanSpec) {
  const merged = new Map<number, ExtraPayment>()
  for (const { period, amount, mode } of extras) {
    if (period < 1 || period > n) throw new Error(`Abono extraordinario en un periodo inválido: ${period}.`)
    merged.set(period, { period, amount: amount.plus(merged.get(period)?.amount ?? 0), mode })
  }
  return merged
}

function extraNote({ system, n }: Loan, { period, amount, mode }: ExtraPayment, balance: DecimalNumber) {
  const opening = `Abono extraordinario de ${formatAmount(amount)} en el periodo ${period}`
  if (mode === 'cuota') {
    const what = system === 'aleman' ? 'amortización constante' : 'cuota'
    return `${opening}: se recalcula la ${what} sobre el saldo ${formatAmount(balance)} en los ${n - period} periodos restantes.`
  }
  if (system === 'americano' && balance.gt(0))
    return `${opening}: bajan los intereses y el plazo se mantiene.`
  return `${opening}: se mantiene la cuota y se acorta el plazo.`
}

const roundingNote = (payment: DecimalNumber, residual: DecimalNumber) =>
  `Redondeo: la cuota se fijó en ${formatAmount(payment)} y los intereses de cada periodo se redondean; el último pago es ${formatAmount(residual.abs())} ${residual.gt(0) ? 'mayor' : 'menor'} para dejar el saldo exactamente en 0.`
