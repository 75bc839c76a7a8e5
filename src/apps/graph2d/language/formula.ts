import {
  type FunctionNode,
  isConstantNode,
  isFunctionNode,
  isOperatorNode,
  isSymbolNode,
  type MathNode,
  type OperatorNode,
} from 'mathjs'
import { numbersTakenBy } from '../../../engines/functions.ts'
import { compileTree } from '../../../engines/numeric/compile.ts'
import { translateMathError } from '../../../engines/numeric/errors.ts'
import { compileJet, DERIVATIVE, derivativeOf } from '../../../engines/numeric/jets.ts'
import { mathNumber } from '../../../engines/numeric/library.ts'
import { numericText } from '../../../engines/numeric/preprocess.ts'
import { calleeOf } from '../../../engines/numeric/tree-checks.ts'
import { operation, partsOf, type Tree } from '../../../engines/tree/tree.ts'
import type { PartsByKind } from './classify.ts'
import { collectNames, formula } from './line.ts'

export type RealFunction = (...variables: number[]) => number

/** Where each slider stands. */
export type Values = Record<string, number>

/** Gives the function of the variables for some values of the parameters. Cheap enough for every frame. */
export interface Formula {
  (values: Values): RealFunction
  /** What the formula divides by: where one of these is 0, the function has no value. */
  divisors(values: Values): RealFunction[]
}

/** Compiles a formula. It throws for the user; its functions never do, and are NaN where they have no real value. */
export function compileFormula(written: Tree, variables: string[] = []): Formula {
  const names = collectNames(written)
  refuseLong(written)
  try {
    const tree = mathNumber.parse(numericText(written))
    tree.traverse(refuseWhatIsNoNumber)
    const divisors = tree
      .filter((node) => isOperatorNode(node) && node.fn === 'divide')
      .map((node) => (node as OperatorNode).args[1]!)
      .filter((node) => node.filter((part) => isSymbolNode(part) && variables.includes(part.name)).length)
    const compiled: Formula = Object.assign((values: Values) => bind(tree, variables, values), {
      divisors: (values: Values) => divisors.map((divisor) => bind(divisor, variables, values)),
    })
    // Says now what cannot be differentiated.
    compiled(Object.fromEntries([...names].map((name) => [name, 1])))
    return compiled
  } catch (error) {
    throw new Error(translateMathError(error))
  }
}

export function compileNumbers(trees: Tree[]): (values: Values) => number[] {
  const formulas = trees.map((tree) => compileFormula(tree))
  return (values) => formulas.map((formula) => formula(values)())
}

/** The value of a formula without letters; NaN for any other. */
export const readConstant = (tree: Tree): number =>
  collectNames(tree).size ? Number.NaN : compileFormula(tree)({})()

/** A function with pieces or a domain as one formula. */
export function writeCases(branches: PartsByKind['function']['branches']): Tree {
  const joined = (sign: string, parts: Tree[]) =>
    parts.reduce((before, part) => operation(sign, before, part))
  return branches.reduceRight((rest, { cond, expr }) => {
    if (!cond) return expr
    const alternatives = cond.or.map(({ and }) =>
      joined(
        'and',
        and.map(({ lhs, op, rhs }) => operation(op, lhs, rhs)),
      ),
    )
    return operation('?', joined('or', alternatives), expr, rest)
  }, NOWHERE)
}

const NOWHERE = formula('0/0')

/** Functions inside functions multiply their size. Throws for what has become too long. */
export function refuseLong(tree: Tree): Tree {
  let left = MOST_PARTS
  const count = (part: Tree) => {
    if (left-- < 0) throw new Error('La expresión es demasiado larga con sus funciones escritas.')
    partsOf(part).forEach(count)
  }
  count(tree)
  return tree
}
const MOST_PARTS = 3000

function refuseWhatIsNoNumber(node: MathNode) {
  if (isSymbolNode(node) && node.name === 'i') {
    throw new Error(
      'La letra i es la unidad imaginaria, y aquí solo se dibujan valores reales: usa otra, como r o I.',
    )
  }
  if (isFunctionNode(node) && calleeOf(node) === 'tvPolar') {
    throw new Error('El signo «∠» escribe números complejos: aquí solo se dibujan valores reales.')
  }
  const isNumeric = /^(Symbol|Operator|Parenthesis|Function|Conditional)Node$/.test(node.type)
  if (!isNumeric && !(isConstantNode(node) && typeof node.value === 'number')) {
    throw new Error('Aquí va una expresión con un solo valor: sin listas, rangos ni otro signo «=».')
  }
  // Without a word here, such a call would be a line that draws nothing.
  if (isFunctionNode(node) && node.args.length < (numbersTakenBy(calleeOf(node))?.[0] ?? 1)) {
    throw new Error(`Faltan argumentos para «${calleeOf(node)}».`)
  }
}

/** Derivatives are computed apart, and enter the rest of the formula as further variables. */
function bind(tree: MathNode, variables: string[], values: Values): RealFunction {
  const derivatives: RealFunction[] = []
  const nameOf = (k: number) => `${DERIVATIVE.call}${k}`
  const rest = tree.transform((node) => {
    if (!isFunctionNode(node) || calleeOf(node) !== DERIVATIVE.call) return node
    const derivative = bindDerivative(node, variables, values)
    const moves = node.args[2]!.filter((part) => isSymbolNode(part) && variables.includes(part.name)).length
    return moves
      ? new mathNumber.SymbolNode(nameOf(derivatives.push(derivative) - 1))
      : new mathNumber.ConstantNode(derivative())
  })
  const f = compileTree(rest, [...variables, ...derivatives.map((_, k) => nameOf(k))], values, { real: true })
  if (!derivatives.length) return f
  return (...given) => f(...given, ...derivatives.map((derivative) => derivative(...given)))
}

function bindDerivative(
  { args: [body, order, at] }: FunctionNode,
  variables: string[],
  values: Values,
): RealFunction {
  const n = isConstantNode(order) ? Number(order.value) : Number.NaN
  if (!at || !(n <= 12)) throw new Error('No se puede derivar esta expresión.')
  const jet = compileJet(body!, DERIVATIVE.variable, values)
  const place = bind(at, variables, values)
  return (...given) => derivativeOf(jet(place(...given), n), n)
}
