/** Expressions with sets: their trees, and how they are read and written. */

import {
  FormulaSyntaxError,
  readPart,
  spellingTable,
  type Token,
  TokenCursor,
} from '../../../domain/logic/connectives.ts'
import { formatSetValue, type SetValue } from '../../../domain/sets/finite-set.ts'
import { settleItems } from '../../../engines/text/items.ts'
import { readElements, splitOutside } from './elements.ts'

/** The sign of each operation, and its level: a higher one binds tighter. */
const OPERATIONS = {
  union: ['∪', 1],
  minus: ['−', 1],
  sym: ['Δ', 1],
  inter: ['∩', 2],
  prod: ['×', 3],
} as const
type SetOperation = keyof typeof OPERATIONS

/**
 * The signs double as token kinds: the tokenizer lets them through as they are, and the parser
 * takes them by the same strings.
 */
const RELATIONS = ['=', '≠', '⊆', '⊂', '⊇', '⊃', '⊄', '∈', '∉'] as const
export type SetRelation = (typeof RELATIONS)[number]

/**
 * The types card, member and rel occur only at the root, which evaluation relies on when it treats
 * operands as sets.
 */
export type SetExprNode =
  | { type: 'name'; name: string }
  /** `src` is what stands between the braces, from `at` on. */
  | { type: 'lit'; src: string; at: number }
  | { type: SetOperation; a: SetExprNode; b: SetExprNode }
  | { type: 'comp' | 'power' | 'card'; a: SetExprNode }
  | { type: 'member'; el: SetValue; neg: boolean; b: SetExprNode }
  | { type: 'rel'; op: SetRelation; a: SetExprNode; b: SetExprNode }

/** Tells whether a set has been defined under a name. */
interface Defined {
  has(name: string): boolean
}

/** Throws a Spanish sentence. A cardinal or a relation can only be the whole text. */
export function parseSetExpr(typed: string, defined: Defined = new Set()): SetExprNode {
  const { text } = settleItems(typed)
  const [left = '', ...others] = splitOutside(text, /[∈∉]/)
  const isPair = /^\(.*\)$/s.test(left) && splitOutside(left.slice(1, -1), /[,;]/).length > 1
  // Decides whether ∈ has an element or a set on its left. A pair, a number, a word with a small
  // first letter or a quoted text is an element. (A ∩ B) has brackets but no comma, so it is an
  // expression, and the sign becomes a relation between sets.
  const isElement =
    others.length > 0 && (isPair || /^(?:[-−]?[\d.,]+(?:\/\d+)?|\p{Ll}[\p{L}\d_]*|".*"|'.*')$/u.test(left))
  // Tokens start after the element, which would otherwise be read as the name of a set.
  const from = isElement ? text.indexOf(left) + left.length : 0
  const tokens: TokenCursor = new TokenCursor(text, tokenize(text, from, defined))
  const close = (kind: string, message: string) => tokens.take(kind) ?? tokens.fail(message)

  // Precedence climbing: it takes operations of level `least` or higher. The right operand asks
  // for one level more, so equal levels group to the left: U − A − B is (U − A) − B. A token that
  // is no operation has level 0 and ends the loop.
  function expression(least = 1): SetExprNode {
    let a = complemented()
    for (;;) {
      const type = tokens.peek().t as SetOperation
      const level = OPERATIONS[type]?.[1] ?? 0
      if (level < least) return a
      tokens.at++
      a = { type, a, b: expression(level + 1) }
    }
  }
  function complemented(): SetExprNode {
    let a: SetExprNode = tokens.nested(() =>
      tokens.take('ncomp') ? { type: 'comp', a: complemented() } : primary(),
    )
    // Complement signs behind an operand may repeat, and bind tighter than the operations between
    // sets.
    while (tokens.take('comp')) a = { type: 'comp', a }
    return a
  }
  function primary(): SetExprNode {
    const { t, v = '', pos } = tokens.peek()
    if (t === 'end') tokens.fail('La expresión termina antes de tiempo.')
    if (!tokens.take('id', 'lit', 'empty', 'power', '(')) {
      // Works by code points because a sign like 𝒫 takes two UTF-16 units; four units hold at
      // least two whole signs.
      tokens.fail(
        `No se esperaba «${[...text.slice(pos, pos + 4)].slice(0, 2).join('').trim()}» en la posición ${pos + 1}.`,
      )
    }
    if (t === 'id') return { type: 'name', name: v }
    if (t === 'empty') return { type: 'lit', src: '', at: pos }
    if (t === 'lit') return { type: 'lit', src: v.slice(1, -1).trimEnd(), at: pos + 1 }
    if (t === 'power') close('(', '𝒫 necesita paréntesis: 𝒫(A).')
    const a = expression()
    close(')', t === 'power' ? 'Falta cerrar el paréntesis de 𝒫.' : 'Falta cerrar un paréntesis.')
    return t === 'power' ? { type: 'power', a } : a
  }
  function whole(): SetExprNode {
    if (isElement) {
      // A lone 1,5 gets a decimal point first, or its comma would make it two elements.
      const [el, ...more] = readPart(text.indexOf(left), () =>
        readElements(left.replace(/^([-−]?\d+),(?=\d+$)/, '$1.')),
      )
      if (more.length) tokens.fail(`«${left}» no es un solo elemento.`)
      // The order of the properties matters: `neg` consumes the sign before `b` parses what
      // follows it.
      return { type: 'member', el: el!, neg: tokens.take('∈', '∉')?.t === '∉', b: expression() }
    }
    if (tokens.take('card')) return { type: 'card', a: primary() }
    const isBarred = tokens.take('bar')
    const a = expression()
    if (isBarred) return close('bar', 'Falta la barra de cierre «|».') && { type: 'card', a }
    // Takes one relation at most. In A ⊂ B ⊂ C the second sign is left over and reported as
    // surplus.
    const op = tokens.take(...RELATIONS)?.t as SetRelation | undefined
    return op ? { type: 'rel', op, a, b: expression() } : a
  }

  if (tokens.peek().t === 'end') tokens.fail('La expresión está vacía.')
  const node = whole()
  if (tokens.peek().t !== 'end') tokens.fail(`Sobra algo a partir de la posición ${tokens.peek().pos + 1}.`)
  return node
}

/** Only chains of ∪ or ∩ go without brackets: books don't agree on what binds tighter. */
export function printSetExpr(node: SetExprNode): string {
  // Only a first operand of the same kind goes bare: the tree of A ∪ B ∪ C leans left, so this
  // text parses back to the same tree, while A ∪ (B ∪ C) keeps its brackets.
  const isChain = (inner: SetExprNode) => inner.type === node.type && /^(?:union|inter)$/.test(node.type)
  const operand = (inner: SetExprNode, isFirst = false) =>
    inner.type in OPERATIONS && !(isFirst && isChain(inner))
      ? `(${printSetExpr(inner)})`
      : printSetExpr(inner)
  switch (node.type) {
    case 'name':
      return node.name
    case 'lit':
      return node.src.trim() ? `{${node.src.trim()}}` : '∅'
    case 'comp':
      return `${operand(node.a)}ᶜ`
    case 'power':
      return `𝒫(${printSetExpr(node.a)})`
    case 'card':
      return `|${printSetExpr(node.a)}|`
    case 'member':
      return `${formatSetValue(node.el)} ${node.neg ? '∉' : '∈'} ${printSetExpr(node.b)}`
    case 'rel':
      return `${printSetExpr(node.a)} ${node.op} ${printSetExpr(node.b)}`
    default:
      return `${operand(node.a, true)} ${OPERATIONS[node.type][0]} ${operand(node.b)}`
  }
}

/** The sets that the trees name, but U, in alphabetical order. */
export function setNamesOf(...nodes: SetExprNode[]): string[] {
  // Names inside literals are not reported, because a literal holds just its text.
  const names = nodes.flatMap((node) =>
    node.type === 'name'
      ? [node.name]
      : setNamesOf(...('a' in node ? [node.a] : []), ...('b' in node ? [node.b] : [])),
  )
  return [...new Set(names)].filter((name) => name !== 'U').sort()
}

/**
 * The small letters u, n and x are signs when they stand alone as a word. Inside a longer word it
 * is gluedSets that finds them.
 */
const SPELLINGS = spellingTable({
  union: '∪ + u union',
  inter: '∩ & n inter',
  minus: '− - \\ ∖',
  sym: 'Δ ∆ △ ⊕ delta',
  prod: '× x',
  comp: "ᶜ ^c ' ’",
  ncomp: '¬ ~',
  power: '𝒫',
  bar: '|',
  empty: '∅ Ø',
  '⊆': '<=',
  '⊇': '>=',
  '≠': '!=',
})

function tokenize(text: string, from: number, defined: Defined): Token[] {
  const tokens: Token[] = []
  // Longer signs come before single ones. The letter ranges leave out ×, Ø and Δ, which would
  // otherwise start a word instead of being signs.
  const pattern = /\^c|[<>!]=|[A-Za-z_À-ÖÙ-öø-ɏΑ-ΓΕ-ω][\wÀ-ÖÙ-öø-ɏ]*|\S/gu
  pattern.lastIndex = from
  for (let match = pattern.exec(text); match; match = pattern.exec(text)) {
    const { 0: v, index: pos } = match
    if (v === '{') {
      // A literal becomes one token, whatever it contains, and the scan resumes behind its closing
      // brace. The −1 for an open brace puts `end` before `pos`.
      const end = pos + closingBrace(text.slice(pos))
      if (end < pos) throw new FormulaSyntaxError('Falta cerrar una llave «}».', pos)
      tokens.push({ t: 'lit', v: text.slice(pos, end + 1), pos })
      pattern.lastIndex = end + 1
      continue
    }
    // After an operand, "n(" is an intersection with what is in the brackets.
    const call =
      text[pattern.lastIndex] === '(' &&
      (/^(P|partes)$/.test(v) ? 'power' : /^(n|card)$/.test(v) && !tokens.length && 'card')
    // P and n are special only before a bracket, and n only as the first token: n(A ∪ B) is a
    // cardinal, but in A n(B) the n is an intersection. Other words fall through to names.
    const t = call || (SPELLINGS.get(v) ?? (/^[\p{L}_]/u.test(v) ? 'id' : v))
    // A sign that is still its own kind is unknown, apart from brackets, relations, and digits,
    // which the parser refuses later with their position. Words such as "union" and "card" equal
    // their own kind too and must pass.
    if (
      t === v &&
      !/[()\d]/.test(v) &&
      !RELATIONS.includes(v as SetRelation) &&
      !SPELLINGS.has(v) &&
      t !== 'card'
    ) {
      throw new FormulaSyntaxError(`Símbolo no reconocido «${v}» (posición ${pos + 1}).`, pos)
    }
    const glued =
      t === 'id' &&
      gluedSets(v, defined, {
        goesOn: ENDS_OPERAND.has(tokens.at(-1)?.t ?? ''),
        isOpen: /^\s*[({]/.test(text.slice(pattern.lastIndex)),
      })
    let at = pos
    for (const piece of glued || []) {
      // A c in a glued word is no known spelling, so it enters as a name and is turned into a
      // complement by the loop below. The positions advance by the length of each piece.
      tokens.push({ t: SPELLINGS.get(piece) ?? 'id', v: piece, pos: at })
      at += piece.length
    }
    if (!glued) tokens.push({ t, v: t === 'id' ? setName(v) : v, pos })
  }
  // In "A U B" the capital is no universe, and in "(A ∪ B)c" the letter is no set.
  for (const [at, token] of tokens.entries()) {
    // Kinds change in place from left to right, so a c that has just become a complement ends an
    // operand for the next one, as in Acc.
    const isBetween = ENDS_OPERAND.has(tokens[at - 1]?.t ?? '') && BEGINS_OPERAND.has(tokens[at + 1]?.t ?? '')
    if (token.v === 'U' && isBetween) token.t = 'union'
    // The typed text is checked, because setName has already made the lone c a capital; a typed C
    // stays a set.
    if (text[token.pos] === 'c' && token.v?.length === 1 && ENDS_OPERAND.has(tokens[at - 1]?.t ?? ''))
      token.t = 'comp'
  }
  return tokens
}

/**
 * The sets and the signs of AUB, AcnB, (AUB)nC and Ax(B): single capitals, or sets that are defined. It goes on from an operand
 * before it, or with one after it.
 */
function gluedSets(
  word: string,
  defined: Defined,
  { goesOn, isOpen }: { goesOn: boolean; isOpen: boolean },
): string[] | undefined {
  if (word.length === 1 || defined.has(word)) return undefined
  const isSet = (name: string) => /^[A-ZΑ-Ω]$/.test(name) || defined.has(name)
  // Reads the word from `at` on, alternating between sets and signs, and backtracks when the rest
  // doesn't fit. AcnB gives A, c, n, B. At the end of the word a sign may be left without its set
  // only if a bracket or a brace follows.
  const rest = (at: number, needsSet: boolean): string[] | undefined => {
    if (at === word.length) return !needsSet || isOpen ? [] : undefined
    if (!needsSet && word[at] === 'c') {
      const others = rest(at + 1, false)
      return others && ['c', ...others]
    }
    // Tries the longest name first, so a defined Pares is found in ParesUAnB; a sign is one
    // letter.
    for (let end = needsSet ? word.length : at + 1; end > at; end--) {
      const piece = word.slice(at, end)
      if (!(needsSet ? isSet(piece) : /[Uunx]/.test(piece))) continue
      const others = rest(end, !needsSet)
      if (others) return [needsSet ? piece : piece.toLowerCase(), ...others]
    }
    return undefined
  }
  // After an operand the word has to go on with a sign, as nC does in (AUB)nC; otherwise it has to
  // begin with a set.
  return rest(0, !goesOn)
}

/** The keypad's letters are small: alone, one names the set of its capital. */
export const setName = (written: string) => (written.length === 1 ? written.toUpperCase() : written)

/**
 * The kinds that can stand last and first in an operand. They tell U as a sign from U as the
 * universe, and c as a complement from c as a set.
 */
const ENDS_OPERAND = new Set(['id', 'lit', 'empty', ')', 'comp'])
const BEGINS_OPERAND = new Set(['id', 'lit', 'empty', '(', 'ncomp', 'power'])

/** Where the brace that opens the text is closed; −1 when it is not. */
function closingBrace(text: string): number {
  // The text begins with the opening brace, so the depth is 1 at once and first returns to 0 at
  // its partner: for {1, {2}} at index 7, not at the inner brace.
  let depth = 0
  for (const { 0: brace, index } of text.matchAll(/[{}]/g)) {
    depth += brace === '{' ? 1 : -1
    if (!depth) return index
  }
  return -1
}
