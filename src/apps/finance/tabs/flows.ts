/*
 * Judges an investment from its row of cash flows. The view keeps a list of flows and a worksheet
 * over the same record: a change in the list either recomputes the sheet or clears it, depending
 * on whether anything follows the first flow. A computation reads the flows and then the rates,
 * and hands them to a generator that runs in slices under an abort signal. Its evaluation feeds
 * the answer, the written steps, the table, the chart of net present value against rate, and the
 * timeline, so all of them show the same figures.
 */
import { runInSlices } from '../../../engines/slices.ts'
import { counted } from '../../../engines/text/wording.ts'
import { textButton } from '../../../kit/frames/controls.ts'
import * as saved from '../../../kit/frames/schema.ts'
import { drawFunction, drawPoints, finiteRange, robustRange } from '../../../kit/plot/auto-fit-canvas.ts'
import { writeLabel } from '../../../kit/plot/labels/labels.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import {
  type CashFlowEvaluation,
  evaluateCashFlows,
  type Payback,
  type ProjectRates,
} from '../money/cash-flows.ts'
import { npvNumber } from '../money/irr.ts'
import { type DecimalNumber, mapWithPauses } from '../numbers/decimal.ts'
import {
  equalTo,
  formatAmount,
  formatPlain,
  formatRate,
  latexNumber,
  latexOperand,
} from '../numbers/format.ts'
import { type Chart, createChartView } from '../parts/chart.ts'
import { createCashFlowDiagram, paymentFlows, type Timeline } from '../parts/diagram.ts'
import type { Reader } from '../parts/reader.ts'
import { equation, remark, type Step, summary, tex } from '../parts/results.ts'
import { type Api, createWorksheet, type Outcome } from '../parts/worksheet.ts'
import { type CashFlowRow, createFlowList, type FlowLine, MOST_ROWS, readFlows } from './flow-list.ts'

/**
 * Amounts become text because the record holds what is typed in the fields; the count '1' makes
 * each amount a single period.
 */
const once = (...amounts: number[]): CashFlowRow[] => amounts.map((cf) => ({ cf: String(cf), n: '1' }))

/**
 * A record needs at least two rows, the first flow and one after it. Blank `fin` and `reinv` are
 * meaningful: `compute` then uses the discount rate for them.
 */
export const schema = saved.record({
  rows: saved
    .list({ cf: '0', n: '1' }, MOST_ROWS, once(-1000, 300, 400, 500, 200))
    .where((rows) => rows.length >= 2),
  rate: '10',
  fin: '',
  reinv: '',
})
type State = saved.StateOf<typeof schema>
type Figure = { chart: Chart; timeline: Timeline }

/**
 * The list and the sheet need each other. The list's callback names `sheet`, a const declared
 * after it, so it must not run before `createWorksheet` has returned.
 */
export function createView(api: Api, record: State) {
  const chart = createChartView('VPN en función de la tasa de descuento', ['r', 'VPN'], [0, 0.3, -1, 1])
  const diagram = createCashFlowDiagram('Diagrama de los flujos')
  /** One flow is no project yet. */
  const isProject = () => record.rows.some(({ cf }, at) => at && cf.trim())
  const list = createFlowList(api, record, () => {
    // Position 0 is falsy in `isProject`, so the first flow does not count, and blanks are trimmed
    // away. With rows '-1000' and '' the sheet is cleared instead of showing errors for a list
    // still being typed.
    if (isProject()) sheet.compute()
    else sheet.clear({})
  })
  const sheet = createWorksheet<State, Figure>(api, record, {
    schema,
    sync: list.sync,
    // The wrapper adds the list's lines, which the worksheet does not pass by itself. `compute`
    // also works without them, from the record alone.
    compute: (record, read, signal) => compute(record, read, signal, list.lines),
    draw(figure) {
      chart.show(figure?.chart)
      diagram.draw(figure?.timeline)
    },
  })
  const view = sheet.view({
    form: [
      list.el,
      h('p.row', {}, list.addButton, textButton('Evaluar (enter)', sheet.compute, { primary: true })),
      sheet.form(
        [
          { key: 'rate', label: 'Tasa de descuento (%)', type: 'number', said: false },
          {
            key: 'fin',
            label: 'TIRM: financiación (%)',
            type: 'number',
            placeholder: 'la de descuento',
            said: 'Financiación',
          },
          {
            key: 'reinv',
            label: 'TIRM: reinversión (%)',
            type: 'number',
            placeholder: 'la de descuento',
            said: 'Reinversión',
          },
        ],
        { computes: true },
      ),
    ],
    figure: [...chart.parts, diagram.el],
    menu: [
      sheet.examples('Flujos: ejemplos', EXAMPLES),
      { label: 'Flujos: quitar el último', run: list.removeLast },
    ],
  })
  // Enter after the first flow goes on to the next one.
  return {
    ...view,
    // While there is no project, running moves the focus to the first flow whose input is blank.
    // If none is blank, nothing happens.
    run: () => (isProject() ? view.run() : list.lines.find(({ cf }) => !cf.value.trim())?.cf.focus()),
  }
}

const example = (label: string, rows: CashFlowRow[], rate: string, reinv = '') =>
  [label, { rows, rate, reinv }] as const

/**
 * The pair with two rates can be checked by hand: with x = 1 + r, −1 + 5/x − 6/x² = 0 gives x = 2
 * and x = 3, so 100 % and 200 %. At the given 50 % the value is about −0.333, so the verdict is a
 * rejection although both roots are higher.
 */
export const EXAMPLES = [
  example('[−100, 30, 40, 50] (TIR ≈ 8.896 %)', once(-100, 30, 40, 50), '5'),
  example('Proyecto con 5 años iguales (CFj/Nj)', [...once(-120000), { cf: '39000', n: '5' }], '10'),
  example('Ejemplo de Excel para TIRM', once(-120000, 39000, 30000, 21000, 37000, 46000), '10', '12'),
  example('Dos TIR: [−1, 5, −6]', once(-1, 5, -6), '50'),
  example('Mina con costo de cierre: [−1600, 10000, −10000]', once(-1600, 10000, -10000), '10'),
]

/**
 * Each read is awaited before the next starts, so flows are dealt with before rates, and the
 * discount rate is known before it stands in for a blank financing or reinvestment rate.
 */
export async function compute(
  { rows }: State,
  read: Reader<'rate' | 'fin' | 'reinv'>,
  signal: AbortSignal,
  lines?: FlowLine[],
): Promise<Outcome<State, Figure>> {
  const flows = await readFlows(read, rows, lines)
  const rate = await read.rate('rate', 'la tasa de descuento')
  const financeRate = read.isEmpty('fin') ? rate : await read.rate('fin', 'la tasa de financiación')
  const reinvestRate = read.isEmpty('reinv') ? rate : await read.rate('reinv', 'la tasa de reinversión')
  return runInSlices(judge(flows, { rate, financeRate, reinvestRate }), signal)
}

/**
 * The `yield*` calls pass on the pauses of the evaluation and of the table rows, which lets
 * `runInSlices` break up a long list. A plain loop here would take away those pauses.
 */
function* judge(flows: DecimalNumber[], rates: ProjectRates): Generator<void, Outcome<State, Figure>> {
  const evaluation = yield* evaluateCashFlows(flows, rates)
  const { npv, irr, mirr, bc, payback, discountedPayback, presentValues } = evaluation
  const recovery = ({ period }: Payback) => (period ? `${formatPlain(period, 3)} periodos` : 'no se recupera')
  // Row t of the table takes entry t of each column, so these arrays must all run parallel to
  // `flows`, starting at t = 0.
  const columns = [flows, presentValues, payback.cumulative, discountedPayback.cumulative]
  const rows = yield* mapWithPauses(flows, (_, t) => [
    t,
    ...columns.map((column) => formatAmount(column[t]!)),
  ])
  // Figures that may not exist become a dash: no rates of return, or no modified rate or ratio.
  // The conditional remarks leave a falsy entry in the list when they do not apply.
  return {
    answer: [
      summary(`VPN al ${formatRate(rates.rate, 4)}`, formatAmount(npv), [
        ['TIR', irr.rates.map((rate) => formatRate(rate, 4)).join(' · ') || '—'],
        ['TIRM', mirr ? formatRate(mirr.value, 4) : '—'],
        ['B/C', bc ? formatPlain(bc.ratio, 4) : '—'],
        ['Recuperación', recovery(payback)],
        ['Recuperación descontada', recovery(discountedPayback)],
      ]),
      verdict(npv),
      irr.warning && remark('warn', irr.warning),
      !mirr && remark('warn', 'La TIRM necesita flujos negativos y positivos.'),
    ],
    steps: projectSteps(flows, rates, evaluation),
    table: [['t', 'Flujo', 'VP del flujo', 'Acumulado', 'Acum. descontado'], rows],
    figure: {
      chart: npvChart(flows, rates.rate.toNumber(), evaluation),
      timeline: { flows: paymentFlows(0, flows.length, (t) => flows[t]!), last: flows.length - 1 },
    },
  }
}

/**
 * The comparison uses the unrounded value, so an amount that is displayed as 0 can still get the
 * verdict for above or below zero.
 */
function verdict(npv: DecimalNumber) {
  if (npv.isZero()) return remark('ok', 'VPN = 0: rinde justo la tasa exigida.')
  if (npv.gt(0)) return remark('ok', 'VPN > 0: el proyecto rinde más que la tasa exigida (se acepta).')
  return remark('warn', 'VPN < 0: no alcanza la tasa exigida (se rechaza).')
}

function projectSteps(
  flows: DecimalNumber[],
  { rate, financeRate, reinvestRate }: ProjectRates,
  { npv, irr, mirr, bc }: CashFlowEvaluation,
): Step[] {
  const percent = (rate: DecimalNumber) => tex`${latexNumber(rate.times(100), 4)}\,\%`
  // Used right after a name such as TIR with no sign between, so the relation sign has to come
  // from `equalTo`.
  const percentTo = (rate: DecimalNumber) => tex`${equalTo(rate.times(100), 4)}\,\%`
  // Writes out at most four terms. The flow at t = 0 is not discounted and stands alone; from t =
  // 2 each term starts a new aligned line. The plus is fixed, and a negative flow keeps its own
  // sign in the numerator.
  const terms = flows.slice(0, 4).map((flow, t) => {
    if (!t) return latexNumber(flow, 2)
    return tex`${t > 1 ? tex`\\[4pt]&\quad` : ''}+\frac{${latexNumber(flow, 2)}}{(1+${latexOperand(rate)})^{${t}}}`
  })
  // The dots appear from the fifth flow on, so a project of exactly four flows is written in full.
  const sum = terms.join('') + (flows.length > 4 ? tex`+\cdots` : '')
  return [
    ['Valor presente neto:', equation('VPN', tex`\sum_{t=0}^{n}\frac{CF_t}{(1+r)^t}`, sum, equalTo(npv, 4))],
    [
      'La TIR es la tasa que anula el VPN (Newton con respaldo de bisección):',
      tex`&\sum_{t=0}^{n}\frac{CF_t}{(1+TIR)^t}=0`,
      ...(irr.rates.length ? [tex`&\Rightarrow\; TIR${irr.rates.map(percentTo).join(tex`,\; TIR`)}`] : []),
    ],
    `Regla de Descartes: los flujos cambian de signo ${counted(irr.signChanges, 'vez', 'veces')}, así que hay como máximo ${irr.signChanges} TIR.`,
    mirr && [
      'TIR modificada (negativos a la tasa de financiación, positivos reinvertidos):',
      equation(
        'TIRM',
        tex`\left(\frac{VF_{+}(${percent(reinvestRate)})}{|VP_{-}(${percent(financeRate)})|}\right)^{1/n}-1`,
        tex`\left(\frac{${latexNumber(mirr.fvPos, 2)}}{${latexNumber(mirr.pvNeg.abs(), 2)}}\right)^{1/${mirr.n}}-1`,
        percentTo(mirr.value),
      ),
    ],
    bc && [
      'Relación beneficio-costo:',
      equation(
        'B/C',
        tex`\frac{VP(\text{ingresos})}{VP(\text{egresos})}`,
        tex`\frac{${latexNumber(bc.pvBenefits, 2)}}{${latexNumber(bc.pvCosts, 2)}}${equalTo(bc.ratio, 4)}`,
      ),
    ],
    'Recuperación: periodo en que el acumulado deja de ser negativo, interpolando dentro del periodo.',
  ]
}

/**
 * The horizontal axis is in percent while the rates are fractions, hence the factors of 100
 * throughout.
 */
function npvChart(flows: DecimalNumber[], rate: number, { npv, irr }: CashFlowEvaluation): Chart {
  const amounts = flows.map((flow) => flow.toNumber())
  const curve = (percent: number) => npvNumber(percent / 100, amounts)
  const roots = irr.rates.map((root) => 100 * root.toNumber())
  // Leaves room to the right of the largest root and shows at least twice the discount rate. Roots
  // of 25 and 400 with a rate of 10 % give max(30, 20, 40, 565) = 565.
  const hi = Math.max(30, 200 * rate, ...roots.map((root) => root * 1.4 + 5))
  // Stays above −100 %, where 1 + r is zero and the discounting would divide by it. For the same
  // roots, min(−5, 10, 15, 390) gives −5.
  const lo = Math.max(-99, Math.min(-5, 100 * rate, ...roots.map((root) => root - 10)))
  // Zero and the project's own value are put in with the sampled curve, so that the axis and the
  // marked point count towards the vertical range.
  const [lowest, highest] = finiteRange([0, npv.toNumber(), ...robustRange(curve, lo, hi, 200)])
  // At negative rates a long project soars, and would flatten all that matters.
  const reach =
    3 *
    Math.max(
      amounts.reduce((size, amount) => size + Math.abs(amount), 0),
      Math.abs(npv.toNumber()),
    )
  // `reach` is at least three times the project's value, so cutting the range to it cannot push
  // the marked point out of the box.
  return {
    box: [lo, hi, Math.max(-reach, lowest), Math.min(reach, highest)],
    legend: [
      ['plot-1', 'VPN(r), r en %'],
      ['ink', 'TIR (VPN = 0)'],
      ['plot-2', 'tasa de descuento'],
    ],
    paint(ctx, vp, colors) {
      drawFunction(ctx, vp, curve, colors.series[0]!, 2.2, [-99, Math.max(1e6, hi)])
      // `roots` was mapped from `irr.rates` in order, so the index finds the unconverted decimal
      // for the label.
      for (const [index, root] of roots.entries()) {
        drawPoints(ctx, vp, [root], [0], colors.ink, 5.5, colors.bg)
        const at = [vp.toScreenX(root), vp.toScreenY(0)] as const
        writeLabel(ctx, { text: `TIR ${formatRate(irr.rates[index]!, 3)}`, at, gap: 8 })
      }
      // Painted last, so the discount rate's point lies over the curve and any root it meets.
      drawPoints(ctx, vp, [100 * rate], [npv.toNumber()], colors.series[1]!, 4.5, colors.bg)
    },
  }
}
