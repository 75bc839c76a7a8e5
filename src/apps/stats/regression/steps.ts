/*
 * Turns a finished fit into the titled formulas that explain how it was found. Nothing is fitted
 * again: the sums of a straight line are added up from the points of the fit, and the other
 * numbers are read from its fields. The kind of fit selects one of three explanations, and a step
 * that splits the sum of squares closes each of them.
 */
import { listMean, listSum } from '../../../domain/statistics/lists.ts'
import type { FitResult } from '../../../domain/statistics/regression/fit-model.ts'
import type { StepRecord } from '../../../engines/engine.ts'
import { tex, texFactor } from '../parts/texts.ts'

/** How a fit is found, as a course tells it. */
export function procedureSteps(fit: FitResult): StepRecord[] {
  // The line is told apart by its id first, so it gets its sums even if it also carries
  // `linearized`. What is left over has a single step, worded by its method.
  const steps =
    fit.id === 'linear' ? lineSteps(fit) : fit.linearized ? linearizedSteps(fit) : [solverStep(fit)]
  return [...steps, decomposition(fit)]
}

function lineSteps({ x, y, n, values: [a = 0, b = 0] }: FitResult): StepRecord[] {
  // For (0, 1), (1, 3), (2, 5) these are 3, 9, 13 and 5 with n = 3. The slope formula then gives
  // (39 − 27)/(15 − 9) = 2 and the intercept 3 − 2·1 = 1, which must agree with the `a` and `b`
  // that the fit brings along.
  const sums = {
    x: listSum(x),
    y: listSum(y),
    xy: listSum(x, (value, i) => value * y[i]!),
    'x^2': listSum(x, (value) => value * value),
  }
  // The keys of `sums` are printed as LaTeX, so renaming one changes the formula.
  const written = Object.entries(sums).map(([name, sum]) => `\\Sigma ${name} = ${tex(sum, 8)}`)
  return [
    { title: 'Sumas', latex: [`n = ${n}`, ...written].join(',\\quad ') },
    {
      title: 'Pendiente',
      latex: `b = \\frac{n\\Sigma xy - \\Sigma x\\,\\Sigma y}{n\\Sigma x^2 - (\\Sigma x)^2} = ${tex(b, 8)}`,
    },
    {
      title: 'Ordenada',
      latex: `a = \\bar y - b\\,\\bar x = ${tex(listMean(y), 8)} - ${texFactor(b, 8)}\\cdot ${texFactor(listMean(x), 8)} = ${tex(a, 8)}`,
      why: 'Tavelo no usa estas fórmulas para calcular (pierden cifras con datos grandes): resuelve por QR de Householder con x centrada y escalada, y obtiene lo mismo.',
    },
  ]
}

function linearizedSteps({ id, method, linearized }: FitResult): StepRecord[] {
  const [a = 0, b = 0] = linearized!.params
  // With a negative `a` the curve lies below zero, where only |y| has a logarithm.
  const logarithms = a < 0 ? '\\ln |y| = \\ln |a|' : '\\ln y = \\ln a'
  return [
    {
      title: 'Linealización',
      latex: `${logarithms} + b\\,${id === 'power' ? '\\ln x' : 'x'}`,
      why: 'Se ajusta una recta a los datos transformados: es el atajo de la calculadora.',
    },
    {
      title: 'Resultado del atajo',
      latex: `a = ${tex(a, 7)},\\quad b = ${tex(b, 7)}`,
      why:
        method === 'linealizado'
          ? 'Este es el ajuste mostrado (minimiza el error en ln y).'
          : 'Después Levenberg–Marquardt minimiza el error en y (mínimos cuadrados reales): por eso los parámetros finales cambian un poco.',
    },
  ]
}

function solverStep({ id, method, iterations }: FitResult): StepRecord {
  if (method === 'QR') {
    return {
      title: 'Mínimos cuadrados lineales',
      latex: '\\min_\\beta \\lVert X\\beta - y\\rVert^2,\\quad X = QR,\\quad R\\beta = Q^T y',
      why: 'El modelo es lineal en sus parámetros: se resuelve exactamente por QR (sin formar XᵀX).',
    }
  }
  const seed = id === 'sinusoidal' ? 'barrido de frecuencias' : 'linealización / arranque múltiple'
  // A count of 0 is still written; only a missing one drops the parenthesis.
  const count = iterations === undefined ? '' : ` (${iterations} iteraciones)`
  return {
    title: 'Levenberg–Marquardt',
    latex: '(J^TJ + \\lambda\\,\\operatorname{diag}(J^TJ))\\,\\delta = J^T(y - \\hat y)',
    why: `Se parte de una semilla (${seed}) y se itera hasta que la suma de cuadrados deja de bajar${count}.`,
  }
}

/** A curve that fits worse than the mean leaves nothing to split. */
function decomposition({ sst, ssr, sse }: FitResult): StepRecord {
  // The tiny margin lets rounding pass: with a total of 10, the inequality appears only once the
  // residual exceeds 10.00000001. A total of 0, from equal y values, keeps the usual split.
  const latex =
    sse > sst * (1 + 1e-9) && sst > 0
      ? `SC_{res} = ${tex(sse)} > SC_{tot} = ${tex(sst)}`
      : `SC_{tot} = SC_{reg} + SC_{res}:\\quad ${tex(sst)} = ${tex(ssr)} + ${tex(sse)}`
  return { title: 'Descomposición', latex }
}
