/*
 * Turns a sorted sample and its summary into the HTML of the descriptive tab. `summaryTable` lays
 * out the groups that `summaryRows` words, while `frequencyReport` counts the sample itself, by
 * single values or by classes. Ascending order is a precondition that nothing here checks:
 * quantiles and runs of equal values depend on it.
 */
import {
  type FrequencyRow,
  frequencyTable,
  groupedStats,
} from '../../../domain/statistics/descriptive/frequency-tables.ts'
import { sortedQuantile } from '../../../domain/statistics/descriptive/quartiles.ts'
import { type DescriptiveSummary, forEachRun } from '../../../domain/statistics/descriptive/summary.ts'
import type { Numbers } from '../../../domain/statistics/lists.ts'
import { nxKpis } from '../../../kit/frames/numeric/numeric-parts.ts'
import { writtenMath } from '../../../kit/frames/written-math.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { note, statsTable } from '../parts/report.ts'
import { firstValuesText, intervalText, num, percentText } from '../parts/texts.ts'
import type { StatsState } from '../state.ts'
import { classDigits, classesOf, classesText } from './sample.ts'

/** The two tables of the descriptive tab. Both take the data in ascending order. */

type Row = [label: string, value: number | string, hint?: string]

/** What most people want to know. */
export const headline = ({ mean, median, sdPopulation, sdSample, n }: DescriptiveSummary): HTMLElement =>
  nxKpis([
    ['Media x̄', num(mean, 6)],
    ['Mediana', num(median, 6)],
    ['Desv. σ', num(sdPopulation, 5), 'De todos los datos (divisor n)'],
    ['Desv. s', num(sdSample, 5), 'De una muestra (divisor n − 1)'],
    ['n', n],
  ])

/**
 * Each group becomes a `tbody` under its own heading. Numbers are rounded to 8 digits here, while
 * strings come already worded from `summaryRows`, which is how a row gets another precision or a
 * text in place of a missing value.
 */
export function summaryTable(sorted: Numbers, summary: DescriptiveSummary): HTMLElement {
  const groups = Object.entries(summaryRows(sorted, summary)).map(([name, rows]) =>
    h(
      'tbody',
      {},
      h('tr', {}, h('th', { colspan: 3, scope: 'rowgroup' }, name)),
      rows.map(([label, value, hint]) =>
        h(
          'tr',
          {},
          h('th', { scope: 'row' }, label),
          h('td', {}, writtenMath(typeof value === 'number' ? num(value, 8) : value)),
          h('td.note', {}, hint),
        ),
      ),
    ),
  )
  return h('.table-scroll', {}, h('table.sta-table.sta-describe', {}, groups))
}

export function frequencyReport(sorted: Numbers, state: StatsState): HTMLElement[] {
  const { grouped } = state.desc
  // Inside this function's parameters `h` is the row's share of the data, not the element builder.
  const counts = ({ f, F, h, H }: FrequencyRow) => [String(f), String(F), num(h, 4), num(H, 4)]
  const heads = ['xᵢ', 'fᵢ', 'Fᵢ', 'hᵢ', 'Hᵢ']
  let distinct = 0
  // Called once for each run of equal values, so 1, 1, 2, 5 gives 3. Unsorted data would split a
  // value into several runs and count it again.
  forEachRun(sorted, () => distinct++)
  // On automatic, 12 different values still get a row each, and 13 are grouped into classes.
  if (grouped === 'no' || (grouped === 'auto' && distinct <= 12)) {
    const { rows } = frequencyTable(sorted)
    return [
      statsTable([...heads, '%'], rows, (row) => [num(row.value, 8), ...counts(row), num(row.h * 100, 4)]),
    ]
  }

  const classes = classesOf(sorted, state)
  // Bounds, marks and the grouped averages share these digits, so that neighbouring classes never
  // look alike for mere rounding and the averages can be compared with them.
  const digits = classDigits(classes)
  const place = (x: number) => num(x, digits)
  const { mean, median, mode, sd } = groupedStats(classes)
  // Turns the divisor n − 1 into n: with n = 10 and s = 2, σ = 2 · √0.9 ≈ 1.897.
  const sigma = sd * Math.sqrt((classes.n - 1) / classes.n)
  // The intervals are half-open, so a value on a shared bound belongs to the upper class. Only the
  // last one, at index k − 1, is closed, which keeps the maximum in.
  return [
    note(classesText(classes)),
    statsTable(['Intervalo', ...heads], classes.rows, (row, i) => [
      `[${place(row.lower)}, ${place(row.upper)}${i === classes.k - 1 ? ']' : ')'}`,
      place(row.value),
      ...counts(row),
    ]),
    note(
      `Datos agrupados: media ≈ ${place(mean)}, mediana ≈ ${place(median)}, moda ≈ ${place(mode)}, σ ≈ ${num(sigma)}, s ≈ ${num(sd)}.`,
    ),
  ]
}

/**
 * The order of the keys is that of the groups on screen. A mean that is null and an empty list of
 * modes are worded instead of left blank. P₁₀ and P₉₀ are computed here from the sorted data,
 * without the chosen quartile method, hence their own hint.
 */
function summaryRows(sorted: Numbers, s: DescriptiveSummary): Record<string, Row[]> {
  const both = (one: number, other: number, digits = 6) => `${num(one, digits)} · ${num(other, digits)}`
  const G1 = s.skewnessSample
  // Exactly 0.5 or −0.5 still counts as nearly symmetric. NaN fails both comparisons and would
  // land there too, so the row below drops the hint when G₁ is NaN.
  const lean = G1 > 0.5 ? 'cola a la derecha' : G1 < -0.5 ? 'cola a la izquierda' : 'casi simétrica'
  return {
    Centralización: [
      ['n', s.n],
      ['Σx', s.sum],
      ['Σx²', s.sumSq],
      ['Media x̄', s.mean],
      ['Mediana', s.median],
      s.modes.length ? ['Moda', firstValuesText(s.modes), `f = ${s.frequency}`] : ['Moda', 'no hay (amodal)'],
      ['Media geométrica', s.geometricMean ?? '— (datos ≤ 0)'],
      ['Media armónica', s.harmonicMean ?? '— (datos ≤ 0)'],
      ['Media cuadrática', s.quadraticMean],
    ],
    Posición: [
      ['Mínimo', s.min],
      ['Q₁', s.q1],
      ['Q₃', s.q3],
      ['Máximo', s.max],
      ['P₁₀ · P₉₀', both(sortedQuantile(sorted, 0.1), sortedQuantile(sorted, 0.9), 8), 'tipo 7'],
    ],
    Dispersión: [
      ['Rango', s.range],
      ['Rango intercuartílico', s.iqr],
      ['Desviación media', s.meanAbsDev, 'Σ|x − x̄|/n'],
      ['Varianza s²', s.varianceSample, 'muestral (n − 1)'],
      ['Desviación s', s.sdSample, 'Sx en la TI'],
      ['Varianza σ²', s.variancePopulation, 'poblacional (n)'],
      ['Desviación σ', s.sdPopulation, 'σx en la TI'],
      ['Coef. de variación', percentText(s.cv, 5), 's/|x̄|'],
      ['Error típico de x̄', s.sem, 's/√n'],
    ],
    Forma: [
      ['Asimetría g₁ · G₁', both(s.skewnessPopulation, G1), Number.isNaN(G1) ? '' : lean],
      ['Curtosis g₂ · G₂', both(s.kurtosisPopulation, s.kurtosisSample), 'exceso (normal = 0)'],
    ],
    'Atípicos (1,5·RIC)': [
      ['Vallas', intervalText(s.fences, 8)],
      ['Atípicos', firstValuesText(s.outliers) || 'ninguno'],
    ],
  }
}
