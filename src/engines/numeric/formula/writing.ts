/*
 * Turns an expression tree back into text by walking it from the root, in the spelling of a
 * computer algebra reader or of a graph reader. Each node writes its operands through `inside`,
 * which compares how tightly they bind with what the place needs and adds parentheses only below
 * that. Named replacements go in as text on the way.
 */
import {
  isConditionalNode,
  isConstantNode,
  isFunctionNode,
  isOperatorNode,
  isSymbolNode,
  type MathNode,
  type OperatorNode,
} from 'mathjs'
import { calleeOf } from '../tree-checks.ts'

/** A checked tree as text that has one reading: every product is written, and no logarithm is a bare `log(x)`. */
export function writeFormula(
  tree: MathNode,
  reader: 'cas' | 'graph',
  replacements = new Map<string, string>(),
): string {
  const isCas = reader === 'cas'
  const isMissing = (node: MathNode) => isConstantNode(node) && Number.isNaN(node.value)

  function write(node: MathNode): string {
    if (isMissing(node)) return isCas ? 'nan' : '(0/0)'
    if (isConstantNode(node)) return String(node.value)
    if (isSymbolNode(node)) {
      const by = replacements.get(node.name)
      // Anything beyond a bare word or number is wrapped, so that x^2 with -2 for x gives (-2)^2
      // and not -2^2.
      return by === undefined ? node.name : /^[\w.]+$/.test(by) ? by : `(${by})`
    }
    if (isFunctionNode(node)) return `${calleeOf(node)}(${node.args.map(write).join(', ')})`
    if (isConditionalNode(node)) {
      const [test, yes, no] = [node.condition, node.trueExpr, node.falseExpr].map(write)
      if (isMissing(node.falseExpr)) return isCas ? `Piecewise((${yes}, ${test}))` : `If(${test}, ${yes})`
      return isCas ? `Piecewise((${yes}, ${test}), (${no}, True))` : `If(${test}, ${yes}, ${no})`
    }
    // Must come before the operators are written, or the step would go out as an ordinary
    // quotient.
    const jump = isCas && stepArgument(node)
    if (jump) return `Heaviside(${write(jump)})`
    const { op, args } = node as OperatorNode
    const word = CAS_WORDS[op]
    if (word && isCas) return `${word}(${args.map(write).join(', ')})`
    const own = binding(node)
    const [left, right] = args as [MathNode, MathNode?]
    if (!right) return op === 'not' ? `not (${write(left)})` : `-${inside(left, PRODUCT)}`
    if (op === '^') return `${inside(left, ATOM)}^${inside(right, ATOM)}`
    // The right side must bind tighter than its operator: a - (b - c) keeps its parentheses, (a -
    // b) - c loses them. A signed right side is always wrapped, as in a*(-b).
    const second = inside(right, binding(right) === SIGN ? ATOM : own + 1)
    return own === PRODUCT ? `${inside(left, own)}${op}${second}` : `${inside(left, own)} ${op} ${second}`
  }

  const inside = (node: MathNode, least: number) => (binding(node) < least ? `(${write(node)})` : write(node))
  return write(tree)
}

/** The u of (1 + sign u)/2, as the tree spells the unit step: the engine's transforms know it by its name. */
function stepArgument(node: MathNode): MathNode | undefined {
  const operands = (of: MathNode | undefined, op: string) =>
    isOperatorNode(of) && of.op === op ? of.args : []
  // A mismatch gives an empty list, so the later checks fail quietly; the order counts, and
  // sign(u) + 1 is not recognised.
  const [sum, two] = operands(node, '/')
  const [one, sign] = operands(sum, '+')
  const isHalved = isConstantNode(one) && one.value === 1 && isConstantNode(two) && two.value === 2
  return isHalved && isFunctionNode(sign) && calleeOf(sign) === 'sign' ? sign.args[0] : undefined
}

const CAS_WORDS: Record<string, string> = { and: 'And', or: 'Or', not: 'Not' }
const [COMPARISON, PRODUCT, SIGN, ATOM] = [2, 4, 5, 7]
const BINDING: Record<string, number> = { or: 0, and: 1, '+': 3, '-': 3, '*': PRODUCT, '/': PRODUCT, '^': 6 }

function binding(node: MathNode): number {
  if (!isOperatorNode(node)) return ATOM
  return node.args.length === 1 ? SIGN : (BINDING[node.op] ?? COMPARISON)
}
