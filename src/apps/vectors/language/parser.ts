import { builtinFunctionNames } from '../../../engines/tree/names.ts'
import { VectorError } from '../algebra/error.ts'
import {
  type FunctionName,
  isFunctionName,
  LETTER,
  normalizeObjectName,
  SPANISH_FUNCTIONS,
  VECTOR_CONSTANTS,
} from './names.ts'
import { normalizeCommandText, tokenizeVectorCommand, type VectorToken } from './tokens.ts'

export type VectorExprNode =
  | { k: 'num'; text: string; hides?: string }
  | { k: 'id'; name: string }
  | { k: 'tuple'; items: VectorExprNode[] }
  | { k: 'neg' | 'abs' | 'degrees'; a: VectorExprNode }
  | { k: 'call'; name: FunctionName; items: VectorExprNode[] }
  | BinaryNode

export interface BinaryNode {
  k: 'bin'
  /** Empty for a product whose factors stand side by side. */
  op: '+' | '-' | '*' | '/' | '·' | '×' | '^' | ''
  a: VectorExprNode
  b: VectorExprNode
}

export interface ParsedVectorCommand {
  /** What stands before the equals sign. */
  name: string | null
  expr: VectorExprNode
  /** The expression in the user's own wording. */
  exprSrc: string
}

/** `isNamed` tells the names of the objects: theirs win over those of functions. */
export function parseVectorCommand(typed: string, isNamed = (_word: string) => false): ParsedVectorCommand {
  if (typed.length > LONGEST_TEXT) throw new VectorError('La expresión es demasiado larga.')
  const [definition = '', written] = DEFINITION.exec(typed) ?? []
  const name = written === undefined ? null : normalizeObjectName(written)
  const text = normalizeCommandText(typed.slice(definition.length), isNamed)
  const tokens = tokenizeVectorCommand(text)
  if (tokens.some(({ v }) => v === '='))
    throw new VectorError('Solo puede haber un «=» (nombre = expresión).')
  if (tokens.length === 1) {
    throw new VectorError(name ? `Falta la expresión después de «${name} =».` : 'Escribe una expresión.')
  }
  return { name, expr: parseExpression(tokens, isNamed), exprSrc: text }
}

/** The names that an expression refers to; constants are none. */
export function collectNames(node: VectorExprNode): string[] {
  if (node.k === 'num') return []
  if (node.k === 'id') return VECTOR_CONSTANTS.includes(node.name) ? [] : [node.name]
  return ('items' in node ? node.items : node.k === 'bin' ? [node.a, node.b] : [node.a]).flatMap(collectNames)
}

const LONGEST_TEXT = 1000
const DEFINITION = new RegExp(`^\\s*(${LETTER}+(?:_?[\\d₀-₉]+)?)\\s*:?=`)
const CLOSERS: Partial<Record<string, string>> = { '(': ')', '[': ']' }

function parseExpression(tokens: VectorToken[], isNamed: (word: string) => boolean): VectorExprNode {
  let at = 0
  const peek = () => tokens[at]!
  const take = <Sign extends string>(...signs: Sign[]) =>
    signs.includes(peek().v as Sign) ? (tokens[at++]!.v as Sign) : undefined
  /** Directly between bars, a bar after an operand is the closing one; elsewhere it begins a factor, as in 2|u|. */
  let isBetweenBars = false
  const beginsOperand = ({ t, v }: VectorToken) =>
    v === '|' ? !isBetweenBars && tokens[at + 1]!.t !== 'end' : t === 'num' || t === 'id' || v in CLOSERS

  function enclosed(byBars: boolean): VectorExprNode {
    const outside = isBetweenBars
    isBetweenBars = byBars
    const inside = expression()
    isBetweenBars = outside
    return inside
  }

  function expression(): VectorExprNode {
    let a = term()
    for (let op = take('+', '-'); op; op = take('+', '-')) a = { k: 'bin', op, a, b: term() }
    return a
  }

  function term(): VectorExprNode {
    for (let a = factor(); ; ) {
      const op = take('*', '/', '·', '×')
      if (op) a = { k: 'bin', op, a, b: factor() }
      else if (!isNamed('mod') && take('mod')) a = { k: 'call', name: 'mod', items: [a, factor()] }
      else if (beginsOperand(peek())) {
        const before = tokens[at - 1]!
        if (peek().t === 'num' && before.t === 'num' && tokens[at - 2]?.v !== '^') {
          throw new VectorError(`Falta un signo entre «${before.v}» y «${peek().v}».`)
        }
        a = { k: 'bin', op: '', a, b: power() }
      } else return a
    }
  }

  function factor(): VectorExprNode {
    if (take('-')) return { k: 'neg', a: factor() }
    return take('+') ? factor() : power()
  }

  function power(): VectorExprNode {
    let a = primary()
    for (let sign = take('°', '!', '%'); sign; sign = take('°', '!', '%')) {
      if (sign === '°') a = { k: 'degrees', a }
      else if (sign === '!') a = { k: 'call', name: 'factorial', items: [a] }
      else a = { k: 'bin', op: '/', a, b: { k: 'num', text: '100' } }
    }
    return take('^') ? { k: 'bin', op: '^', a, b: factor() } : a
  }

  function primary(): VectorExprNode {
    const { t, v, hides } = tokens[at++]!
    if (t === 'end') throw new VectorError('La expresión está incompleta.')
    if (t === 'num') return { k: 'num', text: v, hides }
    if (isFunctionName(v) && !isNamed(v)) {
      if (!take('(')) throw new VectorError(`${v} es una función: escribe ${v}(…).`)
      return { k: 'call', name: v, items: list(')', `Falta cerrar el paréntesis de ${v}(…).`) }
    }
    if (t === 'id') {
      const name = SPANISH_FUNCTIONS[v]
      const isCall = peek().v === '(' && !isNamed(v) && (name || v.length > 2 || builtinFunctionNames.has(v))
      if (!isCall) return { k: 'id', name: v }
      if (name && take('(')) {
        return { k: 'call', name, items: list(')', `Falta cerrar el paréntesis de ${v}(…).`) }
      }
      const items = v === 'log' && take('(') ? list(')', `Falta cerrar el paréntesis de ${v}(…).`) : []
      if (items.length !== 2) throw new VectorError(`La función «${v}» no está en Vectores.`)
      const [a, b] = items.map((item): VectorExprNode => ({ k: 'call', name: 'ln', items: [item] }))
      return { k: 'bin', op: '/', a: a!, b: b! }
    }
    if (v === '|') {
      const a = enclosed(true)
      if (!take('|')) throw new VectorError('Falta cerrar el valor absoluto o el módulo con «|».')
      return { k: 'abs', a }
    }
    const close = CLOSERS[v]
    if (!close)
      throw new VectorError(v === ')' ? 'Sobra un «)» o falta lo que va antes.' : `No esperaba «${v}» aquí.`)
    const items = list(close, `Falta cerrar «${v}» con «${close}».`)
    if (v === '(' && items.length === 1) return items[0]!
    if (items.length < 2 || items.length > 3) {
      throw new VectorError(`Un vector tiene 2 o 3 componentes; aquí hay ${items.length}.`)
    }
    if (items.some((item) => (item.k === 'neg' ? item.a : item).k === 'degrees')) {
      throw new VectorError(
        'Una componente no es un ángulo. Con módulo y ángulo, escribe 5(cos(30°), sin(30°)).',
      )
    }
    return { k: 'tuple', items }
  }

  function list(close: string, unclosed: string): VectorExprNode[] {
    if (take(close)) return []
    const items = [enclosed(false)]
    while (take(',')) items.push(enclosed(false))
    if (take(close)) return items
    throw new VectorError(
      peek().t === 'end' ? unclosed : `Esperaba «,» o «${close}» y encontré «${peek().v}».`,
    )
  }

  const tree = expression()
  if (peek().t !== 'end') throw new VectorError(`Sobra «${peek().v}» al final.`)
  return tree
}
