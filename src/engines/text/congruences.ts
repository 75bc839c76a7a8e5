import { congruence, FormulaError } from '../tree/formula-error.ts'
import { builtinConstantNames } from '../tree/names.ts'
import { grouped, partsOf, type Tree } from '../tree/tree.ts'
import { writeText } from '../tree/write-text.ts'

/**
 * Refuses what is meant among whole numbers: 3x = 4 mod 7 has no 4/3, and 17⁻¹ mod 3120 is no 1/17. A rest is computed in x = 17 mod 5, and
 * compared in n² mod 4 = 1, where n is `known`. Two equations with rests are a system of congruences.
 */
export function refuseCongruences(equations: readonly Tree[], known: readonly string[] = []): void {
  for (const tree of equations) refuseCountOfDivisors(tree, known)
  const isCongruence = (tree: Tree) => {
    if (isReduced(tree)) return INVERSE.test(writeText(dividendOf(tree)))
    const sides = isReducedEquation(tree) ? partsOf(tree) : []
    return !sides.some(isLetter) && sides.some((side) => hasLetter(side, isReduced(side) ? known : []))
  }
  if (equations.some(isCongruence) || equations.filter(isReducedEquation).length > 1) throw congruence()
  for (const tree of equations) refuseCongruences(partsOf(tree), known)
}

/**
 * φ(12) is 4 to some, and 12φ to others, and so is φ(n) where n is `known`. φ(0) can only be where a function starts, and a φ with a value is a
 * factor.
 */
export function refuseCountOfDivisors(tree: Tree, known: readonly string[]): void {
  const [first, second] = tree.kind === 'operation' && /^[*]?$/.test(tree.sign) ? tree.parts : []
  const name = first?.kind === 'name' && !known.includes(first.name) && { phi: 'φ', tau: 'τ' }[first.name]
  const inside = second && grouped(second)
  const counted =
    inside?.kind === 'number' && /^[1-9]\d*$/.test(inside.digits)
      ? inside.digits
      : inside?.kind === 'name' && known.includes(inside.name) && inside.name
  if (name && counted)
    throw new FormulaError(
      `¿La función ${name} de Teoría de números, o un producto? Búscala en esa app, o escribe ${counted}·${name}.`,
    )
}

const isReducedEquation = (tree: Tree) =>
  tree.kind === 'operation' && tree.sign === '=' && tree.parts.some(isReduced)

/** 4 mod 7, however it was written. */
const isReduced = (tree: Tree): boolean => {
  const inside = grouped(tree)
  if (inside) return isReduced(inside)
  return tree.kind === 'operation' ? tree.sign === 'mod' : tree.kind === 'call' && /^mod$/i.test(tree.name)
}
const dividendOf = (tree: Tree): Tree => {
  const inside = grouped(tree)
  return inside ? dividendOf(inside) : partsOf(tree)[0]!
}

/** 17⁻¹, also in 5·17⁻¹, 1/17 and inv(17). */
const INVERSE = /(?<![\w.])(?:\d+|(?!e\^)[a-z])\^\(-\d+\)|^\(?1\/\d+\)?$|^inv\(\d+\)$/

const isLetter = (tree: Tree): boolean => tree.kind === 'name' && !builtinConstantNames.has(tree.name)
const hasLetter = (tree: Tree, known: readonly string[]): boolean =>
  (isLetter(tree) && !known.includes((tree as { name: string }).name)) ||
  partsOf(tree).some((part) => hasLetter(part, known))
