/** The binary connectives, as both the propositional and the first-order language have them. */

/** A higher `level` binds tighter. `truth` holds the values for FF, FV, VF and VV. */
export const CONNECTIVES = {
  iff: { symbol: '↔', latex: '\\leftrightarrow', level: 1, truth: [1, 0, 0, 1] },
  imp: { symbol: '→', latex: '\\to', level: 2, truth: [1, 1, 0, 1] },
  xor: { symbol: '⊻', latex: '\\veebar', level: 3, truth: [0, 1, 1, 0] },
  or: { symbol: '∨', latex: '\\lor', level: 4, truth: [0, 1, 1, 1] },
  nor: { symbol: '↓', latex: '\\downarrow', level: 4, truth: [1, 0, 0, 0] },
  and: { symbol: '∧', latex: '\\land', level: 5, truth: [0, 0, 0, 1] },
  nand: { symbol: '↑', latex: '\\uparrow', level: 5, truth: [1, 1, 1, 0] },
} as const
export type Connective = keyof typeof CONNECTIVES

/** Only chains of ∧, ∨ or ⊻ go without brackets, and a ∧ or ∨ beside an arrow: nobody has to know more rules. */
export function needsBrackets(operand: Connective, side: 'left' | 'right', parent: Connective): boolean {
  if (operand === parent) return side === 'right' || !['and', 'or', 'xor'].includes(parent)
  return !(CONNECTIVES[parent].level <= 2 && (operand === 'and' || operand === 'or'))
}

export interface Token {
  t: string
  /** Of a name, a number or a text. */
  v?: string
  /** The line says that it is a variable, so that its letter joins nothing. */
  isDeclared?: boolean
  /** Where it starts in the input, from 0. */
  pos: number
}

/** The spellings that both languages accept, by the kind of token that they give. */
export const SHARED_SPELLINGS = {
  iff: '<-> <=> ↔ ⇔ ⟷ ⟺ ≡',
  imp: '-> => → ⇒ ⟶ ⟹ ⊃',
  and: '&& & ∧ /\\ and',
  or: '|| | ∨ \\/ or',
  xor: '⊻ ⊕ xor',
  nand: '↑ nand',
  nor: '↓ nor',
  not: '¬ ~ ! not no',
  true: '⊤',
  false: '⊥',
  '(': '( [',
  ')': ') ]',
}

/** From each spelling to its kind of token, the longest spellings first. */
export function spellingTable(...tables: Record<string, string>[]): Map<string, string> {
  const pairs = tables
    .flatMap((table) => Object.entries(table))
    .flatMap(([kind, spellings]) => spellings.split(' ').map((spelling) => [spelling, kind] as const))
  return new Map(pairs.sort(([one], [other]) => other.length - one.length))
}

/** A text that is no formula. `position` is where that shows, from 0. */
export class FormulaSyntaxError extends Error {
  constructor(
    message: string,
    readonly position: number,
  ) {
    super(message)
  }
}

/** Reads a part of a line that begins at `start`. The places that an error names are then those of the whole line. */
export function readPart<Value>(start: number, read: () => Value): Value {
  try {
    return read()
  } catch (error) {
    if (!(error instanceof FormulaSyntaxError)) throw error
    const { message, position } = error
    throw new FormulaSyntaxError(
      message.replace(/(?<=posición )\d+/, (place) => String(Number(place) + start)),
      position + start,
    )
  }
}

/** Letters that join two formulas where nothing else can stand. */
const JOINING_LETTERS: Record<string, Connective> = { y: 'and', o: 'or', v: 'or', V: 'or' }

/** Walks through the tokens of a text. It bounds their number and their nesting, so that no recursion overflows. */
export class TokenCursor {
  at = 0
  private depth = 0

  constructor(
    readonly text: string,
    private readonly tokens: Token[],
    most = 1000,
  ) {
    if (tokens.length > most) this.fail('La fórmula es demasiado larga.')
  }

  peek(ahead = 0): Token {
    return this.tokens[this.at + ahead] ?? { t: 'end', pos: this.text.length }
  }

  /** The next token, if it is of one of these kinds. */
  take(...kinds: string[]): Token | undefined {
    return kinds.includes(this.peek().t) ? this.tokens[this.at++] : undefined
  }

  fail(message: string): never {
    throw new FormulaSyntaxError(message, this.peek().pos)
  }

  nested<Node>(read: () => Node): Node {
    if (this.depth >= 100) this.fail('La fórmula tiene demasiados niveles de anidación.')
    this.depth++
    try {
      return read()
    } finally {
      this.depth--
    }
  }

  /** Operands joined by connectives from that level up. Only → groups to the right. */
  joined<Node>(operand: () => Node, join: (op: Connective, a: Node, b: Node) => Node, least = 1): Node {
    let left = operand()
    for (;;) {
      const op = this.connective()
      const level = op ? CONNECTIVES[op].level : 0
      if (!op || level < least) return left
      this.at++
      left = join(op, left, this.joined(operand, join, op === 'imp' ? level : level + 1))
    }
  }

  /** What comes after an operand, if it is a connective: also the letter in "p y q" and "p v q", but not in "x y z". */
  connective(): Connective | undefined {
    const { t, v = '', pos, isDeclared } = this.peek()
    if (Object.hasOwn(CONNECTIVES, t)) return t as Connective
    if (isDeclared || !Object.hasOwn(JOINING_LETTERS, v)) return undefined
    const [before, after] = [this.peek(-1), this.peek(1)]
    const isApart = /[\s)']/.test(this.text[pos - 1] ?? '') && /[\s(¬~!]/.test(this.text[pos + 1] ?? '')
    const isProduct = ['nop', 'uvw', 'xyz'].includes([before.v, v, after.v].join(''))
    const opensBar = after.v === '|' && /\S/.test(this.text[after.pos + 1] ?? '')
    return isApart && !isProduct && (opensBar || BEGINS_OPERAND.has(after.t)) ? JOINING_LETTERS[v] : undefined
  }
}

const BEGINS_OPERAND = new Set([
  'var',
  'true',
  'false',
  '(',
  'not',
  'id',
  'num',
  'str',
  'all',
  'ex',
  'ex1',
  '√',
])
