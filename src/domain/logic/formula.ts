/** Propositional formulas: their trees, and how they are read and written. */

import { functionElsewhere } from '../../engines/text/wording.ts'
import { isCalculatorCall } from '../../engines/tree/names.ts'
import {
  CONNECTIVES,
  type Connective,
  FormulaSyntaxError,
  needsBrackets,
  SHARED_SPELLINGS,
  spellingTable,
  type Token,
  TokenCursor,
} from './connectives.ts'

export type Formula = (
  | { type: 'var'; name: string }
  | { type: 'const'; value: boolean }
  | { type: 'not'; a: Formula }
  | { type: 'bin'; op: Connective; a: Formula; b: Formula }
) & {
  /** Of a function that was written with its variables, F(C, B, A) = …: all of them, in their order. */
  declared?: readonly string[]
}

export const negation = (a: Formula): Formula => ({ type: 'not', a })
export const connect = (op: Connective, a: Formula, b: Formula): Formula => ({ type: 'bin', op, a, b })

/** The conjunction or disjunction of any number of formulas: of none, ⊤ or ⊥. */
export const connectAll = (op: 'and' | 'or', operands: Formula[]): Formula =>
  operands.length ? operands.reduce((a, b) => connect(op, a, b)) : { type: 'const', value: op === 'and' }

/** Throws a `FormulaSyntaxError`. */
export const parseFormula = (line: string): Formula => formulaReader(line)(line)

/** Of a function that becomes a sum of products: in AB → C it has three variables. */
export const parseSwitching = (line: string): Formula => read(line, isBooleanAlgebra([line], true))

/** Reads lines that belong together: in all of them, letters side by side are a product, or in none. */
export function formulaReader(...lines: string[]): typeof parseFormula {
  const isAlgebra = isBooleanAlgebra(lines)
  return (line) => read(line, isAlgebra)
}

/**
 * The lines in the signs of logic, where letters side by side could also have been read otherwise: AB as one variable in
 * AB + AB', as a product in AB → C. Undefined where nothing else can be meant.
 */
export function otherReading(lines: string[], isSwitching = false): string[] | undefined {
  const isAlgebra = isBooleanAlgebra(lines, isSwitching)
  if (!isAlgebra && !mayHaveProducts(lines)) return undefined
  const written = (asProducts: boolean) => {
    try {
      return lines.map((line) => line.trim() && formulaToText(read(line, asProducts)))
    } catch {
      return undefined
    }
  }
  const other = written(!isAlgebra)
  // Alone, F would be false.
  return String(other) === String(written(isAlgebra))
    ? undefined
    : other?.map((line) =>
        line.replace(WORDS, (word) => {
          if (/^[VF]$/.test(word)) return word.toLowerCase()
          // Ab is one variable everywhere.
          return looksLikeProduct(word) ? word[0]!.toUpperCase() + word.slice(1).toLowerCase() : word
        }),
      )
}

/** Whether letters side by side are a product, as in AB' + A(B + C); in a switching function also in AB → C. */
export const isBooleanAlgebra = (lines: string[], isSwitching = false) =>
  (/['’′+]/.test(lines.map(barsAsPrimes).join()) && mayHaveProducts(lines)) ||
  (isSwitching && hasOnlyProducts(lines))

/** A word such as "luz" says that words are names, and so does a ∧, unless their letters stand alone, too: AB + (A ∧ C). */
function mayHaveProducts(lines: string[]): boolean {
  const { text, words, joined } = wordsOf(lines)
  return (
    words.every(isProduct) &&
    (!/[∧&^]|\/\\|\band\b/i.test(text) ||
      !joined.length ||
      joined.flat().some((letter) => words.includes(letter)))
  )
}

/** Each letter of AB can be a variable, and they stand in order: VIP and DNI are names. */
function hasOnlyProducts(lines: string[]): boolean {
  const { words, joined } = wordsOf(lines)
  const areVariables = (letters: string[]) =>
    letters.every((letter, at) => kindOf(letter) === 'var' && !(letter <= letters[at - 1]!))
  return joined.length > 0 && words.every(isProduct) && joined.every(areVariables)
}

const WORDS = /[\p{L}_][\p{L}\w₀-₉]*/gu

/** The names in these lines, and the letters of those that have several. */
function wordsOf(lines: string[]) {
  const text = lines.map(withoutName).join('\n')
  const words = (text.match(WORDS) ?? []).filter((word) => kindOf(word) === 'var')
  const joined = words.map((word) => [...(word.match(FACTORS) ?? [])]).filter(({ length }) => length > 1)
  return { text, words, joined }
}

const isProduct = (word: string) => PRODUCT.test(word.replace(/[\d₀-₉_]/g, ''))

/** AB and x₁x₂, but neither luz nor Cin. */
export const looksLikeProduct = (name: string) => isProduct(name) && name.match(FACTORS)!.length > 1

/** Capitals, two small letters, or more that make no word. */
const PRODUCT = /^(?:[A-Z][A-Za-z]*|[a-z]{1,2}|[a-f]+|[u-z]+|[b-df-hj-np-tv-z]+)$/

/** Those of ABCin are A, B and Cin. */
const FACTORS = /(?:[A-Z](?:_?[a-z]+)?|[a-z])(?:_?[\d₀-₉]+)?/g

/** In A + F' the letters V and F are variables, as the constants of Boolean algebra are 0 and 1. */
export const isInCapitals = (text: string) =>
  /^(?=.*[A-EG-UW-Z])(?=.*['’′+])[A-Z\d₀-₉\s'’′+·.*⊕()[\]{}]+$/.test(text)

/** "F = A'B + AB'" with blanks in place of its name. */
export const withoutName = (line: string) => readHead(line).text

/** Ā, x̄₁ and C̄in are A', x₁' and Cin'. The overlines of A\u0305B\u0305 join, as that of (AB)' does: they stay. */
const barsAsPrimes = (line: string) =>
  line
    .replace(/(?<!\u0305)(\p{L})\u0305(?!\p{L}\u0305)/gu, '$1\u0304')
    .replace(BARRED, (written, letter: string, rest: string) => {
      const [plain, ...bars] = letter.normalize('NFD')
      return bars.join('') === '\u0304' ? `${plain}${rest}'` : written
    })

const BARRED = /(\p{L}\u0304*)((?:(?<=\p{Lu}\u0304*)(?!v)_?[a-z]+)?(?:_?[\d₀-₉]+)?)/gu

/** What could be a claim, such as p = q or A = A + B, is left as it is, and refused. */
function readHead(written: string, asProducts = false): { text: string; declared?: string[] } {
  const line = barsAsPrimes(written)
  const [head, name = '', list] = HEAD.exec(line) ?? []
  if (!head) return { text: line }
  const rest = line.slice(head.length)
  const isFunction =
    list || /^f/i.test(name) || /['’′+·.*⊕]/.test(rest) || (asProducts && hasOnlyProducts([rest]))
  const isDefinition = isFunction && !rest.includes(name)
  if (!isDefinition) return { text: line }
  const words = list?.split(/[\s,;]+/).filter(Boolean)
  // F(ABC) has three variables, F(luz) one.
  const declared = words?.length === 1 && PRODUCT.test(words[0]!) ? words[0]!.match(FACTORS)! : words
  return { text: ' '.repeat(head.length) + rest, ...(declared && { declared: [...new Set(declared)] }) }
}

/** F =, or F(A, B) = */
const HEAD = /^\s*(\p{L}[\w₀-₉]*)\s*(?:\(\s*(\p{L}[\w₀-₉]*(?:[\s,;]+\p{L}[\w₀-₉]*)*)\s*\)\s*)?=(?![=>])/u

function read(line: string, asProducts: boolean): Formula {
  const { text, declared } = readHead(line, asProducts)
  const hasProducts = asProducts || declared !== undefined
  const tokens: TokenCursor = new TokenCursor(text, tokenize(text, hasProducts, declared))
  const place = () => tokens.peek().pos + 1
  const formula = () => tokens.joined(product, connect)

  function product(): Formula {
    let node = unary()
    while (hasProducts && !tokens.connective() && BEGINS_OPERAND.has(tokens.peek().t))
      node = connect('and', node, unary())
    return node
  }

  function unary(): Formula {
    if (tokens.take('not')) return negation(tokens.nested(unary))
    let node = operand()
    while (tokens.take("'")) node = negation(node)
    return node
  }
  function operand(): Formula {
    const token = tokens.take('var', 'true', 'false', '(')
    if (token?.t === 'var') return { type: 'var', name: token.v! }
    if (token?.t === '(') {
      const inner = tokens.nested(formula)
      if (tokens.take(')')) return inner
      tokens.fail(
        tokens.peek().t === 'end'
          ? 'Falta cerrar un paréntesis.'
          : `Falta un conectivo en la posición ${place()}.`,
      )
    }
    if (token) return { type: 'const', value: token.t === 'true' }
    const { t, pos } = tokens.peek()
    if (t === 'end') tokens.fail('La fórmula termina antes de tiempo: falta un operando.')
    if (t === ')') tokens.fail(`Paréntesis de cierre inesperado en la posición ${place()}.`)
    tokens.fail(`Falta un operando antes de «${text.slice(pos, pos + 3).trim()}» (posición ${place()}).`)
  }

  if (tokens.peek().t === 'end') throw new FormulaSyntaxError('La fórmula está vacía.', 0)
  const whole = formula()
  if (tokens.peek().t === ')') tokens.fail(`Paréntesis de cierre de más en la posición ${place()}.`)
  if (tokens.peek().t !== 'end') tokens.fail(`Falta un conectivo en la posición ${place()}.`)
  if (!declared) return whole
  const odd = formulaVariables(whole).find((name) => !declared.includes(name))
  if (odd)
    throw new FormulaSyntaxError(`«${odd}» no está entre las variables de la función.`, text.indexOf(odd))
  return { ...whole, declared }
}

/** Reads back as the same tree, so two formulas are equal exactly when their texts are. */
export const formulaToText = (formula: Formula) => write(formula, TEXT)

export const formulaToLatex = (formula: Formula) => write(formula, LATEX)

export const formulasEqual = (one: Formula, other: Formula) => formulaToText(one) === formulaToText(other)

/** Declared ones first, the others in alphabetical order, x2 before x10. */
export function formulaVariables(...formulas: Formula[]): string[] {
  const names = formulas
    .flatMap((formula) => subformulas(formula))
    .flatMap((node) => (node.type === 'var' ? node.name : []))
  const sorted = [...new Set(names)].sort(new Intl.Collator('es', { numeric: true }).compare)
  return [...new Set([...formulas.flatMap(({ declared = [] }) => declared), ...sorted])]
}

/** Every node of the tree, each after its operands. */
export function subformulas(formula: Formula, found: Formula[] = []): Formula[] {
  if ('a' in formula) subformulas(formula.a, found)
  if ('b' in formula) subformulas(formula.b, found)
  found.push(formula)
  return found
}

const ENDS_OPERAND = new Set(['var', 'true', 'false', ')', "'"])
const BEGINS_OPERAND = new Set(['var', 'true', 'false', '(', 'not'])

const SPELLINGS = spellingTable(SHARED_SPELLINGS, {
  and: '* · . ^',
  or: '+',
  true: '1',
  false: '0',
  "'": "' ’ ′",
  '(': '{',
  ')': '}',
})

/**
 * No variable is called "pvq", "aVb" or "p1vp2", nor "pv" in "pv¬q" or "vr" in "(p∧q)vr". But "uvw" is a product, as "AVB" may be one, and
 * "ave" a word.
 */
function joinsByV(word: string, before: Token | undefined, after: string, hasProducts: boolean): boolean {
  const joined = hasProducts ? word : word.replace(/(?<=.)V(?=.)/g, 'v')
  return (
    joined.length > 1 &&
    joined.includes('v') &&
    JOINED.test(joined) &&
    (!joined.startsWith('v') || ENDS_OPERAND.has(before?.t ?? '')) &&
    (!joined.endsWith('v') || BEGINS_JOINED.test(after))
  )
}

const PROPOSITION = '[a-np-tx-zA-Z][\\d₀-₉]*'
const JOINED = new RegExp(`^(?!.*[aei]v[aei])v?(?:${PROPOSITION}(?:v|$))+$`, 'u')
const BEGINS_JOINED = new RegExp(String.raw`^\s*(?:[¬~!(]|${PROPOSITION}(?!\w))`, 'u')

function tokenize(text: string, hasProducts: boolean, declared?: readonly string[]): Token[] {
  const tokens: Token[] = []
  const hasLetters = isInCapitals(text)
  for (let pos = 0; pos < text.length; ) {
    const rest = text.slice(pos, pos + 200)
    const word = /^[A-Za-z_À-ÖØ-öø-ɏ][\wÀ-ÖØ-öø-ɏ₀-₉]*/.exec(rest)?.[0]
    if (
      word &&
      !declared?.includes('v') &&
      joinsByV(word, tokens.at(-1), rest.slice(word.length), hasProducts)
    ) {
      for (const [v] of word.matchAll(/.[\d₀-₉]*/gu)) {
        const isJoining = /^v$/i.test(v) && ENDS_OPERAND.has(tokens.at(-1)?.t ?? '')
        tokens.push({ t: isJoining ? 'or' : kindOf(v), v, pos })
        pos += v.length
      }
      continue
    }
    // Before its numbers are refused one by one.
    if (word && isCalculatorCall(word) && /^\s*\(/.test(rest.slice(word.length)))
      throw new FormulaSyntaxError(functionElsewhere(word, 'proposiciones'), pos)
    const found =
      word ?? /^\s+/.exec(rest)?.[0] ?? [...SPELLINGS.keys()].find((sign) => rest.startsWith(sign))
    if (/^[01]\.?\d/.test(rest))
      throw new FormulaSyntaxError(`Constante no válida en la posición ${pos + 1}: usa 0 o 1.`, pos)
    if (rest.startsWith('\u0305'))
      throw new FormulaSyntaxError("No se ve qué abarca la raya de arriba: escribe A'B' o (AB)'.", pos)
    if (!found)
      throw new FormulaSyntaxError(`Símbolo no reconocido «${[...rest][0]}» en la posición ${pos + 1}.`, pos)
    const isDeclared = declared?.includes(found)
    const kind = isDeclared || (hasLetters && /^[VF]$/.test(found)) ? 'var' : kindOf(found)
    if (hasProducts && word && kind === 'var') {
      for (const v of (!isDeclared && word.match(FACTORS)) || [word]) {
        tokens.push({ t: 'var', v, pos, isDeclared: declared?.includes(v) || BESIDE[v]?.test(text) })
        pos += v.length
      }
      continue
    }
    if (found.trim()) tokens.push({ t: kind, v: found, pos })
    pos += found.length
  }
  return tokens
}

/** What stands in a product with these letters, where they are variables, too: x' y w, but A' y B. */
const BESIDE: Record<string, RegExp> = { y: /[xz](?![\d₀-₉_])/, o: /n['’′]*\s+o\s+p/, v: /u/ }

const kindOf = (found: string) =>
  found === 'V' ? 'true' : found === 'F' ? 'false' : (SPELLINGS.get(found.toLowerCase()) ?? 'var')

const TEXT = {
  name: (name: string) => name,
  constants: ['⊥', '⊤'],
  not: '¬',
  sign: (op: Connective): string => CONNECTIVES[op].symbol,
}

const LATEX: typeof TEXT = {
  name: (name) =>
    /^[a-z]$/i.test(name)
      ? name
      : `\\textit{${name.replace(/[^\p{L}\d]/gu, (sign) => `\\char${sign.codePointAt(0)}{}`)}}`,
  constants: ['\\bot', '\\top'],
  not: '\\lnot ',
  sign: (op) => CONNECTIVES[op].latex,
}

function write(node: Formula, style: typeof TEXT): string {
  if (node.type === 'var') return style.name(node.name)
  if (node.type === 'const') return style.constants[Number(node.value)]!
  const operand = (inner: Formula, side: 'left' | 'right') =>
    inner.type === 'bin' && (node.type === 'not' || needsBrackets(inner.op, side, node.op))
      ? `(${write(inner, style)})`
      : write(inner, style)
  return node.type === 'not'
    ? style.not + operand(node.a, 'right')
    : `${operand(node.a, 'left')} ${style.sign(node.op)} ${operand(node.b, 'right')}`
}
