import {
  type FunctionNode,
  isArrayNode,
  isConstantNode,
  isFunctionNode,
  isOperatorNode,
  isParenthesisNode,
  isSymbolNode,
  type MathJsInstance,
  type MathNode,
} from 'mathjs'
import type { AngleUnit } from '../engine.ts'
import { eachFunction } from '../functions.ts'
import { valueMissing } from '../text/values-told.ts'
import { undefinedCode } from '../text/wording.ts'
import { FormulaError } from '../tree/formula-error.ts'
import {
  blockedFunctionNames,
  builtinConstantNames,
  builtinFunctionNames,
  countingLetterNames,
  freeAliases,
  functionAliases,
  greekNames,
  inverseTrigFunctionNames,
  trigFunctionNames,
} from '../tree/names.ts'

/** Whether a name is known; a set or a map of names will do. */
export interface NameLookup {
  has(name: string): boolean
}

/** The name that a call uses. */
export const calleeOf = (call: FunctionNode) => (call.fn as unknown as { name: string }).name

/** Makes trigonometry follow the angle unit, and the logarithm without a base decimal, as a calculator reads them. */
export function rewriteAngleFunctions(tree: MathNode, math: MathJsInstance, unit: AngleUnit): MathNode {
  const node = tree.map((child) => rewriteAngleFunctions(child, math, unit))
  if (!math.isFunctionNode(node)) return node
  const typed = calleeOf(node)
  const { args } = node
  const call = (name: string, values: MathNode[]) => new math.FunctionNode(name, values)
  const text = (value: string) => new math.ConstantNode(value as unknown as number)
  if (typed === 'log' && args.length === 1) return call('log10', args)

  const name = functionAliases.get(typed) ?? typed
  if (args.length === 1) {
    if (trigFunctionNames.has(name)) return call('tvTrig', [text(name), ...args, text(unit)])
    if (inverseTrigFunctionNames.has(name) || name === 'arg')
      return call('tvAtrig', [text(name), ...args, text(unit)])
    if (name === 'cis') return call('tvPolar', [new math.ConstantNode(1), ...args, text(unit)])
  }
  if (args.length === 2 && name === 'atan2') return call('tvAtan2', [...args, text(unit)])
  if (args.length === 2 && name === 'tvPolar') return call('tvPolar', [...args, text(unit)])
  return call(name, args)
}

/** Throws a Spanish sentence for the first thing in the tree that a calculator line cannot use. */
export function validateCalculatorNames(
  tree: MathNode,
  math: MathJsInstance,
  definedNames: NameLookup,
): void {
  const parameters = new Set<string>()
  tree.traverse((node) => {
    if (math.isFunctionAssignmentNode(node)) for (const name of node.params) parameters.add(name)
  })
  const isDefined = (name: string) => definedNames.has(name) || parameters.has(name)

  tree.traverse((node, path, parent) => {
    if (math.isAssignmentNode(node)) {
      throw new Error('Para guardar un valor usa  nombre := valor  (p. ej. a := 5).')
    }
    if (math.isFunctionNode(node)) {
      const name = calleeOf(node)
      if (blockedFunctionNames.has(name)) {
        throw new Error(`La función «${name}» no está disponible en la calculadora.`)
      }
      if (isDefined(name) || isLibraryFunction(name) || freeAliases.has(name)) return
      if (vectorCalculusNames.has(name)) throw new Error(vectorCalculusMessage)
      throw new Error(`La función «${name}» no está definida. Defínela con ${name}(x) := …`)
    }
    if (!math.isSymbolNode(node) || (path === 'fn' && math.isFunctionNode(parent))) return
    const { name } = node
    if (isDefined(name) || builtinConstantNames.has(name) || name === 'end') return
    if (vectorCalculusNames.has(name)) throw new Error(vectorCalculusMessage)
    // V alone is a volume or a tension, though V(5, 2) counts, and γ a letter
    if (name.length > 1 && !GREEK.has(name) && (isLibraryFunction(name) || blockedFunctionNames.has(name))) {
      throw new Error(`«${name}» es una función: escribe ${name}(…).`)
    }
    throw new FormulaError(valueMissing(name), undefinedCode(name))
  })
}

const GREEK = new Set(greekNames.values())

/** Whether the tree can be computed in whole numbers and fractions alone, given the names whose values are exact. */
export function isExactable(tree: MathNode, exactNames: NameLookup): boolean {
  let isExact = true
  tree.traverse((node, path, parent) => {
    isExact &&= isExactNode(node, exactNames) || (path === 'fn' && isFunctionNode(parent))
  })
  return isExact
}

/** What the factorial applies to when the whole expression is one factorial, else null. */
export function factorialArgument(tree: MathNode): MathNode | null {
  const node = withoutParentheses(tree)
  const isFactorial =
    (isOperatorNode(node) && node.fn === 'factorial') ||
    (isFunctionNode(node) && calleeOf(node) === 'factorial' && node.args.length === 1)
  return isFactorial ? (node as FunctionNode).args[0]! : null
}

const words = (text: string) => new Set(text.split(' '))

const vectorCalculusNames = words('grad gradiente div divergencia rot curl rotacional laplacian laplaciano')
const vectorCalculusMessage =
  'El gradiente, la divergencia, el rotacional y el laplaciano se calculan en el CAS (∇(f), ∇·(P, Q, R), ∇×(P, Q, R), ∇²(f)) o en la app Cálculo vectorial.'

const exactOperators = words('add subtract multiply divide unaryMinus unaryPlus mod factorial')
const exactFunctions = new Set([
  ...eachFunction('isExact').keys(),
  ...words(
    'det inv transpose trace dot cross sum prod mean median media promedio mediana catalan multinomial',
  ),
  ...countingLetterNames,
])
const largestExponent = 4096

/** Whether an expression may call this name without defining it. */
export const isLibraryFunction = (name: string) =>
  builtinFunctionNames.has(name) || countingLetterNames.includes(name) || name === 'gamma'

function withoutParentheses(node: MathNode): MathNode {
  return isParenthesisNode(node) ? withoutParentheses(node.content) : node
}

function isExactNode(node: MathNode, exactNames: NameLookup): boolean {
  if (isConstantNode(node)) return typeof node.value === 'number' && Number.isFinite(node.value)
  if (isParenthesisNode(node) || isArrayNode(node)) return true
  if (isSymbolNode(node)) return exactNames.has(node.name)
  if (isFunctionNode(node)) {
    const name = functionAliases.get(calleeOf(node)) ?? calleeOf(node)
    return exactFunctions.has(name) || exactNames.has(name)
  }
  if (!isOperatorNode(node)) return false
  return node.fn === 'pow' ? isExactExponent(node.args[1]!) : exactOperators.has(node.fn)
}

function isExactExponent(exponent: MathNode): boolean {
  let node = withoutParentheses(exponent)
  if (isOperatorNode(node) && node.fn === 'unaryMinus') node = withoutParentheses(node.args[0]!)
  return (
    isConstantNode(node) && Number.isInteger(node.value) && Math.abs(Number(node.value)) <= largestExponent
  )
}
