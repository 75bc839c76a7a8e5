import { isConditionalNode, isFunctionNode, isOperatorNode, isSymbolNode, type MathNode } from 'mathjs'
import { compileTree } from '../../../engines/numeric/compile.ts'
import { isEntire } from '../../../engines/numeric/formula/entire.ts'
import { mathNumber } from '../../../engines/numeric/library.ts'
import { calleeOf } from '../../../engines/numeric/tree-checks.ts'
import { asOneQuotient, sharedZeros } from './one-quotient.ts'

/**
 * Whether the formula itself shows that the series at a converges everywhere: there it is a quotient of entire
 * functions, and every zero of the denominator is cancelled. No list of coefficients can show that: fifty of them do
 * not see the pole of eˣ + 1/(x − 30).
 */
export function createEverywhereTest(tree: MathNode): (a: number) => boolean {
  let last = { piece: '', holds: false }
  return (a) => {
    const piece = pieceAt(tree, a)
    if (last.piece !== String(piece)) last = { piece: String(piece), holds: hasOnlyGaps(piece) }
    return last.holds
  }
}

/** Whether it is made of pieces, as |x| is. */
export const hasPieces = (tree: MathNode) =>
  tree.filter((node) => isConditionalNode(node) || (isFunctionNode(node) && calleeOf(node) in PIECES))
    .length > 0

function hasOnlyGaps(tree: MathNode): boolean {
  const [above, below] = asOneQuotient(tree)
  if (!isEntire(above) || !isEntire(below)) return false
  const zeros = mostZeros(below)
  if (zeros === 0 || zeros === Infinity) return zeros === 0
  return zeros === sharedZeros(above, below).reduce((count, { multiplicity }) => count + multiplicity, 0)
}

/** How many complex zeros an entire formula can have. Only a product may hold an exponential, which has none. */
function mostZeros(node: MathNode, isFactor = true): number {
  if (isSymbolNode(node) && node.name === 'x') return 1
  if (!node.filter((part) => isSymbolNode(part) && part.name === 'x').length) return 0
  const ofExponential = isFactor ? 0 : Infinity
  if (!isOperatorNode(node))
    return isFunctionNode(node) && calleeOf(node) === 'exp' ? ofExponential : Infinity
  const [left, right] = node.args as [MathNode, MathNode]
  if (node.fn === 'add' || node.fn === 'subtract')
    return Math.max(mostZeros(left, false), mostZeros(right, false))
  if (node.fn !== 'pow') return node.args.reduce((count, part) => count + mostZeros(part, isFactor), 0)
  return mostZeros(right, false) ? ofExponential : mostZeros(left, isFactor) * valueAt(right, 0)
}

/** The formula that holds around a. */
function pieceAt(node: MathNode, a: number): MathNode {
  if (isConditionalNode(node)) {
    const holds = new mathNumber.ConditionalNode(node.condition, constant(1), constant(0))
    return pieceAt(valueAt(holds, a) ? node.trueExpr : node.falseExpr, a)
  }
  const inner = node.map((part) => pieceAt(part, a))
  const piece = isFunctionNode(inner) && PIECES[calleeOf(inner)]
  return piece ? piece(valueAt(inner, a), inner.args, a) : inner
}

const valueAt = (node: MathNode, x: number) => compileTree(node, ['x'], {}, { real: true })(x)
const constant = (value: number): MathNode => new mathNumber.ConstantNode(value)
const chosen = (value: number, args: MathNode[], a: number) =>
  args.find((part) => valueAt(part, a) === value) ?? args[0]!

/** From the function's value at a, and its arguments. */
const PIECES: Record<string, (value: number, args: MathNode[], a: number) => MathNode> = {
  abs: (_, [u], a) => (valueAt(u!, a) < 0 ? new mathNumber.OperatorNode('-', 'unaryMinus', [u!]) : u!),
  sign: constant,
  floor: constant,
  ceil: constant,
  round: constant,
  fix: constant,
  max: chosen,
  min: chosen,
  mod(_, [u, v], a) {
    const times = constant(Math.floor(valueAt(u!, a) / valueAt(v!, a)))
    const whole = new mathNumber.OperatorNode('*', 'multiply', [times, v!])
    return new mathNumber.OperatorNode('-', 'subtract', [u!, whole])
  },
}
