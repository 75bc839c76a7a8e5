/*
 * Turns the text behind a formula's "=" into the tree that the evaluator knows. Cells, quoted
 * texts, words and comparison signs are taken out first, and each leaves a sign in the line, so
 * the common grammar can read what remains. The map `nodes` ties the placeholder of each operand
 * to its sheet node; `Converter` looks there first and translates the rest into unary and binary
 * nodes and calls. Bars are settled before the habits are drawn from the tokens, and commas after
 * that. The finished tree serves `referencesOf`, and the settled tokens serve `writeWithCommas`.
 */
import { settleBars } from '../../../engines/tree/bars.ts'
import { settleCommas } from '../../../engines/tree/commas.ts'
import { FormulaError } from '../../../engines/tree/formula-error.ts'
import { readSettled } from '../../../engines/tree/grammar.ts'
import { guessesIn, guessTexts } from '../../../engines/tree/number-marks.ts'
import { plainNumeral } from '../../../engines/tree/plain-numeral.ts'
import { maybePeriod } from '../../../engines/tree/recurring.ts'
import { fromSuperscript } from '../../../engines/tree/scripts.ts'
import type { Takes, Token } from '../../../engines/tree/token.ts'
import { asideSign, tokensOf } from '../../../engines/tree/tokens.ts'
import { grouped, type Operation, type Tree } from '../../../engines/tree/tree.ts'
import { Words } from '../../../engines/tree/words.ts'
import { type Place, type Rectangle, ROWS, rectangleBetween } from './address.ts'
import { type Habits, habitsOf, type Signatures, takenByCall, tightRuns } from './call-commas.ts'
import { type Piece, piecesOf } from './pieces.ts'

/** `s` names another sheet. */
export type RefNode = { k: 'ref'; s?: string } & Place
export type RangeNode = { k: 'range'; s?: string; cols?: true } & Rectangle

/**
 * Children stand under `a`, `b` or `args`, and `referencesOf` finds them by those keys: a kind
 * that kept a child elsewhere would be passed over. Round brackets leave no node, as the nesting
 * already tells the order.
 */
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

export interface ReadFormula {
  tree: FormulaNode
  /** With decimal commas apart from those that separate. */
  tokens: readonly Token[]
  /** How numerals such as 1.500 were read. */
  numerals: readonly string[]
}

/**
 * Reads the text after the "=": the cells, texts and words of the sheet are operands of the common grammar. Throws a
 * `FormulaError`.
 */
export function readFormulaText(text: string, signatures: Signatures): ReadFormula {
  // Goes first, so that nesting beyond `MAX_DEPTH` is refused before the grammar has to descend
  // into it.
  checkBrackets(text)
  const pieces = piecesOf(text)
  if (pieces.length > MOST_PIECES) throw new FormulaError('La fórmula es demasiado larga.')
  const nodes = new Map<Tree, FormulaNode>()
  // Still empty when `takes` hands it on, and filled in place once the tokens are read. Putting a
  // new object here later would leave `takenByCall` with the empty one.
  const habits: Habits = {}
  const takes = (name: string) => takenByCall(name, signatures, habits)
  const aside = pieces.map((piece) => tokenOf(piece, text, nodes, takes))
  let [line, copied] = ['', 0]
  // Copies what lies between the pieces and puts the sign of piece k in place of each, k being
  // also its index in `aside`. SUMA(A1;2.5) has the pieces SUMA and A1, so "(" and ";2.5)" are
  // copied as they stand.
  for (const [k, { start, end }] of pieces.entries()) {
    line += text.slice(copied, start) + asideSign(k)
    copied = end
  }
  const read = settleBars(tokensOf(line + text.slice(copied), new Words({}), aside), true)
  Object.assign(habits, habitsOf(read))
  const tokens = settleCommas(read, { hasOnlyValues: true })
  // Infinity asks for calls without an upper limit of arguments, where counting them could never
  // tell a decimal comma from a separating one.
  const isUnclear = tightRuns(tokens).some(({ call }) => signatures.accepts(call, Infinity))
  if (text.includes(';') && isUnclear) throw new FormulaError(DECIMAL_POINT_HINT)
  try {
    // A draft has gaps for what lacks, and for arguments that are left out.
    const tree = readSettled(tokens, { isDraft: true, hasPlainPowers: true, signs: SIGNS })
    return { tree: new Converter(nodes).node(tree), tokens, numerals: guessTexts(guessesIn(tree)) }
  } catch (error) {
    // A stack that overflows in deep recursion shows as a RangeError in V8, so it gets the same
    // message as too many levels.
    throw error instanceof RangeError ? new FormulaError(TOO_DEEP) : error
  }
}

export const DECIMAL_POINT_HINT = 'Separa los argumentos con «;», o escribe los decimales con punto: 3.5.'

/** The cells and blocks that a formula reads, from left to right. */
export function referencesOf(tree: FormulaNode): (RefNode | RangeNode)[] {
  const found: (RefNode | RangeNode)[] = []
  const waiting = [tree]
  // The stack gives back last what was pushed first, so the right side goes in before the left.
  // A1+SUMA(B1;C1) yields A1, B1, C1; a cell named twice is found twice.
  for (let node = waiting.pop(); node; node = waiting.pop()) {
    if (node.k === 'ref' || node.k === 'range') found.push(node)
    else if (node.k === 'call') for (const arg of node.args.toReversed()) waiting.push(arg)
    else if ('b' in node) waiting.push(node.b, node.a)
    else if ('a' in node) waiting.push(node.a)
  }
  return found
}

/** The same formula for spreadsheets in Spanish, where only ";" parts arguments and nothing is raised. */
export const writeWithCommas = (tokens: readonly Token[]): string =>
  tokens.map((token) => (token.isApart ? ' ' : '') + writtenFor(token)).join('')

/**
 * Works on settled tokens, where a decimal comma is already part of its number and every comma
 * left separates. Thus 3.5 becomes 3,5 and ² becomes ^2.
 */
function writtenFor({ kind, text, written = text }: Token): string {
  if (kind === 'comma') return ';'
  if (kind === 'number') return (plainNumeral(text) ?? text).replace('.', ',')
  return RAISED.test(text)
    ? `^${fromSuperscript(text)}`
    : written.replace(/^[·×x]$/i, '*').replace(/^÷$/, '/')
}

const MAX_DEPTH = 200
const TOO_DEEP = `La fórmula tiene más de ${MAX_DEPTH} niveles.`
const MOST_PIECES = 6000
/** Looser than + and −, and tighter than a comparison. */
const SIGNS = new Map([
  ['&', 4.5],
  ['±', 5],
])
const BOOLEANS = new Map(Object.entries({ VERDADERO: true, TRUE: true, FALSO: false, FALSE: false }))

/**
 * Quoted texts and sheet names match as a whole, so a bracket inside them isn't counted. A1)+2
 * falls below zero at the bracket and reports «)+2»; a depth above zero at the end means one was
 * left open.
 */
function checkBrackets(text: string) {
  let depth = 0
  for (const { 0: found, index } of text.matchAll(/["“][^"”]*["”]|'[^']*'!|[()]/g)) {
    if (found === '(' && ++depth > MAX_DEPTH) throw new FormulaError(TOO_DEEP)
    if (found === ')' && --depth < 0) throw new FormulaError(`Sobra «${text.slice(index).trim()}» al final.`)
  }
  if (depth) throw new FormulaError('Falta cerrar un paréntesis.')
}

function tokenOf(
  piece: Piece,
  text: string,
  nodes: Map<Tree, FormulaNode>,
  takes: (name: string) => Takes,
): Token {
  const written = text.slice(piece.start, piece.end)
  if (piece.kind === 'function') {
    const text = piece.text.toUpperCase()
    return { kind: 'function', text, written, takes: takes(text), isOwn: true }
  }
  if (piece.kind === 'sign') {
    // In 5²% the exponent has ended.
    const kind = RAISED.test(written) ? 'mark' : 'sign'
    // The common grammar has "==" and "!=" for these two, and `OPERATORS` turns them back for the
    // evaluator. `written` keeps the user's form for `writeWithCommas`.
    return { kind, text: { '=': '==', '<>': '!=' }[piece.text] ?? piece.text, written }
  }
  const tree: Tree = { kind: 'name', name: written }
  // The key is the object itself, not its name: the grammar has to carry this very tree through
  // for `Converter` to find the node again.
  nodes.set(tree, operandOf(piece))
  return { kind: 'operand', text: written, tree }
}

function operandOf(piece: Piece): FormulaNode {
  if (piece.kind === 'text') return { k: 'str', v: piece.text }
  if ('text' in piece) {
    const truth = BOOLEANS.get(piece.text.toUpperCase())
    return truth === undefined ? { k: 'name', v: piece.text } : { k: 'bool', v: truth }
  }
  const { kind, sheet, a, b } = piece
  const s = sheet === null ? {} : { s: sheet }
  if (kind === 'ref') return { k: 'ref', c: a.c, r: a.r, ...s }
  if (kind === 'range') return { k: 'range', ...rectangleBetween(a, b), ...s }
  // Whole columns begin at row 0, so ending at the last row covers their full height; `cols` still
  // tells them from a block typed out in full.
  return { k: 'range', ...rectangleBetween(a, { c: b.c, r: ROWS - 1 }), cols: true, ...s }
}

/** Makes the nodes that the evaluator knows. */
class Converter {
  private depth = 0

  constructor(private readonly own: ReadonlyMap<Tree, FormulaNode>) {}

  node(tree: Tree): FormulaNode {
    const own = this.own.get(tree)
    if (own) return own
    // Counts the levels open at the moment, not the nodes visited. An operand of the sheet returns
    // earlier and adds none.
    if (this.depth++ > MAX_DEPTH) throw new FormulaError(TOO_DEEP)
    const node = this.read(tree)
    this.depth--
    return node
  }

  private read(tree: Tree): FormulaNode {
    switch (tree.kind) {
      case 'number':
        return number(tree.digits)
      case 'angle':
        // Part k is divided by 60 to the power k: 10°30' gives 10 + 0.5, handed to MAGNITUD with
        // "°".
        return inDegrees(tree.parts.map((part, k) => number(`${Number(part) / 60 ** k}`)).reduce(plus))
      case 'call':
        return call(tree.name, ...tree.parts.map((part) => (part.kind === 'gap' ? EMPTY : this.node(part))))
      case 'bracket': {
        const inside = grouped(tree)
        if (!inside) throw new FormulaError(DECIMAL_POINT_HINT)
        const name = { '|': 'ABS', '⌊': 'ENTERO' }[tree.open as '|']
        if (/[‖⌈]/.test(tree.open)) throw new FormulaError(`«${tree.open}» no tiene sentido en la hoja.`)
        return name ? call(name, this.node(inside)) : this.node(inside)
      }
      case 'operation':
        // A root with an index also has two parts, but they are no left and right side, so it goes
        // to `single`.
        return tree.parts.length > 1 && tree.sign !== '√' ? this.chain(tree) : this.single(tree)
      default:
        throw new FormulaError('La fórmula está incompleta.')
    }
  }

  /** In a loop: the tree of a sum is as deep as the sum is long. */
  private chain(last: Operation): FormulaNode {
    const links: Operation[] = []
    let first: Tree = last
    for (
      ;
      first.kind === 'operation' && first.parts.length > 1 && first.sign !== '√';
      first = first.parts[0]!
    )
      links.push(first)
    // `links` runs from the outermost operation inwards, hence the fold from its end. For 1-2-3 it
    // starts with 1, makes 1-2, then takes 3 from that; only right sides recurse through `node`.
    return links.reduceRight((a, { sign, parts, isApart }) => {
      const right = parts[1]!
      // In 2x3 nobody means the cell X3.
      const isFactor = right.kind === 'bracket' || right.kind === 'call'
      // Without a sign, only a bracket or a call directly behind a value multiplies, as in 2(3).
      if (!sign && (isApart || !isFactor)) throw new FormulaError(`Sobra «${beginning(right)}» al final.`)
      const before = parts[0]!
      if (!sign) checkPeriod(before, grouped(right))
      const b = this.node(right)
      if (sign === '±' && a.k === 'pm') throw new FormulaError('Sobra «±» al final.')
      if (sign === 'mod') return call('RESIDUO', a, b)
      if (sign === '±') return { k: 'pm', a, b }
      const op = OPERATORS[sign] ?? sign
      // 0<A1<10 compares A1 with both.
      const isBetween = /^[<>]/.test(sign) && before.kind === 'operation' && /^[<>]/.test(before.sign)
      // 0<A1<10 becomes Y(0<A1; A1<10), with the middle converted again for the second half. "<>"
      // doesn't chain so, since it arrives here as "!=".
      return isBetween
        ? call('Y', a, { k: 'bin', op, a: this.node(before.parts[1]!), b })
        : { k: 'bin', op, a, b }
    }, this.node(first))
  }

  private single({ sign, parts }: Operation): FormulaNode {
    const a = this.node(parts[0]!)
    const index = parts[1] && this.node(parts[1])
    // The radicand is the first part and the index the second: a cube root of 8 becomes 8^(1/3).
    if (sign === '√')
      return index
        ? { k: 'bin', op: '^', a, b: { k: 'bin', op: '/', a: number('1'), b: index } }
        : call('RAIZ', a)
    if (sign === '-') return { k: 'un', op: '-', a }
    if (sign === '%') return { k: 'pct', a }
    if (sign === '°') return inDegrees(a)
    if (sign === '!') return call('FACT', a)
    if (sign === '+') return a
    if (RAISED.test(sign)) return { k: 'bin', op: '^', a, b: number(fromSuperscript(sign)) }
    throw new FormulaError(`No entiendo el carácter «${sign}».`)
  }
}

function checkPeriod(before: Tree, inside?: Tree) {
  const [number = '', period = ''] = [before, inside].map((tree) =>
    tree?.kind === 'number' ? tree.written : '',
  )
  // 0.1(6) may mean a recurring decimal rather than a product, so it throws instead of choosing.
  // 2(6) has no decimal mark and stays a product.
  if (/^\d+[.,]\d*$/.test(number) && /^\d+$/.test(period)) throw maybePeriod(number, period)
}

/**
 * ¹, ² and ³ lie outside the Unicode range ⁴-⁹ and must be listed singly. Only the first character
 * is tested.
 */
const RAISED = /^[⁰¹²³⁴-⁹⁺⁻]/
/**
 * One object stands for every argument left out, so nobody may change it in place.
 */
const EMPTY: FormulaNode = { k: 'empty' }
const number = (digits: string): FormulaNode => ({ k: 'num', v: Number(digits) })
const plus = (a: FormulaNode, b: FormulaNode): FormulaNode => ({ k: 'bin', op: '+', a, b })
const call = (name: string, ...args: FormulaNode[]): FormulaNode => ({ k: 'call', name, args })
const inDegrees = (a: FormulaNode) => call('MAGNITUD', a, { k: 'str', v: '°' })

/** The evaluator's names for signs with several forms. */
const OPERATORS: Partial<Record<string, string>> = {
  ...{ '': '*', '·': '*', '×': '*', '÷': '/', ':': '/' },
  ...{ '==': '=', '!=': '<>' },
}

/** The word or number that a factor begins with. */
const beginning = (tree: Tree): string =>
  tree.kind === 'operation'
    ? beginning(tree.parts[0]!)
    : tree.kind === 'number'
      ? tree.written
      : 'name' in tree
        ? tree.name
        : '('
