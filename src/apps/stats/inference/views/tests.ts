/*
 * Shows the result of a hypothesis test: summary, distribution, the tables that the test happens
 * to have, and the figures behind the calculation. testView sets the order and asks for each
 * optional part only if its data is present. The chart, row table and decision block are exported
 * because other views use them too. Decision, p value and critical region arrive computed; here
 * they are only put into words.
 */
import type {
  GroupSummary,
  TukeyComparisons,
} from '../../../../domain/statistics/inference/analysis-of-variance.ts'
import type { ContingencyTable, GoodnessTable } from '../../../../domain/statistics/inference/chi-square.ts'
import type { ResultRow, TestResult } from '../../../../domain/statistics/inference/test-result.ts'
import type { NormalQq } from '../../../../domain/statistics/nonparametric/normality.ts'
import { type Child, heading } from '../../../../kit/frames/controls.ts'
import { nxKpis } from '../../../../kit/frames/numeric/numeric-parts.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { anovaTable, formula, note, resultSummary, statsTable, type Typesetter } from '../../parts/report.ts'
import {
  intervalText,
  num,
  percentText,
  pValueText,
  pWithStars,
  statSymbolText,
  valueText,
} from '../../parts/texts.ts'
import { drawTestDistribution } from '../../plot/distribution.ts'
import { drawQQ, drawTukeyIntervals } from '../../plot/inference.ts'
import type { DetailedTest } from '../procedures/procedure.ts'
import { chart } from './chart.ts'

/**
 * Parts may be a single element, an array or a falsy value. flat opens the arrays by one level, so
 * a part must not nest them deeper. The falsy ones stay in the list.
 */
export function testView(test: DetailedTest, ctx: Typesetter): Child[] {
  const { anova, groups, tukey, table, qq } = test
  const picture = drawTestDistribution(test)
  return [
    testSummary(test, ctx),
    picture && chart('Distribución del estadístico bajo H₀ con la región crítica sombreada', picture),
    anova && [heading('Tabla ANOVA'), anovaTable(anova)],
    groups && groupsTable(groups),
    tukey && tukey.pairs.length > 0 && tukeyTable(tukey),
    table && ('rowTotals' in table ? contingencyTables(table) : goodnessTable(table)),
    qq && [
      heading('Gráfico Q-Q normal'),
      qqChart(qq),
      note('Si los datos son normales, los puntos se alinean con la recta (trazada por los cuartiles).'),
    ],
    rowsTable(test.rows),
  ].flat()
}

export const qqChart = (qq: NormalQq) => chart('Gráfico cuantil-cuantil', drawQQ(qq))

export const rowsTable = (rows: readonly ResultRow[]) => [
  heading('Datos del cálculo'),
  statsTable(['', 'Valor'], rows, ([label, value]) => [label, valueText(value)]),
]

/**
 * data-ok is 'true' when H₀ is not rejected, so it speaks of the hypothesis and not of success.
 */
export function decisionBlock(reject: boolean, verdict: string, rest: string): HTMLElement {
  return h('p.verdict', { role: 'status', 'data-ok': String(!reject) }, h('b', {}, verdict), rest)
}

function criticalRegionText({ region, statSym, dist, rows }: TestResult): string {
  if (!region) {
    // With no region the p value decides. It is called exact if the test has its own distribution
    // or a row holds the very word 'exacto', so changing that word in the rows changes this text.
    const isExact = dist || rows.some(([, value]) => value === 'exacto')
    return `sin región crítica tabulada (se decide con el valor p${isExact ? ' exacto' : ''})`
  }
  // An infinite bound can never be passed, so that side yields nothing.
  const side = (sign: string, bound: number) =>
    Number.isFinite(bound) ? [`${statSymbolText(statSym)} ${sign} ${num(bound, 5)}`] : []
  // An 'outside' region has two sides, strict unless marked inclusive; other types use only a and
  // include it. Bounds −2 and 2 give two parts joined by 'o'; if a is −∞ only the upper part
  // remains. With neither side left the region is empty, and the text says that H₀ cannot be
  // rejected.
  const sides =
    region.type === 'outside'
      ? [...side(region.inclusive ? '≤' : '<', region.a), ...side(region.inclusive ? '≥' : '>', region.b)]
      : side(region.type === 'le' ? '≤' : '≥', region.a)
  return sides.join('  o  ') || 'vacía (con tan pocos datos no se puede rechazar H₀)'
}

const TAILS = { two: 'bilateral', less: 'unilateral izquierda', greater: 'unilateral derecha' }

/**
 * A test with a fixed tail does not name it, as the user had no choice there. A dash stands in
 * when there are no critical values, and the interval is shown only if the test has one.
 */
function testSummary(test: TestResult, ctx: Typesetter): HTMLElement {
  const { ci } = test
  return resultSummary(
    test,
    [`α = ${num(test.alpha, 4)}`, !test.fixedTail && TAILS[test.tail]],
    formula(ctx, breakableWords(`H_0 : ${test.h0} \\\\ H_1 : ${test.h1}`)),
    nxKpis([
      ['Estadístico', `${statSymbolText(test.statSym)} = ${num(test.stat)}`],
      ['Valor p', pWithStars(test.p), 'Probabilidad, si H₀ es cierta, de un resultado al menos tan extremo'],
      ['Valor(es) crítico(s)', test.critical.map((value) => num(value, 5)).join(' ; ') || '—'],
      ci && [
        `IC ${percentText(ci.conf)}`,
        intervalText([ci.lo, ci.hi], 5),
        ci.note ?? 'Intervalo coherente con el contraste',
      ],
    ]),
    note(`Región crítica: ${criticalRegionText(test)}`),
    decisionBlock(test.reject, test.decision, ` (${test.reason})`),
    h('p', {}, test.conclusion),
  )
}

/** A hypothesis in words is longer than a phone is wide. */
const breakableWords = (latex: string) =>
  latex.replace(/\\text\{[^{}]*\}/g, (words) => words.replaceAll(' ', ' }\\allowbreak\\text{'))

const groupsTable = (groups: readonly GroupSummary[]) => [
  heading('Grupos'),
  statsTable(['Grupo', 'n', 'Media', 'Desviación'], groups, ({ name, n, mean, sd }) => [
    name,
    n,
    num(mean),
    num(sd, 5),
  ]),
]

/**
 * Each label reads b − a, in step with the sign of the difference. Up to six pairs, as from four
 * groups, fit the small chart; five groups make ten and get the large one.
 */
const tukeyTable = (tukey: TukeyComparisons) => [
  heading(`Comparaciones múltiples de Tukey HSD (q crítico = ${num(tukey.qcrit, 5)})`),
  statsTable(
    ['Par', 'Diferencia', 'IC simultáneo', 'q', 'p ajustado', '¿Distintas?'],
    tukey.pairs,
    (pair) => [
      `${pair.b} − ${pair.a}`,
      num(pair.diff, 5),
      intervalText([pair.lo, pair.hi], 5),
      num(pair.q, 4),
      pValueText(pair.p),
      pair.reject ? 'sí' : 'no',
    ],
  ),
  chart('Intervalos simultáneos de Tukey', drawTukeyIntervals(tukey), tukey.pairs.length <= 6),
  note('Un par es distinto si su intervalo no contiene el 0 (en rojo).'),
]

function contingencyTables(table: ContingencyTable) {
  const { observed, expected, contrib, correction, rowTotals, colTotals, total } = table
  // One head per column total. The second table uses these heads as they are, while the first adds
  // a Total column.
  const heads = ['', ...colTotals.map((_, j) => `Col ${j + 1}`)]
  // Each cell reads observed (expected), so expected must have the same shape as observed.
  const rows = observed.map((row, i) => [
    `Fila ${i + 1}`,
    ...row.map((count, j) => `${valueText(count)} (${num(expected[i]![j]!, 4)})`),
    valueText(rowTotals[i]!),
  ])
  // The heading names the formula behind the contributions. With a correction of 0.5, O = 12 and E
  // = 10 give 1.5² / 10 = 0.225; without one, 2² / 10 = 0.4. A correction of 0 counts as none.
  return [
    heading('Observadas (esperadas)'),
    statsTable([...heads, 'Total'], [...rows, ['Total', ...colTotals, total].map(valueText)], (row) => row),
    heading(`Contribuciones ${correction ? `(|O − E| − ${num(correction, 4)})²/E` : '(O − E)²/E'}`),
    statsTable(heads, contrib, (row, i) => [`Fila ${i + 1}`, ...row.map((part) => num(part, 4))]),
  ]
}

/**
 * All the lists run in parallel by category. A category without a given value is numbered from 1;
 * the check is for a missing value, so a category 0 keeps its label.
 */
const goodnessTable = ({ observed, expected, contrib, resid, cats }: GoodnessTable & { cats?: number[] }) => [
  heading('Frecuencias'),
  statsTable(['Categoría', 'Observada', 'Esperada', '(O − E)²/E', 'Residuo'], observed, (count, i) => [
    cats?.[i] ?? i + 1,
    valueText(count),
    num(expected[i]!, 5),
    num(contrib[i]!, 4),
    num(resid[i]!, 3),
  ]),
]
