/*
 * Values a series of payments that rises by a fixed amount G or by a fixed percentage g each
 * period. `compute` reads what both kinds share, then the one increment that applies, and hands
 * over to a function for each kind. Both take their figures from the closed formulas in the
 * annuities module, write out the formula used, and draw the payments on a timeline.
 */
import { optionsOf, valuesOf } from '../../../kit/frames/options.ts'
import * as saved from '../../../kit/frames/schema.ts'
import { arithmeticGradient, geometricGradient, type Series } from '../money/annuities.ts'
import { growthFactor } from '../money/factors.ts'
import type { DecimalNumber } from '../numbers/decimal.ts'
import { equalTo, formatAmount, latexNumber, latexOperand } from '../numbers/format.ts'
import type { Timeline } from '../parts/diagram.ts'
import { annuityFactorLatex, equation, summary, tex } from '../parts/results.ts'
import type { Computation, Field, Outcome } from '../parts/worksheet.ts'
import { readCount, readDeferral, SERIES_FIELDS, seriesTimeline, shiftLatex, TIMINGS } from './series.ts'

const KINDS = { aritmetico: 'Aritmético (+G)', geometrico: 'Geométrico (×(1+g))' }

export const schema = saved.record({
  kind: saved.choice(valuesOf(KINDS)),
  type: saved.choice(valuesOf(TIMINGS)),
  A: '100',
  G: '10',
  g: '5',
  i: '10',
  n: '5',
  k: '0',
})
type State = saved.StateOf<typeof schema>

export const diagram = 'Diagrama del gradiente'

/**
 * `G` and `g` are separate keys that differ only in case: the first is an amount of money, the
 * second a rate in percent.
 */
export const fields: Field<State>[] = [
  { key: 'kind', label: 'Gradiente', type: 'select', options: optionsOf(KINDS), size: 'mid', said: false },
  SERIES_FIELDS.type,
  { key: 'A', label: 'Primer pago A', type: 'number', said: 'A' },
  { key: 'G', label: 'Incremento G', type: 'number', said: 'G', when: ({ kind }) => kind === 'aritmetico' },
  {
    key: 'g',
    label: 'Crecimiento g (%)',
    type: 'number',
    said: 'g',
    when: ({ kind }) => kind === 'geometrico',
  },
  SERIES_FIELDS.i,
  SERIES_FIELDS.n,
  SERIES_FIELDS.k,
]

export const compute: Computation<State, Timeline> = async ({ kind, type }, read) => {
  const A = await read.amount('A', 'el primer pago')
  const series = {
    i: await read.rate('i', 'la tasa'),
    n: await readCount(read),
    deferral: await readDeferral(read),
    type,
  }
  // Only the increment of the chosen kind is read, so a bad entry left in the hidden field cannot
  // stop the calculation.
  return kind === 'aritmetico'
    ? arithmetic(A, await read.amount('G', 'el incremento'), series)
    : geometric(A, await read.rate('g', 'el crecimiento'), series)
}

function arithmetic(A: DecimalNumber, G: DecimalNumber, series: Series): Outcome<State, Timeline> {
  const { PV, FV, PVbase, PVgradient, equivalentA, last } = arithmeticGradient(A, G, series)
  const level = annuityFactorLatex(series.i, series.n).letters
  // Without interest the increments simply add up: for G = 10 and n = 5 they are 0 + 10 + 20 + 30
  // + 40 = 100, which is 10 · 5 · 4 / 2. The general form would divide by i = 0.
  const rising = series.i.isZero()
    ? tex`G\,\frac{n(n-1)}{2}`
    : tex`\frac{G}{i}\left[${level}-\frac{n}{(1+i)^{n}}\right]`
  // The two parts shown already contain the shift for timing and deferral, so it is mentioned in a
  // note and not multiplied in again. An empty shift adds no note.
  const shift = shiftLatex(series).values
  return {
    answer: [
      summary('Valor presente del gradiente aritmético', formatAmount(PV), [
        ['Valor futuro', formatAmount(FV)],
        ['Último pago', formatAmount(last)],
        ['Cuota uniforme equivalente', formatAmount(equivalentA)],
      ]),
    ],
    steps: [
      ['Parte uniforme más parte en gradiente:', equation('VP', tex`A\,${level}\\[4pt]&\quad+${rising}`)],
      [
        'Sustitución:',
        equation('VP', `${latexNumber(PVbase, 4)}+${latexOperand(PVgradient, 4)}`, equalTo(PV, 4)),
        ...(shift ? [tex`&(\text{incluye }${shift})`] : []),
      ],
    ],
    figure: seriesTimeline(series, (index) => A.plus(G.times(index))),
  }
}

function geometric(A: DecimalNumber, g: DecimalNumber, series: Series): Outcome<State, Timeline> {
  const { PV, FV, last } = geometricGradient(A, g, series)
  // When i = g the general formula is 0/0. Growth and discount then cancel, and each payment is
  // worth A / (1 + i) today: at 5 %, five payments from 100 on give 500 / 1.05 ≈ 476.19.
  const keepsPace = series.i.eq(g)
  // The parameters hide the outer `A` and `g` on purpose: they are strings, either the letters
  // themselves or the formatted values.
  const formula = (A: string, g: string, i: string, n: string) =>
    keepsPace
      ? tex`\frac{${n}\cdot ${A}}{1+${i}}`
      : tex`${A}\cdot\frac{1-\left(\frac{1+${g}}{1+${i}}\right)^{${n}}}{${i}-${g}}`
  const shift = shiftLatex(series)
  // Here the shift can be appended as a factor, because the formula is a single product or
  // fraction and not a sum of two parts.
  const values = formula(latexOperand(A, 2), latexOperand(g, 8), latexOperand(series.i, 8), String(series.n))
  return {
    answer: [
      summary('Valor presente del gradiente geométrico', formatAmount(PV), [
        ['Valor futuro', formatAmount(FV)],
        ['Último pago', formatAmount(last)],
      ]),
    ],
    steps: [
      [
        keepsPace ? 'Con i = g:' : 'Serie geométrica de razón (1+g)/(1+i):',
        equation('VP', formula('A', 'g', 'i', 'n') + shift.letters, values + shift.values, equalTo(PV, 4)),
      ],
    ],
    figure: seriesTimeline(series, (index) => A.times(growthFactor(g, index))),
  }
}
