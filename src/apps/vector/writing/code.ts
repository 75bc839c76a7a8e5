/*
 * Translates a formula tree into source text for SymPy, MATLAB or Wolfram. `targetNames` comes
 * first and settles what each user name is called; `exprCode` then walks the tree with that map,
 * adding brackets by how tightly nodes bind and leaving calls to `callCode`. What has no
 * translation throws an error instead of giving doubtful code. The tables hold one column for each
 * target, picked through COLUMNS.
 */
import { isConstantNode, isFunctionNode, isOperatorNode, isSymbolNode, type MathNode } from 'mathjs'
import { calleeOf } from '../../../engines/numeric/tree-checks.ts'
import { ATOM, binding, NEGATION, POWER } from './binding.ts'

export type Target = 'python' | 'matlab' | 'wolfram'

/** A formula in the target's syntax, with its fractions exact. `names` gives what each of the user's names is called there. */
export function exprCode(tree: MathNode, target: Target, names: ReadonlyMap<string, string>): string {
  const column = COLUMNS[target]
  const inside = (node: MathNode, least: number) => (binding(node) < least ? `(${write(node)})` : write(node))

  function write(node: MathNode): string {
    // JavaScript writes large numbers as 1e+21. The plus is dropped, and Wolfram needs its own
    // mark: 1*^21, or 1*^-7 for 1e-7.
    if (isConstantNode(node)) return String(node.value).replace(/e\+?/, target === 'wolfram' ? '*^' : 'e')
    // The user's names win over the constants. Any symbol absent from `names` has to be pi or e.
    if (isSymbolNode(node)) return names.get(node.name) ?? CONSTANTS[node.name]![column]
    if (isFunctionNode(node)) return callCode(calleeOf(node), node.args.map(write), target)
    if (!isOperatorNode(node)) throw new Error('una función a trozos no se puede traducir.')
    const [left, right] = node.args as [MathNode, MathNode?]
    if (!right) return `-${inside(left, NEGATION)}`
    const [op, own] = [node.op, binding(node)]
    // The base of a power must be an atom, which keeps the brackets in (-x)^2 and (x^2)^3. For the
    // other operators equal binding is enough on the left, as they group that way.
    let first = inside(left, op === '^' ? ATOM : own)
    // Between bare numbers, Python and MATLAB would work in decimals.
    if (target !== 'wolfram' && (op === '/' || op === '^') && isBare(node)) {
      // Whole numbers, signed or not, make an exact fraction: 1/2 becomes sp.Rational(1, 2). In
      // other cases making the first operand symbolic is enough to carry the operation: MATLAB
      // gets sym(1)/2.
      if (target === 'python' && op === '/' && isWhole(left) && isWhole(right))
        return `sp.Rational(${write(left)}, ${write(right)})`
      first = `${target === 'python' ? 'sp.S' : 'sym'}(${write(left)})`
    }
    // MATLAB groups powers from the left, so a power in the exponent needs brackets there:
    // x^(y^z). Python and Wolfram group from the right and can do without.
    if (op === '^')
      return `${first}${target === 'python' ? '**' : '^'}${inside(right, target === 'matlab' ? ATOM : POWER)}`
    // After - and / an operand of the same level needs brackets, hence one level more: a - (b -
    // c), a/(b*c). A negation on the right gets them after any of these operators, as in a*(-b).
    const second = inside(
      right,
      binding(right) === NEGATION ? ATOM : op === '-' || op === '/' ? own + 1 : own,
    )
    return op === '*' || op === '/' ? `${first}${op}${second}` : `${first} ${op} ${second}`
  }
  return write(tree)
}

/** A name of its own for each, clear of what the target and its script reserve. */
export function targetNames(names: string[], target: Target): Map<string, string> {
  const given = new Map<string, string>()
  for (const name of new Set(names)) {
    // An underscore is pattern syntax in Wolfram, so x_1 becomes x1. Built-in names there begin
    // with a capital, so Sin becomes vSin.
    let own = target === 'wolfram' ? name.replaceAll('_', '') : name
    if (target === 'wolfram' && /^([CDEIKNO]|[A-Z][A-Za-z]+)$/.test(own)) own = `v${own}`
    // A changed name must also avoid the user's other names, even those still to come: with a_b
    // and ab, Wolfram gets abv for the first and ab for the second.
    const isTaken = () =>
      RESERVED.has(own) || [...given.values()].includes(own) || (own !== name && names.includes(own))
    while (isTaken()) own += target === 'wolfram' ? 'v' : '_'
    given.set(name, own)
  }
  return given
}

/**
 * The arguments are already code. `binding` counts a call as an atom, so a pattern that is really
 * a quotient, such as MATLAB's log with a base, brings its own brackets.
 */
function callCode(name: string, args: string[], target: Target): string {
  const pattern = CALLS[name]?.[COLUMNS[target]]
  if (pattern)
    return pattern.replace(/#([12#])/g, (_, which) => (which === '#' ? args.join(', ') : args[which - 1]!))
  // These names are spelled alike in Python and MATLAB and take one argument.
  if (!/^(a?(sin|cos|tan|cot|sec|csc)h?|sqrt|exp|sign|floor|erf|factorial)$/.test(name)) {
    throw new Error(`la función «${name}» no se puede traducir.`)
  }
  if (target !== 'wolfram') return `${target === 'python' ? 'sp.' : ''}${name}(${args[0]})`
  // Wolfram capitalises and writes the inverse functions with Arc: asin becomes ArcSin, sqrt
  // becomes Sqrt.
  return `${name.replace(/^(a?)(.)/, (_, arc, initial) => `${arc && 'Arc'}${initial.toUpperCase()}`)}[${args[0]}]`
}

type Row = [python: string, matlab: string, wolfram: string]
const COLUMNS = { python: 0, matlab: 1, wolfram: 2 } as const

/**
 * MATLAB's e is written through `sym` so that it stays exact.
 */
const CONSTANTS: Record<string, Row> = { pi: ['sp.pi', 'pi', 'Pi'], e: ['sp.E', 'exp(sym(1))', 'E'] }

/** The calls that are not written alike everywhere. ## stands for all the arguments. */
const CALLS: Record<string, Row> = {
  ln: ['sp.log(#1)', 'log(#1)', 'Log[#1]'],
  log10: ['sp.log(#1, 10)', 'log10(#1)', 'Log[10, #1]'],
  log2: ['sp.log(#1, 2)', 'log2(#1)', 'Log[2, #1]'],
  log: ['sp.log(#1, #2)', '(log(#1)/log(#2))', 'Log[#2, #1]'],
  atan2: ['sp.atan2(##)', 'atan2(##)', 'ArcTan[#2, #1]'],
  nthRoot: ['sp.real_root(##)', 'nthroot(##)', 'Surd[##]'],
  cbrt: ['sp.real_root(#1, 3)', 'nthroot(#1, 3)', 'CubeRoot[#1]'],
  abs: ['sp.Abs(#1)', 'abs(#1)', 'RealAbs[#1]'],
  ceil: ['sp.ceiling(#1)', 'ceil(#1)', 'Ceiling[#1]'],
  mod: ['sp.Mod(##)', 'mod(##)', 'Mod[##]'],
  max: ['sp.Max(##)', 'max([##])', 'Max[##]'],
  min: ['sp.Min(##)', 'min([##])', 'Min[##]'],
}

/**
 * One list serves all targets, so a name taken in one is avoided in each: f becomes f_ in Python
 * and fv in Wolfram.
 */
const RESERVED = new Set(
  (
    'f F sp qq hh HH grad div curl lap veclap grad_ div_ curl_ lap_ gradf lapf divF curlF lapF print sum range all sym syms ' +
    'diff simplify real end case function lambda and as def del for from if in is not or pass try with'
  ).split(' '),
)

/**
 * True when there is no symbol and no call anywhere below, so the target would compute it with its
 * own numbers.
 */
const isBare = (node: MathNode): boolean =>
  isConstantNode(node) || (isOperatorNode(node) && node.args.every(isBare))
/**
 * Beyond the safe integers a double no longer holds each whole number exactly, so those do not
 * count as whole.
 */
const isWhole = (node: MathNode): boolean =>
  isOperatorNode(node)
    ? node.args.length === 1 && isWhole(node.args[0]!)
    : isConstantNode(node) && Number.isSafeInteger(node.value)
