import type { GraphFitResult } from '../../../domain/statistics/regression/graph-fit.ts'
import { recognizeClosedForm } from '../../../engines/numeric/closed-form.ts'
import { mathNumber } from '../../../engines/numeric/library.ts'
import { numericText } from '../../../engines/numeric/preprocess.ts'
import { greekNames } from '../../../engines/tree/names.ts'
import type { Tree } from '../../../engines/tree/tree.ts'
import { writeText } from '../../../engines/tree/write-text.ts'
import { formatNumber } from '../numbers.ts'
import { compileFormula, type Values } from './formula.ts'
import { formula } from './line.ts'

/** The equations of curves that the program finds: what a student copies from the list. */

/** `y = 2x + 1`, from the coefficients of a line, upwards. */
export function lineEquation(constant: number, slope: number): string | undefined {
  return equation([term(slope, 'x'), term(constant, '')])
}

/** `y = 1 + (x − 2)/3`, from the coefficients upwards, with fractions where they are some. */
export function taylorEquation(coefficients: number[], at: number): string | undefined {
  const step = at ? `(x ${at < 0 ? '+' : '−'} ${formatNumber(Math.abs(at), 6)})` : 'x'
  const size = Math.max(...coefficients.map(Math.abs))
  const terms = coefficients.map((value, k) => {
    const [p, q] =
      recognizeClosedForm(value)
        ?.text.match(/^-?(\d+)\/(\d+)$/)
        ?.slice(1) ?? []
    const exact = Math.abs(value) < 1e-15 * size ? 0 : value
    return q ? term(Math.sign(value) * Number(p), power(step, k), `/${q}`) : term(exact, power(step, k))
  })
  return equation(terms)
}

const power = (base: string, k: number) => (k === 0 ? '' : k === 1 ? base : `${base}^${k}`)

/** Signed: `+ 2x^2`. Nothing for a zero. */
function term(value: number, factor: string, divisor = '', digits = 6): string {
  const size = formatNumber(Math.abs(value), digits)
  return value === 0
    ? ''
    : `${value < 0 ? '−' : '+'} ${factor && size === '1' ? '' : size}${factor}${divisor}`
}

function equation(terms: string[]): string | undefined {
  const sum = terms.filter(Boolean).join(' ').replace(/^\+ /, '').replace(/^− /, '−')
  return /[—∞]/.test(sum) ? undefined : `y = ${sum || '0'}`
}

export function fitEquation({ expr, shownDigits }: GraphFitResult) {
  const digits = shownDigits(6)
  const values = [...expr.matchAll(NUMBER)].map(([, value]) => Number(value))
  if (/x\^1$|x\^1 /.test(expr)) {
    return equation(values.map((value, k) => term(value, power('x', k), '', digits)).reverse())
  }
  const [a = 0, b = 0] = values
  if (expr.includes('ln')) return equation([term(a, '', '', digits), term(b, ' ln(x)', '', digits)])
  const exponent = formatNumber(b, digits)
  return equation([term(a, expr.includes('exp') ? ` e^(${exponent}x)` : ` x^${exponent}`, '', digits)])
}

/** The derivative by the rules, when it is short and agrees with the drawn one. */
export function derivativeEquation(f: Tree, order: number, drawn: Tree, values: Values) {
  try {
    const source = numericText(f)
    if (source.length > 200) return
    let tree = mathNumber.parse(source.replace(/\bln\b/g, 'log'))
    for (let k = 0; k < order; k++) tree = mathNumber.simplify(mathNumber.derivative(tree, 'x'))
    const text = tree.toString({ parenthesis: 'auto' }).replace(/\blog\b/g, 'ln')
    const [found, right] = [formula(text), drawn].map((one) => compileFormula(one, ['x'])(values))
    // ln x has its slope for positive x alone, and 1/x everywhere.
    const places = PROBES.filter((x) => Number.isFinite(right!(x)))
    const agrees = places.every((x) => Math.abs(found!(x) - right!(x)) <= 1e-8 * (1 + Math.abs(right!(x))))
    return agrees && places.length && text.length < 120 ? `y = ${handwritten(text)}` : undefined
  } catch {
    // Some functions have no rule.
  }
}

const handwritten = (text: string) =>
  readable(text)
    .replace(/\d+\.\d{6,}/g, (value) => formatNumber(Number(value), 6))
    // Not behind x^2 or 1/2: there the sign tells where exponent and divisor end.
    .replace(/(?<![\^/\w.] ?)([\d.]+) \* (?=[^\d\s-])/g, '$1')
    .replace(/ \* /g, '·')
    .replace(/ ([\^/]) /g, '$1')
    .replaceAll('-', '−')
    .replaceAll('+ −', '− ')

/** A formula as one writes it by hand. */
export const writtenFormula = (tree: Tree): string =>
  readable(
    writeText(tree, (part, write) => {
      if (part.kind !== 'operation' || part.sign) return undefined
      return part.parts.map(write).join(part.isApart ? ' ' : '')
    }),
  )

/** A text with the names of the library as one writes it by hand. */
export const readable = (text: string): string =>
  text.replace(/[a-z]+\d*(?!\w*\([^()]*,)/gi, (word) => HANDWRITTEN.get(word) ?? word)

const HANDWRITTEN = new Map([
  ...[...greekNames].reverse().map(([letter, name]) => [name, letter] as const),
  ['log', 'ln'],
  ['log10', 'log'],
])

const NUMBER = /\((-?[\d.]+(?:e[+-]?\d+)?)\)/g

const PROBES = [-7.3, -2.1, -0.4, 0.3, 0.9, 1.7, 4.2, 11.6]
