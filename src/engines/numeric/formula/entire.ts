import { isFunctionNode, isOperatorNode, isSymbolNode, type MathNode } from 'mathjs'
import { compileTree } from '../compile.ts'
import { calleeOf } from '../tree-checks.ts'

/** Whether a formula in x is built only of entire functions: it has no pole, jump or corner, and its series converges everywhere. */
export function isEntire(node: MathNode): boolean {
  if (isFixed(node) || isSymbolNode(node)) return true
  if (isFunctionNode(node)) return ENTIRE.has(calleeOf(node)) && node.args.every(isEntire)
  if (!isOperatorNode(node) || !node.args.every(isEntire)) return false
  const [left, right] = node.args.map((part) => (isFixed(part) ? compileTree(part, [])() : Number.NaN))
  if (node.fn === 'divide') return Number.isFinite(right)
  return node.fn !== 'pow' || left! > 0 || (Number.isInteger(right) && right! >= 0)
}

const ENTIRE = new Set(['exp', 'sin', 'cos', 'sinh', 'cosh', 'erf'])
const isFixed = (node: MathNode) => !node.filter((part) => isSymbolNode(part) && part.name === 'x').length
