/*
 * Shows the two-way analysis of variance and multiple regression. Both views open with a summary
 * and go on to tables, and regression adds a residual chart and, if there was one, the stepwise
 * selection. The coefficient table serves both the full model and the selected one. It relies on
 * the intercept being the first coefficient.
 */
import type { TwoWayResult } from '../../../../domain/statistics/inference/analysis-of-variance.ts'
import { joinTerms } from '../../../../domain/statistics/number-text.ts'
import type { MultipleRegressionResult } from '../../../../domain/statistics/regression/multiple-regression.ts'
import type { StepwiseResult } from '../../../../domain/statistics/regression/stepwise.ts'
import { counted } from '../../../../engines/text/wording.ts'
import { heading } from '../../../../kit/frames/controls.ts'
import { nxKpis } from '../../../../kit/frames/numeric/numeric-parts.ts'
import { anovaTable, formula, note, resultSummary, statsTable, type Typesetter } from '../../parts/report.ts'
import { intervalText, num, percentText, pValueText, pWithStars, textLatex } from '../../parts/texts.ts'
import { drawResidualsVsFitted } from '../../plot/inference.ts'
import type { RegressionResult } from '../procedures/procedure.ts'
import { chart } from './chart.ts'
import { decisionBlock } from './tests.ts'

export function anova2View(result: TwoWayResult) {
  const { levelsA, levelsB, cellMeans, meansA, meansB } = result
  const row = (name: string, means: number[]) => [name, ...means.map((mean) => num(mean, 5))]
  // Rows follow the levels of A, and each ends with its own marginal mean. With 2 × 3 levels a row
  // has a name, three cells and a margin, five columns like the header; the closing row holds the
  // means of B and the grand mean.
  const rows = levelsA.map((level, i) => row(level, [...cellMeans[i]!, meansA[i]!]))
  // One summary carries a verdict for each test in the result. The common prefix is cut from the
  // names, as the block as a whole is already about that analysis.
  return [
    resultSummary(
      result,
      [
        `${levelsA.length}×${levelsB.length} niveles`,
        `${result.replicates} dato(s) por celda`,
        `α = ${num(result.alpha, 4)}`,
      ],
      result.tests.map(({ name, reject, decision, reason, conclusion }) =>
        decisionBlock(
          reject,
          `${name.replace('ANOVA de dos factores: ', '')}: ${decision}`,
          ` (${reason}). ${conclusion}`,
        ),
      ),
    ),
    heading('Tabla ANOVA'),
    anovaTable(result.anova),
    heading('Medias por celda (filas: A, columnas: B)'),
    statsTable(
      ['A \\ B', ...levelsB, 'Media A'],
      [...rows, row('Media B', [...meansB, result.grand])],
      (cells) => cells,
    ),
  ]
}

export function multipleRegressionView(result: RegressionResult, ctx: Typesetter) {
  // The first coefficient is the intercept and gets no variable after it; the others are followed
  // by their name in LaTeX.
  const terms = result.coefs.map(({ name, value }, j) => ({
    c: value,
    t: j ? `\\,${textLatex(name)}` : undefined,
  }))
  // The level is fixed at 5 %, whatever confidence the intervals use. A p of exactly 0.05 counts
  // as significant.
  const verdict =
    result.pF <= 0.05
      ? 'Al 5 % el modelo es significativo en conjunto.'
      : 'Al 5 % el modelo no es significativo en conjunto.'
  return [
    resultSummary(
      result,
      [`n = ${result.n}`, `k = ${counted(result.k, 'predictor', 'predictores')}`],
      formula(ctx, `\\hat y = ${joinTerms(terms, 'tex', result.digits)}`),
      nxKpis([
        ['R²', num(result.r2)],
        ['R² aj.', num(result.r2adj)],
        ['s', num(result.s, 5), 'Error típico de la regresión'],
        ['F global', num(result.F, 5)],
        ['p (F)', pValueText(result.pF)],
        ['AIC', num(result.aic, 5)],
        ['BIC', num(result.bic, 5)],
      ]),
      note(`F global: H₀: β₁ = … = βₖ = 0. ${verdict} VIF > 10 indica multicolinealidad fuerte.`),
    ),
    heading('Coeficientes'),
    coefficientsTable(result),
    heading('ANOVA de la regresión'),
    anovaTable(result.anova),
    heading('Residuos frente a ajustados'),
    chart('Residuos frente a valores ajustados', drawResidualsVsFitted(result), true),
    ...(result.stepwise ? stepwiseTables(result.stepwise, result.k) : []),
  ]
}

/**
 * The intercept has no VIF, so vif is one shorter than coefs and row j reads vif[j − 1]: with two
 * predictors there are three rows, and the last takes vif[1]. The cell of the intercept stays
 * empty.
 */
function coefficientsTable({ coefs, vif, conf }: MultipleRegressionResult) {
  const heads = ['', 'Coeficiente', 'Error típico', 't', 'p', `IC ${percentText(conf)}`, 'VIF']
  return statsTable(heads, coefs, ({ name, value, se, t, p, ci }, j) => [
    name,
    num(value, 7),
    num(se, 4),
    num(t, 4),
    pWithStars(p),
    intervalText(ci, 5),
    j ? num(vif[j - 1]!.vif, 4) : '',
  ])
}

/**
 * The coefficients of the chosen model are shown only if it has fewer predictors than the full
 * one. With the same count it is the full model, whose table is already above; the last entry is
 * then false instead of a table. final may also be absent.
 */
function stepwiseTables({ steps, vars, final }: StepwiseResult, fullCount: number) {
  return [
    heading('Selección paso a paso por AIC (ambas direcciones)'),
    statsTable(['Paso', 'Acción', 'AIC', 'Variables'], steps, (step, i) => [
      i,
      step.action,
      num(step.aic),
      step.vars.join(', ') || '(solo intercepto)',
    ]),
    note(`Modelo elegido: ${vars.join(', ') || 'solo el intercepto'}.`),
    final && final.k !== fullCount && coefficientsTable(final),
  ]
}
