/*
 * Fits a chosen model to points and derives the statistics of the fit. `fitModel` refuses unusable
 * input before solving, `describeFit` turns the solution into sums of squares, inference, residual
 * diagnostics and warnings, and `withCurve` adds the functions. Since `withCurve` rebuilds the
 * curve from the model's id, the values and `centered`, plain data that has crossed between
 * threads can regain its functions without a new fit. A fit without degrees of freedom is still
 * described, with NaN where inference would need them.
 */
import { ContinuousDistributionTable } from '../distributions/continuous.ts'
import { tCritical } from '../inference/intervals.ts'
import { extent, listSum, type Numbers, pairClean, sumOfSquares } from '../lists.ts'
import { StatsError } from '../stats-error.ts'
import { quadraticForm } from './least-squares.ts'
import { RegressionModelTable } from './models.ts'
import { shownDigits } from './shown-digits.ts'
import { curveOf, type FitOptions, type Solution, type SolutionExtras, solveModel } from './solve-model.ts'

/** Fits a curve to points, with everything that a statistics course says about the fit. */

export interface FitParam {
  name: string
  value: number
  se: number
  t: number
  p: number
  ci: [low: number, high: number]
}

interface Prediction {
  x: number
  y: number
  /** Of the mean of y at x. */
  ciMean: [low: number, high: number]
  /** Of a single new y at x. */
  ciPred: [low: number, high: number]
}

export interface FitResult extends FitData {
  predict(x: number): Prediction
  f(x: number): number
}

/** A fit without its functions, as it can pass between threads. */
export interface FitData extends SolutionExtras {
  id: string
  name: string
  method: Solution['method']
  n: number
  /** The number of parameters. */
  p: number
  df: number
  conf: number
  /** Of a polynomial. */
  degree?: number
  params: FitParam[]
  /** The parameters alone; of a polynomial, the coefficients from the constant up. */
  values: number[]
  latex: string
  /** The equation as text that the graphing app reads. */
  expr: string
  latexGeneral: string
  sse: number
  sst: number
  ssr: number
  r2: number
  r2adj: number
  /** The residual standard error. */
  s: number
  F: number
  pF: number
  aic: number
  bic: number
  /** Durbin and Watson's statistic of the residuals in the order of x. */
  dw: number
  anova: {
    dfR: number
    dfE: number
    dfT: number
    ssr: number
    sse: number
    sst: number
    msR: number
    msE: number
    F: number
    pF: number
  }
  /** Pearson's correlation; of a line only. */
  r?: number
  x: number[]
  y: number[]
  fitted: number[]
  residuals: number[]
  stdResiduals: number[]
  leverage: number[]
  /** The indices of points with a studentized residual beyond 2. */
  outliers: number[]
  range: [low: number, high: number]
  /** The covariance of the parameters; null when they are not determined. */
  cov: number[][] | null
  /** That of the parameters as they were solved for, for errors of variance 1. */
  covUnit: number[][] | null
  warnings: string[]
}

export function fitModel(
  id: string,
  xList: readonly unknown[],
  yList: readonly unknown[],
  options: FitOptions = {},
): FitResult {
  // `hasOwn` keeps an id such as `toString` from finding something inherited instead of a model.
  const model = Object.hasOwn(RegressionModelTable, id) ? RegressionModelTable[id] : undefined
  if (!model) throw new StatsError(`Modelo desconocido: ${id}`)
  const { x: xs, y: ys } = pairClean(xList, yList)
  const n = xs.length
  if (n < 2) {
    throw new StatsError(`Hacen falta al menos 2 puntos (x, y) válidos para ajustar un modelo; hay ${n}.`)
  }
  if (xs.every((x) => x === xs[0])) {
    throw new StatsError('Todas las x son iguales: no se puede ajustar ningún modelo de y en función de x.')
  }
  // Every model receives the degree, but the result carries it for a polynomial alone.
  const modelOptions = { degree: options.degree ?? 2 }
  const fault = model.validate(xs, ys, modelOptions)
  if (fault) throw new StatsError(fault)
  const names = model.paramNames(modelOptions)
  // As many points as coefficients are accepted: the curve is then solved with df = 0 and
  // described without inference.
  if (n < names.length) {
    throw new StatsError(
      `Hacen falta al menos ${names.length} puntos para ajustar ${names.length} coeficientes; hay ${n}.`,
    )
  }

  const solution = solveModel(model, xs, ys, options)
  const digits = shownDigits(solution.values, 6, ys, (values) => xs.map(curveOf(model, values).f))
  return describeFit(xs, ys, solution, {
    id,
    name: model.name,
    conf: options.conf ?? 0.95,
    names,
    degree: id === 'polynomial' ? modelOptions.degree : undefined,
    isNonlinear: model.type === 'nonlinear',
    latex: model.toLatex(solution.values, digits),
    expr: model.toAscii(solution.values, solution.digits ?? 10),
    latexGeneral: model.latex,
  })
}

/** Gives a fit its curve and its predictions. */
export function withCurve(data: FitData): FitResult {
  const { covUnit, conf, df } = data
  // `covUnit` belongs to the parameters as they were solved for, so the gradient must come from
  // the same, possibly centred, form of the curve.
  const { f, gradient } = curveOf(RegressionModelTable[data.id]!, data.values, data.centered)
  const mse = data.anova.msE
  const t = df > 0 ? tCritical(conf, df) : Number.NaN
  function predict(x: number): Prediction {
    const y = f(x)
    // Without degrees of freedom `mse` is NaN, and both intervals become NaN while y stays usable.
    const variance = covUnit ? Math.max(0, quadraticForm(covUnit, gradient(x))) * mse : Number.NaN
    // A new observation adds its own error variance to that of the mean. With y = 10, t = 2,
    // variance 0.25 and mse 1, the mean lies in 9 to 11 and a new y in about 7.76 to 12.24.
    const band = (of: number): [number, number] => [y - t * Math.sqrt(of), y + t * Math.sqrt(of)]
    return { x, y, ciMean: band(variance), ciPred: band(variance + mse) }
  }
  return { ...data, f, predict }
}

type Description = Pick<FitResult, 'id' | 'name' | 'conf' | 'degree' | 'latex' | 'expr' | 'latexGeneral'> & {
  names: string[]
  isNonlinear: boolean
}

/**
 * Appends to the `warnings` array of the solution in place, so what the solver reported comes
 * before what is found here.
 */
function describeFit(
  xs: number[],
  ys: number[],
  { method, values, covUnit, warnings, extras }: Solution,
  { names, isNonlinear, degree, ...description }: Description,
): FitResult {
  const { conf } = description
  const { f, gradient } = curveOf(RegressionModelTable[description.id]!, values, extras.centered)
  const n = xs.length
  const p = names.length
  const df = n - p
  const fitted = xs.map(f)
  const residuals = ys.map((y, i) => y - fitted[i]!)
  const sse = listSum(residuals, square)
  const sst = sumOfSquares(ys)
  // The size below which a sum of squares counts as rounding, relative to Σy²: for ten values near
  // 1000 it is about 1e-17.
  const noise = 1e-24 * listSum(ys, square)

  // When all y are equal, `sst` is 0 or mere rounding and this quotient means nothing, so the
  // branch below replaces it. Its negated comparison also catches a NaN.
  let r2 = 1 - sse / sst
  if (!(sst > noise)) {
    r2 = sse <= 1e4 * noise ? 1 : 0
    warnings.push('Todas las y son iguales: el R² no es informativo (se declara 1 si el ajuste es exacto).')
  }
  if (df <= 0) {
    warnings.push(
      'No quedan grados de libertad: la curva pasa por todos los puntos y no hay inferencia (R² = 1 no significa nada).',
    )
  } else if (df < 3) {
    warnings.push(`Solo quedan ${df} grado(s) de libertad: los intervalos son muy anchos.`)
  }

  // NaN rather than 0 or Infinity, so that whatever is derived from it without degrees of freedom
  // is visibly undefined.
  const mse = df > 0 ? sse / df : Number.NaN
  const s = Math.sqrt(mse)
  // A nonlinear fit can leave `sse` above `sst`; the clamp keeps F from going negative.
  const ssr = Math.max(0, sst - sse)
  const msR = p > 1 ? ssr / (p - 1) : Number.NaN
  // With n = 5, p = 2, sst = 10 and sse = 1, mse is 1/3 and F = 9 / (1/3) = 27. A perfect fit of
  // varying y gives Infinity, and 0 over 0 gives NaN.
  const F = mse > 0 ? msR / mse : df > 0 && ssr > 0 ? Infinity : Number.NaN
  const pF =
    df > 0 && p > 1 && !Number.isNaN(F)
      ? ContinuousDistributionTable.f.sf!(F, { d1: p - 1, d2: df })
      : Number.NaN

  const t = df > 0 ? tCritical(conf, df) : Number.NaN
  // `covRawUnit`, when there is one, takes precedence for the covariance that is reported;
  // leverage below keeps to `covUnit`, which matches the gradient. Multiplying by `mse` turns unit
  // error variance into the estimated one.
  const rawCov = extras.covRawUnit ?? covUnit
  const cov = rawCov && df > 0 ? rawCov.map((row) => row.map((entry) => entry * mse)) : null
  const params = values.map((value, i) => inferParam(names[i]!, value, cov?.[i]?.[i], df, t))

  // The weight of each point in its own fitted value, which depends on the x values and the
  // gradient rather than directly on the residual.
  const leverage = xs.map((x) => (covUnit ? quadraticForm(covUnit, gradient(x)) : Number.NaN))
  // A residual varies less where leverage is high, so it is divided by its own deviation: e = 1.5,
  // s = 1 and leverage 0.36 give 1.5 / 0.8 = 1.875. At leverage 1 that deviation is 0, hence the
  // NaN.
  const stdResiduals = residuals.map((e, i) =>
    s > 0 && leverage[i]! < 1 ? e / (s * Math.sqrt(1 - leverage[i]!)) : Number.NaN,
  )
  // The residuals of an exact fit are rounding noise, and nothing can be read from them.
  const isExact = sse <= Math.max(noise, 1e-20 * sst)
  const outliers = isExact ? [] : stdResiduals.flatMap((e, i) => (Math.abs(e) > 2 ? [i] : []))
  if (outliers.length) {
    warnings.push(
      `${outliers.length} punto(s) con residuo estudentizado |r| > 2: revísalos (no se borran sin un motivo).`,
    )
  }
  // NaN when `sse` is 0; the comparison below is then false and no warning appears.
  const dw = durbinWatson(xs, residuals, sse)
  // About 5 % of straight lines with random errors are further from 2 than this: a handful of points tells nothing.
  if (Math.abs(dw - 2) > Math.max(0.8, 3.3 / Math.sqrt(df)) && !isExact) {
    const meaning =
      dw < 2
        ? 'los residuos vecinos se parecen (¿falta curvatura en el modelo?)'
        : 'los residuos alternan de signo más que por azar; no es falta de curvatura'
    warnings.push(`Durbin–Watson = ${dw.toFixed(2)}: ${meaning}.`)
  }
  if (isNonlinear) {
    warnings.push(
      'Modelo no lineal: la tabla ANOVA y la F son orientativas (SCT = SCR + SCE no se cumple exactamente).',
    )
  }

  // This is −2 times the log-likelihood under normal errors, less a constant that depends on n
  // alone. AIC and BIC are therefore comparable between fits to the same points, and a lower value
  // is better.
  const logLikelihood = n * Math.log(sse / n)
  // For a line, `r` has the size √R² and the sign of `values[1]`: R² = 0.81 with a negative slope
  // gives -0.9. `extras` is spread last, so its entries win over any of the same name.
  return withCurve({
    ...description,
    method,
    n,
    p,
    df,
    ...(degree !== undefined && { degree }),
    params,
    values,
    sse,
    sst,
    ssr,
    r2,
    r2adj: df > 0 ? 1 - ((1 - r2) * (n - 1)) / df : Number.NaN,
    s,
    F,
    pF,
    aic: logLikelihood + 2 * p,
    bic: logLikelihood + p * Math.log(n),
    dw,
    anova: { dfR: p - 1, dfE: df, dfT: n - 1, ssr, sse, sst, msR, msE: mse, F, pF },
    ...(description.id === 'linear' &&
      sst > noise && { r: Math.sign(values[1]!) * Math.sqrt(Math.max(0, r2)) }),
    x: xs,
    y: ys,
    fitted,
    residuals,
    stdResiduals,
    leverage,
    outliers,
    range: extent(xs),
    cov,
    covUnit,
    warnings,
    ...extras,
  })
}

/**
 * Tests the parameter against 0, two-sided. A value of 3 with se 1.5 has t = 2, and a critical
 * value of 2.5 gives the interval -0.75 to 6.75. An undefined variance makes all of these NaN.
 */
function inferParam(
  name: string,
  value: number,
  variance: number | undefined,
  df: number,
  tCrit: number,
): FitParam {
  const se = variance === undefined ? Number.NaN : Math.sqrt(Math.max(0, variance))
  const t = se === 0 ? (value === 0 ? Number.NaN : Infinity) : value / se
  const p = 2 * ContinuousDistributionTable.t.sf!(Math.abs(t), { nu: df })
  return { name, value, se, t, p, ci: [value - tCrit * se, value + tCrit * se] }
}

function durbinWatson(xs: Numbers, residuals: Numbers, sse: number): number {
  // Neighbours are meant along x, not in the order of entry. The `map` makes a new array, so
  // sorting leaves `xs` and `residuals` as they were.
  const inOrder = xs
    .map((x, i) => ({ x, e: residuals[i]! }))
    .sort((one, other) => one.x - other.x)
    .map(({ e }) => e)
  // After `slice(1)`, index i of the full list is the predecessor of e. Residuals 1, -1, 1, -1
  // give 12 / 4 = 3, above 2 because they alternate.
  return sse ? listSum(inOrder.slice(1), (e, i) => (e - inOrder[i]!) ** 2) / sse : Number.NaN
}

const square = (x: number) => x * x
