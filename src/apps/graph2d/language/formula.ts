import {
  type FunctionNode,
  isConstantNode,
  isFunctionNode,
  isOperatorNode,
  isSymbolNode,
  type MathNode,
  type OperatorNode,
} from 'mathjs'
import { compileTree } from '../../../engines/numeric/compile.ts'
import { translateMathError } from '../../../engines/numeric/errors.ts'
import { REAL_FUNCTIONS } from '../../../engines/numeric/formula/checked-tree.ts'
import { compileJet, DERIVATIVE, derivativeOf } from '../../../engines/numeric/jets.ts'
import { mathNumber } from '../../../engines/numeric/library.ts'
import { preprocess } from '../../../engines/numeric/preprocess.ts'
import { calleeOf } from '../../../engines/numeric/tree-checks.ts'
import { expandImplicitProducts, unaryGraphFunctions } from '../../../engines/text/graph-text.ts'
import type { PartsByKind } from './classify.ts'
import type { Comparator } from './conditions.ts'

export type RealFunction = (...variables: number[]) => number

/** Where each slider stands. */
export type Values = Record<string, number>

/** Gives the function of the variables for some values of the parameters. Cheap enough for every frame. */
export interface Formula {
  (values: Values): RealFunction
  /** What the formula divides by: where one of these is 0, the function has no value. */
  divisors(values: Values): RealFunction[]
}

/** Compiles a normalised text. It throws for the user; its functions never do, and are NaN where they have no real value. */
export function compileFormula(text: string, variables: string[] = []): Formula {
  const names = new Set<string>()
  const expanded = expandImplicitProducts(text, names)
  if (!expanded.trim()) throw new Error('Escribe una expresión.')
  if (expanded.length > LONGEST_FORMULA) throw new Error(TOO_LONG)
  try {
    const vars = [...names, ...variables, DERIVATIVE.variable]
    const source = expanded.replace(/[‹≤›≥]/g, (sign) => COMPARATORS.get(sign)!)
    const tree = mathNumber.parse(preprocess(source, { vars, functions: [DERIVATIVE.call] }))
    tree.traverse(refuseWhatIsNoNumber)
    const divisors = tree
      .filter((node) => isOperatorNode(node) && node.fn === 'divide')
      .map((node) => (node as OperatorNode).args[1]!)
      .filter((node) => node.filter((part) => isSymbolNode(part) && variables.includes(part.name)).length)
    const formula: Formula = Object.assign((values: Values) => bind(tree, variables, values), {
      divisors: (values: Values) => divisors.map((divisor) => bind(divisor, variables, values)),
    })
    // Says now what cannot be differentiated.
    formula(Object.fromEntries([...names].map((name) => [name, 1])))
    return formula
  } catch (error) {
    throw new Error(translateMathError(error))
  }
}

export function compileNumbers(texts: string[]): (values: Values) => number[] {
  const formulas = texts.map((text) => compileFormula(text))
  return (values) => formulas.map((formula) => formula(values)())
}

/** The value of a normalised text without letters; NaN for any other. */
export function readConstant(text: string): number {
  const names = new Set<string>()
  expandImplicitProducts(text, names)
  return names.size ? Number.NaN : compileFormula(text)({})()
}

/**
 * A function with pieces or a domain as one expression. Its comparisons have signs of their own, so that nothing takes
 * a line that uses it for an inequality.
 */
export function writeCases(branches: PartsByKind['function']['branches']): string {
  return branches.reduceRight((rest, { cond, expr }) => {
    if (!cond) return `(${expr})`
    const alternatives = cond.or.map(({ and }) =>
      and.map(({ lhs, op, rhs }) => `((${lhs}) ${WRITTEN[op]} (${rhs}))`).join(' and '),
    )
    return `((${alternatives.join(' or ')}) ? (${expr}) : ${rest})`
  }, '(0/0)')
}

const WRITTEN: Record<Comparator, string> = { '<': '‹', '<=': '≤', '>': '›', '>=': '≥' }
const COMPARATORS = new Map(Object.entries(WRITTEN).map(([op, sign]) => [sign, op]))

/** Functions inside functions multiply their text. */
export const LONGEST_FORMULA = 6000
export const TOO_LONG = 'La expresión es demasiado larga con sus funciones escritas.'

function refuseWhatIsNoNumber(node: MathNode) {
  if (isSymbolNode(node) && node.name === 'i') {
    throw new Error('La letra i es la unidad imaginaria: aquí solo se dibujan valores reales.')
  }
  if (isFunctionNode(node) && calleeOf(node) === 'tvPolar') {
    throw new Error('El signo «∠» escribe números complejos: aquí solo se dibujan valores reales.')
  }
  const isNumeric = /^(Symbol|Operator|Parenthesis|Function|Conditional)Node$/.test(node.type)
  if (!isNumeric && !(isConstantNode(node) && typeof node.value === 'number')) {
    throw new Error('Aquí va una expresión con un solo valor: sin listas, rangos ni otro signo «=».')
  }
  if (isFunctionNode(node) && unaryGraphFunctions.has(calleeOf(node)) && node.args.length !== 1) {
    throw new Error(`«${calleeOf(node)}» lleva un solo argumento.`)
  }
  // Without a word here, such a call would be a line that draws nothing.
  if (isFunctionNode(node) && node.args.length < fewestArguments(calleeOf(node))) {
    throw new Error(`Faltan argumentos para «${calleeOf(node)}».`)
  }
}

/** The library's `log` of one argument is the natural logarithm, and its `max` and `min` are that argument. */
const fewestArguments = (name: string) =>
  ['log', 'max', 'min'].includes(name) ? 1 : (REAL_FUNCTIONS.get(name)?.[0] ?? 1)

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
