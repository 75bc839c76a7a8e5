/*
 * Describes each curve as an object with its checks, its parameter names and its text, collected
 * in a table by id. Linear models supply a basis whose columns least squares can combine directly.
 * Nonlinear ones supply the function, starting values for data on their own scale, and a
 * conversion that takes the parameters found there back to the original x and y. Text is then
 * written from the converted values, in the order of the parameter names.
 */
import type { Numbers } from '../lists.ts'
import { joinTerms, statNumberAscii, statNumberLatex } from '../number-text.ts'
import { simpleRegression } from './least-squares.ts'
import type { ModelFunction } from './levenberg-marquardt.ts'
import { logistic, logisticStart, sinusoid, sinusoidStart } from './starting-values.ts'

/** The curves that can be fitted to points. */

export interface ModelOptions {
  /** Of a polynomial. */
  degree: number
}

export interface ModelStart {
  params: number[]
  extraStarts?: number[][]
  /** The frequency above which a fitted sinusoid means nothing. */
  wMax?: number
}

interface ModelBase {
  id: string
  name: string
  /** The general form, as text and as LaTeX. */
  short: string
  latex: string
  /**
   * The names stand in the same order as the values that the text functions receive.
   */
  paramNames(options: ModelOptions): string[]
  /** Says why the model cannot be fitted to these points. */
  validate(xs: Numbers, ys: Numbers, options: ModelOptions): string | null
  toLatex(values: Numbers, digits: number): string
  /** For the graphing app. `digits` are those that the coefficients need. */
  toAscii(values: Numbers, digits: number): string
}

/**
 * The literal `type` tells the two kinds of model apart in the union, so code that checks it may
 * then use `basis` or `f`.
 */
export interface LinearModel extends ModelBase {
  type: 'linear'
  /** What the parameters multiply. */
  basis(x: number, options: ModelOptions): number[]
}

export interface NonlinearModel extends ModelBase {
  type: 'nonlinear'
  f: ModelFunction
  /** For data on their own scale. */
  start(xs: Numbers, ys: Numbers): ModelStart
  /** What x is measured from, where that is not its mean. */
  origin?: 0
  /** The parameters in x and y of a curve that was found on the scale. */
  written(values: Numbers, scale: DataScale): number[]
}

/** Data without their size: u = (x − origin)/unit and v = y/height. Years, nanoseconds and amperes are then alike. */
export interface DataScale {
  /**
   * With origin 2000 and unit 5, x = 2010 becomes u = 2; with height 10, y = 30 becomes v = 3.
   */
  origin: number
  unit: number
  height: number
}

export type RegressionModel = LinearModel | NonlinearModel

const twoParams = () => ['a', 'b']
/**
 * A null from `validate` means no objection, so this model takes any points.
 */
const always = () => null

/** y = a + b·t, with t some function of x. */
function straight(
  fields: Pick<LinearModel, 'id' | 'name' | 'short' | 'latex' | 'validate'>,
  t: (x: number) => number,
  [tex, ascii]: [string, string],
): LinearModel {
  // The constant term carries no symbol; the second is written with the symbol of t in the wanted
  // notation.
  const terms = (values: Numbers, symbol: string) => [{ c: values[0]! }, { c: values[1]!, t: symbol }]
  return {
    ...fields,
    type: 'linear',
    paramNames: twoParams,
    // The leading 1 makes the column of the constant. For the hyperbolic model x = 4 gives [1,
    // 0.25].
    basis: (x) => [1, t(x)],
    toLatex: (values, digits) => `y = ${joinTerms(terms(values, tex), 'tex', digits)}`,
    toAscii: (values, digits) => joinTerms(terms(values, ascii), 'ascii', digits - 4),
  }
}

const linear = straight(
  { id: 'linear', name: 'Lineal', short: 'y = a + bx', latex: 'y = a + bx', validate: always },
  (x) => x,
  ['x', 'x'],
)

const polynomial: LinearModel = {
  id: 'polynomial',
  name: 'Polinómica',
  short: 'y = a₀ + a₁x + … + aₖxᵏ',
  latex: 'y = a_0 + a_1x + \\cdots + a_kx^k',
  type: 'linear',
  paramNames: ({ degree }) => Array.from({ length: degree + 1 }, (_, j) => `a${j}`),
  validate: (xs, _, { degree }) => {
    // The degree is checked before the points, since the count below means nothing for a degree
    // that is no whole number.
    if (!(Number.isInteger(degree) && degree >= 1 && degree <= 8)) {
      return 'El grado del polinomio debe ser un entero entre 1 y 8.'
    }
    // Repeated x add no information about the shape, so distinct values are counted: x = 1, 1, 2
    // has two of them and cannot carry degree 2, which needs three.
    const count = new Set(xs).size
    if (count > degree) return null
    return `Un polinomio de grado ${degree} necesita al menos ${degree + 1} valores distintos de x (hay ${count}).`
  },
  // For x = 2 and degree 3 this is [1, 2, 4, 8]. In JavaScript 0 ** 0 is 1, so the constant column
  // holds at x = 0 as well.
  basis: (x, { degree }) => Array.from({ length: degree + 1 }, (_, j) => x ** j),
  toLatex: (values, digits) => `y = ${joinTerms(powersOf('x', values, 'tex'), 'tex', digits)}`,
  toAscii: (values, digits) => joinTerms(powersOf('x', values, 'ascii'), 'ascii', digits - 4),
}

const logarithmic = straight(
  {
    id: 'logarithmic',
    name: 'Logarítmica',
    short: 'y = a + b·ln x',
    latex: 'y = a + b\\ln x',
    validate: (xs) =>
      xs.some((x) => x <= 0) ? 'La logarítmica necesita x > 0 (ln x no existe para x ≤ 0).' : null,
  },
  Math.log,
  ['\\ln x', 'ln(x)'],
)

const hyperbolic = straight(
  {
    id: 'hyperbolic',
    name: 'Hiperbólica',
    short: 'y = a + b/x',
    latex: 'y = a + \\frac{b}{x}',
    // `includes` treats −0 and 0 as equal, so both are refused before 1/x could become infinite.
    validate: (xs) => (xs.includes(0) ? 'La hiperbólica no admite x = 0.' : null),
  },
  (x) => 1 / x,
  ['\\frac{1}{x}', '(1/x)'],
)

const exponential: NonlinearModel = {
  id: 'exponential',
  name: 'Exponencial',
  short: 'y = a·e^(bx)',
  latex: 'y = a\\,e^{bx}',
  type: 'nonlinear',
  paramNames: twoParams,
  validate: (_, ys) =>
    hasOneSign(ys)
      ? null
      : 'La exponencial a·e^{bx} necesita todas las y del mismo signo y distintas de 0 (se linealiza con ln y).',
  f: (x, params) => params[0]! * Math.exp(params[1]! * x),
  start: logarithmicLine,
  // Substituting u = (x − origin)/unit splits off the factor e^(−b·origin/unit), which moves into
  // a. Far from 0 it can underflow: growth by a factor of 3 per year around the year 2000 needs
  // about e^(−2197), which is 0 in double precision.
  written: ([a = 0, b = 0], { origin, unit, height }) => [
    a * height * Math.exp((-b * origin) / unit),
    b / unit,
  ],
  toLatex: ([a = 0, b = 0], digits) =>
    `y = ${statNumberLatex(a, digits)}\\,e^{${joinTerms([{ c: b, t: 'x' }], 'tex', digits)}}`,
  toAscii: ([a = 0, b = 0], digits) => `${statNumberAscii(a, digits)}*exp(${statNumberAscii(b, digits)}*x)`,
}

const power: NonlinearModel = {
  id: 'power',
  name: 'Potencial',
  short: 'y = a·x^b',
  latex: 'y = a\\,x^{b}',
  type: 'nonlinear',
  paramNames: twoParams,
  // The logarithm of x is taken for the starting values, so x is checked before the signs of y.
  validate: (xs, ys) => {
    if (xs.some((x) => x <= 0)) return 'La potencial necesita x > 0 (se linealiza con ln x).'
    return hasOneSign(ys) ? null : 'La potencial necesita todas las y del mismo signo y distintas de 0.'
  },
  f: (x, params) => params[0]! * x ** params[1]!,
  // a·x^b equals a·e^(b·ln x), so the line of the exponential serves here too once ln x takes the
  // place of x.
  start: (xs, ys) => logarithmicLine(xs.map(Math.log), ys),
  origin: 0,
  // Only a change of unit keeps the form a·x^b, which is why the origin is fixed at 0. With a = 3,
  // b = 2, unit 10 and height 1, a becomes 0.03 and b stays 2.
  written: ([a = 0, b = 0], { unit, height }) => [a * height * unit ** -b, b],
  toLatex: ([a = 0, b = 0], digits) =>
    `y = ${statNumberLatex(a, digits)}\\,x^{${statNumberLatex(b, digits)}}`,
  toAscii: ([a = 0, b = 0], digits) => `${statNumberAscii(a, digits)}*x^(${statNumberAscii(b, digits)})`,
}

const logisticModel: NonlinearModel = {
  id: 'logistic',
  name: 'Logística',
  short: 'y = L/(1 + e^(−k(x − x₀)))',
  latex: 'y = \\frac{L}{1 + e^{-k(x - x_0)}}',
  type: 'nonlinear',
  paramNames: () => ['L', 'k', 'x0'],
  validate: (xs) => {
    if (xs.length < 4) return 'La logística necesita al menos 4 puntos.'
    // Repeated x count towards the 4 points but not towards the 3 distinct values, so both
    // conditions are needed.
    return new Set(xs).size < 3 ? 'La logística necesita al menos 3 valores distintos de x.' : null
  },
  f: logistic,
  start: logisticStart,
  // L is a height, k a rate per unit of x, and x0 a place on the axis. With origin 1950 and unit
  // 5, x0 = 3 on the scale is the year 1965.
  written: ([L = 0, k = 0, x0 = 0], { origin, unit, height }) => [L * height, k / unit, origin + unit * x0],
  toLatex: ([L = 0, k = 0, x0 = 0], digits) => {
    // The signs are worked into the formula: k = −1.4 and x0 = −2 give 1.4(x + 2) instead of a
    // double minus.
    const exponent = `${k >= 0 ? '-' : ''}${statNumberLatex(Math.abs(k), digits)}(x ${x0 >= 0 ? '-' : '+'} ${statNumberLatex(Math.abs(x0), digits)})`
    return `y = \\frac{${statNumberLatex(L, digits)}}{1 + e^{${exponent}}}`
  },
  toAscii: (values, digits) => {
    // Here the numbers keep their own signs, and the parentheses around k and x0 keep a negative
    // one readable as an expression.
    const [L, k, x0] = values.map((value) => statNumberAscii(value, digits))
    return `${L}/(1+exp(-(${k})*(x-(${x0}))))`
  },
}

const sinusoidal: NonlinearModel = {
  id: 'sinusoidal',
  name: 'Sinusoidal',
  short: 'y = A·sen(ωx + φ) + C',
  latex: 'y = A\\sin(\\omega x + \\varphi) + C',
  type: 'nonlinear',
  paramNames: () => ['A', 'ω', 'φ', 'C'],
  validate: (xs) => {
    if (xs.length < 5) return 'La sinusoidal necesita al menos 5 puntos.'
    return new Set(xs).size < 5 ? 'La sinusoidal necesita al menos 5 valores distintos de x.' : null
  },
  f: sinusoid,
  start: sinusoidStart,
  // ω·(x − origin)/unit + φ is (ω/unit)·x plus a constant, so the shift of the origin goes wholly
  // into the phase.
  written: ([A = 0, w = 0, phase = 0, C = 0], { origin, unit, height }) => [
    A * height,
    w / unit,
    phase - (w * origin) / unit,
    C * height,
  ],
  toLatex: ([A = 0, w = 0, phase = 0, C = 0], digits) => {
    const inside = joinTerms([{ c: w, t: 'x' }, { c: phase }], 'tex', digits)
    return `y = ${statNumberLatex(A, digits)}\\sin\\left(${inside}\\right) ${C < 0 ? '-' : '+'} ${statNumberLatex(Math.abs(C), digits)}`
  },
  toAscii: (values, digits) => {
    // The phase and C are put in parentheses below, because a negative value would otherwise
    // follow a plus sign directly.
    const [A, w, phase, C] = values.map((value) => statNumberAscii(value, digits))
    return `${A}*sin(${w}*x+(${phase}))+(${C})`
  },
}

/** By id, in the order of selectors. */
export const RegressionModelTable: Readonly<Record<string, RegressionModel>> = {
  linear,
  polynomial,
  exponential,
  logarithmic,
  power,
  hyperbolic,
  logistic: logisticModel,
  sinusoidal,
}

/**
 * Keys come out in the order in which the table lists them, so moving an entry there moves it
 * here.
 */
export const REGRESSION_MODEL_IDS = Object.keys(RegressionModelTable)

/** The terms of a polynomial in `symbol`, the highest power first. */
export function powersOf(symbol: string, coefficients: Numbers, mode: 'tex' | 'ascii') {
  const power = (j: number) => (mode === 'tex' ? `${symbol}^{${j}}` : `${symbol}^${j}`)
  // The index is the exponent: [5, 0, 3] gives the terms 3·x^2, 0·x and 5. The constant has no
  // symbol and the first power no exponent. `toReversed` leaves the caller's array alone.
  return coefficients
    .map((c, j) => ({ c, t: j === 0 ? undefined : j === 1 ? symbol : power(j) }))
    .toReversed()
}

/**
 * A single 0 fails both tests, as ln 0 is not finite. An empty list passes.
 */
function hasOneSign(ys: Numbers): boolean {
  return ys.every((y) => y > 0) || ys.every((y) => y < 0)
}

/** a and b of y = a·e^(bt), from the line through ln |y|. */
function logarithmicLine(ts: Numbers, ys: Numbers): ModelStart {
  // The first y speaks for the rest, which holds only after `validate` has made sure of one sign.
  // For negative data the line goes through ln(−y), and the sign returns with a.
  const sign = ys[0]! < 0 ? -1 : 1
  const [intercept, slope] = simpleRegression(
    ts,
    ys.map((y) => Math.log(sign * y)),
  )
  return { params: [sign * Math.exp(intercept), slope] }
}
