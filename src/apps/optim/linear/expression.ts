import { ExactFraction, fractionOne, fractionZero } from '../../../engines/exact/fraction.ts'

/** Coefficients by variable, in order of first appearance, and the constant term `k`. */
export interface LinearExpression {
  terms: Map<string, ExactFraction>
  k: ExactFraction
}

export const NAME = String.raw`[\p{L}_][\p{L}\d_]*`

/** Reads `3x - 1/2 y + z*2 + w/3 + 4`. Numerals have no exponent: `3e1` is three times the variable e1. */
export function parseLinearExpression(text: string): LinearExpression {
  let rest = text.replace(/[−–]/g, '-').replace(/[·×]/g, '*').trim()
  if (!rest) throw new Error('Expresión vacía.')
  function take(pattern: RegExp) {
    const found = pattern.exec(rest)?.[0]
    if (found) rest = rest.slice(found.length).trimStart()
    return found
  }
  const terms = new Map<string, ExactFraction>()
  let k = fractionZero
  for (let isFirst = true; rest; isFirst = false) {
    const sign = take(/^[+-]/)
    if (!sign && !isFirst) throw new Error(`Falta un signo + o − cerca de «${rest.slice(0, 8)}».`)
    const numeral = take(NUMERAL)
    const times = numeral && take(/^\*/)
    const name = take(LEADING_NAME)
    if (!name && (!numeral || times)) throw new Error(`No entiendo «${rest.slice(0, 8) || text.trim()}».`)
    let value = numeral ? ExactFraction.from(numeral) : fractionOne
    const operator = name && take(/^[*/]/)
    if (operator) {
      const operand = take(operator === '*' ? NUMERAL : LEADING_DECIMAL)
      if (!operand) throw new Error(`Falta un número tras «${operator}».`)
      value = operator === '*' ? value.mul(operand) : value.div(operand)
    }
    if (sign === '-') value = value.neg()
    if (name) terms.set(name, value.add(terms.get(name) ?? fractionZero))
    else k = k.add(value)
  }
  return { terms, k }
}

/** The sum of the coefficients times the names, as text or LaTeX by what `write` makes of a positive number. */
export function writeExpression(
  coefficients: readonly ExactFraction[],
  names: readonly string[],
  write: (size: ExactFraction) => string,
): string {
  const terms = coefficients.map((value, j) =>
    value.isZero()
      ? ''
      : ` ${value.sign() < 0 ? '-' : '+'} ${value.abs().isOne() ? '' : write(value.abs())}${names[j]}`,
  )
  return terms.join('').replace(/^ \+ /, '').replace(/^ - /, '-') || '0'
}

const DECIMAL = String.raw`(?:\d+(?:,\d+|\.\d*)?|\.\d+)`
const NUMERAL = new RegExp(String.raw`^${DECIMAL}(?:\s*/\s*${DECIMAL})?`)
const LEADING_DECIMAL = new RegExp(`^${DECIMAL}`)
const LEADING_NAME = new RegExp(`^${NAME}`, 'u')
