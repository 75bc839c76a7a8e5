import { numberQuantity, sqrtQuantity } from '../../../domain/quantities/quantity.ts'
import { roundAt } from '../../../domain/statistics/uncertainty/round-uncertainty.ts'
import { complex } from '../../../engines/complex/number.ts'
import { functionNamed, numbersTakenBy } from '../../../engines/functions.ts'
import { finishMeasure, numericValue, toMeasure } from '../values/measure.ts'
import { calculate, measureFunction, negate, propagate, ROUNDING } from '../values/operators.ts'
import { fail } from '../values/value.ts'
import { amountOf, numberOf, type SheetFunction, takes, takesNone } from './arguments.ts'

type Real = (x: number) => number

/** An angle is rounded, so that without this cos 90° would be 6e-17 and tan 90° a number. */
const withZeros =
  (f: Real): Real =>
  (x) =>
    Math.abs(f(x)) < ROUNDING * Math.min(Math.abs(x), 1e3) ? 0 : f(x)
const [sine, cosine] = [withZeros(Math.sin), withZeros(Math.cos)]

/** To the 15 digits that can be trusted: 4.35·100 falls just short of 435. */
const trusted: Real = (x) => (Math.abs(x) < 1e14 ? Number(x.toPrecision(15)) : x)

/** f, its derivative, and whether it takes an angle. */
const SMOOTH = {
  EXP: [Math.exp, Math.exp, false],
  LN: [Math.log, (x) => 1 / x, false],
  LOG10: [Math.log10, (x) => 1 / (x * Math.LN10), false],
  SENO: [sine, cosine, true],
  COS: [cosine, (x) => -sine(x), true],
  TAN: [(x) => sine(x) / cosine(x), (x) => 1 / Math.cos(x) ** 2, true],
  ASENO: [Math.asin, (x) => 1 / Math.sqrt(1 - x * x), false],
  ACOS: [Math.acos, (x) => -1 / Math.sqrt(1 - x * x), false],
  ATAN: [Math.atan, (x) => 1 / (1 + x * x), false],
  SENOH: [Math.sinh, Math.cosh, false],
  COSH: [Math.cosh, Math.sinh, false],
  TANH: [Math.tanh, (x) => 1 / Math.cosh(x) ** 2, false],
  GRADOS: [(x) => (x * 180) / Math.PI, () => 180 / Math.PI, true],
  RADIANES: [(x) => (x * Math.PI) / 180, () => Math.PI / 180, false],
} satisfies Record<string, [Real, Real, boolean]>

const smoothFunctions = Object.fromEntries(
  Object.entries(SMOOTH).map(([name, [f, derivative, angle]]) => [
    name,
    takes(1, 1, ([x]) => measureFunction(amountOf(x), f, derivative, { angle, name })),
  ]),
) as Record<keyof typeof SMOOTH, SheetFunction>

/** One that has no name of its own here, such as SECH: by the name that it has in formulas. */
export function functionOfTable(name: string): SheetFunction | undefined {
  const { real, complex: ofComplex, angle } = functionNamed(name.toLowerCase()) ?? {}
  if (!real) return undefined
  const [fewest, most] = numbersTakenBy(name.toLowerCase())!
  if (most > 1) return plainFunction(fewest, real, most)
  // f(x + ih) = f(x) + ih·f′(x), and h is so small that nothing else is left.
  const slope = (x: number) => (ofComplex ? ofComplex(complex(x, 1e-150)).im / 1e-150 : Number.NaN)
  return takes(1, 1, ([x]) => measureFunction(amountOf(x), real, slope, { angle: angle === 'taken', name }))
}

/** A function of plain numbers: a measure gives it its value in its own unit. */
export function plainFunction(
  count: number,
  f: (...numbers: number[]) => number,
  most = count,
): SheetFunction {
  return takes(count, most, (args) => {
    const result = f(...args.map(numberOf))
    return Number.isFinite(result) ? result : fail('#NUM!', 'Resultado no válido.')
  })
}

export const MATHEMATICS = {
  ...smoothFunctions,
  ABS: takes(1, 1, ([x]) => {
    const amount = amountOf(x)
    return numericValue(amount)! < 0 ? negate(amount) : amount
  }),
  RAIZ: takes(1, 1, ([x]) => {
    const measure = toMeasure(amountOf(x))
    if (measure.x < 0) fail('#NUM!', 'La raíz de un número negativo no es un número real.')
    const root = sqrtQuantity(measure.q)
    return finishMeasure(root, propagate(measure, 0.5 / root.si))
  }),
  POTENCIA: takes(2, 2, ([a, b]) => calculate('^', amountOf(a), amountOf(b))),
  LOG: takes(1, 2, ([x, base]) => {
    const [measure, b] = [toMeasure(amountOf(x)), numberOf(base ?? 10)]
    const result = logarithm(measure.value, b)
    if (!Number.isFinite(result)) fail('#NUM!', 'Logaritmo fuera del dominio.')
    const slope = 1 / (measure.value * measure.factor * Math.log(b))
    return finishMeasure(numberQuantity(result), propagate(measure, slope))
  }),
  PI: takesNone('PI', () => Math.PI),
  REDONDEAR: takes(1, 2, ([x, digits]) => roundAt(numberOf(x), -Math.trunc(numberOf(digits)))),
  ENTERO: plainFunction(1, (x) => Math.floor(trusted(x))),
  TRUNCAR: takes(1, 2, ([x, digits]) => {
    const unit = 10 ** Math.trunc(numberOf(digits))
    return Math.trunc(trusted(numberOf(x) * unit)) / unit
  }),
  SIGNO: plainFunction(1, Math.sign),
  RESIDUO: plainFunction(2, remainder),
  FACT: plainFunction(1, factorial),
  COMBINAT: plainFunction(2, combinations),
  'RAIZ.CUBICA': plainFunction(1, Math.cbrt),
  ATAN2: plainFunction(2, (x, y) => Math.atan2(y, x)),
  ALEATORIO: takesNone('ALEATORIO', Math.random),
  'ALEATORIO.ENTRE': plainFunction(2, (a, b) => {
    const count = Math.floor(b) - Math.ceil(a) + 1
    return count > 0 ? Math.ceil(a) + Math.floor(Math.random() * count) : Number.NaN
  }),
}

/** Whole for the powers of the base: ln 1000 / ln 10 falls just short of 3. */
function logarithm(x: number, base: number): number {
  if (base === 10) return Math.log10(x)
  if (base === 2) return Math.log2(x)
  const quotient = base > 0 ? Math.log(x) / Math.log(base) : Number.NaN
  return base ** Math.round(quotient) === x ? Math.round(quotient) : quotient
}

/** With the sign of b. */
function remainder(a: number, b: number): number {
  const isWhole = Number.isInteger(a) && Number.isInteger(b)
  return !isWhole && Number.isInteger(trusted(a / b)) ? 0 : a - b * Math.floor(a / b)
}

function factorial(n: number): number {
  if (!Number.isInteger(n) || n < 0 || n > 170) return Number.NaN
  let product = 1
  for (let k = 2; k <= n; k++) product *= k
  return product
}

function combinations(n: number, k: number): number {
  if (!Number.isInteger(n) || !Number.isInteger(k) || k < 0 || k > n) return Number.NaN
  const fewer = Math.min(k, n - k)
  let count = 1
  for (let i = 1; i <= fewer && Number.isFinite(count); i++) count = (count * (n - fewer + i)) / i
  return count
}
