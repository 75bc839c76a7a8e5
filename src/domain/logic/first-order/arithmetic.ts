/** Numbers in first-order formulas. They are doubles, so whatever rounding could decide is either mended or refused. */
import type { Operator } from './syntax.ts'

export const OPERATORS: Record<Operator, (a: number, b: number) => number> = {
  '+': (a, b) => sum(a, b),
  '-': (a, b) => sum(a, -b),
  '*': (a, b) => inRange(a * b, a, b),
  '/': (a, b) => inRange(a / b, a, b),
  '%': (a, b) => remainder(a, b),
  '^': (a, b) => inRange(a ** b, a, b),
}

/** Each takes as many numbers as it names; `min` and `max`, any. */
export const FUNCTIONS = new Map<string, (...values: number[]) => number>([
  ['abs', Math.abs],
  ['sqrt', Math.sqrt],
  ['floor', Math.floor],
  ['ceil', Math.ceil],
  ['mod', remainder],
  ['mcd', gcd],
  ['gcd', gcd],
  ['mcm', lcm],
  ['lcm', lcm],
  ['min', (...values) => Math.min(...values)],
  ['max', (...values) => Math.max(...values)],
])

/** `spend` is told of the work that a test takes. */
export const predicates = (spend: (steps: number) => void) =>
  new Map<string, (...values: number[]) => boolean>([
    ['par', (n) => remainder(n, 2) === 0],
    ['impar', (n) => remainder(n, 2) === 1],
    ['divide', (a, b) => remainder(b, a) === 0],
    ['cuadrado', (n) => Number.isInteger(exact(n)) && Math.round(Math.sqrt(n)) ** 2 === n],
    [
      'primo',
      (n) => {
        if (!Number.isInteger(exact(n)) || n < 2) return false
        for (let d = 2; d * d <= n; d += d === 2 ? 1 : 2) {
          spend(1)
          if (n % d === 0) return false
        }
        return true
      },
    ],
  ])

/** −1, 0 or 1; numbers that differ only by rounding are equal. */
export function compareNumbers(a: number, b: number): number {
  const isClose = Math.abs(a - b) <= 1e-13 * Math.max(Math.abs(a), Math.abs(b))
  if (isClose) exact(a)
  return isClose && !(Number.isInteger(a) && Number.isInteger(b)) ? 0 : Math.sign(a - b)
}

/** A whole number, where the value misses one only by rounding: √2² is even. */
export function mended(value: number): number {
  const whole = Math.round(value)
  return Math.abs(value - whole) <= 4 * Number.EPSILON * Math.abs(value) && Math.abs(value) < 1e12
    ? whole + 0
    : value
}

function exact(value: number): number {
  if (Math.abs(value) <= Number.MAX_SAFE_INTEGER || !Number.isFinite(value)) return value
  throw new Error(
    `${value.toPrecision(4)} pasa de 2⁵³: sus últimas cifras no se conocen, y el resultado depende de ellas.`,
  )
}

/** 2²⁰⁰⁰ is not undefined, and 2⁻²⁰⁰⁰ is not 0. */
function inRange(result: number, a: number, b: number): number {
  if (!a || !b || (result !== 0 && Math.abs(result) !== Infinity)) return result
  throw new Error(
    `Aparece un número demasiado ${result ? 'grande' : 'pequeño'} para calcular con él: reduce el dominio.`,
  )
}

function sum(a: number, b: number): number {
  const size = Math.max(Math.abs(a), Math.abs(b))
  if (Math.abs(a + b) < size / 1000) exact(size)
  return !(Number.isInteger(a) && Number.isInteger(b)) && Math.abs(a + b) <= 1e-14 * size ? 0 : a + b
}

/** With the sign of the divisor. */
function remainder(a: number, b: number): number {
  const quotient = mended(exact(a) / exact(b))
  if (!(Number.isInteger(a) && Number.isInteger(b)) && Number.isInteger(quotient)) return 0
  const rest = a % b
  return rest && Math.sign(rest) !== Math.sign(b) ? rest + b : rest + 0
}

function gcd(a: number, b: number): number {
  if (![exact(a), exact(b)].every(Number.isInteger)) return Number.NaN
  return b ? gcd(b, a % b) : Math.abs(a)
}

function lcm(a: number, b: number): number {
  return a && b ? Math.abs((a / gcd(a, b)) * b) : 0
}
