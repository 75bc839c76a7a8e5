/** The first-order language: its trees and how they are read. The readers throw a `FormulaSyntaxError`. */
import {
  type Connective,
  FormulaSyntaxError,
  SHARED_SPELLINGS,
  spellingTable,
  type Token,
  TokenCursor,
} from '../connectives.ts'

export type Operator = '+' | '-' | '*' | '/' | '%' | '^'
export type Comparison = '=' | '≠' | '<' | '>' | '≤' | '≥'

export type FolTerm =
  | { t: 'num'; v: number }
  | { t: 'str'; v: string }
  | { t: 'id'; name: string }
  | { t: 'call'; name: string; args: FolTerm[] }
  | { t: 'tuple'; items: FolTerm[] }
  | { t: 'neg'; a: FolTerm }
  | { t: 'op'; op: Operator; a: FolTerm; b: FolTerm }

export type SetReference = { name: string } | { items: FolTerm[] }

export type FolFormula =
  | { type: 'const'; value: boolean }
  | { type: 'not'; a: FolFormula }
  | { type: 'bin'; op: Connective; a: FolFormula; b: FolFormula }
  /** Without `over`, over the domain. `ex1` is "exactly one". */
  | { type: 'quant'; q: 'all' | 'ex' | 'ex1'; v: string; over?: SetReference; body: FolFormula }
  | { type: 'in'; neg: boolean; a: FolTerm; set: SetReference }
  | { type: 'cmp'; op: Comparison; a: FolTerm; b: FolTerm }
  | { type: 'pred'; name: string; args: FolTerm[] }

export const parseFolFormula = (text: string): FolFormula => readWhole(text, formula)

export const parseFolTerm = (text: string): FolTerm => readWhole(text, term)

export function tokenizeFol(text: string): Token[] {
  const tokens: Token[] = []
  for (const { 0: found, index: pos, groups } of text.matchAll(TOKEN)) {
    const { number, name, quoted, stray } = groups!
    if (stray === '"' || stray === "'") throw new FormulaSyntaxError('Falta cerrar las comillas.', pos)
    if (stray) throw new FormulaSyntaxError(`Símbolo no reconocido «${stray}» (posición ${pos + 1}).`, pos)
    const t = number ? 'num' : quoted ? 'str' : (SPELLINGS.get(found.toLowerCase()) ?? (name ? 'id' : found))
    tokens.push({ t, v: quoted ? found.slice(1, -1) : found, pos })
  }
  return tokens
}

const SPELLINGS = spellingTable(SHARED_SPELLINGS, {
  imp: 'implies',
  iff: 'iff',
  all: '∀ forall todo',
  ex: '∃ exists existe',
  ex1: '∃! exists! existe!',
  in: '∈ in',
  notin: '∉ notin',
  true: 'true',
  false: 'false',
  divides: '∣',
  '=': '== =',
  '≠': '!= ≠',
  '≤': '<= ≤',
  '≥': '>= ≥',
  '-': '- −',
  '*': '* · ×',
  '%': '% mod',
})

const LETTER = 'A-Za-z_À-ÖØ-öø-ɏ\\u0370-\\u03FF'
const SIGNS = [...SPELLINGS.keys()]
  .filter((spelling) => !/^[a-z]+$/.test(spelling))
  .map((sign) => sign.replace(/[|*()[\]]/g, '\\$&'))
const TOKEN = new RegExp(
  [
    '(?<number>\\d*\\.?\\d+(?:e[+-]?\\d+)?)',
    `${SIGNS.join('|')}|[<>+/^,.:{}]`,
    `(?<name>[${LETTER}][${LETTER}\\d']*)`,
    `(?<quoted>"[^"]*"|'[^']*')`,
    '(?<stray>\\S)',
  ].join('|'),
  'giu',
)

function readWhole<Node>(text: string, read: (tokens: TokenCursor) => Node): Node {
  const tokens = new TokenCursor(text, tokenizeFol(text))
  if (tokens.peek().t === 'end') tokens.fail('La expresión está vacía.')
  const node = read(tokens)
  if (tokens.peek().t !== 'end') tokens.fail(`Sobra algo a partir de la posición ${tokens.peek().pos + 1}.`)
  return node
}

function formula(tokens: TokenCursor): FolFormula {
  return tokens.joined<FolFormula>(
    () => unary(tokens),
    (op, a, b) => ({ type: 'bin', op, a, b }),
  )
}

function unary(tokens: TokenCursor): FolFormula {
  return tokens.nested(() => {
    if (tokens.take('not')) return { type: 'not', a: unary(tokens) }
    const q = tokens.take('all', 'ex', 'ex1')?.t as 'all' | 'ex' | 'ex1' | undefined
    if (!q) return atom(tokens)
    const names = [tokens.take('id')?.v ?? tokens.fail('Falta la variable del cuantificador.')]
    while (
      tokens.peek().t === ',' &&
      tokens.peek(1).t === 'id' &&
      [',', '.', ':', 'in'].includes(tokens.peek(2).t)
    ) {
      tokens.at++
      names.push(tokens.take('id')!.v!)
    }
    const over = tokens.take('in') && setReference(tokens)
    const body = tokens.take('.', ':', ',') ? formula(tokens) : unary(tokens)
    return names.reduceRight<FolFormula>((body, v) => ({ type: 'quant', q, v, over, body }), body)
  })
}

function atom(tokens: TokenCursor): FolFormula {
  const constant = tokens.take('true', 'false')
  if (constant) return { type: 'const', value: constant.t === 'true' }
  const [start, { t: first, pos }] = [tokens.at, tokens.peek()]
  if (first === 'end') tokens.fail('La expresión termina antes de tiempo.')
  if (!['(', 'num', 'str', 'id', '-', '+', '%'].includes(first)) {
    tokens.fail(`No se esperaba «${tokens.text.slice(pos, pos + 2).trim()}» aquí.`)
  }
  // A bracket may open a term or a formula: only what follows the term tells.
  let a: FolTerm | undefined
  try {
    a = term(tokens)
  } catch (error) {
    if (first !== '(') throw error
  }
  const relation = a && tokens.take('=', '≠', '<', '>', '≤', '≥', 'in', 'notin', 'divides')?.t
  if (a && relation) {
    if (relation === 'divides') return { type: 'pred', name: 'divide', args: [a, term(tokens)] }
    if (relation.endsWith('in'))
      return { type: 'in', neg: relation === 'notin', a, set: setReference(tokens) }
    return comparisons(tokens, a, relation)
  }
  if (first === '(') {
    tokens.at = start + 1
    const inner = formula(tokens)
    return tokens.take(')') ? inner : tokens.fail('Falta cerrar un paréntesis.')
  }
  if (a?.t === 'id' || a?.t === 'call')
    return { type: 'pred', name: a.name, args: a.t === 'call' ? a.args : [] }
  return tokens.fail('Se esperaba una comparación (=, <, >, ∈…) o un predicado.')
}

/** 1 < x ≤ 5 is 1 < x ∧ x ≤ 5. */
function comparisons(tokens: TokenCursor, a: FolTerm, op: string): FolFormula {
  const first = { type: 'cmp', op: op as Comparison, a, b: term(tokens) } as const
  const { pos } = tokens.peek()
  if (/^\d,\d/.test(tokens.text.slice(pos - 1))) tokens.fail('Los decimales se escriben con punto: 2.5.')
  const next = op !== '=' && op !== '≠' && tokens.take('<', '>', '≤', '≥')
  return next ? { type: 'bin', op: 'and', a: first, b: comparisons(tokens, first.b, next.t) } : first
}

function setReference(tokens: TokenCursor): SetReference {
  if (tokens.take('{')) return { items: terms(tokens, '}', 'Separa los elementos con comas.') }
  return { name: tokens.take('id')?.v ?? tokens.fail('Se esperaba un conjunto (nombre o {…}).') }
}

function terms(tokens: TokenCursor, close: string, complaint: string): FolTerm[] {
  const items: FolTerm[] = []
  while (!tokens.take(close)) {
    if (items.length && !tokens.take(',')) tokens.fail(complaint)
    items.push(term(tokens))
  }
  return items
}

function term(tokens: TokenCursor): FolTerm {
  let a = product(tokens)
  for (let sign = tokens.take('+', '-'); sign; sign = tokens.take('+', '-')) {
    a = { t: 'op', op: sign.t as Operator, a, b: product(tokens) }
  }
  return a
}

function product(tokens: TokenCursor): FolTerm {
  for (let a = factor(tokens); ; ) {
    const isImplied = tokens.peek(-1).t === 'num' && ['id', '('].includes(tokens.peek().t)
    const op = isImplied ? '*' : (tokens.take('*', '/', '%')?.t as Operator | undefined)
    if (!op) return a
    a = { t: 'op', op, a, b: factor(tokens) }
  }
}

function factor(tokens: TokenCursor): FolTerm {
  return tokens.nested(() => {
    if (tokens.take('-')) return { t: 'neg', a: factor(tokens) }
    if (tokens.take('+')) return factor(tokens)
    const a = primary(tokens)
    return tokens.take('^') ? { t: 'op', op: '^', a, b: factor(tokens) } : a
  })
}

function primary(tokens: TokenCursor): FolTerm {
  const { t, v = '', pos } = tokens.peek()
  const isCall = tokens.peek(1).t === '(' && (t === 'id' || v.toLowerCase() === 'mod')
  if (!isCall && !['num', 'str', 'id', '('].includes(t)) {
    tokens.fail(
      t === 'end' ? 'Falta un término.' : `Se esperaba un número o una variable en la posición ${pos + 1}.`,
    )
  }
  tokens.at += isCall ? 2 : 1
  if (isCall) return { t: 'call', name: v, args: terms(tokens, ')', 'Separa los argumentos con comas.') }
  if (t !== '(') return t === 'num' ? { t, v: Number(v) } : t === 'str' ? { t, v } : { t: 'id', name: v }
  const items = [term(tokens)]
  while (tokens.take(',')) items.push(term(tokens))
  if (!tokens.take(')'))
    tokens.fail(items.length > 1 ? 'Falta cerrar la tupla.' : 'Falta cerrar un paréntesis.')
  return items.length > 1 ? { t: 'tuple', items } : items[0]!
}
