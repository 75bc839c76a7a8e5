import { type Place, type Rectangle, ROWS, rectangleBetween } from './address.ts'
import { columnRangeAt, FormulaError, type FormulaToken, isOperator } from './tokens.ts'

/** `s` names another sheet. */
export type RefNode = { k: 'ref'; s?: string } & Place
export type RangeNode = { k: 'range'; s?: string; cols?: true } & Rectangle

export type FormulaNode =
  | { k: 'num'; v: number }
  | { k: 'str' | 'name'; v: string }
  | { k: 'bool'; v: boolean }
  | { k: 'empty' }
  | RefNode
  | RangeNode
  | { k: 'un'; op: '-'; a: FormulaNode }
  | { k: 'pct'; a: FormulaNode }
  | { k: 'bin'; op: string; a: FormulaNode; b: FormulaNode }
  | { k: 'pm'; a: FormulaNode; b: FormulaNode }
  | { k: 'call'; name: string; args: FormulaNode[] }

/** Reads the tokens of the text after the "=". Throws a `FormulaError`. */
export function parseFormula(text: string, tokens: readonly FormulaToken[]): FormulaNode {
  return new Parser(text, tokens).formula()
}

/** The cells and blocks that a formula reads, from left to right. */
export function referencesOf(tree: FormulaNode): (RefNode | RangeNode)[] {
  const found: (RefNode | RangeNode)[] = []
  const waiting = [tree]
  for (let node = waiting.pop(); node; node = waiting.pop()) {
    if (node.k === 'ref' || node.k === 'range') found.push(node)
    else if (node.k === 'call') for (const arg of node.args.toReversed()) waiting.push(arg)
    else if ('b' in node) waiting.push(node.b, node.a)
    else if ('a' in node) waiting.push(node.a)
  }
  return found
}

const MAX_DEPTH = 200
const COMPARISONS = ['=', '<>', '<', '>', '<=', '>=']
const BOOLEANS = new Map(Object.entries({ VERDADERO: true, TRUE: true, FALSO: false, FALSE: false }))

/** One method for each level of precedence, from the loosest to the tightest. */
class Parser {
  private at = 0
  private depth = 0

  constructor(
    private readonly text: string,
    private readonly tokens: readonly FormulaToken[],
  ) {}

  formula(): FormulaNode {
    const tree = this.comparison()
    const rest = this.tokens[this.at]
    if (rest) throw new FormulaError(`Sobra «${this.text.slice(rest.start).trim()}» al final.`)
    return tree
  }

  private comparison(): FormulaNode {
    return this.chain(COMPARISONS, () => this.chain(['&'], () => this.uncertain()))
  }

  private uncertain(): FormulaNode {
    const a = this.sum()
    return this.take('±') ? { k: 'pm', a, b: this.sum() } : a
  }

  private sum(): FormulaNode {
    return this.chain(['+', '-'], () => this.chain(['*', '/', 'mod'], () => this.signed()))
  }

  private signed(): FormulaNode {
    if (this.take('-')) return { k: 'un', op: '-', a: this.nested(() => this.signed()) }
    if (this.take('+')) return this.nested(() => this.signed())
    const a = this.percents(this.primary())
    return this.take('^') ? { k: 'bin', op: '^', a, b: this.nested(() => this.signed()) } : a
  }

  private percents(a: FormulaNode): FormulaNode {
    const power = this.take('²') ? 2 : this.take('³') ? 3 : 0
    if (power) return this.nested(() => this.percents({ k: 'bin', op: '^', a, b: { k: 'num', v: power } }))
    const degrees: FormulaNode[] = [a, { k: 'str', v: '°' }]
    if (this.take('°')) return this.percents({ k: 'call', name: 'MAGNITUD', args: degrees })
    if (this.take('!')) return this.nested(() => this.percents({ k: 'call', name: 'FACT', args: [a] }))
    return this.take('%') ? this.nested(() => this.percents({ k: 'pct', a })) : a
  }

  private primary(): FormulaNode {
    const reference = this.reference()
    if (reference) return reference
    const token = this.tokens[this.at++]
    if (!token) throw new FormulaError('La fórmula está incompleta.')
    if (token.t === 'num') return { k: 'num', v: token.v }
    if (token.t === 'str') return { k: 'str', v: token.v }
    if (token.t === 'sheet') {
      const s = token.v
      const inSheet = this.reference()
      if (inSheet) return { ...inSheet, s }
      throw new FormulaError(`Después de «${s}!» va una celda o un rango, como ${s}!A1 o ${s}!A2:A9.`)
    }
    if (token.t === 'id') {
      const name = token.v.toUpperCase()
      if (this.take('(')) return { k: 'call', name, args: this.bracketed(() => this.argumentList()) }
      const truth = BOOLEANS.get(name)
      return truth === undefined ? { k: 'name', v: token.v } : { k: 'bool', v: truth }
    }
    if (isOperator(token, '√')) return { k: 'call', name: 'RAIZ', args: [this.nested(() => this.primary())] }
    if (isOperator(token, '(')) return this.bracketed(() => this.comparison())
    throw new FormulaError(`No esperaba «${this.text.slice(token.start, token.end)}» aquí.`)
  }

  private reference(): RefNode | RangeNode | null {
    const columns = columnRangeAt(this.tokens, this.at)
    if (columns) {
      this.at += 3
      const block = rectangleBetween({ c: columns[0], r: 0 }, { c: columns[1], r: ROWS - 1 })
      return { k: 'range', ...block, cols: true }
    }
    const first = this.tokens[this.at]
    if (first?.t !== 'ref') return null
    this.at++
    if (!this.take(':')) return { k: 'ref', c: first.c, r: first.r }
    const last = this.tokens[this.at++]
    if (last?.t !== 'ref') throw new FormulaError('Un rango se escribe como A1:B10.')
    return { k: 'range', ...rectangleBetween(first, last) }
  }

  private argumentList(): FormulaNode[] {
    const args: FormulaNode[] = []
    if (this.peek([')'])) return args
    do args.push(this.peek([';', ',', ')']) ? { k: 'empty' } : this.comparison())
    while (this.take(';') || this.take(','))
    return args
  }

  private chain(signs: readonly string[], operand: () => FormulaNode): FormulaNode {
    let a = operand()
    for (let op = this.peek(signs); op; op = this.peek(signs)) {
      this.at++
      const b = operand()
      a = op === 'mod' ? { k: 'call', name: 'RESIDUO', args: [a, b] } : { k: 'bin', op, a, b }
    }
    return a
  }

  private bracketed<Inner>(read: () => Inner): Inner {
    const inner = this.nested(read)
    if (!this.take(')')) throw new FormulaError('Falta cerrar un paréntesis.')
    return inner
  }

  private nested<Inner>(read: () => Inner): Inner {
    if (++this.depth > MAX_DEPTH) throw new FormulaError(`La fórmula tiene más de ${MAX_DEPTH} niveles.`)
    const inner = read()
    this.depth--
    return inner
  }

  private peek(signs: readonly string[]): string | null {
    const token = this.tokens[this.at]
    return token?.t === 'op' && signs.includes(token.v) ? token.v : null
  }

  private take(sign: string): boolean {
    const isThere = isOperator(this.tokens[this.at], sign)
    if (isThere) this.at++
    return isThere
  }
}
