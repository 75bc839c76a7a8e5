import { extent, listMean, type Numbers, sampleSd } from '../lists.ts'
import { digitsToShow, joinTerms, statNumberLatex } from '../number-text.ts'
import { StatsError } from '../stats-error.ts'
import { type Matrix, qrLeastSquares } from './least-squares.ts'
import { levenbergMarquardt, parameterGradient, sumSquaredErrors } from './levenberg-marquardt.ts'
import {
  type DataScale,
  type LinearModel,
  type ModelOptions,
  type ModelStart,
  type NonlinearModel,
  powersOf,
  type RegressionModel,
} from './models.ts'

export interface FitOptions {
  /** Of a polynomial. */
  degree?: number
  /** `linearized`: the calculators' line through ln y, for exponential and power models. */
  method?: 'lm' | 'linearized'
  conf?: number
  /** Earlier fits of nearly the same points: a nonlinear model starts from its own one instead of searching. */
  from?: readonly { id: string; values: Numbers }[]
}

/** A fitted curve, before anything is said about how well it fits. */
export interface Solution {
  method: 'QR' | 'linealizado' | 'Levenberg–Marquardt'
  values: number[]
  covUnit: number[][] | null
  /** How many digits `values` need for the curve to have ten. */
  digits?: number
  warnings: string[]
  extras: SolutionExtras
}

/** What only some models have to tell. */
export interface SolutionExtras {
  /** The polynomial in u = (x − mean)/scale, which keeps its digits however far x is from 0. */
  centered?: { mean: number; scale: number; coefs: number[]; latex: string }
  /** The covariance of the coefficients of a polynomial, for errors of variance 1. */
  covRawUnit?: number[][]
  /** Exponential and power models: what the line through ln y gives. */
  linearized?: { params: number[] }
  iterations?: number
}

/** Finds the parameters of a model: exactly when they enter linearly, otherwise step by step. */
export function solveModel(model: RegressionModel, xs: Numbers, ys: Numbers, options: FitOptions): Solution {
  if (model.type === 'nonlinear') return solveNonlinear(model, xs, ys, options)
  const degree = options.degree ?? 2
  if (model.id === 'linear') return solvePolynomial(xs, ys, 1)
  return model.id === 'polynomial' ? solvePolynomial(xs, ys, degree) : solveLinear(model, xs, ys, { degree })
}

/** The curve of a solution, and its derivatives by the parameters that `covUnit` belongs to. */
export function curveOf(model: RegressionModel, values: Numbers, centered?: SolutionExtras['centered']) {
  if (model.type === 'nonlinear') {
    return {
      f: (x: number) => model.f(x, values),
      gradient: (x: number) => parameterGradient(model.f, x, values),
    }
  }
  const gradient = centered
    ? (x: number) => centered.coefs.map((_, j) => ((x - centered.mean) / centered.scale) ** j)
    : (x: number) => model.basis(x, { degree: values.length - 1 })
  return { f: (x: number) => dot(centered?.coefs ?? values, gradient(x)), gradient }
}

function solveLinear(model: LinearModel, xs: Numbers, ys: Numbers, options: ModelOptions): Solution {
  const { beta, XtXinv } = qrLeastSquares(
    columnsOf(xs, (x) => model.basis(x, options)),
    ys,
  )
  return {
    method: 'QR',
    values: beta,
    covUnit: XtXinv,
    warnings: [],
    extras: {},
  }
}

/** Solves in u = (x − mean)/scale and expands the powers afterwards. */
function solvePolynomial(xs: Numbers, ys: Numbers, degree: number): Solution {
  const mean = listMean(xs)
  const scale = sampleSd(xs, mean) || 1
  const powers = (x: number) => Array.from({ length: degree + 1 }, (_, j) => ((x - mean) / scale) ** j)
  const { beta, XtXinv } = qrLeastSquares(columnsOf(xs, powers), ys)

  const T = expansionMatrix(degree, mean, scale)
  const reach = Math.max(...extent(xs).map(Math.abs))
  const height = Math.max(...extent(ys).map(Math.abs))
  const sizes = T.map((row, j) => Math.abs(dot(row, beta)) * reach ** j)
  // What adds less than rounding noise to y is no coefficient.
  const values = T.map((row, j) => (sizes[j]! < 1e-12 * height ? 0 : dot(row, beta)))
  const covRawUnit = T.map((row) =>
    T.map((other) =>
      dot(
        row,
        XtXinv.map((line) => dot(line, other)),
      ),
    ),
  )

  const [m, s] = [statNumberLatex(Math.abs(mean), digitsToShow(mean, scale)), statNumberLatex(scale)]
  const numerator = `x ${mean < 0 ? '+' : '-'} ${m}`
  const warnings: string[] = []
  if (degree >= 3 && Math.abs(mean) / scale > 50) {
    warnings.push(
      'Los coeficientes en x están mal condicionados (x lejos de 0): la forma centrada en u es la fiable; las predicciones sí son exactas.',
    )
  }
  return {
    method: 'QR',
    values,
    covUnit: XtXinv,
    // Terms that are larger than their sum take its first digits with them.
    digits: Math.min(17, 10 + Math.max(0, Math.ceil(Math.log10(Math.max(...sizes) / height || 1)))),
    warnings,
    extras: {
      centered: {
        mean,
        scale,
        coefs: beta,
        latex: `y = ${joinTerms(powersOf('u', beta, 'tex'))},\\quad u = \\frac{${numerator}}{${s}}`,
      },
      covRawUnit,
    },
  }
}

function solveNonlinear(model: NonlinearModel, xs: Numbers, ys: Numbers, options: FitOptions): Solution {
  const { f, id } = model
  const scale = scaleOf(model, xs, ys)
  const { origin, unit, height } = scale
  const [us, vs] = [xs.map((x) => (x - origin) / unit), ys.map((y) => y / height)]
  const isLinearizable = id === 'exponential' || id === 'power'
  const warnings: string[] = []
  // The line through ln y costs nothing, and the report shows it: only real searches are saved.
  const earlier = isLinearizable ? undefined : options.from?.find((fit) => fit.id === id)
  const start: ModelStart = earlier
    ? {
        params: model.written(earlier.values, { origin: -origin / unit, unit: 1 / unit, height: 1 / height }),
      }
    : model.start(us, vs)
  const linearized = isLinearizable ? { params: model.written(start.params, scale) } : undefined

  let found = start.params
  let iterations: number | undefined
  if (isLinearizable && options.method === 'linearized') {
    warnings.push(
      'Ajuste linealizado (como la calculadora): minimiza el error en ln y, no en y. El R² se da en la escala original.',
    )
  } else {
    const fits = [start.params, ...(start.extraStarts ?? [])].map((params) =>
      levenbergMarquardt(f, us, vs, params),
    )
    const best = fits.reduce((least, fit) => (fit.sse < least.sse ? fit : least))
    found = best.params
    iterations = best.iterations
    if (start.wMax !== undefined && Math.abs(found[1]!) > start.wMax * 1.0001) {
      found = start.params
      warnings.push(
        'El afinado se salía del tope de Nyquist (frecuencia demasiado alta para el espaciado de x): se conserva el resultado del barrido.',
      )
    }
    if (!best.converged && Number.isFinite(best.sse)) {
      warnings.push('Levenberg–Marquardt no confirmó la convergencia: revisa el ajuste en la gráfica.')
    }
  }
  let values = model.written(found, scale)
  if (!Number.isFinite(sumSquaredErrors(f, xs, ys, values))) {
    throw new StatsError(
      `${model.name}: no se encontró ningún ajuste con valores finitos. Prueba con x más cerca de 0 u otro modelo.`,
    )
  }
  if (id === 'sinusoidal') values = normalizedSinusoid(values)

  const { gradient } = curveOf(model, values)
  let covUnit: number[][] | null = null
  try {
    covUnit = qrLeastSquares(columnsOf(xs, gradient), ys).XtXinv
  } catch (error) {
    if (!(error instanceof StatsError)) throw error
    warnings.push('Los parámetros no quedan bien determinados (jacobiano singular): no hay errores típicos.')
  }
  return {
    method: iterations === undefined ? 'linealizado' : 'Levenberg–Marquardt',
    values,
    covUnit,
    warnings,
    extras: { ...(linearized && { linearized }), ...(iterations !== undefined && { iterations }) },
  }
}

/** Where the data lie, and how large they are. */
function scaleOf({ origin }: NonlinearModel, xs: Numbers, ys: Numbers): DataScale {
  const [low, high] = extent(xs)
  const height = Math.max(...extent(ys).map(Math.abs)) || 1
  if (origin === undefined) return { origin: listMean(xs), unit: high - low, height }
  return { origin, unit: Math.exp(listMean(xs.map(Math.log))), height }
}

/** The same curve with A ≥ 0, ω ≥ 0 and φ in (−π, π]. */
function normalizedSinusoid([A = 0, w = 0, phase = 0, C = 0]: Numbers): number[] {
  const isBackward = w < 0
  const height = isBackward ? -A : A
  const turned = (isBackward ? -phase : phase) + (height < 0 ? Math.PI : 0)
  const turns = Math.ceil((turned - Math.PI) / (2 * Math.PI))
  return [Math.abs(A), Math.abs(w), turned - 2 * Math.PI * turns, C]
}

/** Row j holds what each power of u gives to xʲ. */
function expansionMatrix(degree: number, mean: number, scale: number): Matrix {
  const T = Array.from({ length: degree + 1 }, () => new Array<number>(degree + 1).fill(0))
  T[0]![0] = 1
  for (let power = 1; power <= degree; power++) {
    for (let j = 0; j <= power; j++) {
      T[j]![power] = ((T[j - 1]?.[power - 1] ?? 0) - mean * T[j]![power - 1]!) / scale
    }
  }
  return T
}

function columnsOf(xs: Numbers, row: (x: number) => number[]): number[][] {
  const rows = xs.map(row)
  return rows[0]!.map((_, j) => rows.map((entries) => entries[j]!))
}

function dot(a: Numbers, b: Numbers): number {
  let sum = 0
  for (let i = 0; i < a.length; i++) sum += a[i]! * b[i]!
  return sum
}
