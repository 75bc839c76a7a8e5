/*
 * Checks what the finance tabs answer, from typed fields to the words shown, without a page.
 * `answerOf` lays the fields of a case over a tab's defaults, reads them with the real reader and
 * numeric engine, and joins the answer's texts and the reader's doubts into one string. The tests
 * then look in that string for figures or sentences, or expect a rejection with a message for the
 * user. Formulas are rendered along the way, so a broken one fails whichever test asked for it.
 */
import katex from 'katex'
import { expect, test } from 'vitest'
import NumericEngine from '../../../engines/numeric/engine.ts'
import type { Schema } from '../../../kit/frames/schema.ts'
import { EngineManager } from '../../../shell/apps/engines.ts'
import * as annuity from '../more/annuity.ts'
import * as currency from '../more/currency.ts'
import * as discount from '../more/discount.ts'
import * as gradient from '../more/gradient.ts'
import * as inflation from '../more/inflation.ts'
import * as interest from '../more/interest.ts'
import { createReader } from '../parts/reader.ts'
import type { Outcome } from '../parts/worksheet.ts'
import * as bonds from './bonds.ts'
import * as deprec from './depreciation.ts'
import * as flows from './flows.ts'
import * as loan from './loan.ts'
import * as rates from './rates.ts'
import * as tvm from './tvm.ts'

/**
 * The numeric engine is the real one, so expressions such as 2^3 are truly evaluated; only the
 * event bus is a stub.
 */
const engines = new EngineManager({ emit() {} }, { numeric: async () => ({ default: NumericEngine }) })

const { signal } = new AbortController()
/**
 * No inputs are given, so a field that cannot be read marks nothing and its error just passes on
 * to the test.
 */
const reading = (record: object) => createReader({ engines }, record as Record<string, string>, {})

interface Tab<State> {
  schema: Schema<State>
  compute(record: State, read: never, signal: AbortSignal): Promise<Outcome<State, unknown>>
}

/** What is answered to these fields, with the guesses that were made in reading them. Its steps must be good formulas. */
async function answerOf<State extends object>({ schema, compute }: Tab<State>, fields: object) {
  // Fields that a case leaves out keep the schema's defaults, so many expected figures depend on
  // those defaults.
  const record = Object.assign(schema.defaults(), fields)
  const read = reading(record)
  const { answer, steps } = await compute(record, read as never, signal)
  // KaTeX throws on a formula it cannot parse. Sentences and titles without formulas are skipped,
  // and `slice(1)` drops the title, which is plain text.
  for (const step of steps)
    if (Array.isArray(step) && step.length > 1)
      katex.renderToString(`\\begin{aligned}${step.slice(1).join('\\\\')}\\end{aligned}`)
  // An absent piece adds nothing. The second level of flattening opens the figures, which are
  // pairs of label and value inside a list.
  const texts = answer.flatMap((piece) => Object.values(piece || {}).flat(2))
  return [...texts, ...read.doubts()].join(' ')
}

// Results are matched to examples by position: whoever adds or moves an example must do the same
// with its result.
test.each([
  ['TVM', tvm, tvm.EXAMPLES, ['−1199.10', '31 056.46', '9.939', 'completos 9', '15 841.33', '−581.60']],
  [
    'Tasas',
    rates,
    rates.EXAMPLES,
    ['12.682503 %', '27.434521 %', '27.115989 %', '12.616242 %', '10.517092 %'],
  ],
  [
    'Amortización',
    loan,
    loan.EXAMPLES,
    ['888.49', '(decrece) 350.00', 'intereses 100.00', 'Periodos 360', '888.49'],
  ],
  ['Flujos', flows, flows.EXAMPLES, ['8.8963 %', '18.7', '12.6094 %', '100 % · 200 %', '−773.55']],
  ['Bonos', bonds, bonds.EXAMPLES, ['885.3008', '4.2814 años', '6.913', '712.9862']],
] as [string, Tab<object>, readonly (readonly [string, object])[], string[]][])(
  'the examples of %s',
  async (_, tab, examples, results) => {
    // Without this count, an example too many would be compared with an undefined result.
    expect(examples).toHaveLength(results.length)
    for (const [at, [label, fields]] of examples.entries())
      expect.soft((await answerOf(tab, fields)).replace(/[\u00a0\u202f]/g, ' '), label).toContain(results[at])
  },
)

// One field changes while the rest stay at their defaults. For the discounts, 1000·(1 − 0.2) is
// 800 and 1000/1.2 is 833.33.
test.each([
  ['Interés', interest, 'kind', { simple: '1500.00', compuesto: '1628.89', continuo: '1648.72' }],
  ['Descuento', discount, 'type', { comercial: '800.00', racional: '833.33' }],
  ['Anualidades', annuity, 'what', { pv: '379.08', fv: '610.51', pmt: '263.80', perp: '1000.00' }],
  ['Gradientes', gradient, 'kind', { aritmetico: '447.70', geometrico: '415.06' }],
  ['Inflación', inflation, 'mode', { real: '4.7619', nominal: '8.15', ajuste: '162.89', media: '11.4947' }],
  [
    'Depreciación',
    deprec,
    'method',
    { linea: '1800.00', sda: '3000.00', saldo: '4000.00', unidades: '1800.00' },
  ],
] as [string, Tab<object>, string, Record<string, string>][])(
  'every choice of %s',
  async (_, tab, field, results) => {
    for (const [value, result] of Object.entries(results))
      expect.soft(await answerOf(tab, { [field]: value }), value).toContain(result)
  },
)

// The time changes its meaning with the marks around it. Beside 0,02 the point of 1.095 parts
// thousands: 10000·(1 + 0.0002·1095) = 12190. Beside a rate of 2 it is a decimal point: 10000·(1 +
// 0.02·1.095) = 10219.
test.each([
  ['10.000', '0,02', '1.095', '12190.00'],
  ['10.000', '0,025', '1.095/1', '12737.50'],
  ['10.000', '2', '1.095', '10219.00'],
  ['10,000', '3.5', '1.333', '10466.55'],
  ['10000', '3,125', '1.825', '580312.50'],
])('%s at %s %% for a time of %s are %s', async (P, i, t, F) => {
  const answer = await answerOf(interest, { kind: 'simple', P, F: '', i, t })
  expect(answer.replace(/\s/g, '')).toContain(F)
  expect(answer).toContain('con separador de miles')
})

// 5000·1.035⁷, ln 2/ln 1.08 and (1 + 0.06/12)¹² − 1.
test.each<[object, ...string[]]>([
  [{ N: '7', unit: '1', IY: '3,5', PV: '-5000', target: 'FV' }, 'mensual', '6385.83', '6361.40'],
  [
    { unit: '1', IY: '8', PV: '-1000', FV: '2000', CY: '4', target: 'N' },
    'trimestral',
    '8.750697 años',
    '9.006468 años',
  ],
  [{ N: '12', PV: '-1000', FV: '1061,677812', target: 'IY' }, 'mensual', '6 %', '6.167781 %'],
])('one sum, %o, says how it was compounded (%s), and what a year makes of it', async (fields, ...texts) => {
  const answer = (await answerOf(tvm, { ...fields, PMT: '0' })).replace(/\s/g, '')
  // `replace` with a string takes out the first space only, which is enough, as no text here has
  // more than one.
  for (const text of texts) expect(answer).toContain(text.replace(' ', ''))
  // As soon as there is a payment, it is no longer one sum, and the note on compounding must go.
  expect(await answerOf(tvm, { ...fields, PMT: '-1' })).not.toContain('capitalización')
})

test('a bond without coupons is discounted by the year, too', async () => {
  // The first price compounds twice a year, 1000/1.035¹⁰; the second, by the year, must follow it.
  expect(await answerOf(bonds, { coupon: '0', years: '5', ytm: '7' })).toMatch(/708\.9188.*712\.9862/) // 1000/1.07⁵
})

test('25 years of a mortgage are 300 monthly payments', async () => {
  const mortgage = { N: '25', unit: '1', IY: '5', PV: '150000' }
  expect(await answerOf(tvm, mortgage)).toMatch(/−876\.89.*300 de 1 mes/)
  // The other way round: the payment is given and the term comes back in years.
  expect(await answerOf(tvm, { ...mortgage, N: '', PMT: '-876.885062', target: 'N' })).toContain('25 años')
})

// The payment goes back into the record as it was written to its field, so it must keep enough
// digits for the final balance to be exactly 0.
test('a payment that was found leaves no debt behind', async () => {
  const record = { ...tvm.schema.defaults(), N: '120', IY: '5', PV: '100000', target: 'PMT' as const }
  const { solved } = await tvm.compute(record, reading(record) as never, signal)
  const paid = { ...record, ...solved, target: 'FV' as const }
  expect((await tvm.compute(paid, reading(paid) as never, signal)).solved).toMatchObject({ FV: '0' })
})

test('an amount that was typed over the one found is given, and the unknown is asked for', async () => {
  // While `F` equals `found` it is a former result and no datum, so a new `P` gives a new amount:
  // 2000·1.62889 = 3257.79. Once they differ, `F` is given, and some other field must be empty.
  const found = { F: '1628.89', found: '1628.89' }
  expect(await answerOf(interest, { ...found, P: '2000' })).toContain('monto 3257.79')
  await expect(answerOf(interest, { ...found, F: '2000' })).rejects.toThrow('Deja vacía')
  expect(await answerOf(interest, { ...found, F: '2000', i: '' })).toContain('7.177346')
})

test('money is read as people write it, and a guess is told', async () => {
  for (const PV of ['$ 200.000,00', '2 * 100 000', '200,000'])
    expect(await answerOf(tvm, { PV })).toContain('−1199.10')
  expect(await answerOf(tvm, { PV: '200,000' })).toContain('«200,000» se lee como 200000')
  // A percentage is read without looking for thousands, so there is no guess to tell.
  expect(await answerOf(tvm, { IY: '6,000' })).not.toContain('se lee como')
  // The comma in −1.250,50 settles that the point in 12.345 parts thousands, so no doubt is told:
  // 12345 − 1250.50 = 11094.50.
  const withCents = { N: '1', IY: '0', PV: '12.345', PMT: '−1.250,50', target: 'FV' }
  expect(await answerOf(tvm, withCents)).toMatch(/−11\s094\.50(?!.*se lee como)/)
  const quoted = { face: '100', coupon: '5', freq: '1', years: '1', price: '98,375', solve: 'ytm' }
  // Here the comma is a decimal one, as prices are quoted: 105/98.375 − 1 is 6.7344 %.
  expect(await answerOf(bonds, quoted)).toMatch(/6\.73443.*«98,375» se lee como 98\.375/)
  const toPesos = (rate: string) => answerOf(currency, { to: 'COP', rates: `USD 1\nCOP ${rate}` })
  expect(await toPesos('4.100')).toContain(
    '«4.100» se lee como 4.1, con separador de decimales. Si es de miles, escribe 4100.',
  )
  // A space between thousands leaves no second reading, unlike the point above.
  expect(await toPesos('4 100')).toMatch(/410\s000\.00 COP/)
  expect(await answerOf(currency, { from: 'eur', to: 'mxn', fee: '1,5 %' })).toMatch(/1873\.64 MXN/)
})

// The signs are taken out and the whole result is divided by 100 once, so 72%/12 is 6 % and 5% +
// 1% is too.
test.each(['6 %', '0,5 % x 12', '72%/12', '5% + 1%'])('a rate of %s is one of 6 %%', async (IY) => {
  expect(await answerOf(tvm, { IY })).toContain('−1199.10')
})

test('rounding decides nothing, and what is not a number is no result', async () => {
  const yearly = { PY: '1', CY: '1', IY: '2^3', PV: '−100', PMT: '0', FV: '116,64', N: '', target: 'N' }
  // 100·1.08² is 116.64, so N is 2. A trace of rounding must not make it look like a broken number
  // of periods.
  expect(await answerOf(tvm, yearly)).toMatch(/^Número de periodos N, capitalización anual 2 (?!.*completos)/)
  expect(await answerOf(tvm, { ...yearly, N: '1e9', target: 'FV' })).toContain('e33423757')
  await expect(answerOf(tvm, { ...yearly, N: '1e30', target: 'FV' })).rejects.toThrow(
    'no es un número finito',
  )
  // A letter without a value is computed as NaN, which the reader refuses.
  for (const half of ['5e', 'e'])
    await expect(answerOf(tvm, { N: half })).rejects.toThrow(`«${half}» no es un número`)
  expect(await answerOf(tvm, { PV: '200000e^(0·2)' })).toContain('−1199.10')
  await expect(answerOf(flows, { rate: '-100' })).rejects.toThrow(
    'La tasa de descuento debe ser mayor que −100 %.',
  )
  // These flows add up to zero, so at a rate of 0 the answer must be a clean 0 and no tiny
  // remainder.
  const level = { rows: [-2200, 300, 400, 500, 200, 500, 300].map((cf) => ({ cf: String(cf), n: '1' })) }
  expect(await answerOf(flows, { ...level, rate: '0' })).toContain('VPN = 0')
  // Rows without an amount count for nothing: −500 + 300/1.1 + 300/1.1² is 20.66.
  const cleared = { rows: ['-500', '300', '300', '', ''].map((cf) => ({ cf, n: '1' })) }
  expect(await answerOf(flows, cleared)).toMatch(/^VPN al 10.% 20\.66/)
})

test('only a declining balance is advised to change its rate', async () => {
  const byUnits = { method: 'unidades', totalUnits: '20.000' }
  // The full stop and space show that the sentence ends there; after the colon below, the advice
  // follows.
  expect(await answerOf(deprec, byUnits)).toContain('(5500.00) no llega al salvamento. ')
  expect(await answerOf(deprec, { method: 'saldo', factor: '1' })).toContain(
    '(3276.80) no llega al salvamento: con esta tasa',
  )
  await expect(answerOf(deprec, { cost: '0' })).rejects.toThrow('El costo debe ser positivo.')
  // A bare percentage is refused as an amount, but 10.000·10 % is 1000, which leaves 9000 to
  // depreciate.
  await expect(answerOf(deprec, { salvage: '10 %' })).rejects.toThrow('¿10 % de qué?')
  expect(await answerOf(deprec, { salvage: '10.000·10 %' })).toContain('9000.00')
})
