/*
 * Shows confidence intervals, a comparison of several interval methods, required sample sizes and
 * bootstrap results. The views take finished results and only format them, sharing a line with the
 * name and confidence level and, for single intervals, one LaTeX form. Number of digits follows
 * the width of the interval, so that its ends can be told apart.
 */
import type { IntervalResult } from '../../../../domain/statistics/inference/intervals.ts'
import type { SampleSizeResult } from '../../../../domain/statistics/inference/sample-sizes.ts'
import { digitsToShow } from '../../../../domain/statistics/number-text.ts'
import type { BootstrapResult } from '../../../../domain/statistics/sampling/bootstrap.ts'
import { nxKpis } from '../../../../kit/frames/numeric/numeric-parts.ts'
import {
  formula,
  nameLine,
  note,
  resultSummary,
  statsTable,
  summaryBlock,
  type Typesetter,
  warningList,
} from '../../parts/report.ts'
import { intervalText, num, percentText, tex } from '../../parts/texts.ts'
import { drawBootstrapHistogram } from '../../plot/inference.ts'
import { chart } from './chart.ts'
import { rowsTable } from './tests.ts'

export function intervalView(result: IntervalResult, ctx: Typesetter) {
  const { name, conf, lo, hi, est, E } = result
  // Estimate and ends share one precision, derived from the estimate and the half-width E.
  const place = (x: number) => num(x, digitsToShow(est, E))
  // Compared as rounded texts, since 0.3 − 0.1 is not exactly 0.2 in floating point. An interval
  // from 8 to 12 around 10 has E = 2 and is centred, so E may be called the maximum error. One
  // that reaches further on one side of the estimate is not, and the words are left out.
  const isCentred = num(hi - est, 5) === num(E, 5)
  return [
    summaryBlock(
      confidenceLine(name, conf),
      formula(ctx, intervalLatex(conf, [lo, hi], 7)),
      formula(ctx, result.latex, true),
      note(
        `Estimación puntual ${place(est)} · semiamplitud${isCentred ? ' (error máximo)' : ''} ${num(E, 5)}. Con un ${percentText(conf)} de confianza, el parámetro está entre ${place(lo)} y ${place(hi)}.`,
      ),
      warningList(result.warnings),
    ),
    ...rowsTable(result.rows),
  ]
}

/**
 * Needs at least one item, and takes the level in the title from the first, so all must share it.
 * The order matters elsewhere: the short answer takes the second item.
 */
export function intervalsView({ name, items }: { name: string; items: IntervalResult[] }) {
  return summaryBlock(
    confidenceLine(name, items[0]!.conf),
    statsTable(['Método', 'Inferior', 'Superior', 'Amplitud'], items, (item) => [
      item.name.replace('Intervalo ', '').replace(' para la proporción', ''),
      num(item.lo),
      num(item.hi),
      num(item.hi - item.lo, 4),
    ]),
    note(
      'Wilson es el recomendado en general; el exacto (Clopper–Pearson) garantiza la cobertura pero es más ancho; Wald falla con n pequeño o p̂ cerca de 0 o 1.',
    ),
    warningList(items.flatMap((item) => item.warnings)),
  )
}

/**
 * The 15 digits let a large n be written out instead of rounded.
 */
export function sampleSizeView({ name, conf, n, latex, rows }: SampleSizeResult, ctx: Typesetter) {
  return [
    summaryBlock(confidenceLine(name, conf), formula(ctx, `n = ${tex(n, 15)}`), formula(ctx, latex, true)),
    ...rowsTable(rows),
  ]
}

/**
 * The percentile interval is the main answer; the basic one stands among the key figures for
 * comparison.
 */
export function bootstrapView(result: BootstrapResult, ctx: Typesetter) {
  return [
    resultSummary(
      result,
      [`B = ${result.B}`, `n = ${result.n}`],
      formula(ctx, intervalLatex(result.conf, result.ci)),
      nxKpis([
        ['Estimación', num(result.est)],
        ['Error típico', num(result.se, 5)],
        ['Sesgo', num(result.bias, 4)],
        ['IC básico', intervalText(result.ciBasic, 5), 'Método básico: 2θ̂ − percentiles'],
      ]),
      note(
        'Intervalo por percentiles de las réplicas. La semilla hace el resultado reproducible; cámbiala para repetir el experimento.',
      ),
    ),
    chart('Histograma de las réplicas bootstrap', drawBootstrapHistogram(result)),
  ]
}

const confidenceLine = (name: string, conf: number) => nameLine(name, `confianza ${percentText(conf)}`)

function intervalLatex(conf: number, [lo, hi]: readonly [number, number], least = 6) {
  // Both ends get the same number of digits, based on the upper end and the width, with least
  // passed on as the third argument.
  const digits = digitsToShow(hi, hi - lo, least)
  // conf is a fraction. Limiting the digits hides floating-point remains such as 0.55 × 100 =
  // 55.00000000000001.
  return `\\text{IC}_{${tex(conf * 100, 4)}\\,\\%} = [${tex(lo, digits)},\\ ${tex(hi, digits)}]`
}
