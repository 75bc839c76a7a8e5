/*
 * Builds the operations on lists of data: descriptive statistics, three kinds of regression and
 * Pearson correlation. The numbers come from the domain's statistics functions, called directly
 * while a submission is built, and the code here arranges their results as text, LaTeX, steps and
 * warnings. The descriptive operations share one calculation and differ in which value they put
 * first. Operations on two lists check that the lengths agree before calculating.
 */
import type { QuartileMethod } from '../../../../domain/statistics/descriptive/quartiles.ts'
import { summarize } from '../../../../domain/statistics/descriptive/summary.ts'
import { pearsonR, sampleCovariance } from '../../../../domain/statistics/inference/correlation.ts'
import { fitModel } from '../../../../domain/statistics/regression/fit-model.ts'
import { capitalized } from '../../../../engines/text/wording.ts'
import { FormulaError } from '../../../../engines/tree/formula-error.ts'
import { choice, given, orUsual, parseNumberList, whole } from '../fields.ts'
import { form, type OperationSpec } from '../operation.ts'
import {
  type Answer,
  decimalAnswer,
  localSubmission,
  nameLatex,
  numberLatex,
  numberText,
  rows,
  step,
} from '../submissions.ts'

/**
 * These labels appear in the choice, in the heading and in the explanation of the quartile step.
 * The Record type demands a label for each method.
 */
const QUARTILES: Record<QuartileMethod, string> = {
  mitades: 'mitades (TI-84, Casio)',
  r7: 'tipo 7 (Excel, R)',
  r6: 'tipo 6 (Minitab)',
}

const list = (label: string, example: string, words: string) =>
  given(label, `\\left\\lbrace${example}\\right\\rbrace`, parseNumberList, words)

const pairs = {
  X: list('Lista X', '1,2,3,4,5,6', 'la lista X'),
  Y: list('Lista Y', '2.1,3.9,6.2,7.8,10.1,12.2', 'la lista Y'),
}

const degree = whole(orUsual(given('Grado', '2', parseDegree, ''), '2'))

/** What is asked for, and its sign in the table of all. */
const SUMMARIES = {
  media: '\\bar{x}',
  mediana: '\\tilde{x}',
  moda: '\\text{Mo}',
  varianza: 's^2',
  desviación: 's',
  cuartiles: 'Q_1',
}

/**
 * Ids come from the position in SUMMARIES: `desc` for the first, then `desc-1`, `desc-2` and so
 * on. Inserting or reordering entries therefore changes the ids of those after them.
 */
const summaries = Object.entries(SUMMARIES).map(
  ([word, sign], i): OperationSpec =>
    form({
      id: i ? `desc-${i}` : 'desc',
      item: `estadistica/descriptiva/${word}`,
      title: 'Estadística descriptiva de una lista',
      fields: {
        L: list('Datos', '2,4,4,5,7,9,10', 'los datos'),
        method: choice('Cuartiles', QUARTILES),
      },
      build({ L, method }) {
        // The heading names the quartile method only when it differs from `mitades`.
        const by = method === 'mitades' ? '' : `,\\ \\text{cuartiles: ${QUARTILES[method]}}`
        const show = `\\operatorname{resumen}${listLatex(L)}${by}`
        return localSubmission(show, `summary(${L})`, describeStats(L, method, sign))
      },
    }),
)

const regression = (
  [id, word, model, sign]: [id: string, word: string, model: string, sign: string],
  hasDegree = false,
): OperationSpec =>
  form({
    id,
    item: `estadistica/regresion/${word}`,
    title: capitalized(word),
    fields: { ...pairs, ...(hasDegree && { g: degree }) },
    // Without a degree field `g` is undefined, and the name falls back to the model's own: linear
    // stays `linear`, while degree 3 becomes `poly3`. The local `degree` hides the field of the
    // same name above.
    build({ X: xs, Y: ys, g: degree }) {
      const show = `\\operatorname{reg}_{\\text{${sign}${degree ?? ''}}}\\left(${listLatex(xs)},\\ ${listLatex(ys)}\\right)`
      const name = degree === undefined ? model : `poly${degree}`
      return localSubmission(show, `${name}([${xs}], [${ys}])`, regressionResult(model, xs, ys, degree))
    },
  })

export const statistics: OperationSpec[] = [
  ...summaries,
  regression(['reg-linear', 'regresión lineal', 'linear', 'lin']),
  regression(['reg-exponential', 'regresión exponencial', 'exponential', 'exp']),
  regression(['reg-poly', 'regresión polinómica', 'polynomial', 'pol'], true),
  form({
    id: 'corr',
    item: 'estadistica/regresion/correlación',
    title: 'Correlación de Pearson',
    fields: pairs,
    build({ X: xs, Y: ys }) {
      // Checked here, before the heading and the result are built, because `correlation` itself
      // does not compare the lengths.
      requireSameLength(xs, ys)
      return localSubmission(
        `r\\left(${listLatex(xs)},\\ ${listLatex(ys)}\\right)`,
        `pearson([${xs}], [${ys}])`,
        correlation(xs, ys),
      )
    },
  }),
]

/** All of them. What was asked for begins the table, and is the answer. */
function describeStats(list: readonly number[], method: QuartileMethod, asked: string): Answer {
  // One call computes the whole summary; `asked` affects only the order of the table and the main
  // answer.
  const found = summarize(list, { method })
  const n = (x: number) => numberLatex(x, 8)
  // The order matters: neighbours at positions 0-1, 2-3 and so on form the rows of the table. The
  // signs must match those in SUMMARIES exactly, since the requested cell is found by comparing
  // them.
  const cells: [sign: string, value?: number, latex?: string][] = [
    ['n', found.n],
    ['\\Sigma x', found.sum],
    ['\\bar{x}', found.mean],
    ['\\tilde{x}', found.median],
    ['\\text{Mo}', found.modes[0], found.modes.map(n).join(',\\ ')],
    ['\\text{rango}', found.range],
    ['s', found.sdSample],
    ['\\sigma', found.sdPopulation],
    ['s^2', found.varianceSample],
    ['\\sigma^2', found.variancePopulation],
    ['Q_1', found.q1],
    ['Q_3', found.q3],
    ['\\min', found.min],
    ['\\max', found.max],
  ]
  // Flipping the lowest bit of the index finds the neighbour in the row. The median is at 3, and 3
  // ^ 1 = 2 is the mean, so both move to the top with the median first.
  const at = cells.findIndex(([sign]) => sign === asked)
  const value = cells[at]![1] ?? Number.NaN
  // Two stand side by side.
  const first = [cells[at]!, cells[at ^ 1]!]
  // The filter compares the cells by identity, so the two moved up are not repeated. With no modes
  // the joined LaTeX is empty, and `||` then falls back to the dash.
  const table = [...first, ...cells.filter((cell) => !first.includes(cell))].map(
    ([sign, value = Number.NaN, latex = defined(value)]) => `${sign}=${latex || defined(value)}`,
  )
  const [low, high] = found.fences.map((fence) => numberText(fence))
  const outliers = found.outliers.map((value) => numberText(value)).join(', ')
  // A missing value gives a dash as plain text, not a number. In the table, even positions end
  // with a column separator and odd ones with a row break.
  return {
    ...(Number.isNaN(value) ? { text: '—' } : decimalAnswer(value)),
    latex: `\\begin{array}{ll}${table.map((cell, i) => cell + (i % 2 ? '\\\\' : '&')).join('')}\\end{array}`,
    steps: [
      step(
        'Cuartiles',
        `Q_1=${n(found.q1)},\\ Q_2=${n(found.median)},\\ Q_3=${n(found.q3)},\\ \\text{RIC}=${n(found.iqr)}`,
        `Método: ${QUARTILES[method]}. Los textos usan convenios distintos.`,
      ),
      step(
        'Desviación típica',
        rows(
          's=\\sqrt{\\frac{\\sum (x_i-\\bar{x})^2}{n-1}},\\quad \\sigma=\\sqrt{\\frac{\\sum (x_i-\\bar{x})^2}{n}}',
          `s=${defined(found.sdSample)},\\quad \\sigma=${n(found.sdPopulation)}`,
        ),
      ),
    ],
    warnings: outliers ? [`Atípicos (fuera de las vallas ${low} y ${high}): ${outliers}`] : [],
  }
}

/**
 * Turns a fit into an answer whose text, stored value and plot are the same expression. Models
 * without a degree arrive with it undefined, so the default of 2 is handed to fitModel for them
 * too.
 */
function regressionResult(model: string, xs: readonly number[], ys: readonly number[], degree = 2): Answer {
  requireSameLength(xs, ys)
  const fit = fitModel(model, xs, ys, { degree })
  const method = fit.method === 'QR' ? 'mínimos cuadrados (QR)' : fit.method
  const coefficients = fit.params.map(({ name, value, se }) => {
    // The error is shown only when finite, so a coefficient without a usable one stands alone.
    const error = Number.isFinite(se) ? `\\ (\\pm ${numberLatex(se, 3)})` : ''
    return `${nameLatex(name)}=${numberLatex(value, 8)}${error}`
  })
  return {
    approx: true,
    text: fit.expr,
    store: fit.expr,
    plot: fit.expr,
    latex: `${fit.latex}\\quad R^2=${numberLatex(fit.r2, 6)}`,
    steps: [
      step(
        'Modelo',
        fit.latexGeneral || fit.latex,
        `Ajuste por ${method}; el R² se calcula en la escala original de y.`,
      ),
      step('Coeficientes (± error típico)', coefficients.join(',\\ ')),
      ...(fit.r === undefined ? [] : [step('Correlación', `r=${numberLatex(fit.r, 6)}`)]),
    ],
    warnings: fit.warnings,
  }
}

function correlation(xs: readonly number[], ys: readonly number[]): Answer {
  // r keeps full precision until it is written, so r² is the square of the unrounded value.
  const r = pearsonR(xs, ys)
  const n = (x: number) => numberLatex(x, 10)
  return {
    ...decimalAnswer(r),
    latex: `r=${n(r)},\\quad r^2=${n(r * r)}`,
    steps: [
      step('Covarianza muestral', `s_{xy}=${n(sampleCovariance(xs, ys))}`),
      step('Coeficiente de Pearson', `r=\\frac{s_{xy}}{s_x\\,s_y}=${n(r)}`),
    ],
  }
}

function parseDegree(text: string): number {
  // The default of 0 sends an empty list to the error below instead of letting undefined through.
  const [degree = 0] = parseNumberList(text, 'el grado')
  // Whole numbers from 1 to 10 pass, both ends included; 2.5, 0 and 11 are refused.
  if (Number.isInteger(degree) && degree >= 1 && degree <= 10) return degree
  throw new FormulaError('El grado debe ser un entero entre 1 y 10.')
}

function requireSameLength(xs: readonly number[], ys: readonly number[]) {
  if (xs.length === ys.length) return
  throw new FormulaError(`Las listas X e Y deben tener la misma longitud (${xs.length} y ${ys.length}).`)
}

const listLatex = (list: readonly number[]) =>
  `\\left\\{${list.map((value) => numberLatex(value)).join(',\\ ')}\\right\\}`

/** A single value has no sample deviation, and values that are all different have no mode. */
const defined = (x: number) => (Number.isNaN(x) ? '\\text{—}' : numberLatex(x, 8))
