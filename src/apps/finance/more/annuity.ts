/*
 * Works out the present value, future value or payment of a level annuity, or the present value of
 * a perpetuity, and shows the formula behind it. The question chosen decides which fields are
 * visible and which are read. A perpetuity leaves `compute` early for a function of its own; the
 * other three share one path, which takes its solver and formula from a table. The same formula is
 * written twice, with letters and with values, and a timeline of the payments completes the
 * result.
 */
import { optionsOf, valuesOf } from '../../../kit/frames/options.ts'
import * as saved from '../../../kit/frames/schema.ts'
import {
  annuityFutureValue,
  annuityPayment,
  annuityPresentValue,
  perpetuityPresentValue,
  type Series,
} from '../money/annuities.ts'
import { growthFactor } from '../money/factors.ts'
import type { DecimalNumber } from '../numbers/decimal.ts'
import { equalTo, formatAmount, latexNumber, latexOperand } from '../numbers/format.ts'
import type { Timeline } from '../parts/diagram.ts'
import { annuityFactorLatex, equation, summary, tex } from '../parts/results.ts'
import type { Computation, Field, Outcome } from '../parts/worksheet.ts'
import { readCount, readDeferral, SERIES_FIELDS, seriesTimeline, shiftLatex, TIMINGS } from './series.ts'

const QUESTIONS = {
  pv: 'Valor presente',
  fv: 'Valor futuro',
  pmt: 'Cuota (dado el VP)',
  perp: 'Perpetuidad (VP)',
}

export const schema = saved.record({
  what: saved.choice(valuesOf(QUESTIONS)),
  type: saved.choice(valuesOf(TIMINGS)),
  A: '100',
  PV: '1000',
  i: '10',
  n: '5',
  k: '0',
  g: '0',
})
type State = saved.StateOf<typeof schema>

export const diagram = 'Diagrama de la anualidad'

/**
 * The `when` conditions must stay in step with `compute`, which reads just the fields that its
 * question shows. Otherwise a hidden entry could affect the result, or a visible one be ignored.
 */
export const fields: Field<State>[] = [
  { key: 'what', label: 'Calcular', type: 'select', options: optionsOf(QUESTIONS), size: 'mid', said: false },
  SERIES_FIELDS.type,
  { key: 'A', label: 'Cuota A', type: 'number', said: 'A', when: ({ what }) => what !== 'pmt' },
  { key: 'PV', label: 'Valor presente', type: 'number', when: ({ what }) => what === 'pmt' },
  SERIES_FIELDS.i,
  { ...SERIES_FIELDS.n, when: ({ what }) => what !== 'perp' },
  { ...SERIES_FIELDS.k, when: ({ what }) => what !== 'fv' },
  {
    key: 'g',
    label: 'Crecimiento g (%)',
    type: 'number',
    size: 'narrow',
    empty: '0',
    when: ({ what }) => what === 'perp',
    said: 'g',
  },
]

/** The factors of a formula, written with letters or with values. */
type Factors = Record<'present' | 'future' | 'shift', string>

/**
 * Keyed by the questions that have a last payment, so `perp` is absent and must be dealt with
 * before the lookup. Each `formula` takes strings, and so serves for letters and for values alike.
 */
const FINITE = {
  pv: {
    title: 'Valor presente',
    name: 'VP',
    solve: annuityPresentValue,
    formula: (A: string, { present, shift }: Factors) => tex`${A}\cdot ${present}${shift}`,
  },
  fv: {
    title: 'Valor futuro',
    name: 'VF',
    solve: annuityFutureValue,
    formula: (A: string, { future, shift }: Factors) => tex`${A}\cdot ${future}${shift}`,
  },
  pmt: {
    title: 'Cuota',
    name: 'A',
    solve: annuityPayment,
    formula: (PV: string, { present, shift }: Factors) => tex`\frac{${PV}}{${present}${shift}}`,
  },
}

export const compute: Computation<State, Timeline> = async ({ what, type }, read) => {
  const i = await read.rate('i', 'la tasa')
  // A deferral moves the payments and the end of the series together, so the future value does not
  // depend on it. The field is hidden then, and whatever it still holds is left unread.
  const deferral = what === 'fv' ? 0 : await readDeferral(read)
  if (what === 'perp') {
    const [A, g] = [
      await read.amount('A', 'la cuota'),
      await read.rate('g', 'el crecimiento', { empty: '0' }),
    ]
    // Eight payments stand for all in the diagram.
    return perpetuity(A, g, { i, n: 8, type, deferral })
  }
  const n = await readCount(read)
  const series = { i, n, type, deferral }
  const given = await (what === 'pmt' ? read.amount('PV', 'el valor presente') : read.amount('A', 'la cuota'))
  const { title, name, solve, formula } = FINITE[what]
  const value = solve(given, series)
  // From here on A is the payment whichever way it was asked; the total and the diagram rely on
  // that. With the default entries the value is 379.08 and the payments add up to 500.
  const A = what === 'pmt' ? value : given

  const [present, shift] = [annuityFactorLatex(i, n), shiftLatex(series)]
  // At a rate of 0 the fraction would read 0/0, while n payments without interest come to n times
  // one of them.
  const future = (rate: string, count: string) =>
    i.isZero() ? count : tex`\frac{(1+${rate})^{${count}}-1}{${rate}}`
  const letters = { present: present.letters, future: future('i', 'n'), shift: shift.letters }
  const values = {
    present: present.values,
    future: future(latexOperand(i, 8), String(n)),
    shift: shift.values,
  }
  const timing =
    type === 'anticipada'
      ? 'Anticipada: pagos al inicio de cada periodo'
      : 'Vencida: pagos al final de cada periodo'
  return {
    answer: [summary(title, formatAmount(value), [['Suma de pagos', formatAmount(A.times(n))]])],
    steps: [
      `${timing}${deferral ? `, diferida ${deferral} periodos (gracia)` : ''}.`,
      [
        'Fórmula:',
        equation(
          name,
          formula(what === 'pmt' ? 'VP' : 'A', letters),
          formula(latexNumber(given, 2), values),
          equalTo(value, 4),
        ),
      ],
    ],
    figure: seriesTimeline(series, () => A, 'A'),
  }
}

/**
 * `n` only sets how many payments are drawn; the value does not depend on it.
 */
function perpetuity(A: DecimalNumber, g: DecimalNumber, series: Series): Outcome<State, Timeline> {
  // Throws when growth equals the rate, so no formula with a denominator of 0 is written below.
  const value = perpetuityPresentValue(A, g, series)
  const shift = shiftLatex(series)
  const values = tex`\frac{${latexNumber(A, 2)}}{${latexNumber(series.i, 8)}-${latexOperand(g)}}${shift.values}`
  return {
    answer: [summary('Valor presente de la perpetuidad', formatAmount(value))],
    steps: [
      [
        'Una renta infinita converge si i > g:',
        equation('VP', tex`\frac{A}{i-g}${shift.letters}`, values, equalTo(value, 4)),
      ],
    ],
    figure: seriesTimeline(series, (index) => A.times(growthFactor(g, index))),
  }
}
