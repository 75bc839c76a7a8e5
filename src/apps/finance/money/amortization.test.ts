/*
 * Checks loan schedules, the balance formula, refinancing and the reading of extra payments
 * against worked figures. The helpers build a loan from plain numbers, run the generators without
 * pauses and pick out the payments.
 */
import { expect, test } from 'vitest'
import { runAtOnce } from '../../../engines/slices.ts'
import { decimal } from '../numbers/decimal.ts'
import {
  buildAmortizationSchedule,
  compareRefinancing,
  type LoanSpec,
  parseExtraPayments,
  remainingBalance,
} from './amortization.ts'
import { amortizationCsv } from './amortization-csv.ts'

/**
 * French system and two decimals unless a case says otherwise; `round: undefined` in `more`
 * overrides the default and keeps all digits.
 */
const loan = (principal: number, rate: number, n: number, more: Partial<LoanSpec> = {}): LoanSpec => ({
  principal: decimal(principal),
  rate: decimal(rate),
  n,
  system: 'frances',
  round: 2,
  ...more,
})
const schedule = (...terms: Parameters<typeof loan>) => runAtOnce(buildAmortizationSchedule(loan(...terms)))
const payments = (...terms: Parameters<typeof loan>) =>
  schedule(...terms).rows.map(({ payment }) => payment.toNumber())
const extras = (text: string) => ({ extras: parseExtraPayments(text) })

// The last payment takes whatever is left: 100 in three parts without decimals is 33, 33 and 34.
test('the payments of each system', () => {
  expect(payments(1000, 0.1, 4, { grace: 1 })).toEqual([100, 402.11, 402.11, 402.13])
  expect(payments(1000, 0.1, 3, { system: 'americano' })).toEqual([100, 100, 1100])
  expect(payments(100, 0, 3, { round: 0 })).toEqual([33, 33, 34])
  expect(payments(200_000, 0.005, 360).slice(-2)).toEqual([1199.1, 1200.14])
  expect(runAtOnce(amortizationCsv(schedule(1000, 0.1, 2, { system: 'aleman' }), 2)).split('\r\n')).toEqual([
    'Periodo;Cuota;Interés;Abono a capital;Abono extra;Saldo',
    '1;600.00;100.00;500.00;0.00;500.00',
    '2;550.00;50.00;500.00;0.00;0.00',
    'Total;1150.00;150.00;1000.00;0.00;',
  ])
})

test('extra payments shorten the term or lower the payment', () => {
  // The second extra payment spreads the balance over the 300 periods left, which undoes the
  // shortening by the first: 360 payments again.
  const paid = payments(200_000, 0.005, 360, extras('12 10000 plazo\n60 20000 cuota'))
  expect([paid[59], paid[60], paid.length]).toEqual([1199.1, 988.38, 360])
  // Both entries of period 2 add up to 9400, but only 500 is still owed after that payment, so 500
  // is taken.
  const { rows, notes } = schedule(1000, 0.1, 4, { system: 'aleman', ...extras('2 400; 2 9000') })
  expect(rows.map(({ extra }) => extra.toNumber())).toEqual([0, 500])
  expect(notes.at(-1)).toBe('La deuda se liquida en 2 periodos (de 4 pactados).')
  expect(() => schedule(1000, 0.1, 4, extras('5 10'))).toThrow('periodo inválido: 5')
})

test('notes tell the true cause', () => {
  expect(schedule(10_000, 0.01, 12).notes).toEqual([expect.stringMatching(/^Redondeo.*888\.49.*0\.02 menor/)])
  // A shorter term already explains a smaller last payment, so no rounding note may appear beside
  // it.
  expect(schedule(10_000, 0.01, 12, extras('3 500 plazo')).notes).toEqual([expect.stringMatching(/^Abono/)])
  expect(schedule(1000, 0.1, 3, { system: 'americano', ...extras('1 500') }).notes[0]).toContain(
    'el plazo se mantiene',
  )
})

test.each([
  [2000, {}], // 1.1²⁰⁰⁰ has more digits than are kept
  [12, { grace: 3, ...extras('2 10 plazo; 6 5 plazo') }],
])('without rounding, all of %d payments after the grace are the same', (n, more: Partial<LoanSpec>) => {
  const paid = payments(1000, 0.1, n, { round: undefined, ...more })
  expect(paid).toHaveLength(n)
  // Payments during the grace are interest only, and with extra payments the last one is smaller;
  // both are left out of the comparison.
  expect(new Set(paid.slice(more.grace, more.extras ? -1 : n)).size).toBe(1)
})

// The formula never rounds, so the table must not either; the two decimals that `loan` sets are
// ignored by remainingBalance.
test.each(['frances', 'aleman', 'americano'] as const)(
  'the formula for the balance agrees with the table: %s',
  (system) => {
    for (const { k, balance } of schedule(1000, 0.07, 5, { system, round: undefined }).rows) {
      expect(remainingBalance(loan(1000, 0.07, 5, { system }), k).toFixed(20)).toBe(balance.toFixed(20))
    }
  },
)

test('refinancing saves what the interest falls, and nothing on the same terms', () => {
  const saving = (rate: number, cost: number) =>
    runAtOnce(
      compareRefinancing(loan(10_000, 0.01, 12), 6, { rate: decimal(rate), n: 6, cost: decimal(cost) }),
    ).saving.toNumber()
  expect(saving(0.005, 0)).toBeCloseTo(91.23, 2)
  expect(saving(0.01, 0)).toBe(0)
  // Six payments remain with 181.72 of interest. At rate 0 all of it is saved, but the cost of 200
  // is paid back, which leaves −18.28.
  expect(saving(0, 200)).toBeCloseTo(181.72 - 200, 2)
})

// A lone mark before three digits separates thousands, as in 2.000, except after a leading zero:
// 0,125 is a decimal.
test.each([
  ['3 2000,50', 2000.5],
  ['3 2,000.50', 2000.5],
  ['3: 2,000 CUOTA', 2000],
  ['3 0,125', 0.125],
  ['3 2.000', 2000],
  ['3 2.000,50', 2000.5],
  ['3 20 000 cuota', 20000],
])('the extra payment «%s»', (text, amount) => {
  expect(parseExtraPayments(text)[0]!.amount.toNumber()).toBe(amount)
})

// Entries that cannot be read and amounts that are not positive fail with different messages, but
// both quote the entry.
test.each(['3 -2000', '3 0', '3 1.2.3', '3 20 00', '3 ,', 'tres 2000'])('«%s» is refused', (text) => {
  expect(() => parseExtraPayments(text)).toThrow(`«${text}»`)
})
