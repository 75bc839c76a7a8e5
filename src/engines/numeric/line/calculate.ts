/*
 * Computes the value of a parsed expression by walking its tree, in whichever arithmetic the job
 * carries. Operators go through `operate` and functions through `call`; both charge their cost to
 * the job and check sizes before the library starts, and most results have their length checked
 * afterwards. The job is shared by the whole walk: its step counter and its set of warnings are
 * changed in place, while parameters travel in a separate map. `TooLong` leaves the walk when an
 * arithmetic is not worth going on with, unlike the diagnostics, which describe a fault in the
 * expression.
 */
import {
  type BigNumber,
  type Complex,
  type Fraction,
  isAccessorNode,
  isArrayNode,
  isBigNumber,
  isComplex,
  isConditionalNode,
  isConstantNode,
  isFraction,
  isFunctionNode,
  isIndexNode,
  isMatrix,
  isOperatorNode,
  isParenthesisNode,
  isRangeNode,
  isRelationalNode,
  isSymbolNode,
  type MathNode,
  type Matrix,
} from 'mathjs'
import { complex } from '../../complex/number.ts'
import { factorial } from '../../exact/counts.ts'
import { functionsWith } from '../../functions.ts'
import { FormulaError } from '../../tree/formula-error.ts'
import { functionAliases } from '../../tree/names.ts'
import { MathDiagnostic } from '../errors.ts'
import type { Functions } from '../library/own-functions.ts'
import { expressionSurface as functions, mathNumber } from '../library.ts'
import { calleeOf } from '../tree-checks.ts'
import { type Arithmetic, Decimal } from './arithmetic.ts'

/**
 * Arguments are matched to `params` by position, and `body` is evaluated anew on each call.
 */
export interface UserFunction {
  params: string[]
  body: MathNode
}

/** What a calculation knows, and how long it may last. */
export interface Calculation {
  arithmetic: Arithmetic
  /**
   * Gives undefined for an unknown name, which lets the search go on to the constants.
   */
  variable(name: string): unknown
  functionNamed(name: string): UserFunction | undefined
  /** The time, as `performance.now()` tells it, at which a calculation of many steps gives up. */
  deadline: number
  /** The steps taken so far, a slow one counting as many. */
  steps: number
  /**
   * A set, so a warning raised by many steps is kept once.
   */
  warnings: Set<string>
}

/** Raised when numbers grow too long to be worth it, or leave what their arithmetic knows: the caller goes on with doubles. */
class TooLong extends Error {}

/** The value of a syntax tree. What has no value throws a `MathDiagnostic` or an error that can be translated. */
export function calculate(tree: MathNode, job: Calculation): unknown {
  return evaluateNode(tree, job, new Map(), 0)
}

/**
 * The parameters of the function being evaluated, and `end` inside an index.
 */
type Locals = Map<string, unknown>

/**
 * Counted in decimal digits, as is the limit for fractions below.
 */
const longestInteger = 100_000
/** Reducing a fraction costs the square of its length. */
const longestFraction = 1000
const largestFactorial = 10_000
const deepestCall = 60

/**
 * Arguments are computed before their operator or function runs. Only a conditional leaves
 * something out: the branch not chosen is never evaluated, which is what lets a function that
 * calls itself come to an end.
 */
function evaluateNode(node: MathNode, job: Calculation, locals: Locals, depth: number): unknown {
  const value = (child: MathNode) => evaluateNode(child, job, locals, depth)

  // The number goes back to text so that the arithmetic can read it its own way: 0.1 becomes
  // exactly 1/10 in fractions.
  if (isConstantNode(node))
    return typeof node.value === 'number' ? job.arithmetic.number(String(node.value)) : node.value
  if (isParenthesisNode(node)) return value(node.content)
  if (isSymbolNode(node)) return named(node.name, job, locals)
  if (isOperatorNode(node)) {
    // Caught while the base is still a name, because a computed `e` is just another number and the
    // exact angles of `exponential` would be lost.
    if (node.fn === 'pow' && isEuler(node.args[0]!, job, locals))
      return exponential(value(node.args[1]!), job)
    return operate(node.fn, node.args.map(value), job)
  }
  if (isFunctionNode(node)) return call(calleeOf(node), node.args.map(value), job, depth)
  if (isArrayNode(node)) {
    // Inner rows arrive as matrices and are unwrapped, so that [[1, 2], [3, 4]] is built as one
    // 2×2 matrix.
    return mathNumber.matrix(node.items.map((item) => plainArray(value(item))) as number[])
  }
  if (isConditionalNode(node)) return value(isTrue(value(node.condition)) ? node.trueExpr : node.falseExpr)
  if (isRelationalNode(node)) {
    const { conditionals, params } = node as unknown as { conditionals: string[]; params: MathNode[] }
    // Each operand is computed once, though an inner one takes part in two comparisons: 1 < x < 3
    // tests 1 < x and then x < 3.
    const values = params.map(value)
    return conditionals.every((name, k) => isTrue(functions[name]!(values[k], values[k + 1])))
  }
  if (isRangeNode(node)) {
    // The step goes last, as `range` expects it, although it is typed in the middle.
    const ends = [node.start, node.end, node.step].filter((end) => end !== null).map(value)
    const [start = 0, end = 0, step = 1] = ends.map(Number)
    const count = Math.abs((end - start) / step)
    if (count > job.arithmetic.largestList && !job.arithmetic.isRounded) throw new TooLong()
    // NaN, from 0/0, is charged as zero; added to the counter, it would switch off the time limit
    // for good.
    spend(job, count || 0)
    return functions.range!(...ends)
  }
  if (isAccessorNode(node)) return entry(value(node.object), node.index, job, locals, depth)
  throw new Error('Escribe una sola expresión, sin «;» ni asignaciones dentro.')
}

function named(name: string, job: Calculation, locals: Locals): unknown {
  // Parameters hide variables, and variables hide constants. `??` lets 0 and false through as real
  // values.
  const value = locals.get(name) ?? job.variable(name) ?? job.arithmetic.constant(name)
  if (value === undefined) throw new Error(`Undefined symbol ${name}`)
  return value
}

const isEuler = (node: MathNode, job: Calculation, locals: Locals) =>
  isSymbolNode(node) && node.name === 'e' && !locals.has('e') && job.variable('e') === undefined

const isTable = (value: unknown) => isMatrix(value) && value.size().length === 2
/**
 * What is neither a boolean nor a number, such as a matrix, counts as true.
 */
const isTrue = (value: unknown) => (typeof value === 'boolean' ? value : !isZero(value))
const plainArray = (value: unknown) => (isMatrix(value) ? value.toArray() : value)
const isNumeric = (value: unknown): value is number | BigNumber | Fraction =>
  typeof value === 'number' || isBigNumber(value) || isFraction(value)

function isZero(value: unknown): boolean {
  return isComplex(value)
    ? value.re === 0 && value.im === 0
    : value === false || (isNumeric(value) && isZeroNumber(value))
}

function isZeroNumber(value: number | BigNumber | Fraction): boolean {
  if (isBigNumber(value)) return value.isZero()
  return typeof value === 'number' ? value === 0 : (value as unknown as { n: bigint }).n === 0n
}

function spend(job: Calculation, steps: number): void {
  // Read before the new steps are added, so one costly step passes and the next one meets the
  // clock. From zero, a step of 5000 goes through; the following one is checked against the
  // deadline.
  const isLong = job.steps > 2000
  job.steps += steps
  // The first lines are slow because the library is still being set up, and not because of what they ask.
  if (isLong && performance.now() > job.deadline) {
    throw new Error('El cálculo es demasiado largo para una línea: divídelo en partes más pequeñas.')
  }
}

/** What a step costs, in additions of small numbers. */
function costOf(name: string, args: unknown[]): number {
  // Two 3×3 matrices cost 100 + 18 = 118 steps.
  const entries = args.filter(isMatrix).reduce((all, list) => all + list.size().reduce((a, b) => a * b), 0)
  if (entries) return 100 + entries
  if (name === 'factorial') return Math.min(Number(args[0]), largestFactorial) / 10 || 1
  // A fraction counts as long when it does not fit in a double.
  const isLong = args.some((arg) => isBigNumber(arg) || (isFraction(arg) && !Number.isFinite(Number(arg))))
  return isLong && !/^(?:add|subtract|multiply|divide|unaryMinus)$/.test(name) ? 200 : 1
}

/** One operator, by the library's name for it, on values that are computed already. */
export function operate(name: string, args: unknown[], job: Calculation): unknown {
  // At least one step, because a small factorial costs less: 3! would be 0.3.
  spend(job, Math.max(1, costOf(name, args)))
  const [a, b] = args
  checkSizes(name, args, job)
  switch (name) {
    case 'factorial':
      // Goes back through `operate` for each entry, so every one is charged and checked by itself:
      // [3, 4]! is [6, 24].
      return isMatrix(a) ? a.map((n: unknown) => operate(name, [n], job)) : factorialOf(a)
    case 'pow':
      return power(a, b, job)
    case 'divide':
    case 'mod':
      // Checked here because doubles would quietly go on with Infinity or NaN.
      if (isZero(b)) throw new MathDiagnostic(isZero(a) ? 'zero-over-zero' : 'division-zero')
      // A/B is A times the inverse of B, so a singular B is reported by `inverse`.
      if (name === 'divide' && isMatrix(b)) return operate('multiply', [a, inverse(b, job)], job)
      break
    case 'multiply':
      if (isMatrix(a) && isMatrix(b) && a.size().length === 1 && b.size().length === 1) {
        throw new Error(
          'Entre vectores escribe dot(u, v) para el producto escalar o cross(u, v) para el vectorial: «*» no dice cuál.',
        )
      }
      break
    case 'add':
    case 'subtract':
      if (job.arithmetic.isRounded && typeof a === 'number' && typeof b === 'number') {
        const result = name === 'add' ? a + b : a - b
        // Eight roundings apart: the operands cannot be told from equal ones.
        return Number.isFinite(a) && Math.abs(result) <= 1.8e-15 * Math.abs(a) ? 0 : result
      }
  }
  // Sizes are compared as text, so a vector of 3 and a 1×3 matrix differ. Products have their own
  // rule for sizes.
  if (isMatrix(a) && isMatrix(b) && name !== 'multiply' && String(a.size()) !== String(b.size())) {
    throw new Error('Dimension mismatch')
  }
  if (
    (name === 'add' || name === 'subtract') &&
    [a, b].some((value, k) => isTable(value) && !isMatrix([b, a][k]))
  ) {
    throw new Error(
      'Una matriz y un número no se suman: escribe A + 2*identity(3) o A + 2*ones(3, 3), según lo que quieras.',
    )
  }
  const operator = functions[name]
  if (!operator) throw new Error(`Unexpected operator ${name}`)
  return checkLength(operator(...args))
}

/** One function on values that are computed already. */
export function call(typed: string, args: unknown[], job: Calculation, depth = 0): unknown {
  // The user's functions come first, under the name as typed, so they can replace a library
  // function or an alias.
  const own = job.functionNamed(typed)
  if (own) return callOwn(typed, own, args, job, depth)
  const name = functionAliases.get(typed) ?? typed
  const [a, b] = args
  // Written as functions, these two still need the operators' checks, such as the one for a zero
  // divisor.
  if (name === 'factorial' || name === 'mod') return operate(name, args, job)
  spend(job, costOf(name, args))
  checkSizes(name, args, job)
  // Nearer to zero the library does the work: there t is close to 1, and the subtractions in these
  // formulas would lose digits.
  if (isBigNumber(a) && a.abs().gt(2) && Object.hasOwn(farFromZero, name)) return hyperbolic(name, a)
  if (/^(log|log10|log2|ln)$/.test(name) && isZero(a)) throw new MathDiagnostic('log-zero')
  // `tvAtrig` receives the name of the real function as its first argument and the number as its
  // second.
  const [called, argument] = name === 'tvAtrig' ? args : [name, a]
  if (polesAtZero.has(called) && isZero(argument)) throw new MathDiagnostic('division-zero')
  if (/^(std|variance|varianza)$/.test(name)) job.warnings.add('Como datos de una muestra: entre n − 1.')
  if (name === 'inv' && args.length === 1) return inverse(a, job)
  if (name === 'exp' && args.length === 1) return exponential(a, job)
  if (name === 'abs' && isMatrix(a)) return bars(a)
  // An even root of a negative number is taken as a power, which gives the principal complex root:
  // nthRoot(−4, 2) becomes (−4)^0.5, about 2i.
  if (name === 'nthRoot' && isNumeric(a) && isNumeric(b) && Number(a) < 0 && Number(b) % 2 === 0) {
    return power(a, functions.divide!(1, b), job)
  }
  if (name === 'gamma' && Number(a) > largestFactorial) throw new MathDiagnostic('resource-limit')
  // Only the table's own entries count; a name such as `toString`, inherited by ordinary objects,
  // must not be found.
  const known = Object.hasOwn(functions, name) ? functions[name] : undefined
  if (typeof known !== 'function') throw new Error(`Undefined function ${name}`)
  return checkLength(known(...args))
}

/** coth 0 and arcsec 0 divide by zero. */
const polesAtZero = new Set<unknown>(
  functionsWith(({ takes, complex: valueAt }) => !takes && valueAt && !valueAt(complex(0)).isFinite()),
)

function callOwn(
  name: string,
  { params, body }: UserFunction,
  args: unknown[],
  job: Calculation,
  depth: number,
): unknown {
  if (args.length !== params.length) {
    throw new Error(`Too ${args.length < params.length ? 'few' : 'many'} arguments in function ${name}`)
  }
  if (depth >= deepestCall) throw new Error(`La función «${name}» se llama a sí misma sin fin.`)
  // The body sees its own parameters and not those of its caller. The depth grows only here, so it
  // measures nested calls and not the height of the tree.
  return evaluateNode(body, job, new Map(params.map((param, k) => [param, args[k]])), depth + 1)
}

/** Each from t = e^−|x|, for x > 0. The library's series takes as many terms as x is large. */
const farFromZero: Record<string, (t: BigNumber) => BigNumber> = {
  // For x = 3, t is about 0.0498 and 1/t about 20.0855; half their difference is 10.0179.
  sinh: (t) => t.pow(-1).minus(t).div(2),
  cosh: (t) => t.pow(-1).plus(t).div(2),
  tanh: (t) => t.pow(2).neg().plus(1).div(t.pow(2).plus(1)),
  coth: (t) => t.pow(2).plus(1).div(t.pow(2).neg().plus(1)),
  sech: (t) => t.times(2).div(t.pow(2).plus(1)),
  csch: (t) => t.times(2).div(t.pow(2).neg().plus(1)),
}

function hyperbolic(name: string, x: BigNumber): BigNumber {
  const value = farFromZero[name]!(x.abs().neg().exp())
  // cosh and sech are even; the others are odd and take back the sign that `abs` removed.
  return x.isNegative() && name !== 'cosh' && name !== 'sech' ? value.neg() : value
}

/** |A| is the determinant of a square matrix, and the length of a vector. */
function bars(matrix: Matrix): unknown {
  // A vector has no second side, so `columns` is undefined and the norm is chosen.
  const [rows, columns] = matrix.size()
  return rows === columns ? functions.det!(matrix) : functions.norm!(matrix)
}

/** n! for a number of any kind; the gamma function between whole numbers. */
export function factorialOf(n: unknown): unknown {
  if (!isNumeric(n)) return functions.factorial!(n)
  const size = Number(n)
  // Each kind is asked in its own terms, because a long value turned into a double can look whole
  // when it is not.
  const isWhole = isFraction(n)
    ? (n as unknown as { d: bigint }).d === 1n
    : isBigNumber(n)
      ? n.isInteger()
      : Number.isInteger(size)
  // Uses n! = Γ(n + 1): 0.5! is Γ(1.5), about 0.886.
  if (!isWhole) return functions.gamma!(functions.add!(n, 1))
  if (size > largestFactorial) throw new MathDiagnostic('resource-limit')
  if (size < 0) throw new Error('El factorial no está definido para enteros negativos.')
  // 170! is the last factorial that fits in a double, so nothing larger is computed.
  if (typeof n === 'number' && size > 170) return Number.POSITIVE_INFINITY
  const result = factorial(BigInt(size))
  if (typeof n === 'number') return Number(result)
  return isFraction(n)
    ? mathNumber.fraction(result as unknown as number)
    : new Decimal(String(result)).toSignificantDigits(Decimal.precision)
}

function power(base: unknown, exponent: unknown, job: Calculation): unknown {
  if (isMatrix(base)) return matrixPower(base, Number(exponent), job)
  // An exponent that is not a real number becomes NaN, which fails the comparisons below and skips
  // their checks.
  const k = isNumeric(exponent) ? Number(exponent) : Number.NaN
  if (isZero(base) && k < 0) {
    throw new MathDiagnostic(
      'division-zero',
      'Una potencia de cero con exponente negativo exige dividir entre cero. Revisa la base o el exponente.',
    )
  }
  // Halves give no warning, as they are plain square roots: (−4)^0.5 passes silently, (−8)^(1/3)
  // does not.
  if (isNumeric(base) && Number(base) < 0 && !Number.isInteger(2 * k) && Number.isFinite(k)) {
    job.warnings.add(
      'Base negativa con exponente fraccionario: se muestra la raíz principal (compleja). Para la raíz real usa cbrt(x) o nthRoot(x, n).',
    )
  }
  // Must come before the power itself, which could fill the memory with digits.
  if (isFraction(base)) checkPower(base, k)
  // The library goes through logarithms, which leaves rounding in the other part: (1+i)^2 is 2i.
  if (isComplex(base) && Number.isInteger(k) && Math.abs(k) <= 1024) {
    const result = bySquaring<Complex>(base, Math.abs(k), (a, b) => functions.multiply!(a, b) as Complex)
    if (k === 0) return 1
    return k > 0 ? result : functions.divide!(1, result)
  }
  return functions.pow!(base, exponent)
}

/**
 * For exponent 5 the result starts as b, the square grows to b² and b⁴, and the last step gives
 * b·b⁴. The square is not taken once k is 1, as nothing would use it. Exponent 0 returns the base,
 * so callers must deal with it themselves.
 */
function bySquaring<T>(base: T, exponent: number, multiply: (a: T, b: T) => T): T {
  let result: T | undefined
  let square = base
  for (let k = exponent; k > 0; k = Math.floor(k / 2)) {
    if (k % 2) result = result === undefined ? square : multiply(result, square)
    if (k > 1) square = multiply(square, square)
  }
  return result ?? base
}

function matrixPower(matrix: Matrix, exponent: number, job: Calculation): unknown {
  const [rows = 0, columns] = matrix.size()
  if (rows !== columns) throw new Error('Matrix must be square')
  if (!Number.isInteger(exponent) || Math.abs(exponent) > 10_000) {
    throw new Error('Una matriz solo se eleva aquí a un exponente entero, hasta 10000.')
  }
  if (exponent === 0) return functions.identity!(rows)
  // A negative power inverts first and then multiplies: A^−2 is the square of the inverse.
  const base = exponent < 0 ? (inverse(matrix, job) as Matrix) : matrix
  // Products go through `operate` to be charged and checked. Even the exponent 10000 takes only 17
  // of them.
  return bySquaring(base, Math.abs(exponent), (a, b) => operate('multiply', [a, b], job) as Matrix)
}

function inverse(value: unknown, job: Calculation): unknown {
  // A plain number becomes a division in the job's arithmetic, which also catches zero.
  if (!isMatrix(value)) return operate('divide', [job.arithmetic.number('1'), value], job)
  const [rows, columns] = value.size()
  if (rows !== columns) throw new Error('Matrix must be square')
  if (isSingular(value)) throw new MathDiagnostic('singular')
  return checkLength(functions.inv!(value))
}

function isSingular(matrix: Matrix): boolean {
  const determinant = functions.det!(matrix)
  if (isFraction(determinant)) return isZero(determinant)
  const rows = matrix.toArray() as unknown[][]
  const sizes = rows.map((row) => Math.hypot(...row.map((entry) => Number(functions.abs!(entry)))))
  // The product of the row lengths is the largest value the determinant could have, so the test
  // does not depend on scale. For [[1, 2], [2, 4]] it is 10, and a determinant up to 1e-11 counts
  // as zero.
  return Number(functions.abs!(determinant)) <= 1e-12 * sizes.reduce((all, size) => all * size, 1)
}

/** e^z, exact where the angle of the result is a multiple of 30° or 45°: e^(iπ) is −1. */
function exponential(exponent: unknown, job: Calculation): unknown {
  // The real part gives the modulus and the imaginary part the angle, in radians whatever unit is
  // in use.
  if (isComplex(exponent)) return functions.tvPolar!(Math.exp(exponent.re), exponent.im, 'rad')
  if (isMatrix(exponent)) throw new Error('Unexpected type of argument in function exp')
  return isBigNumber(exponent) || typeof exponent === 'number'
    ? functions.exp!(exponent)
    : power(job.arithmetic.constant('e'), exponent, job)
}

function entry(list: unknown, index: MathNode, job: Calculation, locals: Locals, depth: number): unknown {
  if (!isMatrix(list) || !isIndexNode(index)) {
    throw new FormulaError(
      'Los corchetes tras un nombre eligen un elemento de un vector o una matriz: v[2], A[1, 2].',
      'syntax',
    )
  }
  const sizes = list.size()
  // `end` is the size along the dimension being read, so v[end − 1] on 5 entries reads v[4]. It
  // goes into a copy of the locals, which leaves an outer `end` as it was.
  const places = index.dimensions.map((place, k) =>
    numbersOf(evaluateNode(place, job, new Map(locals).set('end', sizes[k]), depth)),
  )
  return (mathNumber as unknown as Functions).subset!(list, functions.index!(...places))
}

/** Indexes as plain numbers, whatever the arithmetic. */
function numbersOf(place: unknown): unknown {
  return isMatrix(place)
    ? mathNumber.matrix((place.toArray() as unknown[]).map(Number))
    : isNumeric(place)
      ? Number(place)
      : place
}

const slowOnMatrices = new Set(['multiply', 'divide', 'pow', 'inv', 'det', 'abs', 'rank'])

/** These work with as many digits as the power of ten of a long decimal says. */
const slowOnExtremes = /^(?:a(?:sin|cos|tan|cot|sec|csc)h|gcd|lcm|mod)$/

function checkSizes(name: string, args: unknown[], { arithmetic }: Calculation): void {
  // `e` is the power of ten of a long decimal; 10^(10^6) is stopped here before `lcm` or `asinh`
  // begins.
  const isExtreme = (value: unknown) => isBigNumber(value) && Math.abs(value.e) > 310
  if (slowOnExtremes.test(name) && args.map(plainArray).flat(2).some(isExtreme)) throw new TooLong()
  const most = slowOnMatrices.has(name) ? arithmetic.largestMatrix : arithmetic.largestList
  const sizes = args.filter(isMatrix).map((value) => value.size())
  const [first, second] = sizes
  // The result is measured as well: a 60×1 matrix by a 1×60 one has small operands but gives 3600
  // entries, over the 2500 of doubles.
  if (name === 'multiply' && first && second) sizes.push([first[0]!, second[1] ?? 1])
  if (sizes.some((size) => size.reduce((all, side) => all * side, 1) > most)) {
    throw new TooLong(`La matriz es demasiado grande para esta operación: admite hasta ${most} elementos.`)
  }
}

/**
 * Long integers are estimated from their hexadecimal length, at about 1.2041 decimal digits each,
 * which avoids a costly conversion to decimal. 10^15 has 13 such digits and counts as 15.65.
 */
const digitsOf = (n: bigint) =>
  n < 1_000_000_000_000_000n ? Math.log10(Number(n) || 1) : n.toString(16).length * 1.2041

function checkPower(base: Fraction, exponent: number): void {
  const { n, d } = base as unknown as { n: bigint; d: bigint }
  const [top, bottom] = [digitsOf(n) * Math.abs(exponent), digitsOf(d) * Math.abs(exponent)]
  // Long whole numbers are allowed, long fractions much less: 2^4000 passes with about 1204 digits
  // over 1, but (2/3)^4000 has over 1000 above and below and is refused.
  if (Math.max(top, bottom) > longestInteger || Math.min(top, bottom) > longestFraction) throw new TooLong()
}

/**
 * Returns the value itself, so it can wrap a result. A matrix is checked entry by entry, and one
 * entry that is too long rejects it whole.
 */
function checkLength(value: unknown): unknown {
  if (isMatrix(value)) for (const entry of (value.toArray() as unknown[]).flat()) checkLength(entry)
  else if (isFraction(value)) {
    const { n, d } = value as unknown as { n: bigint; d: bigint }
    const [top, bottom] = [digitsOf(n), digitsOf(d)]
    if (Math.max(top, bottom) > longestInteger || Math.min(top, bottom) > longestFraction) throw new TooLong()
  } else if (isBigNumber(value) && value.isNaN()) throw new TooLong() // complex numbers are doubles
  return value
}
