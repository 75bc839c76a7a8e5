import * as saved from '../../../kit/frames/schema.ts'
import { arithmeticGradient, geometricGradient, type Series } from '../money/annuities.ts'
import type { DecimalNumber } from '../money/decimal.ts'
import { growthFactor } from '../money/factors.ts'
import { formatAmount, latexNumber, latexOperand } from '../money/format.ts'
import { createCashFlowDiagram, type Timeline } from '../parts/diagram.ts'
import { annuityFactorLatex, equation, resultCard, tex } from '../parts/results.ts'
import {
  type Api,
  type Computation,
  computeRow,
  createWorksheet,
  type Outcome,
  optionsOf,
  valuesOf,
} from '../parts/worksheet.ts'
import { readCount, readDeferral, seriesTimeline, shiftLatex, TIMINGS } from './series.ts'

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

export function createView(api: Api, record: State) {
  const diagram = createCashFlowDiagram('Diagrama del gradiente')
  const sheet = createWorksheet(api, record, { schema, compute, draw: diagram.draw })
  return sheet.view({
    form: [
      sheet.form([
        { key: 'kind', label: 'Gradiente', type: 'select', options: optionsOf(KINDS), size: 'mid' },
        { key: 'type', label: 'Pagos', type: 'select', options: optionsOf(TIMINGS) },
        { key: 'A', label: 'Primer pago A', type: 'number' },
        { key: 'G', label: 'Incremento G', type: 'number', when: ({ kind }) => kind === 'aritmetico' },
        { key: 'g', label: 'Crecimiento g (%)', type: 'number', when: ({ kind }) => kind === 'geometrico' },
        { key: 'i', label: 'Tasa por periodo (%)', type: 'number' },
        { key: 'n', label: 'Número de pagos n', type: 'number', size: 'narrow' },
        { key: 'k', label: 'Diferimiento k', type: 'number', size: 'narrow' },
      ]),
      computeRow(sheet.compute),
    ],
    figure: diagram.el,
  })
}

const compute: Computation<State, Timeline> = async ({ kind, type }, read) => {
  const A = await read.amount('A', 'el primer pago')
  const series = {
    i: await read.rate('i', 'la tasa'),
    n: await readCount(read),
    deferral: await readDeferral(read),
    type,
  }
  return kind === 'aritmetico'
    ? arithmetic(A, await read.amount('G', 'el incremento'), series)
    : geometric(A, await read.rate('g', 'el crecimiento'), series)
}

function arithmetic(A: DecimalNumber, G: DecimalNumber, series: Series): Outcome<State, Timeline> {
  const { PV, FV, PVbase, PVgradient, equivalentA, last } = arithmeticGradient(A, G, series)
  const level = annuityFactorLatex(series.i, series.n).letters
  const rising = series.i.isZero()
    ? tex`G\,\frac{n(n-1)}{2}`
    : tex`\frac{G}{i}\left[${level}-\frac{n}{(1+i)^{n}}\right]`
  const shift = shiftLatex(series).values
  return {
    answer: [
      resultCard('Valor presente del gradiente aritmético', formatAmount(PV), [
        ['Valor futuro', formatAmount(FV)],
        ['Último pago', formatAmount(last)],
        ['Cuota uniforme equivalente', formatAmount(equivalentA)],
      ]),
    ],
    steps: [
      ['Parte uniforme más parte en gradiente:', equation('VP', tex`A\,${level}\\[4pt]&\quad+${rising}`)],
      [
        'Sustitución:',
        equation('VP', `${latexNumber(PVbase, 4)}+${latexOperand(PVgradient, 4)}`, latexNumber(PV, 4)),
        ...(shift ? [tex`&(\text{incluye }${shift})`] : []),
      ],
    ],
    figure: seriesTimeline(series, (index) => A.plus(G.times(index))),
  }
}

function geometric(A: DecimalNumber, g: DecimalNumber, series: Series): Outcome<State, Timeline> {
  const { PV, FV, last } = geometricGradient(A, g, series)
  const keepsPace = series.i.eq(g)
  const formula = (A: string, g: string, i: string, n: string) =>
    keepsPace
      ? tex`\frac{${n}\cdot ${A}}{1+${i}}`
      : tex`${A}\cdot\frac{1-\left(\frac{1+${g}}{1+${i}}\right)^{${n}}}{${i}-${g}}`
  const shift = shiftLatex(series)
  const values = formula(latexOperand(A, 2), latexOperand(g, 8), latexOperand(series.i, 8), String(series.n))
  return {
    answer: [
      resultCard('Valor presente del gradiente geométrico', formatAmount(PV), [
        ['Valor futuro', formatAmount(FV)],
        ['Último pago', formatAmount(last)],
      ]),
    ],
    steps: [
      [
        keepsPace ? 'Con i = g:' : 'Serie geométrica de razón (1+g)/(1+i):',
        equation(
          'VP',
          formula('A', 'g', 'i', 'n') + shift.letters,
          values + shift.values,
          latexNumber(PV, 4),
        ),
      ],
    ],
    figure: seriesTimeline(series, (index) => A.times(growthFactor(g, index))),
  }
}
