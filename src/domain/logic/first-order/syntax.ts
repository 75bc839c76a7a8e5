/** The first-order language: its trees and how they are read. The readers throw a `FormulaSyntaxError`. */
import { placesOf, splitItems } from '../../../engines/text/items.ts'
import { fromSuperscript } from '../../../engines/tree/scripts.ts'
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

/**
 * An `id` may turn out to be a variable, an element or pi; that is settled when it is evaluated.
 * The parser builds a `tuple` only from two or more items, since one item in brackets is just
 * itself.
 */
export type FolTerm =
  | { t: 'num'; v: number }
  | { t: 'str'; v: string }
  | { t: 'id'; name: string }
  | { t: 'call'; name: string; args: FolTerm[] }
  | { t: 'tuple'; items: FolTerm[] }
  | { t: 'neg'; a: FolTerm }
  | { t: 'op'; op: Operator; a: FolTerm; b: FolTerm }

/**
 * Either the name of a defined set or the items written between braces, possibly none.
 */
export type SetReference = { name: string } | { items: FolTerm[] }

/**
 * A chain such as 1 < x < 3 has no node of its own and is held as two `cmp` joined by `and`. A
 * bare name used as a formula is a `pred` without arguments.
 */
export type FolFormula =
  | { type: 'const'; value: boolean }
  | { type: 'not'; a: FolFormula }
  | { type: 'bin'; op: Connective; a: FolFormula; b: FolFormula }
  /** Without `over`, over the domain. `ex1` is "exactly one". */
  | { type: 'quant'; q: 'all' | 'ex' | 'ex1'; v: string; over?: SetReference; body: FolFormula }
  | { type: 'in'; neg: boolean; a: FolTerm; set: SetReference }
  | { type: 'cmp'; op: Comparison; a: FolTerm; b: FolTerm }
  | { type: 'pred'; name: string; args: FolTerm[] }

/** `variables` are those that have a value from outside: beside them xy and x(y + 1) are products. */
export const parseFolFormula = (text: string, variables: readonly string[] = []): FolFormula =>
  readWhole(text, variables, formula)

/** The same for what a set is defined by, where commas join: x > 2, x < 5. */
export const parseFolCondition = (text: string, variables: readonly string[]): FolFormula =>
  readWhole(text, variables, (tokens) => tokens.having('isCondition', true, () => conditions(tokens)))

export const parseFolTerm = (text: string, variables: readonly string[] = []): FolTerm =>
  readWhole(text, variables, term)

/** The names in its terms that no quantifier binds: elements, or variables without a value. */
export function freeNames(
  node: FolFormula | FolTerm | FolTerm[] | SetReference,
  bound: string[] = [],
): string[] {
  // Only `id` nodes count. The names of predicates, functions and sets are plain strings in the
  // tree and are passed over. A name that occurs twice is returned twice.
  if ('t' in node && node.t === 'id') return bound.includes(node.name) ? [] : [node.name]
  const inner = 'type' in node && node.type === 'quant' ? [...bound, node.v] : bound
  return Object.values(node).flatMap((part) => (typeof part === 'object' ? freeNames(part, inner) : []))
}

/** For whoever means the whole sum by 3x + 1 mod 4, where only the 1 is reduced. */
export function remainderNotes(text: string): string[] {
  // "3x + 1 mod 4" gives the sum "3x + 1" and the modulus 4. "(3x + 1) mod 4" gives nothing,
  // because the pattern admits no bracket.
  const [, sum, modulus] = REDUCED_SUM.exec(text) ?? []
  return sum
    ? [`«mod» reduce solo lo último de ${sum}. Para toda la suma, escribe (${sum}) mod ${modulus}.`]
    : []
}

/**
 * The lookbehind keeps a match from starting in the middle of a sum, or right after ≡, where the
 * modulus belongs to the whole congruence.
 */
const REDUCED_SUM =
  /(?<![\p{L}\d)≡+−-]\s*)([\p{L}\d²³^*·/.]+(?:\s*[-+−]\s*[\p{L}\d²³^*·/.]+)+)\s+mod\s+([\p{L}\d]+)/u

/** A typed list, each sign in its place: decimals have points, and only commas separate. */
export function withPlainCommas(list: string): string {
  const items = splitItems(list)
  let text = ''
  for (const [k, start] of placesOf(list, items).entries()) {
    const item = items[k]!
    // Each sign is replaced by one other sign, so `text` stays as long as the part of `list`
    // already read, and its length serves as the position to go on from.
    text += list.slice(text.length, start).replace(/[;\n]/g, ',')
    // An item that is wholly in brackets is treated as a list in turn. Other items with brackets
    // stay as they are, since a comma in them may separate arguments.
    text += /[([{]/.test(item)
      ? item.replace(/^\((.*)\)$/s, (_, inside: string) => `(${withPlainCommas(inside)})`)
      : item.replace(/(?<=\d),(?=\d)/g, '.')
  }
  // Padded to the old length, because `readWhole` puts the result back into the text and later
  // positions must not shift.
  return text.padEnd(list.length)
}

/**
 * Turns the text into tokens whose `pos` points into it. A spelling from the table gets its common
 * type, another name becomes `id`, and a remaining sign is its own type.
 */
export function tokenizeFol(text: string): Token[] {
  const tokens: Token[] = []
  for (const { 0: found, index: pos, groups } of text.matchAll(TOKEN)) {
    const { number, name, quoted, raised, stray } = groups!
    if (raised) {
      // A raised number becomes a power written out: x² gives ^ and 2, and x⁻¹ gives ^, - and 1.
      const exponent = Number(fromSuperscript(raised))
      tokens.push({ t: '^', pos }, ...(exponent < 0 ? [{ t: '-', pos }] : []))
      tokens.push({ t: 'num', v: String(Math.abs(exponent)), pos })
      continue
    }
    if (stray === '∄') {
      // ∄x is read as ¬∃x, so the parser needs no case for it.
      tokens.push({ t: 'not', pos }, { t: 'ex', pos })
      continue
    }
    // A closed quotation matches an earlier alternative, so a quote that gets here has no partner.
    if (stray === '"' || stray === "'") throw new FormulaSyntaxError('Falta cerrar las comillas.', pos)
    if (stray) throw new FormulaSyntaxError(`Símbolo no reconocido «${stray}» (posición ${pos + 1}).`, pos)
    const t = number ? 'num' : quoted ? 'str' : (SPELLINGS.get(found.toLowerCase()) ?? (name ? 'id' : found))
    // Para todo x, existe un y
    if (t === 'all' && /^para$/i.test(tokens.at(-1)?.v ?? '')) tokens.pop()
    // The article in "existe un y" is dropped, or it would be taken for the variable.
    if (t === 'id' && /^ex/.test(tokens.at(-1)?.t ?? '') && /^(?:una?|alg[uú]n)$/i.test(found)) continue
    tokens.push({ t, v: quoted ? found.slice(1, -1) : found, pos })
  }
  return tokens
}

const SPELLINGS = spellingTable(SHARED_SPELLINGS, {
  imp: 'implies',
  iff: 'iff',
  all: '∀ forall todo toda cada',
  ex: '∃ exists existe',
  ex1: '∃! exists! existe!',
  in: '∈ in en',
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

/**
 * The ranges skip × and ÷, which lie among the accented letters, so that × stays a sign between
 * two names.
 */
const LETTER = 'A-Za-z_À-ÖØ-öø-ɏ\\u0370-\\u03FF'
/**
 * The spellings that are not plain words, escaped so that * or | stands for itself in the pattern.
 * An alternation takes the first that fits, so a longer sign such as == must precede = in the
 * table.
 */
const SIGNS = [...SPELLINGS.keys()]
  .filter((spelling) => !/^[a-z]+$/.test(spelling))
  .map((sign) => sign.replace(/[\\|*()[\]]/g, '\\$&'))
/**
 * The order of the alternatives decides. Signs come before names, so "exists!" is not cut down to
 * a name, and `stray` comes last to catch what nothing else did. A name cannot begin with a digit,
 * so 3x is a number and a name.
 */
const TOKEN = new RegExp(
  [
    '(?<number>\\d*\\.?\\d+(?:e[+-]?\\d+)?)',
    `${SIGNS.join('|')}|[<>+/^,.:{}√]`,
    `(?<name>[${LETTER}][${LETTER}\\d']*)`,
    `(?<quoted>"[^"]*"|'[^']*')`,
    '(?<raised>[⁺⁻]?[⁰¹²³⁴-⁹]+)',
    '(?<stray>\\S)',
  ].join('|'),
  'giu',
)

/** What may follow a term in words, with "es" before it or without. */
const PROPERTIES = ['par', 'impar', 'primo', 'cuadrado']
/**
 * The words may hold only non-capturing groups, because the number of the group that matched picks
 * the entry. "Múltiplo de" swaps its sides: x is a multiple of 4 when 4 divides x.
 */
const RELATIONS: [words: string, build: (a: FolTerm, b: FolTerm) => FolFormula][] = [
  ['m[uú]ltiplo de', (a, b) => divides(b, a)],
  ['divisor de', (a, b) => divides(a, b)],
  ['divide(?: a(?= [^ ]))?', (a, b) => divides(a, b)],
  ['mayor que', (a, b) => ({ type: 'cmp', op: '>', a, b })],
  ['menor que', (a, b) => ({ type: 'cmp', op: '<', a, b })],
  ['mayor o igual que', (a, b) => ({ type: 'cmp', op: '≥', a, b })],
  ['menor o igual que', (a, b) => ({ type: 'cmp', op: '≤', a, b })],
  ['igual a', (a, b) => ({ type: 'cmp', op: '=', a, b })],
  ['distinto de', (a, b) => ({ type: 'cmp', op: '≠', a, b })],
]
/**
 * Blanks become \s+, even inside the [^ ] of "divide a", which thereby excludes a plus as well: in
 * "x divide a + 1" the a remains a term. The final lookahead leaves par(x) to be read as a call.
 */
const WORDED = new RegExp(
  `(?:no )?(?:es )?(?:(${[...PROPERTIES, ...RELATIONS.map(([words]) => words)].join(')|(')}))(?![${LETTER}\\d(])`.replaceAll(
    ' ',
    '\\s+',
  ),
  'iuy',
)

/**
 * Matches on the text rather than the tokens. The expression is sticky, so the words must begin
 * exactly at the next token.
 */
function wordsAfter(tokens: Reader) {
  WORDED.lastIndex = tokens.peek().pos
  return WORDED.exec(tokens.text)
}

/**
 * The divisor comes first. This is the same predicate as divide(a, b) typed out, so a definition
 * of that name governs ∣ as well.
 */
const divides = (a: FolTerm, b: FolTerm): FolFormula => ({ type: 'pred', name: 'divide', args: [a, b] })

/** Knows which names are variables, whether a comma between digits would separate two items, and whether one joins formulas. */
class Reader extends TokenCursor {
  /**
   * Grows inside the body of a quantifier and shrinks again behind it, so the same letters may be
   * a product in one place and a name in another.
   */
  variables: readonly string[] = []
  isList = false
  isCondition = false

  /** Sets a field while something is read. */
  having<Key extends 'variables' | 'isList' | 'isCondition', Node>(
    key: Key,
    value: this[Key],
    read: () => Node,
  ): Node {
    // Put back even when `read` throws, since `atom` catches a failed term and reads the same
    // tokens again.
    const before = this[key]
    this[key] = value
    try {
      return read()
    } finally {
      this[key] = before
    }
  }

  isVariable = ({ t, v = '' }: Token) => t === 'id' && this.variables.includes(v)

  /** xy, where x and y are variables. */
  isProduct = ({ t, v = '' }: Token) =>
    t === 'id' && !this.variables.includes(v) && [...v].every((letter) => this.variables.includes(letter))
}

function readWhole<Node>(typed: string, variables: readonly string[], read: (tokens: Reader) => Node): Node {
  // {0,5; 3} and max(x, 2,5) hold two items.
  const text = typed.replace(/(?<=\{)[^{}\n]*(?=\})|(?<=\()[^{}()\n]*(?=\))/g, withPlainCommas)
  // The commas were replaced without changing any length, so positions still hold for the text as
  // typed.
  const tokens = new Reader(text, tokenizeFol(text))
  if (tokens.peek().t === 'end') tokens.fail('La expresión está vacía.')
  const node = tokens.having('variables', variables, () => read(tokens))
  // Asked before the general complaint, to give a leftover comma its own advice.
  if (tokens.peek().t === ',') tokens.fail('Una coma no une dos fórmulas: escribe ∧, ∨ o →.')
  if (tokens.peek().t !== 'end') tokens.fail(`Sobra algo a partir de la posición ${tokens.peek().pos + 1}.`)
  return node
}

function conditions(tokens: Reader): FolFormula {
  let a = formula(tokens)
  // Outside a condition the loop does not start, and the comma is left for the caller.
  while (tokens.isCondition && tokens.take(',')) a = { type: 'bin', op: 'and', a, b: formula(tokens) }
  return a
}

function formula(tokens: Reader): FolFormula {
  return tokens.joined<FolFormula>(
    () => unary(tokens),
    (op, a, b) => ({ type: 'bin', op, a, b }),
  )
}

function unary(tokens: Reader): FolFormula {
  // `nested` limits the depth, so hundreds of opening brackets end in a message.
  return tokens.nested(() => {
    if (tokens.take('not')) return { type: 'not', a: unary(tokens) }
    const start = tokens.at
    // (∀x)(∃y) is ∀x ∃y, as many books write it; in (∀x P(x)) the bracket holds more.
    const isBracketed = ['all', 'ex', 'ex1'].includes(tokens.peek(1).t) && tokens.take('(')
    const q = tokens.take('all', 'ex', 'ex1')?.t as 'all' | 'ex' | 'ex1' | undefined
    if (!q) return atom(tokens)
    const names = [tokens.take('id')?.v ?? tokens.fail('Falta la variable del cuantificador.')]
    while (tokens.peek().t === ',' && isNextVariable(tokens, names)) {
      // Steps over the comma; `isNextVariable` has already made sure that a name follows.
      tokens.at++
      names.push(tokens.take('id')!.v!)
    }
    const over = tokens.take('in') && setReference(tokens)
    // The set is read before the new names count as variables, and so is the limit below; both
    // belong to the surrounding formula.
    const variables = [...tokens.variables, ...names]
    // ∀x > 2, … and ∀x > 2 (…), where 2 is no factor
    const sign = tokens.take('<', '>', '≤', '≥', '≠')?.t as Comparison | undefined
    // The limit concerns the last name alone: in ∀x, y > 2 it is y > 2.
    const limit =
      sign && ({ type: 'cmp', op: sign, a: { t: 'id', name: names.at(-1)! }, b: factor(tokens) } as const)
    // No closing bracket here means that it encloses more than the quantifier, so everything is
    // read again as a formula in brackets.
    if (isBracketed && !tokens.take(')')) {
      tokens.at = start
      return atom(tokens)
    }
    // After a separator the body reaches as far as it can; without one it is just the next unit.
    // ∀x par(x) ∨ x = 1 thus leaves the second x free, while ∀x: par(x) ∨ x = 1 binds both.
    const read = beginsBody(tokens) ? conditions : unary
    const said = tokens.having('variables', variables, () => read(tokens))
    // ∀x > 2 P(x) becomes ∀x (x > 2 → P(x)), but ∃x > 2 P(x) becomes ∃x (x > 2 ∧ P(x)). An
    // implication under ∃ would be met by any x up to 2.
    const body: FolFormula = limit
      ? { type: 'bin', op: q === 'all' ? 'imp' : 'and', a: limit, b: said }
      : said
    // Built from the right, so the first name becomes the outermost quantifier. All of them run
    // over the same set.
    return names.reduceRight<FolFormula>((body, v) => ({ type: 'quant', q, v, over, body }), body)
  })
}

/** Takes what stands between a quantifier and all that it speaks of: ∃y, ∃y: ∃y / ∃y | and «tal que». The bar of ∃y |x − y| = 1 has a partner. */
function beginsBody(tokens: Reader): boolean {
  if (tokens.take('.', ':', ',', '/')) return true
  const { v, pos } = tokens.peek()
  const isSuchThat = v === 'tal' && tokens.peek(1).v === 'que'
  // An even number of pieces means an odd number of bars from here on, so this one is unpaired. "|
  // |x − y| = 3" has three bars and the first separates; "|x − y| = 1" has two and begins an
  // absolute value.
  const isBar = v === '|' && tokens.text.slice(pos).split('|').length % 2 === 0
  tokens.at += isSuchThat ? 2 : isBar ? 1 : 0
  return isSuchThat || isBar
}

/** Whether behind the comma stands one more variable, as in ∀x, y. In ∀x ∃y, x + y = 6 the x is bound, and begins the body. */
function isNextVariable(tokens: Reader, names: readonly string[]): boolean {
  const [{ t, v = '' }, next] = [tokens.peek(1), tokens.peek(2)]
  if (t !== 'id' || names.includes(v) || tokens.variables.includes(v)) return false
  // Another comma, a separator, a set or a quantifier behind the name shows a variable. Failing
  // that, a single letter from t to z counts too, unless an operator follows: in ∃x, y > 2 the y
  // begins the body.
  return (
    [',', '.', ':', 'in', 'all', 'ex', 'ex1'].includes(next.t) ||
    (/^[t-z]$/.test(v) && !/^(?:[-+*/^%=≠<>≤≥]|notin|divides)$/.test(next.t))
  )
}

function atom(tokens: Reader): FolFormula {
  const constant = tokens.take('true', 'false')
  if (constant) return { type: 'const', value: constant.t === 'true' }
  const [start, { t: first, pos, v }] = [tokens.at, tokens.peek()]
  if (first === 'end') tokens.fail('La expresión termina antes de tiempo.')
  // The bar is tested by its text, because its token type is that of a connective.
  if (!['(', 'num', 'str', 'id', '-', '+', '%', '√'].includes(first) && v !== '|') {
    tokens.fail(`No se esperaba «${tokens.text.slice(pos, pos + 2).trim()}» aquí.`)
  }
  // A bracket may open a term or a formula: only what follows the term tells.
  let a: FolTerm | undefined
  try {
    a = term(tokens)
  } catch (error) {
    // A failure is forgiven only after a bracket: "(x > 1)" is no term, but can still be read as a
    // formula.
    if (first !== '(') throw error
  }
  const related = a && relation(tokens, a)
  if (related) return related
  if (first === '(') {
    // Back to just behind the bracket, also when a term was read but nothing was said of it.
    tokens.at = start + 1
    const inner = formula(tokens)
    return tokens.take(')') ? inner : tokens.fail('Falta cerrar un paréntesis.')
  }
  if (a && isFormula(tokens, a)) return { type: 'pred', name: a.name, args: a.t === 'call' ? a.args : [] }
  return tokens.fail('Se esperaba una comparación (=, <, >, ∈…) o un predicado.')
}

/** P(x), or a bare name that is no variable. */
const isFormula = (tokens: Reader, a: FolTerm): a is FolTerm & { t: 'id' | 'call' } =>
  a.t === 'call' || (a.t === 'id' && !tokens.variables.includes(a.name))

/** What the next tokens say of a term, if they do. */
function relation(tokens: Reader, a: FolTerm): FolFormula | undefined {
  const sign = tokens.take('=', '≠', '<', '>', '≤', '≥', 'in', 'notin', 'divides')?.t
  if (sign === 'divides') return divides(a, term(tokens))
  if (sign?.endsWith('in')) return { type: 'in', neg: sign === 'notin', a, set: setReference(tokens) }
  if (sign) return comparisons(tokens, a, sign)
  const { v, pos } = tokens.peek()
  // Between formulas these two are connectives.
  if (!isFormula(tokens, a) && (v === '|' || v === '≡')) {
    tokens.at++
    const b = term(tokens)
    return v === '|' ? divides(a, b) : congruence(tokens, a, b)
  }
  const [found, ...words] = wordsAfter(tokens) ?? []
  if (!found) return undefined
  // The words were found in the text, so the cursor has to catch up past all the tokens they
  // cover.
  while (tokens.peek().pos < pos + found.length && tokens.peek().t !== 'end') tokens.at++
  // Exactly one group is filled. Its index counts through the properties first and then through
  // the relations.
  const at = words.findIndex(Boolean)
  const said: FolFormula = PROPERTIES[at]
    ? { type: 'pred', name: PROPERTIES[at], args: [a] }
    : RELATIONS[at - PROPERTIES.length]![1](a, term(tokens))
  return /^no\s/i.test(found) ? { type: 'not', a: said } : said
}

/** x ≡ y (mod 3) */
function congruence(tokens: Reader, a: FolTerm, b: FolTerm): FolFormula {
  // x ≡ y (mod 3) is kept as "3 divides x − y".
  const difference = (b: FolTerm): FolTerm => ({ t: 'op', op: '-', a, b })
  if (tokens.take('(') && tokens.take('%')) {
    const modulus = term(tokens)
    return tokens.take(')') ? divides(modulus, difference(b)) : tokens.fail('Falta cerrar un paréntesis.')
  }
  // Without brackets, `product` has already read "y mod 3" as one term, so its two sides are taken
  // apart again.
  return b.t === 'op' && b.op === '%'
    ? divides(b.b, difference(b.a))
    : tokens.fail('Falta el módulo: x ≡ y (mod 3).')
}

/** 1 < x ≤ 5 is 1 < x ∧ x ≤ 5. */
function comparisons(tokens: Reader, a: FolTerm, op: string): FolFormula {
  const first = { type: 'cmp', op: op as Comparison, a, b: term(tokens) } as const
  // = and ≠ do not begin a chain. The middle term of a chain is shared by both comparisons.
  const next = op !== '=' && op !== '≠' && tokens.take('<', '>', '≤', '≥')
  return next ? { type: 'bin', op: 'and', a: first, b: comparisons(tokens, first.b, next.t) } : first
}

function setReference(tokens: Reader): SetReference {
  if (tokens.take('{')) return { items: terms(tokens, '}', 'Separa los elementos con comas.') }
  return { name: tokens.take('id')?.v ?? tokens.fail('Se esperaba un conjunto (nombre o {…}).') }
}

function terms(tokens: Reader, close: string, complaint: string): FolTerm[] {
  const items: FolTerm[] = []
  // An empty list is accepted, but not a comma before the closing sign, since a term must follow
  // it.
  while (!tokens.take(close)) {
    if (items.length && !tokens.take(',')) tokens.fail(complaint)
    items.push(tokens.having('isList', true, () => term(tokens)))
  }
  return items
}

function term(tokens: Reader): FolTerm {
  let a = product(tokens)
  for (let sign = tokens.take('+', '-'); sign; sign = tokens.take('+', '-')) {
    // Grouped from the left: 5 − 2 − 1 is (5 − 2) − 1.
    a = { t: 'op', op: sign.t as Operator, a, b: product(tokens) }
  }
  return a
}

function product(tokens: Reader): FolTerm {
  for (let a = factor(tokens); ; ) {
    // An omitted sign ranks with the written ones, and all group from the left: 6/2x is (6/2)·x,
    // which for x = 3 is 9. For the same reason mod takes only the last product of a sum.
    const op = isImplied(tokens) ? '*' : (tokens.take('*', '/', '%')?.t as Operator | undefined)
    if (!op) return a
    a = { t: 'op', op, a, b: factor(tokens) }
  }
}

/** The sign is left out of 2x, 2(x + 1), x(x + 1) and (x + 1)(x − 1). In "x < 2 y x > 1" the letter is a connective. */
function isImplied(tokens: Reader): boolean {
  const [before, next] = [tokens.peek(-1), tokens.peek()]
  // The exception keeps the bracket of x ≡ y (mod 3) from turning into a factor of y.
  if (next.t === '(' && tokens.peek(1).t !== '%')
    return ['num', ')'].includes(before.t) || tokens.isVariable(before) || tokens.isProduct(before)
  // Nor is there a product where words follow the number, as in "12 es par".
  return before.t === 'num' && next.t === 'id' && !tokens.connective() && !wordsAfter(tokens)
}

function factor(tokens: Reader): FolTerm {
  return tokens.nested(() => {
    // The minus takes the whole power, so −2^2 is −4.
    if (tokens.take('-')) return { t: 'neg', a: factor(tokens) }
    if (tokens.take('+')) return factor(tokens)
    const a = primary(tokens)
    // The exponent is again a factor, so powers group from the right, 2^3^2 being 2^9 = 512, and
    // 2^-1 needs no brackets.
    return tokens.take('^') ? { t: 'op', op: '^', a, b: factor(tokens) } : a
  })
}

function primary(tokens: Reader): FolTerm {
  const next = tokens.peek()
  const { t, v = '', pos } = next
  if (t === 'num') return { t, v: Number(numeral(tokens)) }
  // The root takes just the next primary: √x^2 is (√x)^2, whereas √(x²) squares first.
  if (tokens.take('√')) return { t: 'call', name: 'sqrt', args: [primary(tokens)] }
  if (v === '|') {
    tokens.at++
    const inner = term(tokens)
    if (tokens.peek().v !== '|') tokens.fail('Falta la barra de cierre «|».')
    tokens.at++
    return { t: 'call', name: 'abs', args: [inner] }
  }
  const isName = t === 'id' && !tokens.isVariable(next) && !tokens.isProduct(next)
  // A variable before a bracket is multiplied, any other name is called. "mod" is normally an
  // operator token, so mod(x, 3) has to be admitted by its text.
  const isCall = tokens.peek(1).t === '(' && (isName || v.toLowerCase() === 'mod')
  if (!isCall && !['str', 'id', '('].includes(t)) {
    tokens.fail(
      t === 'end' ? 'Falta un término.' : `Se esperaba un número o una variable en la posición ${pos + 1}.`,
    )
  }
  // A call also steps over its opening bracket, as `terms` expects to start at the first argument.
  tokens.at += isCall ? 2 : 1
  if (isCall) return { t: 'call', name: v, args: terms(tokens, ')', 'Separa los argumentos con comas.') }
  if (tokens.isProduct(next))
    return [...v].map((name): FolTerm => ({ t: 'id', name })).reduce((a, b) => ({ t: 'op', op: '*', a, b }))
  if (t !== '(') return t === 'str' ? { t, v } : { t: 'id', name: v }
  return tokens.having('isList', true, () => {
    // One term is plain grouping; a comma makes it a tuple.
    const items = [term(tokens)]
    while (tokens.take(',')) items.push(term(tokens))
    if (!tokens.take(')'))
      tokens.fail(items.length > 1 ? 'Falta cerrar la tupla.' : 'Falta cerrar un paréntesis.')
    return items.length > 1 ? { t: 'tuple', items } : items[0]!
  })
}

/** A number, whose comma is decimal where no items are listed. */
function numeral(tokens: Reader): string {
  const { v = '', pos } = tokens.take('num')!
  const [comma, decimals] = [tokens.peek(), tokens.peek(1)]
  // Only a comma without blanks on either side can be decimal. In ∃x > 2,5, x < 4 the first one
  // makes 2.5 and the second begins the body.
  const isTight = comma.pos === pos + v.length && decimals.pos === comma.pos + 1
  if (tokens.isList || comma.t !== ',' || !isTight || !/^\d+$/.test(v) || !/^\d+$/.test(decimals.v ?? ''))
    return v
  tokens.at += 2
  return `${v}.${decimals.v}`
}
