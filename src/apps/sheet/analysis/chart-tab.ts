/*
 * Plots columns of the sheet against one of them, fits a curve to the first series and can send
 * both to the 2D graphs. Render reads the numeric columns and builds the controls, showChecks
 * builds the tick boxes, and compute makes the series, fit, remarks and table before it fits the
 * plane. They share variables that the plane reads through callbacks when it draws, so these must
 * be set first. Choices are recorded in the editor before anything is computed from them.
 */
import { optionsOf } from '../../../kit/frames/controls.ts'
import { saidAs, unsaid } from '../../../kit/frames/given.ts'
import {
  formAndFigure,
  type TgApi,
  type TgTab,
  tgButton,
  tgCheckbox,
  tgFill,
  tgNote,
  tgRow,
  tgSegmented,
  tgSelect,
  tgTable,
} from '../../../kit/frames/tool-frame.ts'
import { createToolPlane } from '../../../kit/plot/tool-plane.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { type Analysis, FIT_MODELS } from '../book/analysis.ts'
import {
  type Column,
  chartedColumns,
  columnAt,
  columnPoints,
  columnsOfWords,
  type DataPoint,
  numericColumns,
} from '../book/columns.ts'
import type { BookEditor } from '../book/editor.ts'
import type { SheetAppState } from '../state.ts'
import { formatCellValue, formatWithUncertainty, shortestText } from '../values/format.ts'
import type { LineFit } from '../values/line-fit.ts'
import { chartBounds, drawChart, type Series } from './chart-plot.ts'
import { columnNotes, columnSelect, mixedNotes, noNumbersNote, sizedColumn } from './column-parts.ts'
import { type Fit, fitEquationText, fitPoints, fourDigits, qualityText } from './fit.ts'

const MAX_SERIES = 4
const TRACES = optionsOf({ points: 'Puntos', lines: 'Líneas', both: 'Ambos' })
const CHOOSE_Y = 'Elige al menos una columna para el eje y.'
const WRITE_Y = 'Escribe en la pestaña Hoja al menos una columna para el eje y.'
const NO_PAIRS = 'Ninguna fila tiene números en las dos columnas.'
/**
 * fitPoints answers 'ninguno' with null, which leaves the chart without a curve.
 */
const MODELS = [['ninguno', 'Sin ajuste'], ...FIT_MODELS] as const

/** Columns plotted against one column, with their error bars and a curve fitted to the first. */
export function createSheetChartTab(
  { ctx, state, persist }: TgApi<SheetAppState>,
  editor: BookEditor,
): TgTab {
  // The state's own object, not a copy: the style control writes to it, persist follows, and each
  // drawing reads it.
  const { chart } = state
  let columns: Column[] = []
  /** What is drawn: the columns that were chosen of the sheet, or others as long as those hold no numbers. */
  let x = 0
  let ys: number[] = []
  let series: Series[] = []
  let fit: Fit | null = null

  const plane = createToolPlane({
    label: 'Gráfica de los datos de la hoja',
    style: chart.plane,
    onStyle: persist,
    equal: false,
    pageScroll: true,
    bounds: () => chartBounds(series),
    draw: (canvas, vp, colors) => drawChart(canvas, vp, colors, chart, series, fit),
  })
  plane.el.classList.add('tg-tall')
  /** Why nothing is drawn, where one looks for it. */
  const reason = h('p.sh-why', { role: 'status' })
  plane.el.append(reason)
  /** What falsifies the picture is said before it. */
  const remarks = h('.sh-remarks')
  const controls = h('div')
  const checks = saidAs(h('.sh-ychecks'), {
    name: 'Eje y',
    // Names the series that are drawn, not the boxes that are ticked: a ticked column without
    // points is left out.
    value: () => series.map(({ column }) => sizedColumn(column)).join('; '),
  })
  const results = h('.tg-out')

  // The change is recorded first because the follow-up reads editor.analysis. A new x needs
  // showChecks, since the boxes leave out the x column; other changes need only compute.
  function choose(change: Partial<Analysis>, then: () => void = compute) {
    editor.analyse(change)
    then()
  }

  function render() {
    columns = numericColumns(editor.sheet.values)
    // A text column is looked for only beside a single numeric one. If there is one, a note takes
    // the place of the controls and the figure is hidden.
    const [names] = columns.length === 1 ? columnsOfWords(editor.sheet.values) : []
    plane.el.hidden = results.hidden = remarks.hidden = !columns.length || names !== undefined
    if (!columns.length) return tgFill(controls, noNumbersNote())
    if (names) return tgFill(controls, namesNote(names))
    const { analysis } = editor
    x = chartedColumns(columns, analysis).x.index
    const choices = tgRow(
      columnSelect('Eje x', columns, x, (index) => {
        x = index
        choose({ chartX: [x], chartYs: ys }, showChecks)
      }),
      unsaid(
        tgSegmented('Trazo', TRACES, chart.style, (style) => {
          // The style alters neither points nor fit, so a redraw is enough and the window stays as
          // it is.
          chart.style = style
          persist()
          plane.redraw()
        }),
      ),
      // The fit begins with its name.
      unsaid(tgSelect('Ajuste (1.ª serie)', MODELS, analysis.chartFit, (chartFit) => choose({ chartFit }))),
    )
    tgFill(controls, choices, checks)
    showChecks()
  }

  function showChecks() {
    ys = chartedColumns(columns, editor.analysis).ys
    const check = ({ index, label }: Column) =>
      tgCheckbox(label, ys.includes(index), (ticked) => {
        // A column ticked again goes to the end, and the order decides which series is fitted:
        // from [1, 2], unticking 1 and ticking it again gives [2, 1], and the fit moves to column
        // 2.
        ys = [...ys.filter((y) => y !== index), ...(ticked ? [index] : [])]
        choose({ chartX: [x], chartYs: ys })
      })
    // With one column there is nothing to put against x, so no boxes are shown.
    tgFill(
      checks,
      columns.length > 1 && ['Eje y: ', ...columns.filter(({ index }) => index !== x).map(check)],
    )
    compute()
  }

  function compute() {
    const xs = columnAt(columns, x)
    if (!xs) return
    // The x column and indexes without a column are dropped before the cut, so they use up none of
    // the four places.
    const chosen = ys.flatMap((y) => (y !== x && columnAt(columns, y)) || []).slice(0, MAX_SERIES)
    // Columns without points drop out here, so the fit below goes to the first series that has
    // some, which need not be the first column chosen.
    series = chosen
      .map((column) => ({ column, points: columnPoints(xs, column) }))
      .filter(({ points }) => points.length)
    const found = fitPoints(series[0]?.points ?? [], editor.analysis.chartFit)
    // Only a fit has a function to draw. An error leaves the chart without a curve and is told
    // among the results.
    fit = found && 'f' in found ? found : null
    // Holds the chosen columns, also those that gave no points, so that the remarks can explain
    // why one is not in the picture.
    const drawn = [xs, ...chosen]
    const mixed = mixedNotes(drawn)
    tgFill(remarks, [...mixed, ...columnNotes(editor.sheet, drawn)])
    // In order: only one numeric column, columns chosen but no row in common, nothing chosen. A
    // note on mixed units comes before all three, as the likelier cause.
    const missing = columns.length < 2 ? WRITE_Y : chosen.length ? NO_PAIRS : CHOOSE_Y
    reason.textContent = series.length ? '' : (mixed[0]?.textContent ?? missing)
    if (!series.length) {
      tgFill(results)
    } else {
      tgFill(
        results,
        h('.sh-series', {}, seriesTable(xs, series)),
        found && 'error' in found && tgNote(`Ajuste: ${found.error}`),
        fit && fitReport(fit, series[0]!),
        tgButton(fit ? 'Enviar datos y ajuste a Gráficas 2D' : 'Enviar los datos a Gráficas 2D', send),
      )
    }
    // Comes last because the plane takes its bounds from the new series.
    plane.fit()
  }

  function send() {
    for (const { points } of series) {
      // One bar is enough to send four numbers for every point of that series, so that its points
      // all have the same length.
      const hasBars = points.some(([, , ux, uy]) => ux > 0 || uy > 0)
      ctx.bus.emit('expr:plot', { expr: `datos(${pointsText(points, hasBars ? 4 : 2)})`, fit: true })
    }
    // A fit with lin is a straight line, even where another model was chosen and could not take
    // the points, so the name sent is that of the curve drawn.
    if (fit)
      ctx.bus.emit('expr:plot', {
        expr: `ajuste(${pointsText(series[0]!.points, 2)}, ${fit.lin ? 'lineal' : editor.analysis.chartFit})`,
      })
    ctx.bus.emit('app:open', { id: 'graph2d' })
  }

  const crumb = 'Hoja de cálculo › gráfica · columnas por su letra (A, B, …) y su encabezado de la fila 1'
  return {
    el: formAndFigure({
      form: [h('p.tg-crumb', {}, crumb), remarks, controls],
      figure: plane.el,
      details: results,
    }),
    answer: plane.el,
    render,
    compute,
    refreshColors: plane.refreshColors,
    handleKey: plane.handleKey,
    destroy: plane.destroy,
  }
}

/** Of a table of names and amounts. */
const namesNote = (names: string) =>
  h(
    '.empty',
    {},
    h('p', {}, `La columna ${names} tiene textos, y aquí se dibujan números frente a números.`),
    h('p', {}, 'Escribe en la Hoja otra columna con números, como 1, 2, 3…'),
  )

/**
 * The point [1, 2, 0, 0.1] becomes "(1, 2)" with two numbers and "(1, 2, 0, 0.1)" with four.
 */
function pointsText(points: readonly DataPoint[], numbers: 2 | 4): string {
  const texts = points.map((point) => point.slice(0, numbers).map((x) => shortestText(x, 10)))
  return texts.map((text) => `(${text.join(', ')})`).join(', ')
}

function seriesTable(xs: Column, series: readonly Series[]) {
  return tgTable(
    ['Serie', 'Puntos', 'Unidades', ''],
    series.map(({ column, points }) => [
      column.label,
      points.length,
      column.unit || xs.unit ? `${column.unit || '—'} frente a ${xs.unit || '—'}` : '',
      points.some(([, , , uy]) => uy > 0) ? 'con barras de error' : '',
    ]),
  )
}

function fitReport(fit: Fit, { column, points }: Series) {
  return [
    fit.instead && tgNote(fit.instead),
    h('p.tg-big', {}, `${fit.name}: y = ${fitEquationText(fit)}`),
    tgNote(`${qualityText(fit, points.length)} (${column.label})`),
    ...(fit.lin ? lineReport(fit.lin) : []),
  ]
}

/**
 * Two points fix a line exactly and leave n − 2 = 0 degrees of freedom, so the uncertainties are
 * given only from three points on.
 */
function lineReport({ m, b, r, um, ub, n }: LineFit) {
  return [
    tgTable(
      ['Parámetro', 'Valor ± u'],
      [
        [
          'pendiente m',
          n > 2 ? formatWithUncertainty(m, um) : `${fourDigits(m)} (hacen falta 3 puntos para u)`,
        ],
        ['intercepto b', n > 2 ? formatWithUncertainty(b, ub) : fourDigits(b)],
        ['correlación r', formatCellValue(r, { sig: 6 })],
      ],
    ),
    tgNote(
      'u(m) = s_y/√Sxx y u(b) = s_y·√(Σx²/(n·Sxx)), con s_y = √(Σ residuos²/(n−2)): las de la guía de laboratorio. La pestaña Estadística da el resultado al 95 %.',
    ),
  ]
}
