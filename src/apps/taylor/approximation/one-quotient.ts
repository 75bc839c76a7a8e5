import { isFunctionNode, isOperatorNode, type MathNode } from 'mathjs'
import { mathNumber } from '../../../engines/numeric/library.ts'
import { calleeOf } from '../../../engines/numeric/tree-checks.ts'

/**
 * A formula as numerator and denominator. Jets go through a gap only where a quotient is 0/0, so x·cot x and
 * 1/x − 1/sin x have to be written as one.
 */
export function asOneQuotient(node: MathNode): [above: MathNode, below: MathNode] {
  if (isFunctionNode(node)) {
    const sides = QUOTIENTS[calleeOf(node)]
    const call = (name: string) => (name ? new mathNumber.FunctionNode(name, node.args) : one())
    return sides ? [call(sides[0]), call(sides[1])] : [node, one()]
  }
  if (!isOperatorNode(node) || node.args.length !== 2 || node.fn === 'pow') return [node, one()]
  const [[a, b], [c, d]] = [asOneQuotient(node.args[0]!), asOneQuotient(node.args[1]!)]
  if (node.fn === 'multiply') return [times(a, c), times(b, d)]
  if (node.fn === 'divide') return [times(a, d), times(b, c)]
  return [
    new mathNumber.OperatorNode(node.op as '+', node.fn as 'add', [times(a, d), times(c, b)]),
    times(b, d),
  ]
}

const QUOTIENTS: Record<string, [string, string]> = {
  cot: ['cos', 'sin'],
  csc: ['', 'sin'],
  coth: ['cosh', 'sinh'],
  csch: ['', 'sinh'],
}

const one = (): MathNode => new mathNumber.ConstantNode(1)
const isOne = (node: MathNode) => node.equals(one())
const times = (u: MathNode, v: MathNode): MathNode =>
  isOne(u) ? v : isOne(v) ? u : new mathNumber.OperatorNode('*', 'multiply', [u, v])
