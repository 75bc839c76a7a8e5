import type { MathNode } from 'mathjs'
import type { AngleUnit } from '../engine.ts'
import { ONE_DEGREE } from '../text/hand-over.ts'
import { functionAliases } from '../tree/names.ts'
import { mathNumber } from './library.ts'
import type { Definitions } from './line/definitions.ts'
import { preprocess } from './preprocess.ts'
import { calleeOf } from './tree-checks.ts'

export interface SymbolicSuccess {
  ok: true
  text: string
  latex: string
  value: MathNode
  warnings: string[]
}

/** The LaTeX of a tree as a person would write it. */
export const latexOf = (tree: MathNode) =>
  withImplicitProducts(tree)
    .toTex({ parenthesis: 'auto', implicit: 'hide' })
    .replaceAll('~', '')
    .replace(/(?:\\cdot)?\s*tvDeg/g, '{}^{\\circ}')
    .trim()

/** Marks 2·x as a product without a sign. */
function withImplicitProducts(tree: MathNode): MathNode {
  const node = tree.map(withImplicitProducts)
  if (!mathNumber.isOperatorNode(node) || node.fn !== 'multiply') return node
  const [a, b] = node.args as [MathNode, MathNode]
  const base = mathNumber.isOperatorNode(b) && b.fn === 'pow' ? b.args[0] : b
  const isImplicit =
    mathNumber.isConstantNode(a) && !mathNumber.isConstantNode(base) && !mathNumber.isOperatorNode(base)
  return new mathNumber.OperatorNode('*', 'multiply', [a, b], isImplicit)
}

const staysFree = ['x', 'y', 't']
const longestCanonical = 20_000

/** The expression with the user's definitions written into it; x, y and t stay free. Its angles are in `angle`. */
export function writeOut(expression: string, definitions: Definitions, angle: AngleUnit): MathNode {
  const read = (text: string, variables: string[] = []) =>
    mathNumber.parse(definitions.preprocess(text, [...staysFree, ...variables]))
  const grouped = (node: MathNode) => new mathNumber.ParenthesisNode(node)
  let size = 0

  const expand = (node: MathNode, values: Map<string, MathNode>): MathNode => {
    if (++size > longestCanonical)
      throw new Error('La expresión es demasiado larga con sus definiciones escritas.')
    if (mathNumber.isSymbolNode(node)) {
      const { name } = node
      const value = values.get(name)
      if (value) return grouped(value)
      if (name === 'tvDeg') return read(ONE_DEGREE[angle])
      const definition = staysFree.includes(name) ? undefined : definitions.get(name)
      return definition && !definition.params ? grouped(read(definition.text)) : node
    }
    if (!mathNumber.isFunctionNode(node)) return node.map((child) => expand(child, values))
    const typed = calleeOf(node)
    const args = node.args.map((arg) => expand(arg, values))
    const definition = definitions.get(typed)
    if (definition?.params?.length === args.length) {
      const given = new Map(definition.params.map((param, k) => [param, args[k]!]))
      return grouped(expand(read(definition.text, definition.params), given))
    }
    const name = typed === 'log' && args.length === 1 ? 'log10' : (functionAliases.get(typed) ?? typed)
    return new mathNumber.FunctionNode(name, args)
  }
  return expand(read(expression), new Map())
}

/** Reads a text for the library's symbolic operations, where `log` is the natural logarithm. */
export function readSymbolic(expression: string, variables: string[] = []): MathNode {
  const letters = (expression.match(/[a-z]/gi) ?? []).filter((letter) => letter !== 'e' && letter !== 'i')
  const tree = mathNumber.parse(preprocess(expression, { vars: [...new Set([...letters, ...variables])] }))
  const names = { ln: 'log', log: 'log10' }
  return renameCalls(
    tree,
    (name, count) => (count === 1 && names[name as 'ln']) || functionAliases.get(name) || name,
  )
}

/** A symbolic result as text that can be typed again, and as LaTeX. */
export function symbolic(tree: MathNode): SymbolicSuccess {
  const readable = renameCalls(tree, (name, count) => (name === 'log' && count === 1 ? 'ln' : name))
  return { ok: true, text: readable.toString(), latex: latexOf(tree), value: tree, warnings: [] }
}

function renameCalls(tree: MathNode, rename: (name: string, argumentCount: number) => string): MathNode {
  const node = tree.map((child) => renameCalls(child, rename))
  if (!mathNumber.isFunctionNode(node)) return node
  return new mathNumber.FunctionNode(rename(calleeOf(node), node.args.length), node.args)
}
