/*
 * Shows one column as repeated readings, and another fitted against a third, each in a section of
 * its own. Render reads the numeric columns, settles which ones to show and builds both sections;
 * later choices go through choose, which records them in the editor and calls show to renew titles
 * and reports only. The record of shown columns is shared by the selectors and show, and must be
 * updated before choose is called.
 */
import { resultTable } from '../../../kit/frames/table.ts'
import {
  type TgTab,
  tgFill,
  tgNote,
  tgRow,
  tgSection,
  tgSelect,
  tgTable,
} from '../../../kit/frames/tool-frame.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { type Analysis, FIT_MODELS } from '../book/analysis.ts'
import {
  type Column,
  chartedColumns,
  columnAt,
  columnBeside,
  columnPoints,
  type DataPoint,
  numericColumns,
} from '../book/columns.ts'
import type { BookEditor } from '../book/editor.ts'
import type { ComputedSheet } from '../book/exchange.ts'
import { studentFactor } from '../functions/laboratory.ts'
import { formatCellValue, formatWithUncertainty } from '../values/format.ts'
import type { LineFit } from '../values/line-fit.ts'
import { columnNotes, columnSelect, mixedNotes, noNumbersNote } from './column-parts.ts'
import { columnSummary } from './column-summary.ts'
import { type Fit, fitEquationText, fitPoints, fourDigits, qualityText } from './fit.ts'

/** One column as repeated readings, and one fitted against another. */
export function createSheetStatsTab(editor: BookEditor): TgTab {
  const el = h('.tg-view.sh-statistics')
  const crumb = h('p.tg-crumb', {}, 'Hoja de cálculo › estadística y ajuste')

  function render() {
    const columns = numericColumns(editor.sheet.values)
    // With a single numeric column second is that same column, so the lines below have something
    // to show.
    const [first, second = first] = columns
    if (!first || !second) return tgFill(el, crumb, noNumbersNote())
    // Where none was chosen here, those of the chart.
    const { analysis } = editor
    const { x, ys } = chartedColumns(columns, analysis)
    // The first that exists is taken: the column chosen here, the chart's first y, the second
    // numeric column.
    const column = columnAt(columns, analysis.column[0]) ?? columnAt(columns, ys[0]) ?? second
    const fitX = columnAt(columns, analysis.fitX[0]) ?? x
    const shown = {
      column,
      fitX,
      fitY: columnAt(columns, analysis.fitY[0]) ?? columnBeside(columns, fitX.index, ys) ?? first,
    }
    const select = (label: string, key: keyof typeof shown) =>
      columnSelect(label, columns, shown[key].index, (index) => {
        // The index comes from a list made of these same columns, so one is found. It is stored
        // before choose, because show reads it from here.
        shown[key] = columnAt(columns, index)!
        // Both axes are recorded even if one changed. Otherwise the other would stay a default,
        // and could become a different column when the chart's choice changes.
        const { fitX, fitY } = shown
        choose(key === 'column' ? { column: [index] } : { fitX: [fitX.index], fitY: [fitY.index] })
      })

    // A choice changes what the sections say, and leaves their lists the focus.
    const summary = liveSection(select('Columna', 'column'))
    const fit = liveSection(
      select('x', 'fitX'),
      select('y', 'fitY'),
      tgSelect('Modelo', FIT_MODELS, analysis.fit, (fit) => choose({ fit })),
    )
    // The model is not kept in shown: show reads it from editor.analysis, so the change must be
    // recorded first.
    function choose(change: Partial<Analysis>) {
      editor.analyse(change)
      show()
    }
    function show() {
      const { column, fitX: xs, fitY: ys } = shown
      summary.show(`Una columna: ${column.label}`, summaryReport(column, editor.sheet))
      fit.show(`Ajuste: ${ys.label} frente a ${xs.label}`, [
        ...columnNotes(editor.sheet, [xs, ys]),
        ...fitReport(xs, ys, editor.analysis.fit),
      ])
    }
    tgFill(el, crumb, summary.el, fit.el)
    show()
  }

  return { el, render, compute: render }
}

/**
 * The controls are placed once and stay in the page, while show replaces the title and the report
 * beneath them. It needs the section to contain a summary element.
 */
function liveSection(...controls: HTMLElement[]) {
  const report = h('.tg-out')
  const el = tgSection('', tgRow(controls), report)
  function show(title: string, content: HTMLElement[]) {
    el.querySelector('summary')!.textContent = title
    tgFill(report, content)
  }
  return { el, show }
}

function summaryReport(column: Column, sheet: ComputedSheet): HTMLElement[] {
  if (column.isMixed) return mixedNotes([column])
  // Sums up the readings whose rows are not in `left`; without an argument, all of them.
  const summaryWithout = (left?: ReadonlyMap<number, string>) =>
    columnSummary([...column.readings].flatMap(([row, { value }]) => (left?.has(row) ? [] : value)))
  const unit = column.unit && ` ${column.unit}`
  // A single reading has no spread to make an interval from, so it is given as a value without
  // uncertainty.
  const headline = ({ n, mean, U }: ReturnType<typeof columnSummary>) =>
    n > 1
      ? `media = ${formatWithUncertainty(mean, U)}${unit}  (95 %, n = ${n})`
      : `valor = ${formatCellValue(mean)}${unit} (una sola medida)`
  const summary = summaryWithout()
  const { n, sum, mean, median, s, u, t, U, min, max } = summary
  // A mean of 20 with U = 0.5 gives 2.5 %. A mean of 0 gives no finite number, and the table shows
  // a dash.
  const relative = (100 * U) / Math.abs(mean)
  // The summary without totals is made only if some readings remain, since columnSummary needs at
  // least one.
  return [
    ...columnNotes(sheet, [column], (totals) =>
      n > totals.size ? `Sin ${totals.size > 1 ? 'ellos' : 'él'}: ${headline(summaryWithout(totals))}` : '',
    ),
    h('p.tg-big', {}, headline(summary)),
    tgTable(
      ['Magnitud', 'Valor', 'Cómo se calcula'],
      [
        ['n', n, 'CONTAR'],
        ['suma', fourDigits(sum), 'SUMA'],
        ['media x̄', fourDigits(mean), 'PROMEDIO'],
        ['mediana', fourDigits(median), 'MEDIANA'],
        ['desviación s', fourDigits(s), 'DESVEST (n − 1)'],
        ['u = s/√n (tipo A)', fourDigits(u), 'INCERT.A'],
        [`t de Student (ν = ${n - 1}, 95 %)`, fourDigits(t), 'T.STUDENT95'],
        ['U = t·u', fourDigits(U), 'incertidumbre expandida'],
        ['incertidumbre relativa', Number.isFinite(relative) ? `${fourDigits(relative)} %` : '—', 'U/|x̄|'],
        ['mínimo · máximo', `${formatCellValue(min)} · ${formatCellValue(max)}`, 'MIN · MAX'],
      ],
    ),
    tgNote(
      'Con pocas medidas el factor t es mucho mayor que 2 (con n = 3 es 4.30): por eso se usa la t de Student y no 1.96.',
    ),
  ]
}

/**
 * Columns of mixed units are not fitted at all, and a fit that fails ends in a note. The residuals
 * are listed for any model, the table of slope and intercept only for a line.
 */
function fitReport(xs: Column, ys: Column, model: Analysis['fit']): HTMLElement[] {
  if (xs.isMixed || ys.isMixed) return mixedNotes([xs, ys])
  const points = columnPoints(xs, ys)
  const fit = fitPoints(points, model)
  if (!fit) return [tgNote('Hacen falta al menos 2 filas con números en las dos columnas.')]
  if ('error' in fit) return [tgNote(fit.error)]
  return [
    ...(fit.instead ? [tgNote(fit.instead)] : []),
    h('p.tg-big', {}, `y = ${fitEquationText(fit)}`),
    tgNote(qualityText(fit, points.length)),
    ...(fit.lin ? [lineTable(fit.lin)] : []),
    residualTable(points, fit),
  ]
}

function lineTable({ m, b, r, um, ub, n }: LineFit) {
  // The last cell widens u by Student's factor for n − 2 degrees of freedom, as the line takes two
  // parameters from the points: with n = 5 there are 3 and the factor is about 3.18. With two
  // points none are left, hence the dash.
  const row = (name: string, value: number, u: number) => [
    name,
    fourDigits(value),
    fourDigits(u),
    n > 2 ? formatWithUncertainty(value, studentFactor(n - 2) * u) : '—',
  ]
  return tgTable(
    ['Parámetro', 'Valor', 'u (68 %)', 'Resultado (95 %)'],
    [
      row('pendiente m', m, um),
      row('intercepto b', b, ub),
      ['correlación r', formatCellValue(r, { sig: 6 }), '', ''],
    ],
  )
}

function residualTable(points: readonly DataPoint[], { f }: Fit) {
  // The largest |y| sets the scale by which rounding noise is told from a residual.
  const height = points.reduce((most, [, y]) => Math.max(most, Math.abs(y)), 0)
  // With a largest |y| of 50 the limit is 5e-13, so a residual of 7e-15 left by floating-point
  // arithmetic is shown as 0.
  const withoutNoise = (y: number) => fourDigits(Math.abs(y) < 1e-14 * height ? 0 : y)
  const at = (i: number) => {
    const [x, y] = points[i]!
    return [formatCellValue(x), formatCellValue(y), withoutNoise(f(x)), withoutNoise(y - f(x))]
  }
  const headers = ['x', 'y medido', 'y del ajuste', 'residuo']
  return resultTable(
    ['table-scroll is-tall', 'tg-table'],
    headers,
    { length: points.length, at },
    { most: 60 },
  )
}
