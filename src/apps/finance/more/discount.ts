/*
 * Finds what a sum due later is worth in cash today, under simple or compound discount and by the
 * commercial or the rational method. `kind` picks the function that calculates and `type` is
 * passed on to it; together they pick the formula to display. The rate that would give the same
 * cash under the other method is reported beside it.
 */
import { optionsOf, valuesOf } from '../../../kit/frames/options.ts'
import * as saved from '../../../kit/frames/schema.ts'
import { compoundDiscount, simpleDiscount } from '../money/interest.ts'
import { equalTo, formatAmount, formatRate, latexNumber } from '../numbers/format.ts'
import { equation, remark, summary, tex } from '../parts/results.ts'
import type { Computation, Field } from '../parts/worksheet.ts'

const KINDS = { simple: 'Simple', compuesto: 'Compuesto' }
const TYPES = { comercial: 'Comercial (tasa de descuento d)', racional: 'Racional (tasa de interés i)' }

export const schema = saved.record({
  kind: saved.choice(valuesOf(KINDS)),
  type: saved.choice(valuesOf(TYPES)),
  F: '1000',
  rate: '10',
  t: '2',
})
type State = saved.StateOf<typeof schema>

export const fields: Field<State>[] = [
  { key: 'kind', label: 'Descuento', type: 'select', options: optionsOf(KINDS) },
  {
    key: 'type',
    label: 'Método',
    type: 'select',
    options: optionsOf(TYPES),
    size: 'mid',
  },
  { key: 'F', label: 'Valor nominal F', type: 'number', said: 'F' },
  { key: 'rate', label: 'Tasa por periodo (%)', type: 'number', said: 'Tasa' },
  { key: 't', label: 'Tiempo (periodos)', type: 'number' },
]

/**
 * Each entry has one formula under each key of `KINDS`, so a new kind needs a formula in both
 * methods.
 */
const METHODS = {
  comercial: {
    caption: 'El descuento comercial se calcula sobre el valor nominal:',
    equivalent: 'Tasa de interés equivalente',
    letter: 'd',
    simple: (F: string, d: string, t: string) => tex`${F}(1-${d}\cdot ${t})`,
    compuesto: (F: string, d: string, n: string) => `${F}(1-${d})^{${n}}`,
  },
  racional: {
    caption: 'El descuento racional es el interés sobre el valor efectivo:',
    equivalent: 'Tasa de descuento equivalente',
    letter: 'i',
    simple: (F: string, i: string, t: string) => tex`\frac{${F}}{1+${i}\cdot ${t}}`,
    compuesto: (F: string, i: string, n: string) => `${F}(1+${i})^{-${n}}`,
  },
}

export const compute: Computation<State> = async ({ kind, type }, read) => {
  const F = await read.amount('F', 'el valor nominal', { sign: 'positive' })
  const rate = await read.rate('rate', 'la tasa', { sign: 'not negative' })
  const t = await read.number('t', 'el tiempo', { sign: 'not negative', rate: 'rate' })
  // With 1000 at 10 % for two periods, simple commercial discount gives 1000(1 − 0.2) = 800,
  // equivalent to 12.5 % interest, since 800(1 + 0.25) = 1000.
  const { P, equivalentRate } = (kind === 'simple' ? simpleDiscount : compoundDiscount)({ F, rate, t, type })
  // `[kind]: formula` takes the formula whose key is the chosen kind.
  const { caption, equivalent, letter, [kind]: formula } = METHODS[type]
  // Simple discount is linear in the time t; in the compound one the time is an exponent, written
  // n.
  const cash = equation(
    'P',
    formula('F', letter, kind === 'simple' ? 't' : 'n'),
    formula(latexNumber(F, 2), latexNumber(rate), latexNumber(t, 4)),
    equalTo(P, 4),
  )
  // D = F d t holds only for simple commercial discount, so the other three combinations go
  // straight to P.
  return {
    answer: [
      summary('Valor efectivo (lo que se recibe hoy)', formatAmount(P), [
        ['Descuento D = F − P', formatAmount(F.minus(P))],
        ['Equivalencia', `${equivalent}: ${formatRate(equivalentRate, 6)}`],
      ]),
    ],
    steps: [
      kind === 'simple' && type === 'comercial'
        ? [caption, equation('D', tex`F\,d\,t`), cash]
        : [caption, cash],
    ],
    remarks: [remark('help', 'El descuento comercial siempre es mayor que el racional con la misma tasa.')],
  }
}
