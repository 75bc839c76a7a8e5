/*
 * Turns a finished fit into parts of the page: equation, key figures, coefficients, analysis of
 * variance and the ranking of models. Nothing is computed again beyond formatting; the numbers are
 * those of the `FitResult`, so the parts agree with each other. Pieces that need typeset formulas
 * take the typesetter as `ctx`, the others return tables and notes directly.
 */
import type { ModelComparison } from '../../../domain/statistics/regression/compare-models.ts'
import type { FitResult } from '../../../domain/statistics/regression/fit-model.ts'
import { type Children, fold } from '../../../kit/frames/controls.ts'
import { nxKpis } from '../../../kit/frames/numeric/numeric-parts.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import {
  anovaTable,
  formula,
  nameLine,
  note,
  statsTable,
  summaryBlock,
  type Typesetter,
  warningList,
} from '../parts/report.ts'
import { intervalText, num, percentText, pWithStars, tex } from '../parts/texts.ts'

/** What is said of a fit. */

const QUALITIES = [
  [0.99, 'excelente'],
  [0.9, 'muy bueno'],
  [0.7, 'aceptable'],
  [0.4, 'débil'],
] as const

/** The model and its equation. */
export function fitEquation(ctx: Typesetter, fit: FitResult): HTMLElement {
  // Takes the first threshold that is reached, which needs `QUALITIES` in descending order: an R²
  // of 0.93 misses 0.99 and gets the word for 0.9. Below 0.4, or when R² is not a number, the last
  // word applies.
  const quality = QUALITIES.find(([least]) => fit.r2 >= least)?.[1] ?? 'pobre'
  return summaryBlock(
    nameLine(
      fit.name,
      fit.degree !== undefined && `grado ${fit.degree}`,
      fit.r === undefined ? `R² = ${num(fit.r2)}` : `r = ${num(fit.r)}`,
      `ajuste ${quality}`,
      fit.method,
    ),
    formula(ctx, fit.latex),
  )
}

/** How well it fits. */
export function fitFigures(ctx: Typesetter, fit: FitResult): HTMLElement {
  // Figures that a model may lack become `false` in the list instead of a row, as with `r`, which
  // not every fit has. The centred form is offered only for a polynomial that carries one.
  return summaryBlock(
    nxKpis([
      ['R²', num(fit.r2), 'Coeficiente de determinación (escala original de y)'],
      ['R² aj.', num(fit.r2adj), 'R² ajustado por el número de parámetros'],
      fit.r !== undefined && ['r', num(fit.r), 'Correlación de Pearson'],
      ['s', num(fit.s, 5), 'Error típico de la regresión'],
      ['AIC', num(fit.aic, 5), 'Criterio de Akaike (menor = mejor)'],
      ['n · gl', `${fit.n} · ${fit.df}`, 'Puntos y grados de libertad'],
    ]),
    fit.id === 'polynomial' &&
      fit.centered &&
      fold('Forma centrada (la numéricamente fiable)', false, formula(ctx, fit.centered.latex, true)),
    warningList(fit.warnings),
  )
}

/**
 * The heading of the interval column takes its percentage from the fit's own `conf`, so it matches
 * the intervals in the rows.
 */
export function coefficientTable({ params, conf }: FitResult): Children {
  return [
    statsTable(['', 'Valor', 'Error típico', 't', 'p', `IC ${percentText(conf)}`], params, (param) => [
      param.name,
      num(param.value, 8),
      num(param.se, 4),
      num(param.t, 4),
      pWithStars(param.p),
      intervalText(param.ci),
    ]),
    note('Significación: *** p < 0,001 · ** p < 0,01 · * p < 0,05 · «·» p < 0,1. H₀: el coeficiente vale 0.'),
  ]
}

export function anovaSection(ctx: Typesetter, { anova, r2, dw, bic }: FitResult): Children {
  const { ssr, sse, sst, dfR, dfE, dfT, msR, msE, F, pF } = anova
  // Puts the numbers into the formula above: a residual sum of 2 and a total of 50 read as 1 -
  // 2/50 = 0.96. When all the y values are equal the total is 0, and a dash replaces the division.
  const worked = sst > 0 ? `1 - \\frac{${tex(sse)}}{${tex(sst)}} = ${tex(r2)}` : '\\text{—}'
  return [
    formula(ctx, `R^2 = 1 - \\frac{SC_{res}}{SC_{tot}} = ${worked}`, true),
    formula(ctx, `F = \\frac{SC_{reg}/gl_R}{SC_{res}/gl_E} = ${tex(F, 5)}`, true),
    anovaTable(
      [
        { source: 'Regresión', ss: ssr, df: dfR, ms: msR, F, p: pF },
        { source: 'Residual', ss: sse, df: dfE, ms: msE },
        { source: 'Total', ss: sst, df: dfT },
      ],
      7,
    ),
    note(
      `Durbin–Watson = ${num(dw, 4)} (residuos ordenados por x; ≈ 2 sin autocorrelación) · BIC = ${num(bic, 5)}.`,
    ),
  ]
}

/**
 * Keeps the order of `ranked`, which must already run from best to worst: the number on each
 * button is just its place plus one. Models that could not be fitted have no figures, so they
 * follow as notes with their errors. A click passes the model's id to `choose`.
 */
export function modelComparison({ ranked, failed }: ModelComparison, choose: (id: string) => void): Children {
  return [
    statsTable(['Modelo', 'AIC', 'R²', 'R² aj.', 's'], ranked, (fit, rank) => [
      h(
        'button.sta-model',
        { type: 'button', title: 'Ver este modelo', onclick: () => choose(fit.id) },
        `${rank + 1}. ${fit.name}${fit.degree ? ` (${fit.degree})` : ''}`,
      ),
      num(fit.aic, 5),
      num(fit.r2),
      num(fit.r2adj),
      num(fit.s, 5),
    ]),
    ...failed.map(({ name, error }) => note(`${name}: ${error}`)),
    note(
      'Ordenados por AIC (penaliza los parámetros de más): el primero es el preferido. Un R² alto con muchos parámetros puede ser sobreajuste.',
    ),
  ]
}
