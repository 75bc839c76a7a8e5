/*
 * Builds the loan tab: its two forms, a chart, the table of payments, the balance with refinancing
 * and a CSV export, all fed by one computation. The worksheet runs `compute`, which adds the
 * chart's bars to the figure, and then hands that figure to `draw`. `draw` fills the views and
 * keeps the figure in `shown`, from which the export reads.
 */
import { runInSlices } from '../../../engines/slices.ts'
import { downloadText } from '../../../kit/download.ts'
import { heading, textButton } from '../../../kit/frames/controls.ts'
import { saidAs } from '../../../kit/frames/given.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { amortizationCsv } from '../money/amortization-csv.ts'
import { type Chart, createChartView } from '../parts/chart.ts'
import { type Api, computeRow, createWorksheet, drawPieces, saidRate } from '../parts/worksheet.ts'
import { BALANCE_FIELDS, compute, EXAMPLES, LOAN_FIELDS, rateKindOf, type State, schema } from './loan.ts'
import { amortizationBars, createScheduleTable } from './schedule-views.ts'

export { schema }

type Figure = NonNullable<Awaited<ReturnType<typeof compute>>['figure']> & { bars: Chart }

export function createView(api: Api, record: State) {
  const chart = createChartView('Interés y abono a capital por periodo', ['k', ''], [0, 10, 0, 1])
  const table = createScheduleTable()
  const balance = h('.fi-out', { 'aria-live': 'polite' })
  let shown: Figure | undefined
  const sheet = createWorksheet<State, Figure>(api, record, {
    schema,
    async compute(record, read, signal) {
      // Cleared before anything is awaited: while a new computation runs, the export finds nothing
      // rather than the table of the former record.
      shown = undefined
      const { figure, ...outcome } = await compute(record, read, signal)
      const bars = await runInSlices(amortizationBars(figure.schedule), signal)
      return { ...outcome, figure: { ...figure, bars } }
    },
    // After a failure there is no figure: `shown` stays undefined, and chart, table and balance
    // are all updated without one.
    draw(figure) {
      shown = figure
      chart.show(figure?.bars)
      table.set(figure)
      balance.replaceChildren(...drawPieces(api.ctx, figure?.balance))
    },
  })

  async function exportCsv() {
    if (!shown) return api.ctx.toast('Calcula primero la tabla.', 'error')
    const { schedule, decimals, system } = shown
    downloadText(await runInSlices(amortizationCsv(schedule, decimals)), `amortizacion-${system}.csv`)
    api.ctx.toast('Tabla exportada como CSV.', 'ok')
  }
  const exportButton = textButton('Exportar CSV', exportCsv, {
    title: 'Descargar la tabla como CSV (separador ;)',
  })

  // Both forms write to the same record and share one computation. `computes` makes text fields
  // compute on a change too, which by default only lists do.
  const view = sheet.view({
    form: [
      sheet.form(LOAN_FIELDS, { computes: true }),
      computeRow(sheet.compute, 'Calcular (enter)', exportButton),
    ],
    figure: [
      ...chart.parts,
      heading('Tabla de amortización'),
      table.el,
      h(
        '.fi-out.own-answer',
        {},
        heading('Saldo insoluto y refinanciación'),
        sheet.form(BALANCE_FIELDS, { computes: true }),
        balance,
      ),
    ],
    menu: [
      { label: 'Amortización: exportar CSV', run: exportCsv },
      sheet.examples('Amortización: ejemplos', EXAMPLES),
    ],
  })
  // The kind is looked up whenever the rate is said, so it follows the record.
  saidRate(sheet.inputs.rate, () => rateKindOf(record))
  // One of them alone asks nothing.
  for (const key of ['reRate', 'reN', 'reCost'] as const)
    saidAs(sheet.inputs[key], { value: () => (record.reRate.trim() && record.reN.trim() ? undefined : '') })
  return view
}
