/*
 * Rebuilds a parsed tree by one recursive walk. `value` sends each node to the helper for its
 * kind, and the helpers send the operands back to `value`; tests of conditionals take a separate
 * path through `condition`. Templates and derivatives produce new nodes, which pass through
 * `value` again and so meet the same rules. The set of names and the node counter are shared by
 * all helpers during one call.
 */
import {
  isAssignmentNode,
  isConditionalNode,
  isConstantNode,
  isFunctionAssignmentNode,
  isFunctionNode,
  isOperatorNode,
  isParenthesisNode,
  isRelationalNode,
  isSymbolNode,
  type MathNode,
} from 'mathjs'
import type { AngleUnit } from '../../engine.ts'
import { numbersTakenBy } from '../../functions.ts'
import { calculusElsewhere } from '../../text/wording.ts'
import { blockedFunctionNames, functionAliases, withGreekSigns } from '../../tree/names.ts'
import { mathNumber } from '../library.ts'
import { calleeOf } from '../tree-checks.ts'
import { CHOICE_NAMES, isLetter } from './parsing.ts'

/**
 * A parsed text in few and unambiguous terms, with its variables and parameters in alphabetical order. The tree holds only
 * numbers; those names, `pi`, `e` and (in answers) `i`; the operators + − * / ^ and the minus sign; calls of functions of numbers,
 * where `log` always has a base; and conditionals, whose conditions are comparisons joined by and, or, not.
 * Throws a Spanish sentence for all else: lists, ranges, assignments, unknown names.
 */
export function checkedTree(
  parsed: MathNode,
  declared: string[],
  source: 'typed' | 'answer',
  angle: AngleUnit = 'rad',
): { tree: MathNode; names: string[] } {
  const names = new Set<string>()
  // Counts visits, not nodes of the result: an argument that a template repeats counts each time.
  let nodes = 0

  function value(node: MathNode): MathNode {
    if (++nodes > MOST_NODES) throw new Error('La expresión es demasiado larga.')
    // The shape of the tree already holds the grouping, so brackets are dropped and the writer has
    // to set them again.
    if (isParenthesisNode(node)) return value(node.content)
    if (isSymbolNode(node)) return named(node.name)
    // Constants that are no numbers, such as texts or true, fall through to the error at the end.
    // A literal like 1e999 arrives as Infinity.
    if (isConstantNode(node) && typeof node.value === 'number') {
      if (!Number.isFinite(node.value)) throw new Error('Hay un número infinito o demasiado grande.')
      return node
    }
    // Inside an expression a comparison counts as 1 or 0: `(x>1)x` at 3 is 1·3.
    if (isComparison(node)) return choice(node, number(1), number(0))
    if (isConditionalNode(node)) return choice(node.condition, node.trueExpr, value(node.falseExpr))
    if (isFunctionNode(node)) return call(calleeOf(node), node.args)
    if (isOperatorNode(node)) {
      if (node.fn === 'unaryPlus') return value(node.args[0]!)
      // As calls, these two operators get the same check of arguments as `mod(x, 3)` written out.
      if (node.fn === 'mod' || node.fn === 'factorial') return call(node.fn, node.args)
      if (ARITHMETIC.has(node.fn)) return operator(node.op, node.fn, node.args.map(value))
    }
    const assigns = isAssignmentNode(node) || isFunctionAssignmentNode(node)
    throw new Error(
      assigns ? 'Aquí no se permiten asignaciones.' : 'Aquí va una sola expresión, sin listas ni textos.',
    )
  }

  function named(name: string): MathNode {
    // Declared names come first, so a declared `e` or `i` is a letter and is listed in `names`.
    // The constants below return before that and are never listed.
    if (!declared.includes(name)) {
      if (name === 'tvDeg') return oneDegree(angle)
      const isAnswer = source === 'answer'
      if (isAnswer && name === 'lamda') return named('lambda')
      if (name === 'pi' || name === 'e' || (isAnswer && name === 'i')) return symbol(name)
      if (name === 'i') throw new Error('Sobra la letra «i»: aquí los valores son reales.')
      // An undeclared letter is accepted and listed; `read` refuses it afterwards unless
      // parameters are free.
      if (!isLetter(name)) throw new Error(`No reconozco «${name}».`)
    }
    names.add(name)
    return symbol(name)
  }

  // The arguments come in unchecked, so every branch has to send them through `value` or
  // `condition`. `typed` keeps the user's spelling for the messages.
  function call(typed: string, args: MathNode[]): MathNode {
    const name = functionAliases.get(typed) ?? (typed === 'Mod' ? 'mod' : typed)
    if (name === 'tuple' && args.length === 1) return value(args[0]!)
    // Builds from the last piece backwards, each becoming the alternative of the one before it.
    // The innermost alternative is NaN, for where no condition holds.
    if (name === 'Piecewise') return args.reduceRight(piece, number(Number.NaN))
    if (CHOICE_NAMES.includes(name) && (args.length === 2 || args.length === 3)) {
      return choice(args[0]!, args[1]!, args[2] ? value(args[2]) : number(Number.NaN))
    }
    if (name === 'log' && args.length === 1) return call(source === 'typed' ? 'log10' : 'ln', args)
    // The library's rules, such as cos for the derivative of sin, hold in radians, so other units
    // skip this branch.
    if (name === 'diff' && args.length && angle === 'rad') return derivative(args)
    const spelt = SPELT_OUT.get(`${name} ${args.length}`)
    if (spelt) {
      // u, v and w stand for the first three arguments: `frac(x+1)` becomes (x+1) - floor(x+1).
      // `transform` does not descend into a replacement, so an argument that itself contains u is
      // left whole.
      const put = (node: MathNode) => (isSymbolNode(node) && args['uvw'.indexOf(node.name)]) || node
      return value(mathNumber.parse(spelt).transform(put))
    }
    const [fewest, most] = numbersTakenBy(name) ?? []
    if (name === 'tvPolar')
      throw new Error('El signo «∠» escribe números complejos: aquí los valores son reales.')
    // This also refuses functions whose fewest arguments are zero.
    if (!fewest || !most) throw new Error(calculusElsewhere(typed) ?? noSuchFunction(typed))
    if (args.length < fewest) throw new Error(`Faltan argumentos para «${typed}».`)
    if (args.length > most) throw new Error(`Demasiados argumentos para «${typed}».`)
    return new mathNumber.FunctionNode(symbol(name), args.map(value))
  }

  /** diff(f), diff(f, x) or diff(f, x, 2). */
  function derivative([body, by, times]: MathNode[]): MathNode {
    const variable = by ? by.toString() : (declared[0] ?? 'x')
    const order = times && isConstantNode(times) ? Number(times.value) : 1
    if (!isLetter(variable) || !(order >= 1 && order <= MOST_DERIVATIVES && Number.isInteger(order))) {
      throw new Error('La derivada se escribe diff(f(x), x), y la segunda diff(f(x), x, 2).')
    }
    // The library calls the natural logarithm log, also in its answers.
    const renamed = (tree: MathNode, from: string, to: string) =>
      tree.transform((node) =>
        isFunctionNode(node) && calleeOf(node) === from && node.args.length === 1
          ? new mathNumber.FunctionNode(to, node.args)
          : node,
      )
    // The body is checked first, so a decimal logarithm is already `log10` and is not touched by
    // the renaming. The library's names stay until the loop ends, because each pass feeds the
    // next.
    let found = renamed(value(body!), 'ln', 'log')
    try {
      for (let k = 0; k < order; k++) found = mathNumber.derivative(found, variable)
    } catch {
      throw new Error('Esta derivada no se calcula aquí, sino en el CAS.')
    }
    // Renaming must come before the check: `value` would read a one-argument `log` in a typed text
    // as decimal.
    return value(renamed(found, 'log', 'ln'))
  }

  // `otherwise` holds the later pieces, already checked. A piece whose test is True discards them,
  // though their names stay listed and their errors have been thrown.
  function piece(otherwise: MathNode, pair: MathNode): MathNode {
    const [result, test] = isFunctionNode(pair) ? pair.args : []
    if (!result || !test) throw new Error('Falta la condición de un trozo.')
    return isSymbolNode(test) && test.name === 'True' ? value(result) : choice(test, result, otherwise)
  }

  /** `otherwise` is checked already. */
  function choice(test: MathNode, result: MathNode, otherwise: MathNode): MathNode {
    return new mathNumber.ConditionalNode(condition(test), value(result), otherwise)
  }

  function condition(node: MathNode): MathNode {
    if (isParenthesisNode(node)) return condition(node.content)
    if (isRelationalNode(node)) {
      const { conditionals, params } = node as unknown as { conditionals: string[]; params: MathNode[] }
      // Neighbours are compared in pairs: 0 < x <= 1 has the sides 0, x, 1 and becomes 0 < x and x
      // <= 1. The middle side is checked twice.
      return joined(
        'and',
        conditionals.map((name, k) => compared(name, params.slice(k, k + 2))),
      )
    }
    if (isFunctionNode(node) || isOperatorNode(node)) {
      // Lower case lets `And`, `Or` and `Not` of an answer match the operators' names.
      const name = isFunctionNode(node) ? calleeOf(node).toLowerCase() : (node.fn as string)
      if (COMPARISONS.has(name)) return compared(name, node.args)
      if (name === 'not') return operator(name, name, node.args.map(condition))
      if (['and', 'or', 'tuple'].includes(name)) return joined(name, node.args.map(condition))
    }
    throw new Error('La condición debe ser una comparación, como x < 0.')
  }

  const compared = (name: string, sides: MathNode[]) =>
    operator(COMPARISONS.get(name)!, name, sides.map(value))

  if (isComparison(parsed)) throw new Error('Aquí va una expresión, no una comparación.')
  // `value` has to run before `names` is read, since the walk fills the set; the order of these
  // two properties matters.
  return { tree: value(parsed), names: [...names].sort() }
}

/** Functions that a reader of these trees lacks, by name and number of arguments. */
const SPELT_OUT = new Map(
  Object.entries({
    'Heaviside 1': '(1 + sign(u))/2',
    'Heaviside 2': 'u == 0 ? v : (1 + sign(u))/2',
    'erfc 1': '1 - erf(u)',
    'gamma 1': 'factorial(u - 1)',
    'frac 1': 'u - floor(u)',
    'round 1': 'sign(u)*floor(abs(u) + 1/2)',
    'fix 1': 'sign(u)*floor(abs(u))',
    'hypot 2': 'sqrt(u^2 + v^2)',
    'hypot 3': 'sqrt(u^2 + v^2 + w^2)',
  }),
)

const ARITHMETIC = new Set('add subtract multiply divide pow unaryMinus'.split(' '))
const COMPARISONS = new Map(
  Object.entries({ equal: '==', unequal: '!=', smaller: '<', larger: '>', smallerEq: '<=', largerEq: '>=' }),
)
const MOST_DERIVATIVES = 5
/** Spelling out repeats arguments, so a short text can stand for a huge tree. */
const MOST_NODES = 4000

/** A letter before a bracket may have been meant as a factor. */
function noSuchFunction(name: string): string {
  const letter = withGreekSigns(name)
  if (isLetter(name)) return `Aquí no se sabe cuánto vale ${letter}(…). Un producto se escribe ${letter}·(…).`
  return `La función «${name}» no ${blockedFunctionNames.has(name) ? 'está permitida' : 'se puede usar aquí'}.`
}

/**
 * Looks at operators and chains; brackets around a comparison are not opened here.
 */
const isComparison = (node: MathNode) =>
  isRelationalNode(node) ||
  (isOperatorNode(node) && (COMPARISONS.has(node.fn) || ['and', 'or', 'not'].includes(node.fn)))

const number = (value: number): MathNode => new mathNumber.ConstantNode(value)
const symbol = (name: string) => new mathNumber.SymbolNode(name)
const operator = (sign: string, name: string, args: MathNode[]): MathNode =>
  new mathNumber.OperatorNode(sign as '+', name as 'add', args)
/**
 * Outside degrees and radians a degree is 10/9, so 90° becomes 100.
 */
const oneDegree = (unit: AngleUnit) =>
  unit === 'deg'
    ? number(1)
    : operator('/', 'divide', unit === 'rad' ? [symbol('pi'), number(180)] : [number(10), number(9)])
/**
 * Groups from the left: three tests a, b, c become (a or b) or c. A single test is returned as it
 * is, and an empty list would throw, as there is no initial value.
 */
const joined = (word: string, tests: MathNode[]) =>
  tests.reduce((all, test) => operator(word, word, [all, test]))
