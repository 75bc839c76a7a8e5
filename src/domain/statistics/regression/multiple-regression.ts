/*
 * Fits a response to several predictors and reports the tests that go with it. Incomplete rows are
 * dropped first, then come the checks that the data can carry the model, and one least-squares fit
 * feeds the coefficient table, the analysis of variance and the information criteria. The same
 * fitting function serves again to regress each predictor on the others, which tells how far they
 * overlap.
 */
import { ContinuousDistributionTable } from '../distributions/continuous.ts'
import type { AnovaRow } from '../inference/analysis-of-variance.ts'
import { tCritical } from '../inference/intervals.ts'
import { completeRows, extent, listSum, type Numbers, sumOfSquares } from '../lists.ts'
import { readConf, type Typed } from '../readers.ts'
import { StatsError } from '../stats-error.ts'
import type { FitParam } from './fit-model.ts'
import { type LeastSquaresFit, qrLeastSquares } from './least-squares.ts'
import { shownDigits } from './shown-digits.ts'

/** One response on several predictors, by ordinary least squares. */

export interface MultipleRegressionOptions {
  names?: readonly string[]
  yName?: string
  conf?: Typed
}

export interface MultipleRegressionResult {
  kind: 'mreg'
  name: string
  n: number
  /** Predictors. */
  k: number
  /** Coefficients. */
  p: number
  /**
   * Rows less coefficients, at least 1 in a result.
   */
  df: number
  conf: number
  names: string[]
  yName: string
  /** The intercept first. */
  coefs: FitParam[]
  /** With so many digits they give the fitted values. */
  digits: number
  r2: number
  r2adj: number
  s: number
  sse: number
  ssr: number
  sst: number
  F: number
  pF: number
  logLik: number
  aic: number
  /**
   * Counts the variance of the errors as a parameter beside the p coefficients.
   */
  bic: number
  /** How much of each predictor the others already tell. */
  vif: { name: string; vif: number }[]
  anova: AnovaRow[]
  fitted: number[]
  residuals: number[]
  y: number[]
  warnings: string[]
}

/**
 * Throws a `StatsError` with a message for the user when predictors are absent or constant, rows
 * are too few, or the response does not vary.
 */
export function multipleRegression(
  response: readonly unknown[],
  predictors: readonly (readonly unknown[])[],
  options: MultipleRegressionOptions = {},
): MultipleRegressionResult {
  const k = predictors.length
  if (!k) throw new StatsError('Elige al menos un predictor X.')
  const names = predictorNames(k, options.names)
  const conf = readConf(options.conf)
  const { y, columns } = completeData(response, predictors)
  // The extra coefficient is the intercept.
  const [n, p] = [y.length, k + 1]
  const df = n - p
  // Three predictors make p = 4, so 4 complete rows leave df = 0 and nothing to estimate the error
  // from; 5 is the least.
  if (df < 1) {
    throw new StatsError(`Con ${k} predictores hacen falta al menos ${p + 1} filas completas; hay ${n}.`)
  }
  for (const [j, column] of columns.entries()) {
    // A constant column is a multiple of the intercept's column. Caught here, the message can name
    // the predictor.
    if (column.every((x) => x === column[0])) throw new StatsError(`El predictor ${names[j]} es constante.`)
  }
  const sst = sumOfSquares(y)
  if (!(sst > 0)) throw new StatsError('La respuesta y es constante.')

  const { beta: solved, XtXinv, fitted, sse } = olsFit(y, columns)
  // The largest absolute value that a list reaches.
  const reach = (values: Numbers) => Math.max(...extent(values).map(Math.abs))
  // What adds less than rounding noise to y is no coefficient.
  const beta = solved.map((value, j) =>
    Math.abs(value) * (j ? reach(columns[j - 1]!) : 1) < 1e-12 * reach(y) ? 0 : value,
  )
  const mse = sse / df
  const ssr = sst - sse
  const r2 = 1 - sse / sst
  const F = ssr / k / mse
  const pF = ContinuousDistributionTable.f.sf!(F, { d1: k, d2: df })
  const t = tCritical(conf, df)
  const coefs = beta.map((value, j): FitParam => {
    const se = Math.sqrt(Math.max(0, XtXinv[j]![j]!) * mse)
    // An exact fit makes the standard error 0 and the ratio of a nonzero coefficient infinite; its
    // p is then set to 0 without asking the distribution.
    const ratio = value / se
    const isFormed = Number.isFinite(ratio)
    return {
      name: j ? names[j - 1]! : '(intercepto)',
      value,
      se,
      t: ratio,
      p: isFormed ? 2 * ContinuousDistributionTable.t.sf!(Math.abs(ratio), { nu: df }) : 0,
      ci: [value - t * se, value + t * se],
    }
  })
  const vif = names.map((name, j) => ({ name, vif: varianceInflation(columns, j) }))
  const logLik = gaussianLogLikelihood(n, sse)
  return {
    kind: 'mreg',
    name: 'Regresión lineal múltiple',
    n,
    k,
    p,
    df,
    conf,
    names,
    yName: options.yName ?? 'y',
    coefs,
    digits: shownDigits(beta, 6, y, (b) => heightsOf(b, columns)),
    r2,
    r2adj: 1 - ((1 - r2) * (n - 1)) / df,
    s: Math.sqrt(mse),
    sse,
    ssr,
    sst,
    F,
    pF,
    logLik,
    aic: aicOf(n, sse, p),
    bic: -2 * logLik + (p + 1) * Math.log(n),
    vif,
    anova: [
      { source: 'Regresión', ss: ssr, df: k, ms: ssr / k, F, p: pF },
      { source: 'Error (residual)', ss: sse, df, ms: mse },
      { source: 'Total', ss: sst, df: n - 1 },
    ],
    fitted,
    residuals: y.map((value, i) => value - fitted[i]!),
    y,
    warnings: regressionWarnings(vif, df),
  }
}

/**
 * An empty name falls back as a missing one does: ['wt', ''] with k = 3 gives wt, X2, X3.
 */
export function predictorNames(k: number, names: readonly string[] = []): string[] {
  return Array.from({ length: k }, (_, j) => names[j] || `X${j + 1}`)
}

/** The rows where the response and every predictor hold a number. */
export function completeData(response: readonly unknown[], predictors: readonly (readonly unknown[])[]) {
  // The same row indices are applied to the response and to every predictor, so the lists stay
  // aligned after gaps are removed.
  const rows = completeRows([response, ...predictors])
  const pick = (list: readonly unknown[]) => rows.map((i) => list[i] as number)
  return { y: pick(response), columns: predictors.map(pick) }
}

/** Least squares with an intercept, whose coefficient comes first. */
export function olsFit(
  y: Numbers,
  columns: readonly Numbers[],
): LeastSquaresFit & { fitted: number[]; sse: number } {
  const fit = qrLeastSquares([y.map(() => 1), ...columns], y)
  // `heightsOf` takes the number of rows from the first column, so a model with the intercept
  // alone needs its own branch.
  const fitted = columns.length ? heightsOf(fit.beta, columns) : y.map(() => fit.beta[0]!)
  return { ...fit, fitted, sse: listSum(y, (value, i) => (value - fitted[i]!) ** 2) }
}

/**
 * The coefficients 1, 2, 3 on a row holding 4 and 5 give 1 + 8 + 15 = 24.
 */
const heightsOf = ([constant = 0, ...slopes]: Numbers, columns: readonly Numbers[]) =>
  columns[0]!.map((_, i) => constant + listSum(slopes, (b, j) => b * columns[j]![i]!))

/** Akaike's criterion of a linear fit with `p` coefficients; the variance of the errors is one parameter more. */
export function aicOf(n: number, sse: number, p: number): number {
  return -2 * gaussianLogLikelihood(n, sse) + 2 * (p + 1)
}

/**
 * The likelihood at its maximum, where the variance of the errors is sse/n; the squared residuals
 * then add up to n variances, which is the + 1. An sse of 0 gives +∞.
 */
function gaussianLogLikelihood(n: number, sse: number): number {
  return (-n / 2) * (Math.log(2 * Math.PI) + Math.log(sse / n) + 1)
}

/**
 * Total over residual squares equals 1/(1 − R²) for predictor j on the others: an R² of 0.9 gives
 * 10.
 */
function varianceInflation(columns: readonly Numbers[], j: number): number {
  const others = columns.filter((_, i) => i !== j)
  if (!others.length) return 1
  try {
    return sumOfSquares(columns[j]!) / olsFit(columns[j]!, others).sse
  } catch (error) {
    // Predictors that depend on each other make the solver refuse; that means unlimited inflation,
    // not a failure. Other errors go on to the caller.
    if (error instanceof StatsError) return Infinity
    throw error
  }
}

function regressionWarnings(vif: MultipleRegressionResult['vif'], df: number): string[] {
  const warnings: string[] = []
  // The two warnings exclude each other: once a value exceeds 10, moderate ones are not mentioned.
  // Exactly 10 counts as moderate.
  const strong = vif.filter((entry) => entry.vif > 10).map((entry) => entry.name)
  if (strong.length) {
    warnings.push(
      `Multicolinealidad fuerte (VIF > 10) en: ${strong.join(', ')}. Los coeficientes individuales son poco fiables.`,
    )
  } else if (vif.some((entry) => entry.vif > 5)) {
    warnings.push('Hay VIF entre 5 y 10: multicolinealidad moderada.')
  }
  if (df < 5) warnings.push('Muy pocos grados de libertad del error: la inferencia es poco fiable.')
  return warnings
}
