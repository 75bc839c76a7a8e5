import { ExactFraction } from '../../../engines/exact/fraction.ts'
import { functionNamed } from './functions.ts'
import { type Token, tokenizeMatrixLine } from './tokens.ts'

export type Operator = '+' | '-' | '*' | '/' | '∘' | '⊗'

export type LineNode =
  | { t: 'num'; v: ExactFraction }
  | { t: 'var'; name: string }
  | { t: 'lit'; rows: LineNode[][] }
  | { t: 'neg' | 'degrees'; a: LineNode }
  | { t: 'post'; isConjugate: boolean; a: LineNode }
  | { t: 'pow'; a: LineNode; e: LineNode }
  | { t: 'call'; name: string; args: LineNode[] }
  | { t: 'bin'; op: Operator; a: LineNode; b: LineNode }

/** The tree of a line such as 2A^T − inv(B). A `post` node is a transpose, in A^H the conjugate one. */
export function parseMatrixLine(line: string): LineNode {
  if (line.length > LONGEST_LINE) throw new Error('La expresión es demasiado larga.')
  const parser = new Parser(tokenizeMatrixLine(line))
  if (!parser.next) throw new Error('La expresión está vacía.')
  const tree = parser.sum()
  if (parser.next) throw new Error(`Sobra «${parser.next.v}» en la posición ${parser.next.pos + 1}.`)
  return tree
}

/** The names of the matrices that a tree uses. */
export function matrixNames(node: LineNode): string[] {
  switch (node.t) {
    case 'num':
      return []
    case 'var':
      return [node.name]
    case 'lit':
      return node.rows.flat().flatMap(matrixNames)
    case 'call':
      return node.args.flatMap(matrixNames)
    case 'pow':
      return [node.a, node.e].flatMap(matrixNames)
    case 'bin':
      return [node.a, node.b].flatMap(matrixNames)
    default:
      return matrixNames(node.a)
  }
}

const LONGEST_LINE = 3000

class Parser {
  private at = 0
  /** Directly between bars, a bar after an operand is the closing one; elsewhere it begins a factor, as in 2|A|. */
  private isBetweenBars = false

  constructor(private readonly tokens: Token[]) {}

  get next(): Token | undefined {
    return this.tokens[this.at]
  }

  sum(): LineNode {
    let a = this.product()
    for (let op = this.take('+', '-'); op; op = this.take('+', '-'))
      a = { t: 'bin', op, a, b: this.product() }
    return a
  }

  private product(): LineNode {
    let a = this.unary()
    for (;;) {
      const op = this.take('*', '/', '∘', '⊗')
      const { next } = this
      if (op) a = { t: 'bin', op, a, b: this.unary() }
      else if (this.take('mod')) a = { t: 'call', name: 'mod', args: [a, this.unary()] }
      else if (next && (next.t !== 'op' || (this.isBetweenBars ? '([' : '([|').includes(next.v)))
        a = { t: 'bin', op: '*', a, b: this.power() }
      else return a
    }
  }

  private unary(isExponent = false): LineNode {
    const sign = this.take('+', '-')
    if (!sign) return this.power(isExponent)
    return sign === '-' ? { t: 'neg', a: this.unary(isExponent) } : this.unary(isExponent)
  }

  /** An exponent is a number and takes no transpose: that of A^-1^T is the inverse's. */
  private power(isExponent = false): LineNode {
    let a = this.primary()
    for (;;) {
      const marks = this.transposeMarks()
      if (marks && isExponent) return a
      this.at += marks
      if (marks) a = { t: 'post', isConjugate: this.tokens[this.at - 1]!.v === 'H', a }
      else if (this.take('!')) a = { t: 'call', name: 'factorial', args: [a] }
      else if (this.take('%')) a = { t: 'bin', op: '/', a, b: { t: 'num', v: ExactFraction.from(100) } }
      else if (this.take('°')) a = { t: 'degrees', a }
      else if (this.take('^')) a = { t: 'pow', a, e: this.unary(true) }
      else return a
    }
  }

  /** How many of the next tokens say "transposed". */
  private transposeMarks(): number {
    const [first, second = ''] = this.tokens.slice(this.at, this.at + 2).map(({ v }) => v)
    if (first === "'" || first === 'ᵀ') return 1
    return first === '^' && /^[THt]$/.test(second) ? 2 : 0
  }

  private primary(): LineNode {
    const token = this.tokens[this.at++]
    if (!token) throw new Error('La expresión termina de forma incompleta.')
    if (token.t === 'num') return { t: 'num', v: ExactFraction.from(token.v) }
    if (token.t === 'id') return this.named(token.v)
    if (token.v === '|') return this.barred()
    if (token.v === '(') return this.before(')', this.enclosed())
    if (token.v !== '[') throw new Error(`No se esperaba «${token.v}».`)
    const entries = () => this.list(',', () => this.enclosed())
    const bracketedRow = () => {
      this.before('[', null)
      return this.before(']', entries())
    }
    const rows = this.next?.v === '[' ? this.list(',', bracketedRow) : this.list(';', entries)
    return this.before(']', { t: 'lit', rows })
  }

  /** |A| is a determinant, |x| an absolute value, and ||v|| a norm. */
  private barred(): LineNode {
    const isNorm = Boolean(this.take('|'))
    const args = [this.enclosed(true)]
    if (isNorm) this.before('|', null)
    return this.before('|', { t: 'call', name: isNorm ? 'norm' : 'abs', args })
  }

  private enclosed(byBars = false): LineNode {
    const outside = this.isBetweenBars
    this.isBetweenBars = byBars
    const inside = this.sum()
    this.isBetweenBars = outside
    return inside
  }

  private named(word: string): LineNode {
    const name = functionNamed(word)?.name
    if (name) {
      if (!this.take('(')) throw new Error(`«${word}» es una función: escribe ${word}(…).`)
      const args = this.next?.v === ')' ? [] : this.list(',', () => this.enclosed())
      return this.before(')', { t: 'call', name, args })
    }
    if (this.next?.v === '(' && /^[a-z]./.test(word)) {
      throw new Error(
        `La función «${word}» no existe. Algunas: det, inv, tr, rango, adj, cof, menores, rref, transpose, norm.`,
      )
    }
    return { t: 'var', name: word }
  }

  private list<Item>(separator: string, item: () => Item): Item[] {
    const items = [item()]
    while (this.take(separator)) items.push(item())
    return items
  }

  /** What has been read, provided that `symbol` follows. */
  private before<const Read>(symbol: string, read: Read): Read {
    if (this.take(symbol)) return read
    throw new Error(`Se esperaba «${symbol}» ${this.next ? `cerca de «${this.next.v}»` : 'al final'}.`)
  }

  private take<Text extends string>(...texts: Text[]): Text | undefined {
    const found = texts.find((text) => text === this.next?.v)
    if (found) this.at++
    return found
  }
}
