/*
 * Judges the fit of data to a normal distribution by a test and by a plot. shapiroWilk sorts the
 * data, compares the spread that normal scores predict with the actual sum of squares, and derives
 * p from the part left over; shapiroWilkTest wraps the outcome as a test result. normalQq pairs
 * the sorted data with their scores and lays a line through the quartiles.
 */
import { sortedQuantile } from '../descriptive/quartiles.ts'
import { normalQuantile, normalTail } from '../functions/normal.ts'
import { buildTest, type TestResult } from '../inference/test-result.ts'
import { finiteNumbers, listMean, listSum, type Numbers, sortedCopy, sumOfSquares } from '../lists.ts'
import { readAlpha, type Typed } from '../readers.ts'
import { StatsError } from '../stats-error.ts'

/** Whether data look normal: Shapiro and Wilk's test, and the points of a Q-Q plot. */

export interface ShapiroWilk {
  W: number
  p: number
  n: number
  /** The coefficients of the outer differences, the largest first. */
  a: number[]
}

export interface NormalQq {
  /** The normal scores, beside the sorted data. */
  theo: number[]
  sample: number[]
  /** Through the quartiles. */
  line: { slope: number; intercept: number }
}

/** Royston's algorithm AS R94 (1995). */
export function shapiroWilk(list: readonly unknown[]): ShapiroWilk {
  const x = sortedCopy(finiteNumbers(list))
  const n = x.length
  if (n < 3) throw new StatsError('Shapiro–Wilk necesita al menos 3 datos.')
  if (n > 5000) throw new StatsError('Shapiro–Wilk admite como máximo 5000 datos.')
  // The bound grows with the data, so rounding noise counts as equality in any unit; `<=` also
  // catches a list of zeros.
  if (x[n - 1]! - x[0]! <= 4 * Number.EPSILON * Math.max(...[x[0]!, x[n - 1]!].map(Math.abs))) {
    throw new StatsError('Todos los datos son iguales: la normalidad no se puede contrastar.')
  }
  const a = shapiroCoefficients(n)
  const mean = listMean(x)
  const total = sumOfSquares(x, mean)
  // Each coefficient weighs the gap between a pair of values mirrored around the middle, which
  // needs the ascending order. For [1, 2, 3], b = √½ · 2 = √2, the total is 2 and W = 1.
  const b = listSum(a, (c, i) => c * (x[n - 1 - i]! - x[i]!))
  // 1 − W by what the line of normal scores leaves over: W itself is often next to 1.
  const half = n / 2
  // Spreads the half list `a` over all places: for n = 5 the scores are −a₀, −a₁, 0, a₁, a₀. Their
  // squares add up to 1, which is why the residuals below amount to 1 − W.
  const scoreOf = (i: number) => (i < Math.floor(half) ? -a[i]! : i >= Math.ceil(half) ? a[n - 1 - i]! : 0)
  const left = listSum(x, (value, i) => (value - mean - b * scoreOf(i)) ** 2) / total
  return { W: Math.min(1, (b * b) / total), p: shapiroP(left, n), n, a }
}

export function shapiroWilkTest(list: readonly unknown[], options: { alpha?: Typed } = {}): TestResult {
  const { W, p, n } = shapiroWilk(list)
  return buildTest({
    name: 'Shapiro–Wilk (normalidad)',
    h0: '\\text{los datos proceden de una población normal}',
    h1: '\\text{no proceden de una normal}',
    claim: 'los datos no proceden de una población normal',
    tail: 'less',
    fixedTail: true,
    alpha: readAlpha(options.alpha),
    statSym: 'W',
    stat: W,
    p,
    rows: [
      ['n', n],
      ['W', W],
    ],
    warnings:
      n > 2000
        ? [
            'Con muestras muy grandes cualquier desviación mínima resulta significativa: mira también el gráfico Q-Q.',
          ]
        : [],
  })
}

export function normalQq(list: readonly unknown[]): NormalQq {
  const sample = sortedCopy(finiteNumbers(list))
  const n = sample.length
  if (n < 2) throw new StatsError('Hacen falta al menos 2 datos para el gráfico Q-Q.')
  // Either offset keeps the probabilities strictly between 0 and 1 and symmetric around ½, so
  // every score is finite. For n = 12 they are 0.5/12, 1.5/12 and so on.
  const a = n <= 10 ? 3 / 8 : 0.5
  const theo = sample.map((_, i) => normalQuantile((i + 1 - a) / (n + 1 - 2 * a)))
  const [q1, q3] = [sortedQuantile(sample, 0.25), sortedQuantile(sample, 0.75)]
  const z = normalQuantile(0.75)
  const slope = (q3 - q1) / (2 * z)
  return { theo, sample, line: { slope, intercept: q1 + slope * z } }
}

/** Polynomials of AS R94, constant term first. */
const FIRST = [0, 0.221157, -0.147981, -2.07119, 4.434685, -2.706056]
const SECOND = [0, 0.042981, -0.293762, -1.752461, 5.682633, -3.582633]
/**
 * These polynomials take n itself, those of LARGE its logarithm.
 */
const SMALL = {
  shift: [-2.273, 0.459],
  mean: [0.544, -0.39978, 0.025054, -6.714e-4],
  logSd: [1.3822, -0.77857, 0.062767, -0.0020322],
}
const LARGE = {
  mean: [-1.5861, -0.31082, -0.083751, 0.0038915],
  logSd: [-0.4803, -0.082676, 0.0030302],
}

/**
 * Works from the last coefficient inwards: [−2.273, 0.459] at 10 gives 0.459 · 10 − 2.273 = 2.317.
 */
function polynomial(coefficients: Numbers, x: number): number {
  return coefficients.reduceRight((sum, c) => sum * x + c, 0)
}

function shapiroCoefficients(n: number): number[] {
  if (n === 3) return [Math.SQRT1_2]
  // The lower half of the scores, most extreme first and all negative; the minus signs below turn
  // them into positive coefficients.
  const m = Array.from({ length: Math.floor(n / 2) }, (_, i) => normalQuantile((i + 0.625) / (n + 0.25)))
  const squares = 2 * listSum(m, (score) => score * score)
  const u = 1 / Math.sqrt(n)
  const outer = [polynomial(FIRST, u) - m[0]! / Math.sqrt(squares)]
  if (n > 5) outer.push(polynomial(SECOND, u) - m[1]! / Math.sqrt(squares))
  const taken = listSum(outer, (a) => a * a)
  const left = squares - 2 * listSum(m.slice(0, outer.length), (score) => score * score)
  // Shrinks the remaining scores so that the full set of squares still adds up to 1 after the
  // outer one or two were set by polynomial.
  const scale = Math.sqrt(left / (1 - 2 * taken))
  return [...outer, ...m.slice(outer.length).map((score) => -score / scale)]
}

/** The p-value from 1 − W. */
function shapiroP(left: number, n: number): number {
  // For three values p has a closed form: 1 − W = ¼ gives asin(½) = π/6 and p = 0. The clamps
  // absorb rounding beyond either end.
  if (n === 3) return Math.max(0, 1 - (6 / Math.PI) * Math.asin(Math.sqrt(Math.min(1, left))))
  const y = Math.log(left)
  if (n > 11) {
    const logN = Math.log(n)
    return normalTail((y - polynomial(LARGE.mean, logN)) / Math.exp(polynomial(LARGE.logSd, logN)))
  }
  const shift = polynomial(SMALL.shift, n)
  // The logarithm below needs y under the shift. For n = 4 the shift is −0.437, so a 1 − W of
  // about 0.646 or more ends here with a p of practically zero.
  if (y >= shift) return 1e-99
  return normalTail((-Math.log(shift - y) - polynomial(SMALL.mean, n)) / Math.exp(polynomial(SMALL.logSd, n)))
}
