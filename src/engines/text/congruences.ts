import { congruence } from '../tree/formula-error.ts'
import { builtinConstantNames } from '../tree/names.ts'
import { grouped, partsOf, type Tree } from '../tree/tree.ts'

/**
 * Refuses what is meant among whole numbers: 3x = 4 mod 7 has no 4/3, and 17⁻¹ mod 3120 is no 1/17. But x = 17 mod 5 is 2. Two equations
 * of that kind are a system of congruences. Where nothing is solved, n² mod 4 = 1 is true or false.
 */
export function refuseCongruences(equations: readonly Tree[], areSolved = true): void {
  const isCongruence = (tree: Tree) => {
    const sides = isReducedEquation(tree) && !partsOf(tree).some(isLetter) ? partsOf(tree) : []
    return (
      sides.some((side) => (areSolved || !isReduced(side)) && hasFactor(side)) ||
      (isReduced(tree) && hasInverse(partsOf(tree)[0]!))
    )
  }
  if (equations.some(isCongruence) || equations.filter(isReducedEquation).length > 1) throw congruence()
  for (const tree of equations) refuseCongruences(partsOf(tree), areSolved)
}

const isReducedEquation = (tree: Tree) =>
  tree.kind === 'operation' && tree.sign === '=' && tree.parts.some(isReduced)

/** 4 mod 7, however it was written. */
const isReduced = (tree: Tree): boolean => {
  const inside = grouped(tree)
  if (inside) return isReduced(inside)
  return tree.kind === 'operation' ? tree.sign === 'mod' : tree.kind === 'call' && /^mod$/i.test(tree.name)
}

const isLetter = (tree: Tree): boolean => tree.kind === 'name' && !builtinConstantNames.has(tree.name)
const hasLetter = (tree: Tree): boolean => isLetter(tree) || partsOf(tree).some(hasLetter)

/** Whether a letter has a factor or a power. */
const hasFactor = (tree: Tree): boolean =>
  (tree.kind === 'operation' && /^[*·×/÷:^]?$/.test(tree.sign) && hasLetter(tree)) ||
  partsOf(tree).some(hasFactor)

/** 17⁻¹, also in 5·17⁻¹. */
const hasInverse = (tree: Tree): boolean => {
  const [base, exponent] = tree.kind === 'operation' && tree.sign === '^' ? tree.parts : []
  const isWhole = base && (isLetter(base) || (base.kind === 'number' && /^\d+$/.test(base.digits)))
  return (isWhole && isNegative(exponent!)) || partsOf(tree).some(hasInverse)
}

const isNegative = (tree: Tree): boolean => {
  const inside = grouped(tree)
  if (inside) return isNegative(inside)
  return (
    tree.kind === 'operation' &&
    tree.sign === '-' &&
    tree.parts.length === 1 &&
    tree.parts[0]!.kind === 'number'
  )
}
