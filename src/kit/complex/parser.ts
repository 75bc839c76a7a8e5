import { oversize } from '../../engines/text/line-size.ts'
import {
  type ComplexToken,
  constantNames,
  functionName,
  imaginaryUnits,
  isFunctionName,
  tokenizeComplexExpr,
} from './tokens.ts'

/** A typed expression as a tree. `t` tells the kind. */
export type ComplexExprNode =
  | { t: 'num'; v: number }
  | { t: 'const'; name: (typeof constantNames)[number] }
  | { t: 'imag' }
  | { t: 'var'; name: string }
  | { t: 'neg' | 'abs' | 'fact' | 'deg'; a: ComplexExprNode }
  /** r∠θ */
  | { t: 'angle'; r: ComplexExprNode; th: ComplexExprNode }
  | { t: 'bin'; op: '+' | '-' | '*' | '/' | '^'; a: ComplexExprNode; b: ComplexExprNode }
  | { t: 'call'; name: string; args: ComplexExprNode[] }

/**
 * Reads a typed expression, with implicit products, |z|, !, ° and r∠θ. What cannot be read throws an `Error` that tells
 * the user why. `vars` are names that stay whole; every other unknown name is read letter by letter.
 */
export function parseComplexExpr(
  text: string,
  { vars = [] }: { vars?: Iterable<string> } = {},
): ComplexExprNode {
  const refusal = oversize(text)
  if (refusal) throw new Error(refusal)
  const tokens = tokenizeComplexExpr(text, vars)
  let at = 0
  /** Bars that wait for their closing one, since the last parenthesis. */
  let openBars = 0

  const next = () => tokens[at]?.k
  function take<K extends ComplexToken['k']>(...kinds: K[]): K | undefined {
    const kind = kinds.find((k) => k === next())
    if (kind) at++
    return kind
  }
  const startsOperand = () => {
    const kind = next()
    return kind === 'num' || kind === 'id' || kind === '(' || (kind === '|' && openBars === 0)
  }

  function sum(): ComplexExprNode {
    let a = phasor()
    for (let op = take('+', '-'); op; op = take('+', '-')) a = { t: 'bin', op, a, b: phasor() }
    return a
  }

  function phasor(): ComplexExprNode {
    const r = product()
    if (!take('∠')) return r
    const start = at
    const th = product()
    // 10∠30°/2 is 5∠30° to an electrician, and 10∠15° by this grammar.
    const mark = tokens.findIndex(({ k }, place) => k === '°' && place >= start)
    if (mark >= 0 && mark < at - 1 && !tokens.slice(start, mark).some(({ k }) => k === '(')) {
      throw new Error('No se sabe dónde acaba el ángulo: escribe el fasor, o su ángulo, entre paréntesis.')
    }
    return { t: 'angle', r, th }
  }

  function product(): ComplexExprNode {
    let a = unary()
    for (;;) {
      const op = take('*', '/')
      if (op) a = { t: 'bin', op, a, b: unary() }
      else if (startsOperand()) a = { t: 'bin', op: '*', a, b: power() }
      else return a
    }
  }

  function unary(): ComplexExprNode {
    const sign = take('-', '+')
    if (!sign) return power()
    return sign === '-' ? { t: 'neg', a: unary() } : unary()
  }

  function power(): ComplexExprNode {
    const a = postfix()
    return take('^') ? { t: 'bin', op: '^', a, b: unary() } : a
  }

  function postfix(): ComplexExprNode {
    let a = primary()
    for (let sign = take('!', '°', '%'); sign; sign = take('!', '°', '%')) {
      if (sign !== '%') a = { t: sign === '!' ? 'fact' : 'deg', a }
      // 7%3 is no product.
      else if (startsOperand()) throw new Error('Falta un operador después de «%».')
      else a = { t: 'bin', op: '/', a, b: { t: 'num', v: 100 } }
    }
    return a
  }

  function primary(): ComplexExprNode {
    const token = tokens[at++]
    if (!token) throw new Error('La expresión está incompleta.')
    switch (token.k) {
      case 'num':
        return { t: 'num', v: token.v }
      case 'id':
        return named(token.v)
      case '(':
        return inParentheses(sum)
      case '|': {
        openBars++
        const a = sum()
        if (!take('|')) throw new Error('Se esperaba «|».')
        openBars--
        return { t: 'abs', a }
      }
      case ')':
        throw new Error(UNOPENED)
      default:
        throw new Error(`Falta un operando antes de «${token.k}».`)
    }
  }

  function named(word: string): ComplexExprNode {
    const name = functionName(word)
    if (isFunctionName(name)) {
      return { t: 'call', name, args: take('(') ? inParentheses(list) : [bareArgument(name)] }
    }
    if (isOneOf(imaginaryUnits, name)) return { t: 'imag' }
    return isOneOf(constantNames, name) ? { t: 'const', name } : { t: 'var', name }
  }

  /** As in the calculator: sin 2x takes 2x and cos π/3 takes π/3, while √2i, sin x cos x and sin x/x take 2 and x. */
  function bareArgument(name: string): ComplexExprNode {
    const start = at
    let a = power()
    if (name === 'sqrt' || name === 'cbrt') return a
    const continues = (token?: ComplexToken) =>
      token?.k === 'id' ? !isFunctionName(token.v) : token?.k === '(' && a.t === 'num'
    while (tokens[at - 1]!.k !== '°' && continues(tokens[at])) a = { t: 'bin', op: '*', a, b: power() }
    const hasPi = tokens.slice(start, at).some((token) => token.k === 'id' && /^(pi|π)$/.test(token.v))
    return hasPi && tokens[at + 1]?.k === 'num' && take('/') ? { t: 'bin', op: '/', a, b: power() } : a
  }

  function list(): ComplexExprNode[] {
    const items = [sum()]
    while (take(',')) items.push(sum())
    return items
  }

  function inParentheses<T>(read: () => T): T {
    const outside = openBars
    openBars = 0
    const content = read()
    if (!take(')')) throw new Error('Falta cerrar un paréntesis.')
    openBars = outside
    return content
  }

  if (!tokens.length) throw new Error('Escribe una expresión.')
  const tree = sum()
  if (at < tokens.length) throw new Error(next() === ')' ? UNOPENED : 'Sobra algo al final de la expresión.')
  return tree
}

/** The names of the variables that a tree uses, in order of appearance. */
export function freeVariables(node: ComplexExprNode, found = new Set<string>()): Set<string> {
  switch (node.t) {
    case 'var':
      return found.add(node.name)
    case 'neg':
    case 'abs':
    case 'fact':
    case 'deg':
      return freeVariables(node.a, found)
    case 'angle':
      return freeVariables(node.th, freeVariables(node.r, found))
    case 'bin':
      return freeVariables(node.b, freeVariables(node.a, found))
    case 'call':
      return node.args.reduce((names, argument) => freeVariables(argument, names), found)
    default:
      return found
  }
}

const UNOPENED = 'Paréntesis de cierre sin abrir.'

const isOneOf = <T extends string>(names: readonly T[], name: string): name is T =>
  (names as readonly string[]).includes(name)
