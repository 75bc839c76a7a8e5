import type { Numbers } from '../lists.ts'
import { StatsError } from '../stats-error.ts'
import { fitModel } from './fit-model.ts'
import { RegressionModelTable } from './models.ts'
import { shownDigits } from './shown-digits.ts'
import { curveOf } from './solve-model.ts'

/** The six curves that the graphs and the spreadsheet lay through points, by the names that users type. */
export type GraphFitModel = 'lineal' | 'cuadratica' | 'cubica' | 'exponencial' | 'potencial' | 'logaritmica'

export interface GraphFitResult {
  /** The curve as a graph line in x. Its coefficients have ten digits, or more where its terms cancel. */
  expr: string
  /** On the plain scale of y for every model. */
  r2: number
  name: string
  /** From the constant up; of the exponential and the power, those of the line through ln y. */
  coef: number[]
  f(x: number): number
  /** How many digits the shown equation needs, from so many on. */
  shownDigits(least: number): number
}

/** Fits as a calculator does: exponentials and powers by a line through ln y. Throws a `StatsError` for the user. */
export function leastSquaresFit(points: readonly Numbers[], model: string): GraphFitResult {
  if (!Object.hasOwn(MODELS, model)) {
    throw new StatsError('Modelo: lineal, cuadratica, cubica, exponencial, potencial o logaritmica.')
  }
  const { name, id, degree = 1, needs, write } = MODELS[model as GraphFitModel]
  if (points.length <= degree) throw new StatsError(`Hacen falta al menos ${degree + 1} puntos.`)
  const [xs, ys] = [points.map((point) => point[0]!), points.map((point) => point[1]!)]
  if (needs && !xs.every((x, i) => needs.holds(x, ys[i]!))) throw new StatsError(needs.message)
  if (new Set(xs).size <= degree) {
    throw new StatsError('Los puntos no determinan el modelo (x repetidas o alineadas).')
  }
  const fit = fitModel(id, xs, ys, { degree, method: 'linearized' })
  const digitsFrom = (least: number) =>
    shownDigits(fit.values, least, ys, (values) => xs.map(curveOf(RegressionModelTable[id]!, values).f))
  const digits = digitsFrom(10)
  return {
    expr: write(fit.values.map((value) => `(${Number(value.toPrecision(digits))})`)),
    r2: fit.r2,
    name,
    coef: fit.linearized ? [Math.log(fit.values[0]!), fit.values[1]!] : fit.values,
    f: fit.f,
    shownDigits: digitsFrom,
  }
}

interface Model {
  name: string
  /** What `fitModel` calls it. */
  id: string
  degree?: number
  needs?: { holds(x: number, y: number): boolean; message: string }
  write(coefficients: string[]): string
}

const polynomial = (name: string, degree: number): Model => ({
  name,
  id: 'polynomial',
  degree,
  write: (coefficients) => coefficients.map((c, k) => (k ? `${c}*x^${k}` : c)).join(' + '),
})

const MODELS: Record<GraphFitModel, Model> = {
  lineal: polynomial('Lineal', 1),
  cuadratica: polynomial('Cuadrática', 2),
  cubica: polynomial('Cúbica', 3),
  exponencial: {
    name: 'Exponencial',
    id: 'exponential',
    needs: { holds: (_, y) => y > 0, message: 'El ajuste exponencial necesita y > 0.' },
    write: ([a, b]) => `${a}*exp(${b}*x)`,
  },
  potencial: {
    name: 'Potencial',
    id: 'power',
    needs: { holds: (x, y) => x > 0 && y > 0, message: 'El ajuste potencial necesita x > 0 e y > 0.' },
    write: ([a, b]) => `${a}*x^${b}`,
  },
  logaritmica: {
    name: 'Logarítmica',
    id: 'logarithmic',
    needs: { holds: (x) => x > 0, message: 'El ajuste logarítmico necesita x > 0.' },
    write: ([a, b]) => `${a} + ${b}*ln(x)`,
  },
}
