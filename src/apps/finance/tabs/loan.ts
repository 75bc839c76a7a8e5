/** What is asked about a loan, and what is answered. */
import { runInSlices } from '../../../engines/slices.ts'
import { optionsOf, valuesOf } from '../../../kit/frames/options.ts'
import * as saved from '../../../kit/frames/schema.ts'
import {
  buildAmortizationSchedule,
  compareRefinancing,
  type Loan,
  type LoanSpec,
  parseExtraPayments,
  type RefinancingComparison,
  remainingBalance,
} from '../money/amortization.ts'
import { fromEffectiveAnnual, toEffectiveAnnual } from '../money/rates.ts'
import { formatAmount, formatRate } from '../numbers/format.ts'
import type { Reader } from '../parts/reader.ts'
import { derivation, type Piece, remark, summary } from '../parts/results.ts'
import type { Examples, Field, Outcome } from '../parts/worksheet.ts'
import { balanceStep, loanSteps } from './amortization-steps.ts'
import { PERIODICITIES, PERIODICITY_OPTIONS } from './periodicities.ts'
import type { ShownSchedule } from './schedule-views.ts'

/**
 * The keys are stored in the record and decide the conversion in `readPeriodicRate`. `rateKindOf`
 * cuts the label at its parenthesis, so 'Nominal anual (÷ m)' is said as 'nominal anual'; a new
 * label should keep its aside in that form.
 */
const RATE_KINDS = { nominal: 'Nominal anual (÷ m)', periodica: 'Por periodo', efectiva: 'Efectiva anual' }
const SYSTEMS = {
  frances: 'Francés (cuota fija)',
  aleman: 'Alemán (abono fijo)',
  americano: 'Americano (interés)',
}
/**
 * Pairs keep this order. An object with these keys would list '0' before '2', since integer-like
 * keys are enumerated in ascending order.
 */
const ROUNDINGS = [
  ['2', 'A centavos (banco)'],
  ['0', 'A unidades'],
  ['exacto', 'Exacto'],
] as const

export const schema = saved.record({
  P: '10000',
  n: '12',
  rate: '12',
  rateKind: saved.choice(valuesOf(RATE_KINDS)),
  m: saved.choice(valuesOf(PERIODICITIES), '12'),
  system: saved.choice(valuesOf(SYSTEMS)),
  grace: '0',
  round: saved.choice(ROUNDINGS.map(([value]) => value)),
  extras: '',
  k: '3',
  reRate: '',
  reN: '',
  reCost: '',
})
export type State = saved.StateOf<typeof schema>

/** `balance` is what is said of the loan after payment k. */
type Figure = ShownSchedule & { system: Loan['system']; balance: Piece[] }

/**
 * The keys must be those of the record. A blank grace counts as '0' here and again in `compute`;
 * the extra payments are multi-line text that `parseExtraPayments` takes apart.
 */
export const LOAN_FIELDS: Field<State>[] = [
  { key: 'P', label: 'Capital prestado', type: 'number', said: 'P' },
  { key: 'n', label: 'Número de cuotas n', type: 'number', said: 'n' },
  { key: 'rate', label: 'Tasa (%)', type: 'number' },
  {
    key: 'rateKind',
    label: 'Tipo de tasa',
    type: 'select',
    options: optionsOf(RATE_KINDS),
    said: false,
  },
  {
    key: 'm',
    label: 'Periodicidad m',
    type: 'select',
    options: PERIODICITY_OPTIONS,
    said: 'm',
  },
  { key: 'system', label: 'Sistema', type: 'select', options: optionsOf(SYSTEMS) },
  { key: 'grace', label: 'Gracia (solo interés)', type: 'number', empty: '0' },
  { key: 'round', label: 'Redondeo', type: 'select', options: ROUNDINGS },
  {
    key: 'extras',
    label: 'Abonos extraordinarios (uno por línea: periodo monto plazo|cuota)',
    type: 'textarea',
    size: 'wide',
    placeholder: 'ninguno; si hay, p. ej. 3 2000 plazo',
    said: 'Abonos',
    computes: false,
  },
]

/**
 * These questions are about a loan already computed. Leaving k blank skips them all, refinancing
 * included, and a blank new rate skips just the refinancing.
 */
export const BALANCE_FIELDS: Field<State>[] = [
  { key: 'k', label: 'Saldo tras el pago k', type: 'number', said: false },
  {
    key: 'reRate',
    label: 'Refinanciar: nueva tasa (%)',
    type: 'number',
    said: 'Nueva tasa',
    title: 'Mismo tipo de tasa y periodicidad que arriba',
  },
  { key: 'reN', label: 'Nuevo plazo (cuotas)', type: 'number' },
  { key: 'reCost', label: 'Costo de refinanciar', type: 'number', placeholder: '0', said: 'Costo' },
]

/**
 * One payment a year at an effective rate makes the periodic rate equal to the annual one, so 10 %
 * is charged as it stands.
 */
const YEARLY = { P: '1000', rate: '10', rateKind: 'efectiva', m: '1' } as const

/**
 * The mortgage has extra payments, so its balance after payment 120 comes from the table and not
 * from the formula. The last example compares six remaining payments at 1 % with six new ones at
 * 0.5 %.
 */
export const EXAMPLES: Examples<State> = [
  ['10 000 a 12 meses al 1 % mensual (francés)', {}],
  ['Alemán: 1000 a 4 años al 10 %', { ...YEARLY, n: '4', system: 'aleman' }],
  ['Americano: 1000 a 3 años al 10 %', { ...YEARLY, n: '3', system: 'americano' }],
  [
    'Hipoteca 200 000 a 30 años con abonos',
    { P: '200000', rate: '6', n: '360', extras: '12 10000 plazo\n60 20000 cuota', k: '120' },
  ],
  ['Refinanciar en el mes 6 al 6 %', { k: '6', reRate: '6', reN: '6' }],
]

/** What is said of the loan's rate. */
export const rateKindOf = ({ rateKind }: State) => RATE_KINDS[rateKind].replace(/ \(.*/, '').toLowerCase()

const TITLES = { frances: 'Cuota fija', aleman: 'Primera cuota (decrece)', americano: 'Cuota de intereses' }
const MOST_PAYMENTS = 100_000

/**
 * Inputs are read in order because later limits depend on earlier values: the grace period is
 * bounded by n. Errors up to the schedule reject the whole computation, while those about the
 * balance are turned into remarks.
 */
export async function compute(
  record: State,
  read: Reader<keyof State>,
  signal: AbortSignal,
): Promise<Outcome<State, Figure> & { figure: Figure }> {
  const { system, rateKind } = record
  const m = Number(record.m)
  // Brings a rate to one payment period. A nominal 12 % with m = 12 gives 0.01; an effective 10 %
  // gives 1.1^(1/12) − 1, about 0.00797; a periodic rate is used unchanged. The refinancing rate
  // goes through here too, so both loans are compared on the same basis.
  async function readPeriodicRate(key: 'rate' | 'reRate', name: string) {
    const rate = await read.rate(key, name, { sign: 'not negative' })
    if (rateKind === 'efectiva') return fromEffectiveAnnual(rate, { kind: 'periodica', m })
    return rateKind === 'nominal' ? rate.div(m) : rate
  }
  const principal = await read.amount('P', 'el capital', { sign: 'positive' })
  const n = await read.whole('n', 'El número de cuotas', 1, MOST_PAYMENTS)
  // At most n − 1, which leaves at least one payment after the interest-only ones to repay the
  // capital.
  const grace = await read.whole('grace', 'La gracia', 0, n - 1, '0')
  const rate = await readPeriodicRate('rate', 'la tasa')
  const extras = await read.text('extras', parseExtraPayments)
  const round = record.round === 'exacto' ? undefined : Number(record.round)
  // The `??` matters: rounding to units is 0, which `||` would replace by 10. Exact amounts have
  // no rounding in the schedule and are displayed with 10 decimals.
  const decimals = round ?? 10
  const loan: LoanSpec = { principal, rate, n, system, grace, extras, round }
  const schedule = await runInSlices(buildAmortizationSchedule(loan), signal)
  const { rows, totals, notes } = schedule
  // The index starts at 0, so a grace of 3 picks the fourth payment, the first that repays
  // capital. A schedule that ends sooner falls back to its first row, and an empty one is an
  // error.
  const first = rows[grace] ?? rows[0]
  if (!first) throw new Error('Con este redondeo el capital se queda en 0.')
  const card = summary(TITLES[system], formatAmount(first.payment, decimals), [
    ['Tasa por periodo', formatRate(rate, 6)],
    ['Efectiva anual', formatRate(toEffectiveAnnual(rate, { kind: 'periodica', m }), 4)],
    ['Total pagado', formatAmount(totals.payment.plus(totals.extra), decimals)],
    ['Total intereses', formatAmount(totals.interest, decimals)],
    ['Periodos', rows.length],
  ])
  // Built before the balance is described, because `describeBalance` fills in `balance` and
  // `highlighted` on this same object.
  const figure: Figure = { schedule, decimals, system, balance: [] }

  // Adds to `figure` instead of returning. If a read throws halfway, the pieces already added
  // remain and the error's message follows them.
  async function describeBalance() {
    const asked = await read.whole('k', 'El periodo k', 0, MOST_PAYMENTS)
    // The capped k is used from here on; `asked` is kept for the warning. With n = 12, asking for
    // 15 describes payment 12 and says that there is no payment 15.
    const k = Math.min(asked, n)
    // The closed formula behind `remainingBalance` and the refinancing comparison are used only
    // for loans without extra payments or grace; other loans get just the balance in the table.
    const isPlain = !extras.length && !grace
    const say = (...pieces: Piece[]) => figure.balance.push(...pieces)
    if (isPlain) {
      const card = summary(
        `Saldo insoluto tras el pago ${k} (exacto)`,
        formatAmount(remainingBalance(loan, k), decimals),
      )
      say(card, derivation('Saldo insoluto', [balanceStep(loan, k)]))
    }
    if (asked > n) say(remark('warn', `No hay pago ${asked}: el préstamo acaba con el ${n}.`))
    // Undefined for k = 0 and when the schedule ended before payment k. No row is then marked and
    // the remark about the table is left out.
    const row = rows[k - 1]
    figure.highlighted = row?.k
    if (row)
      say(
        remark(
          'help',
          `En la tabla (con redondeo): saldo ${formatAmount(row.balance, decimals)} tras el pago ${k}.`,
        ),
      )
    if (read.isEmpty('reRate')) return
    if (!isPlain)
      say(
        remark(
          'help',
          'La refinanciación solo se calcula para préstamos sin abonos extraordinarios ni gracia.',
        ),
      )
    // With k = 0 nothing has been paid yet and with k = n nothing is left to refinance, so no
    // comparison is made.
    if (!isPlain || read.isEmpty('reN') || k === 0 || k === n) return
    const offer = {
      rate: await readPeriodicRate('reRate', 'la nueva tasa'),
      n: await read.whole('reN', 'El nuevo plazo', 1, MOST_PAYMENTS),
      cost: await read.amount('reCost', 'el costo', { empty: '0' }),
    }
    const comparison = await runInSlices(compareRefinancing(loan, k, offer), signal)
    // Both rates are per period with the same m, so they compare directly. For 12 payments and k =
    // 6, a new term of 6 is not dearer but 7 is.
    const isDearer = offer.rate.gt(loan.rate) || offer.n > n - k
    // Goes in front of the balance pieces said earlier, so the verdict is read first.
    figure.balance.unshift(...refinancingVerdict(comparison, isDearer))
  }
  // The schedule stands, whatever is wrong with the questions about it.
  if (!read.isEmpty('k'))
    await describeBalance().catch(({ message }) => figure.balance.push(remark('error', message)))
  const answer = [card, ...notes.map((note) => remark('help', note))]
  return { answer, steps: loanSteps(loan), figure }
}

/** `isDearer`: the new loan has a higher rate or more payments. */
function refinancingVerdict(comparison: RefinancingComparison, isDearer: boolean) {
  // Breaking even counts as saving, with an amount of 0.
  const saves = comparison.saving.gte(0)
  // Shown only when refinancing costs more. Dearer terms are blamed if they also raise the
  // interest; otherwise the remark names the cost of refinancing.
  const reason =
    isDearer && comparison.newInterest.gt(comparison.oldInterest)
      ? 'más plazo o más tasa'
      : 'por el costo de refinanciar'
  // The label says whether it is a saving or an extra cost, so the amount is given without its
  // sign.
  return [
    summary('Refinanciación', `Nueva cuota ${formatAmount(comparison.newPayment)}`, [
      ['Saldo refinanciado', formatAmount(comparison.newPrincipal)],
      ['Cuota actual', formatAmount(comparison.oldPayment)],
      ['Intereses restantes (antes)', formatAmount(comparison.oldInterest)],
      ['Intereses (nuevo)', formatAmount(comparison.newInterest)],
      [saves ? 'Ahorro total' : 'Costo adicional', formatAmount(comparison.saving.abs())],
    ]),
    saves
      ? remark(
          'ok',
          'Refinanciar reduce lo que falta por pagar (sin descontar el valor del dinero en el tiempo).',
        )
      : remark('warn', `Refinanciar aumenta el total por pagar (${reason}).`),
  ]
}
