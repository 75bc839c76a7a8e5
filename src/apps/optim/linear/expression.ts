/*
 * Reads a linear expression into exact coefficients and writes coefficients back as a sum. The
 * reader is a recursive descent: a sum reads terms, a term reads factors, and a bracketed factor
 * reads a sum again. All of them consume the same `rest` from the front through `take`, so the
 * order of the calls decides what each piece of text means.
 */
import { ExactFraction, fractionOne, fractionZero } from '../../../engines/exact/fraction.ts'
import { isCalculatorCall } from '../../../engines/tree/names.ts'

/** Coefficients by variable, in order of first appearance, and the constant term `k`. */
export interface LinearExpression {
  terms: Map<string, ExactFraction>
  k: ExactFraction
}

export const NAME = String.raw`(?!π)[\p{L}_][\p{L}\d_]*`

/**
 * Reads `3x - 1/2 y + z*2 + w/3 + 4` and `0.3(x + y)`. Numerals have no exponent: `3e1` is three times the variable e1.
 */
export function parseLinearExpression(text: string): LinearExpression {
  let rest = text.replace(/[−–]/g, '-').replace(/[·×]/g, '*').trim()
  const source = rest
  if (!rest) throw new Error('Expresión vacía.')
  // Consumes a match and the spaces after it. An empty match gives '' while no match gives
  // undefined, which matters for the bracketed coefficient below: in (3/2)x nothing stands between
  // the bracket and x.
  function take(pattern: RegExp) {
    const found = pattern.exec(rest)?.[0]
    if (found) rest = rest.slice(found.length).trimStart()
    return found
  }
  const notUnderstood = () => new Error(`No entiendo «${rest.slice(0, 8) || text.trim()}».`)

  function missingSign() {
    // The name just before `rest` tells a function call from a forgotten sign: nCr was already
    // read as a variable when «(5,2)y» turns up. `rest` must not be empty here, since slice(0, -0)
    // would give no text; the loop condition in `readSum` sees to that.
    const name = /\p{L}[\p{L}\d]*$/u.exec(source.slice(0, -rest.length).trimEnd())?.[0] ?? ''
    const isCall = rest.startsWith('!') || name === 'mod' || (rest.startsWith('(') && isCalculatorCall(name))
    if (!isCall) return new Error(`Falta un signo + o − cerca de «${rest.slice(0, 8)}».`)
    const call = rest.startsWith('!') ? '!' : name
    return new Error(`«${call}» no se calcula aquí: escribe cada coeficiente como número o fracción (3/2x).`)
  }

  function readSum(depth: number): LinearExpression {
    const terms = new Map<string, ExactFraction>()
    let k = fractionZero
    // The first round runs even on empty text, so () is refused by `readTerm`. Later rounds stop
    // at a closing bracket or at the end.
    for (let isFirst = true; isFirst || /^[^)]/.test(rest); isFirst = false) {
      const sign = take(/^[+-]/)
      if (!sign && !isFirst) throw missingSign()
      const term = scaled(readTerm(depth), new ExactFraction(sign === '-' ? -1 : 1))
      // Repeated names add up, and a sum of 0 stays in the map: x - x leaves x with coefficient 0.
      for (const [name, value] of term.terms) terms.set(name, value.add(terms.get(name) ?? fractionZero))
      k = k.add(term.k)
    }
    return { terms, k }
  }
  function readTerm(depth: number): LinearExpression {
    const numeral = take(NUMERAL)
    const times = numeral && take(/^\*/)
    const coefficient = numeral ? ExactFraction.from(numeral) : fractionOne
    let term = readFactor(depth)
    if (!term) {
      if (!numeral || times) throw notUnderstood()
      return { terms: new Map(), k: coefficient }
    }
    // A number in brackets is a coefficient too: (3/2)x.
    if (!term.terms.size && take(/^\*?\s*(?=[\p{L}_(])/u) !== undefined)
      term = scaled(readFactor(depth)!, term.k)
    const operator = take(/^[*/]/)
    if (!operator) return scaled(term, coefficient)
    // After a division only a plain decimal is taken. Read as a fraction, the 3/4 of x/3/4 would
    // give 4/3 x instead of x/12.
    const operand = take(operator === '*' ? NUMERAL : LEADING_DECIMAL)
    if (!operand) throw new Error(`Falta un número tras «${operator}».`)
    return scaled(term, operator === '*' ? coefficient.mul(operand) : coefficient.div(operand))
  }
  /** A variable, or a sum in brackets. */
  function readFactor(depth: number): LinearExpression | undefined {
    const name = take(LEADING_NAME)
    if (name) return { terms: new Map([[name, fractionOne]]), k: fractionZero }
    if (!take(/^\(/)) return undefined
    // Limits the recursion: brackets 1 to 21 are read at depths 0 to 20, and one nested deeper is
    // refused.
    if (depth > MOST_BRACKETS) throw notUnderstood()
    const sum = readSum(depth + 1)
    if (!take(/^\)/)) throw new Error(`Falta cerrar un paréntesis en «${text.trim()}».`)
    return sum
  }

  const expression = readSum(0)
  // What is left here starts with a closing bracket that was never opened.
  if (rest) throw notUnderstood()
  return expression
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
  // Coefficients 2, 0 and -1/2 join as « + 2x - 1/2z»; the leading plus goes and a leading minus
  // loses its spaces. If every coefficient is 0, the text is 0.
  return terms.join('').replace(/^ \+ /, '').replace(/^ - /, '-') || '0'
}

const scaled = ({ terms, k }: LinearExpression, factor: ExactFraction): LinearExpression => ({
  terms: new Map([...terms].map(([name, value]) => [name, value.mul(factor)])),
  k: k.mul(factor),
})

const MOST_BRACKETS = 20
const DECIMAL = String.raw`(?:\d+(?:,\d+|\.\d*)?|\.\d+)`
const NUMERAL = new RegExp(String.raw`^${DECIMAL}(?:\s*/\s*${DECIMAL})?`)
const LEADING_DECIMAL = new RegExp(`^${DECIMAL}`)
const LEADING_NAME = new RegExp(`^${NAME}`, 'u')
