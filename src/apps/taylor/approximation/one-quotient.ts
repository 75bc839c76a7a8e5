/*
 * Rewrites a formula tree, from the leaves up, as one fraction, and finds the points where both
 * sides of it vanish. What cannot be split becomes its own numerator over the constant 1. That 1
 * is also a signal: it is dropped from products, and a denominator still equal to it ends the
 * search for shared zeros before any jet is compiled.
 */
import { isConstantNode, isFunctionNode, isOperatorNode, type MathNode } from 'mathjs'
import { findSharedZeros, type SharedZero } from '../../../engines/numeric/jets/shared-zeros.ts'
import { compileJet } from '../../../engines/numeric/jets.ts'
import { mathNumber } from '../../../engines/numeric/library.ts'
import { calleeOf } from '../../../engines/numeric/tree-checks.ts'

/**
 * A formula as numerator and denominator. Jets go through a gap only where a quotient is 0/0, so x·cot x and
 * 1/x − 1/sin x have to be written as one.
 */
export function asOneQuotient(node: MathNode): [above: MathNode, below: MathNode] {
  if (isFunctionNode(node)) {
    // Other functions stay whole and their arguments are not looked into: sin(1/x) is a numerator
    // over 1.
    const sides = QUOTIENTS[calleeOf(node)]
    const call = (name: string) => (name ? new mathNumber.FunctionNode(name, node.args) : one())
    return sides ? [call(sides[0]), call(sides[1])] : [node, one()]
  }
  if (!isOperatorNode(node)) return [node, one()]
  const [first, second] = node.args as [MathNode, MathNode]
  if (node.fn === 'unaryMinus') {
    const [above, below] = asOneQuotient(first)
    return [new mathNumber.OperatorNode('-', 'unaryMinus', [above]), below]
  }
  // Only whole exponents pass to both sides. A root cannot: √(u/v) may be real where √u and √v are
  // not.
  if (node.fn === 'pow' && isConstantNode(second) && Number.isInteger(second.value)) {
    // A side that is 1 stays bare, since 1² as a tree would no longer pass `isOne`.
    const raised = (side: MathNode) =>
      isOne(side) ? side : new mathNumber.OperatorNode('^', 'pow', [side, second])
    const [above, below] = asOneQuotient(first)
    return [raised(above), raised(below)]
  }
  // Sums of many fractions multiply out into something huge.
  if (!['add', 'subtract', 'multiply', 'divide'].includes(node.fn) || node.filter(() => true).length > 60)
    return [node, one()]
  const [[a, b], [c, d]] = [asOneQuotient(first), asOneQuotient(second)]
  if (node.fn === 'multiply') return [times(a, c), times(b, d)]
  if (node.fn === 'divide') return [times(a, d), times(b, c)]
  // 1/x − 1/sin x arrives as [1, x] and [1, sin x] and leaves as sin x − x over x·sin x. The order
  // of the two products matters for a subtraction.
  return [
    new mathNumber.OperatorNode(node.op as '+', node.fn as 'add', [times(a, d), times(c, b)]),
    times(b, d),
  ]
}

/** Where such a quotient is 0/0. */
export const sharedZeros = (above: MathNode, below: MathNode): SharedZero[] =>
  isOne(below) ? [] : findSharedZeros(compileJet(above, 'x'), compileJet(below, 'x'))

const QUOTIENTS: Record<string, [string, string]> = {
  cot: ['cos', 'sin'],
  csc: ['', 'sin'],
  coth: ['cosh', 'sinh'],
  csch: ['', 'sinh'],
}

const one = (): MathNode => new mathNumber.ConstantNode(1)
/**
 * Compares trees, not values: 2 − 1 is not taken for 1.
 */
const isOne = (node: MathNode) => node.equals(one())
const times = (u: MathNode, v: MathNode): MathNode =>
  isOne(u) ? v : isOne(v) ? u : new mathNumber.OperatorNode('*', 'multiply', [u, v])
