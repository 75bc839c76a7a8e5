/*
 * Turns the trees of conditions and of functions with pieces into plain lists that other code can
 * test or rewrite. A condition becomes alternatives of comparisons, with a chain like 0 < x < 1
 * split into its links, and one comparison is then judged by the sign of a difference. Branches
 * keep their conditions as trees, so a malformed one is refused only when it goes through
 * `parseConditions`.
 */
import { grouped, type Tree } from '../../../engines/tree/tree.ts'
import { writeText } from '../../../engines/tree/write-text.ts'
import { itemsOf } from './line.ts'

export type Comparator = '<' | '<=' | '>' | '>='

export interface Comparison {
  lhs: Tree
  op: Comparator
  rhs: Tree
}

/** Holds where all the comparisons of some alternative do. */
export interface ParsedCondition {
  or: { and: Comparison[] }[]
}

/** A branch without a condition takes what the earlier ones have left. */
export interface PiecewiseBranch {
  cond: Tree | null
  expr: Tree
}

/** Whether `difference op 0`. */
export function holds(difference: number, op: Comparator): boolean {
  // Zero is settled first, since there only strictness counts: 0 passes `<=` and `>=` and fails
  // `<` and `>`. NaN fails all four.
  return difference === 0 ? !isStrict(op) : op[0] === '<' ? difference < 0 : difference > 0
}

export const isStrict = (op: Comparator) => op.length === 1

/** The same comparison with its sides swapped. */
export const flipped = (op: Comparator) => ((op[0] === '<' ? '>' : '<') + op.slice(1)) as Comparator

/** Null for a word that only says "everywhere else". */
export function parseConditions(tree: Tree): ParsedCondition | null {
  if (isElsewhere(tree)) return null
  // Nested nodes of one sign are flattened to any depth, `or` before `and`: a < 1 or b < 2 and c <
  // 3 gives [a < 1] and [b < 2, c < 3].
  const parts = (sign: string, of: Tree): Tree[] =>
    of.kind === 'operation' && of.sign === sign ? of.parts.flatMap((part) => parts(sign, part)) : [of]
  return {
    or: parts('or', tree).map((alternative) => ({ and: parts('and', alternative).flatMap(parseChain) })),
  }
}

/** Whether a tree is a comparison, or several. */
export const isCondition = (tree: Tree): boolean =>
  (tree.kind === 'operation' && /^(?:[<>]=?|and|or)$/.test(tree.sign)) ||
  (tree.kind === 'bracket' && tree.open === '(' && grouped(tree) !== undefined && isCondition(grouped(tree)!))

/** The comparisons of 0 < x < 1. */
function parseChain(tree: Tree): Comparison[] {
  const inside = tree.kind === 'bracket' && grouped(tree)
  if (inside) return parseChain(inside)
  if (tree.kind !== 'operation' || !/^[<>]=?$/.test(tree.sign)) {
    throw new Error(`Condición no válida: «${writeText(tree)}». Usa <, ≤, > o ≥.`)
  }
  // A chain leans to the left, (0 < x) < 1: its left part gives 0 < x, whose right side x then
  // serves as the left side of x < 1.
  const [left, rhs] = tree.parts as [Tree, Tree]
  const before = left.kind === 'operation' && /^[<>]=?$/.test(left.sign) ? parseChain(left) : []
  return [...before, { lhs: before.at(-1)?.rhs ?? left, op: tree.sign as Comparator, rhs }]
}

/** The branches of `{cond: expr, …}`, `expr si cond, …`, `piecewise(…)` or `If(…)`; null for anything else. */
export function parsePiecewise(tree: Tree): PiecewiseBranch[] | null {
  if (tree.kind === 'call') {
    const { name, parts } = tree
    if (/^(?:[Pp]iecewise|trozos)$/.test(name)) {
      if (parts.length < 2) throw new Error('Usa piecewise(expr1, cond1, expr2, cond2, …).')
      // Arguments that are pairs, (x, x < 0), are unpacked only if every one has two items;
      // otherwise the arguments themselves are taken in turns.
      const pairs = parts.map((part) => itemsOf(part, '('))
      return byTurns(pairs.every((pair) => pair.length === 2) ? pairs.flat() : parts)
    }
    if (!/^(?:if|si)$/i.test(name)) return null
    // A nested If in third place adds its own branches to this list. Without a third argument no
    // branch covers the rest.
    const [cond, expr, otherwise] = parts
    if (!cond || !expr || parts.length > 3) throw new Error('Usa If(condición, entonces, en otro caso).')
    return [
      { cond, expr },
      ...(otherwise ? (parsePiecewise(otherwise) ?? [{ cond: null, expr: otherwise }]) : []),
    ]
  }
  const isInBraces = tree.kind === 'bracket' && tree.open === '{'
  const items = isInBraces ? itemsOf(tree, '{') : itemsOf(tree)
  if (isInBraces && !items.length) throw new Error('La función a trozos está vacía.')
  if (items.some(isPiece)) {
    return items.map((item, k) => {
      if (isPiece(item)) {
        // `if` holds the expression first, `then` the condition first.
        const [first, second] = item.parts as [Tree, Tree]
        return item.sign === 'if' ? { expr: first, cond: second } : { expr: second, cond: first }
      }
      if (k < items.length - 1) throw new Error(ONLY_LAST)
      return { cond: null, expr: item }
    })
  }
  if (!isInBraces) return null
  // {x, x < 0; x^2, x >= 0}
  if (items.every((item, k) => (isCondition(item) || isElsewhere(item)) === (k % 2 === 1)))
    return byTurns(items)
  throw new Error(ONLY_LAST)
}

const ONLY_LAST = 'Solo la última rama puede ir sin condición: {x<0: -x, x^2}.'

/**
 * An odd last item has no partner and becomes the branch for the rest: [a, c, b] gives a under c,
 * then b under null.
 */
const byTurns = (items: readonly Tree[]): PiecewiseBranch[] =>
  items.flatMap((expr, k) => (k % 2 ? [] : [{ expr, cond: items[k + 1] ?? null }]))

const isPiece = (tree: Tree): tree is Tree & { kind: 'operation' } =>
  tree.kind === 'operation' && (tree.sign === 'if' || tree.sign === 'then')

const isElsewhere = (tree: Tree) => tree.kind === 'name' && tree.name === 'true'
