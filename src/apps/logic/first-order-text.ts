/** First-order formulas as they are shown: written, negated, and read aloud. */
import { CONNECTIVES, type Connective, needsBrackets } from '../../domain/logic/connectives.ts'
import type { FolFormula, FolTerm, SetReference } from '../../domain/logic/first-order/syntax.ts'

/**
 * Brackets are written only where the tree would otherwise be read differently, by comparing the
 * binding levels in `OPERATORS`.
 */
export function folTermToText(term: FolTerm): string {
  switch (term.t) {
    case 'num':
    case 'str':
      return String(term.v)
    case 'id':
      return term.name
    case 'tuple':
      return `(${listed(term.items)})`
    case 'call':
      return `${term.name}(${listed(term.args)})`
    case 'neg':
      // Without brackets, the negative of x + 1 would print as −x + 1.
      return `−${bracketed(folTermToText(term.a), term.a.t === 'op')}`
    case 'op': {
      const [sign, level] = OPERATORS[term.op]
      // A sign binds like a power, at 3, and names, numbers and calls bind tightest, at 4. So −1
      // needs brackets as the base of a power (3 < 4) but none as a factor (3 against 2).
      const levelOf = (operand: FolTerm) =>
        operand.t === 'op' ? OPERATORS[operand.op][1] : operand.t === 'neg' ? 3 : 4
      const isPower = term.op === '^'
      // The side that does not associate must bind one level tighter. In x − (y − 1) the right
      // operand has 1 < 2 and keeps its brackets, while (x − y) − 1 loses them. For powers the
      // sides swap: 2^(3^2) prints as 2^3^2, and (2^3)^2 stays bracketed.
      const left = bracketed(folTermToText(term.a), levelOf(term.a) < level + Number(isPower))
      return left + sign + bracketed(folTermToText(term.b), levelOf(term.b) < level + Number(!isPower))
    }
  }
}

export function folFormulaToText(node: FolFormula): string {
  // After ¬ or a quantifier, connectives, comparisons and memberships are bracketed, so that the
  // prefix visibly covers the whole of them.
  const tight = (inner: FolFormula) =>
    bracketed(folFormulaToText(inner), ['bin', 'cmp', 'in'].includes(inner.type))
  switch (node.type) {
    case 'const':
      return node.value ? '⊤' : '⊥'
    case 'cmp':
      return `${folTermToText(node.a)} ${node.op} ${folTermToText(node.b)}`
    case 'in':
      return `${folTermToText(node.a)} ${node.neg ? '∉' : '∈'} ${setText(node.set)}`
    case 'pred':
      return node.args.length ? `${node.name}(${listed(node.args)})` : node.name
    case 'not':
      return `¬${tight(node.a)}`
    case 'quant':
      return `${QUANTIFIERS[node.q][0]}${node.v}${node.over ? ` ∈ ${setText(node.over)}` : ''} ${tight(node.body)}`
    case 'bin': {
      // A quantified left operand is bracketed to show that its scope ends before the connective;
      // on the right nothing follows it.
      const operand = (inner: FolFormula, side: 'left' | 'right') =>
        bracketed(
          folFormulaToText(inner),
          inner.type === 'bin'
            ? needsBrackets(inner.op, side, node.op)
            : inner.type === 'quant' && side === 'left',
        )
      return `${operand(node.a, 'left')} ${CONNECTIVES[node.op].symbol} ${operand(node.b, 'right')}`
    }
  }
}

/** The negation, pushed inwards as far as it goes. */
export function negateFol(node: FolFormula): FolFormula {
  // Works in turn with `pushNegation`: this one returns the opposite of the node, the other keeps
  // its value and only resolves the negations inside.
  switch (node.type) {
    case 'not':
      return pushNegation(node.a)
    case 'const':
      return { ...node, value: !node.value }
    case 'cmp':
      return { ...node, op: COMPARISONS[node.op][0] }
    case 'in':
      return { ...node, neg: !node.neg }
    case 'pred':
      return { type: 'not', a: node }
    case 'quant':
      // "Not exactly one" means none or several, which no single quantifier says, so ¬ stays in
      // front. The other two swap and keep their `over` set.
      return node.q === 'ex1'
        ? { type: 'not', a: node }
        : { ...node, q: node.q === 'all' ? 'ex' : 'all', body: negateFol(node.body) }
    case 'bin': {
      // For p → q the entry gives p ∧ ¬q: the left side keeps its value and the right side is
      // denied.
      const [left, op, right] = NEGATED[node.op]
      return { type: 'bin', op, a: left(node.a), b: right(node.b) }
    }
  }
}

function pushNegation(node: FolFormula): FolFormula {
  if (node.type === 'quant') return { ...node, body: pushNegation(node.body) }
  if (node.type === 'bin') return { ...node, a: pushNegation(node.a), b: pushNegation(node.b) }
  // A ¬ disappears by turning its content into the opposite, so ¬(x < y) becomes x ≥ y.
  return node.type === 'not' ? negateFol(node.a) : node
}

/** Brackets stand wherever the words alone could be grouped in two ways. */
export function readFolSpanish(node: FolFormula): string {
  switch (node.type) {
    case 'const':
      return node.value ? 'verdadero' : 'falso'
    case 'not': {
      // A denied atom with a verb takes its "no" inside, as in "x no es primo"; the rest gets the
      // longer phrase in front.
      const denial = statement(node.a, true)
      return denial ?? `no es cierto que ${bracketed(readFolSpanish(node.a), node.a.type === 'bin')}`
    }
    case 'quant': {
      const [, words, link] = QUANTIFIERS[node.q]
      return `${words} ${node.v}${node.over ? ` en ${setText(node.over)}` : ''}${link} ${readFolSpanish(node.body)}`
    }
    case 'bin': {
      const isArrow = node.op === 'imp' || node.op === 'iff'
      const operand = (inner: FolFormula, isLast: boolean) => {
        // These readings have no audible end, so ¬A ∧ B becomes "(no es cierto que A) y B". As the
        // last part of an arrow they may run on.
        const reachesOn = inner.type === 'quant' || (inner.type === 'not' && !statement(inner.a, true))
        // "si … entonces" already fences off a plain "y" or "o", and a chain of one and the same
        // connective means the same however it is grouped. A ∨ B ∧ C mixes two, hence "A o (B y
        // C)".
        const isPlain =
          inner.type === 'bin' &&
          (inner.op === 'and' || inner.op === 'or') &&
          (isArrow || inner.op === node.op)
        return bracketed(
          readFolSpanish(inner),
          inner.type === 'bin' ? !isPlain : reachesOn && !(isArrow && isLast),
        )
      }
      const [before, between] = JOINTS[node.op]
      return `${before}${operand(node.a, false)}${between}${operand(node.b, true)}`
    }
    default:
      return statement(node, false) ?? folFormulaToText(node)
  }
}

/** An atom that has a verb, affirmed or denied. */
function statement(node: FolFormula, isDenied: boolean): string | undefined {
  const say = (subject: FolTerm, words: string, denied = isDenied) =>
    `${folTermToText(subject)}${denied ? ' no' : ''} ${words}`
  if (node.type === 'cmp') return say(node.a, `${COMPARISONS[node.op][1]} ${folTermToText(node.b)}`)
  // Denying ∉ cancels out and reads as "pertenece a".
  if (node.type === 'in') return say(node.a, `pertenece a ${setText(node.set)}`, isDenied !== node.neg)
  if (node.type !== 'pred') return undefined
  const { name, args } = node
  // The number of arguments is checked as well, since a predicate of the same name with another
  // count has no such reading and is shown in symbols.
  if (['par', 'impar', 'primo'].includes(name) && args.length === 1) return say(args[0]!, `es ${name}`)
  return name === 'divide' && args.length === 2
    ? say(args[0]!, `divide a ${folTermToText(args[1]!)}`)
    : undefined
}

/**
 * Each sign as printed, with its binding level; a higher one binds tighter.
 */
const OPERATORS = {
  '+': [' + ', 1],
  '-': [' − ', 1],
  '*': [' · ', 2],
  '/': [' / ', 2],
  '%': [' mod ', 2],
  '^': ['^', 3],
} as const

/** The opposite of each, and its words. */
const COMPARISONS = {
  '=': ['≠', 'es igual a'],
  '≠': ['=', 'es distinto de'],
  '<': ['≥', 'es menor que'],
  '>': ['≤', 'es mayor que'],
  '≤': ['>', 'es menor o igual que'],
  '≥': ['<', 'es mayor o igual que'],
} as const

const QUANTIFIERS = {
  all: ['∀', 'para todo', ','],
  ex: ['∃', 'existe', ' tal que'],
  ex1: ['∃!', 'existe un único', ' tal que'],
} as const

const JOINTS: Record<Connective, [before: string, between: string]> = {
  and: ['', ' y '],
  or: ['', ' o '],
  xor: ['o bien ', ' o bien '],
  imp: ['si ', ', entonces '],
  iff: ['', ' si y solo si '],
  nand: ['no ocurre a la vez que ', ' y '],
  nor: ['ni ', ' ni '],
}

/**
 * What becomes of each side, and the connective between them. For iff one side alone is denied,
 * since denying both would give back the same value; xor simply turns into iff.
 */
const NEGATED: Record<Connective, [left: typeof negateFol, op: Connective, right: typeof negateFol]> = {
  and: [negateFol, 'or', negateFol],
  or: [negateFol, 'and', negateFol],
  imp: [pushNegation, 'and', negateFol],
  iff: [pushNegation, 'iff', negateFol],
  xor: [pushNegation, 'iff', pushNegation],
  nand: [pushNegation, 'and', pushNegation],
  nor: [pushNegation, 'or', pushNegation],
}

const listed = (terms: FolTerm[]) => terms.map(folTermToText).join(', ')
/**
 * A set is either referred to by name or listed item by item, and the `name` property tells which.
 */
const setText = (set: SetReference) => ('name' in set ? set.name : `{${listed(set.items)}}`)
const bracketed = (text: string, isNeeded: boolean) => (isNeeded ? `(${text})` : text)
