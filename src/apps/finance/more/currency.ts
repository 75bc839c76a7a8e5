/*
 * Converts an amount between two currencies through a common base, with rates that the user types
 * in. The text is parsed into a table, both codes are looked up there, and the cross rate comes
 * from dividing one by the other. A commission, if there is one, reduces the result.
 */
import * as saved from '../../../kit/frames/schema.ts'
import { convertCurrency, parseCurrencyRates } from '../money/currency.ts'
import { equalTo, formatAmount, formatPlain, latexNumber } from '../numbers/format.ts'
import { equation, summary, tex } from '../parts/results.ts'
import type { Computation, Field } from '../parts/worksheet.ts'

export const schema = saved.record({
  amount: '100',
  from: 'USD',
  to: 'EUR',
  fee: '0',
  rates: 'USD 1\nEUR 0.92\nMXN 17.5\nCOP 4000',
})
type State = saved.StateOf<typeof schema>

export const help =
  'Sin conexión: las tasas las escribes tú (consulta la del día en tu banco). Se hacen conversiones cruzadas entre cualquier par.'

export const computes = true

export const fields: Field<State>[] = [
  { key: 'amount', label: 'Monto', type: 'number', said: false },
  { key: 'from', label: 'De', type: 'words', size: 'narrow', said: false },
  { key: 'to', label: 'A', type: 'words', size: 'narrow', said: false },
  { key: 'fee', label: 'Comisión (%)', type: 'number', size: 'narrow', empty: '0' },
  {
    key: 'rates',
    label: 'Tasas: unidades de cada moneda por 1 de la base (la que vale 1)',
    type: 'textarea',
    size: 'wide',
    said: false,
  },
]

export const compute: Computation<State> = async (record, read) => {
  const rates = await read.text('rates', parseCurrencyRates)
  // Typing ` usd ` must find the same entry as `USD`.
  const [from, to] = [record.from.trim().toUpperCase(), record.to.trim().toUpperCase()]
  for (const code of [from, to]) {
    // A doubt about a rate is told but does not stop the conversion. A code absent from the table
    // passes here and is left to `convertCurrency`.
    const doubt = rates.get(code)?.doubt
    if (doubt) read.tell(doubt)
  }
  const amount = await read.amount('amount', 'el monto')
  const commission = await read.rate('fee', 'la comisión', { sign: 'not negative', empty: '0' })
  // Rates are units per 1 of the base, so the target's goes on top: from EUR at 0.92 to MXN at
  // 17.5, one euro is 17.5 / 0.92 ≈ 19.02 pesos.
  const { value, rate, fee, fromRate, toRate } = convertCurrency(amount, from, to, rates, commission)
  // A commission of 0 leaves no factor in the formula, just as it leaves no line in the summary.
  const kept = commission.isZero() ? '' : tex`\times(1-${latexNumber(commission)})`
  return {
    answer: [
      summary(`${formatAmount(amount)} ${from} =`, `${formatAmount(value)} ${to}`, [
        [`1 ${from}`, `${formatPlain(rate, 6)} ${to}`],
        [`1 ${to}`, `${formatPlain(fromRate.div(toRate), 6)} ${from}`],
        !commission.isZero() && ['Comisión', `${formatAmount(fee, 4)} ${to}`],
      ]),
    ],
    steps: [
      [
        'Tasa cruzada a través de la moneda base:',
        equation(
          tex`\text{tasa}`,
          tex`\frac{${latexNumber(toRate)}}{${latexNumber(fromRate)}}${equalTo(rate, 8)}`,
        ),
        equation(
          tex`\text{valor}`,
          tex`${latexNumber(amount, 2)}\times ${latexNumber(rate, 8)}${kept}`,
          equalTo(value, 4),
        ),
      ],
    ],
  }
}
