import { isOperatorNode, type MathNode } from 'mathjs'

/** How tightly each kind of node holds together. An operand goes in brackets when its place asks for more. */
export const [SUM, PRODUCT, NEGATION, POWER, ATOM] = [1, 2, 3, 4, 5]

export function binding(node: MathNode): number {
  if (!isOperatorNode(node)) return ATOM
  return node.args.length === 1 ? NEGATION : (LEVELS[node.op] ?? 0)
}

const LEVELS: Record<string, number> = { '+': SUM, '-': SUM, '*': PRODUCT, '/': PRODUCT, '^': POWER }
