/*
 * Computes the value of an expression with units by walking its parsed tree from the leaves up.
 * Sums, powers and function calls work on operands that are already evaluated, but a chain of
 * products is first gathered whole, so that its temperatures can be settled together. The options
 * go down with every step, since they hold the variables and the angle unit. With `dimensionsOnly`
 * the sizes are replaced where they could make an operation fail, and the product chain takes the
 * plain path.
 */
import type { AngleUnit } from '../../../engines/engine.ts'
import { functionNamed } from '../../../engines/functions.ts'
import { DIMENSIONLESS_CONSTANTS, findConstant } from '../constants.ts'
import { convertTo } from '../convert.ts'
import { isDimensionless, sameDimension } from '../dimensions.ts'
import {
  addQuantities,
  asDifference,
  cbrtQuantity,
  DimensionError,
  describeQuantity,
  divideQuantities,
  makeQuantity,
  mergeNotes,
  multiplyQuantities,
  negateQuantity,
  numberQuantity,
  onScale,
  powQuantity,
  Quantity,
  rootQuantity,
  sqrtQuantity,
} from '../quantity.ts'
import { type Factor, settleTemperatures } from '../temperature-factors.ts'
import { parseUnitsExpression, type UnitInPlace, type UnitsNode } from './parser.ts'

export interface EvaluationOptions {
  vars?: Readonly<Record<string, Quantity>>
  /** Which of the variables are units where one may stand. */
  isUnitInPlace?: UnitInPlace | undefined
  /** The unit of angles that are plain numbers: sin(30) and asin(1/2). Radians by default. */
  angle?: AngleUnit
  /**
   * Only the dimension matters, as when every variable is worth 1: then 1 − 2 has a square root, and no difference
   * but a written 0 is zero.
   */
  dimensionsOnly?: boolean
}

/** Evaluates a text such as "9.8 m/s^2 * 70 kg". Throws a Spanish sentence for what has no value. */
export function evaluateQuantity(text: string, options: EvaluationOptions = {}): Quantity {
  const { vars = {}, isUnitInPlace } = options
  const node = parseUnitsExpression(text, {
    // Own keys only, so that an inherited name such as `toString` is no variable.
    isVar: (name) => Object.hasOwn(vars, name),
    isUnitInPlace,
    isConstant: isConstantName,
  })
  return evaluateUnitsNode(node, options)
}

export const isConstantName = (name: string) =>
  findConstant(name) !== null || Object.hasOwn(DIMENSIONLESS_CONSTANTS, name)

export function evaluateUnitsNode(node: UnitsNode, options: EvaluationOptions = {}): Quantity {
  const evaluate = (inner: UnitsNode) => evaluateUnitsNode(inner, options)
  switch (node.t) {
    case 'num':
      return numberQuantity(node.v)
    case 'qty':
      return makeQuantity(node.v, node.unit)
    case 'unit':
      return makeQuantity(1, node.text)
    case 'name':
      return resolveUnitsName(node.name, options)
    case 'neg':
      return negateQuantity(evaluate(node.a))
    case 'call':
      return callFunction(node.fn, node.args.map(evaluate), options)
    case 'bin': {
      if (!options.dimensionsOnly && isProduct(node)) return evaluateProduct(node, options)
      const [a, second] = [evaluate(node.a), evaluate(node.b)]
      if (!options.dimensionsOnly) return calculate(node.op, a, second)
      // In T − 20 °C the T is a temperature, too.
      const b =
        node.op === '-' && onScale(second) && sameDimension(a.dim, second.dim) ? asDifference(second) : second
      // With every variable worth 1, the x − y of 1/(x − y) comes to 0 and the division would
      // throw; size 1 lets it pass. A literal 0 stays 0, so 1/0 still throws.
      const notZero = (q: Quantity, from: UnitsNode) => (q.si || isWrittenZero(from) ? q : withSize(q, 1))
      return node.op === '^'
        ? powQuantity(positive(a), isDimensionless(b.dim, true) ? b.si : b)
        : calculate(node.op, notZero(a, node.a), notZero(b, node.b))
    }
  }
}

type Operation = Extract<UnitsNode, { t: 'bin' }>

const isProduct = (node: UnitsNode): node is Operation => node.t === 'bin' && '*/'.includes(node.op)

/** All factors are known before the first two are multiplied: they say together what a temperature means. */
function evaluateProduct(product: Operation, options: EvaluationOptions): Quantity {
  // Factors are listed from left to right, and `multiply` below takes the settled ones back in
  // that same order. Both walks must split the tree alike, or a factor would get another's value.
  const factors: Factor[] = []
  let hasLoneE = false
  const gather = (node: UnitsNode, isBelow: boolean) => {
    if (isProduct(node)) {
      gather(node.a, isBelow)
      // The right side of a / changes sides, as often as it is nested: in a/(b/c), b is below and
      // c is above again.
      gather(node.b, isBelow !== (node.op === '/'))
    } else {
      // A variable counts as a value even if a constant has its name, because `resolveUnitsName`
      // looks at the variables first.
      const isConstant = node.t === 'name' && !Object.hasOwn(options.vars ?? {}, node.name)
      hasLoneE ||= isLoneE(node) && !Object.hasOwn(options.vars ?? {}, 'e')
      const from = isConstant ? 'name' : node.t === 'unit' ? 'unit' : 'value'
      factors.push({ quantity: evaluateUnitsNode(node, options), isBelow, from })
    }
  }
  gather(product, false)
  // 2·e alone stays a number, since no factor has a dimension; beside 100 V the question is
  // thrown.
  if (hasLoneE && factors.some(({ quantity }) => !isDimensionless(quantity.dim, true)))
    throw new Error('¿El número e o la carga elemental? Escribe exp(1) o q_e.')
  const settled = settleTemperatures(factors).values()
  const multiply = (node: UnitsNode): Quantity => {
    if (!isProduct(node)) return settled.next().value!
    const [a, b] = [multiply(node.a), multiply(node.b)]
    // (15 + 5) °C is 20 °C.
    if (node.op === '*' && node.b.t === 'unit' && onScale(b) && a.dimensionless && !a.unit)
      return makeQuantity(a.si, b.unit)
    return calculate(node.op, a, b)
  }
  return multiply(product)
}

/** Beside measures, the e of 2e·100 V and k·e²/r² is mostly a charge; e^(−2) is a power of the number. */
const isLoneE = (node: UnitsNode): boolean =>
  node.t === 'name'
    ? node.name === 'e'
    : node.t === 'bin' && node.op === '^' && isLoneE(node.a) && node.b.t === 'num' && node.b.v === 2

function calculate(op: string, a: Quantity, b: Quantity): Quantity {
  switch (op) {
    case '+':
    case '-':
      return addQuantities(a, b, op)
    case '*':
      return multiplyQuantities(a, b)
    case '/':
      if (b.si === 0) throw new Error('No se puede dividir entre cero.')
      return divideQuantities(a, b)
    case '^':
      return powQuantity(a, b)
    default:
      throw new SyntaxError(`Operador desconocido «${op}».`)
  }
}

/**
 * The order of the lookups is the rule: a variable hides a constant, and a constant hides a unit.
 * What is left is read as one of the unit of that name.
 */
function resolveUnitsName(name: string, { vars = {} }: EvaluationOptions): Quantity {
  if (Object.hasOwn(vars, name)) return vars[name]!
  const constant = findConstant(name)
  if (constant) return makeQuantity(constant.value, constant.unit)
  if (Object.hasOwn(DIMENSIONLESS_CONSTANTS, name)) return numberQuantity(DIMENSIONLESS_CONSTANTS[name]!)
  return makeQuantity(1, name)
}

/**
 * Only the bare number counts: 0 m is a `qty` node and −0 a `neg` node.
 */
const isWrittenZero = (node: UnitsNode) => node.t === 'num' && node.v === 0

const withSize = ({ dim, unit, notes }: Quantity, si: number) => new Quantity(si, dim, unit, notes)

/** A value of the same dimension that has every power. */
const positive = (q: Quantity) => withSize(q, q.dimensionless ? Math.abs(q.si) || 1 : 1)

/**
 * Radians in one of each unit, for plain numbers going into a function; `ANGLE_UNITS` names the
 * unit for angles coming out.
 */
const RADIANS: Record<AngleUnit, number> = { rad: 1, deg: Math.PI / 180, grad: Math.PI / 200 }
const ANGLE_UNITS: Record<AngleUnit, string> = { rad: 'rad', deg: '°', grad: 'grad' }

/**
 * These take a quantity with any unit, so `callFunction` must find them before it asks for a plain
 * number.
 */
const ofQuantity: Record<string, (x: Quantity) => Quantity> = {
  sqrt: sqrtQuantity,
  raiz: sqrtQuantity,
  cbrt: cbrtQuantity,
  abs: (q) => (q.value < 0 ? negateQuantity(q) : q),
}

/**
 * Goes from the special cases to the general one: functions of several arguments return early, and
 * the check for exactly one argument holds for all that follows.
 */
function callFunction(fn: string, args: Quantity[], options: EvaluationOptions): Quantity {
  if (fn === 'min' || fn === 'max' || fn === 'hypot') {
    if (!args.length) throw new SyntaxError(`${fn}(…) necesita argumentos.`)
    checkSameKind(fn, args)
    // hypot(3 m, 4 m) adds 9 m² and 16 m² and takes the root, 5 m.
    if (fn === 'hypot')
      return sqrtQuantity(args.map((x) => powQuantity(x, 2)).reduce((a, b) => addQuantities(a, b)))
    // Sizes are compared in SI, but the winner keeps its own unit: min(1 km, 500 m) compares 1000
    // with 500 and gives 500 m. On a tie the first one stays.
    return args.reduce((best, x) => ((fn === 'min' ? x.si < best.si : x.si > best.si) ? x : best))
  }
  const number = (x: Quantity) => {
    if (isDimensionless(x.dim, true)) return x.si
    throw new DimensionError(
      `El argumento de ${fn}(…) debe ser adimensional (o un ángulo) y llegó ${describeQuantity(x)}.`,
    )
  }
  if (fn === 'root') {
    if (args.length !== 2) throw new SyntaxError('root(x, n) necesita dos argumentos.')
    return rootQuantity(options.dimensionsOnly ? positive(args[0]!) : args[0]!, number(args[1]!))
  }
  if (fn === 'log' && args.length === 2) {
    // Each argument is wrapped in a list for the recursive call: log(8, 2) is ln 8 / ln 2, about
    // 2.079/0.693 = 3.
    const [of, base] = args.map((x) => [x])
    return divideQuantities(callFunction('ln', of!, options), callFunction('ln', base!, options))
  }
  if (args.length !== 1) throw new SyntaxError(`${fn}(…) necesita exactamente un argumento.`)
  const x = args[0]!
  const { angle = 'rad', dimensionsOnly } = options
  if (ofQuantity[fn]) return ofQuantity[fn](dimensionsOnly ? positive(x) : x)
  const real = (y: number) => {
    // asin(2) has no real value and throws, except where only the dimension is asked for.
    if (Number.isFinite(y) || dimensionsOnly) return y
    throw new Error(`${fn}(${describeQuantity(x)}) no es un número real.`)
  }
  const { real: valueAt, angle: kind } = functionNamed(fn === 'log' ? 'log10' : fn)!
  if (kind === 'taken') {
    // Only a number without a unit is scaled. With `deg`, sin(30) becomes sin(0.5236), while 30°
    // already arrives as 0.5236 and must not be scaled twice.
    const radians = number(x) * (x.dimensionless && !x.unit ? RADIANS[angle] : 1)
    const found = valueAt!(radians)
    if (Number.isFinite(found)) return withNotes(numberQuantity(found), x)
    throw new Error(`${fn} no está definida en ese ángulo (división por cero).`)
  }
  const found = real(valueAt!(number(x)))
  // An inverse function gives radians, which are converted to the chosen unit: asin(0.5) is 0.5236
  // rad, shown as 30° with `deg`.
  return withNotes(
    kind === 'given' ? convertTo(makeQuantity(found, 'rad'), ANGLE_UNITS[angle]) : numberQuantity(found),
    x,
  )
}

/**
 * Needs at least one argument, which the caller has checked. Comparing each with the first is
 * enough to find a stranger, as the 2 s in min(1 m, 2 s).
 */
function checkSameKind(fn: string, args: Quantity[]): void {
  const first = args[0]!
  const other = args.find((x) => !sameDimension(x.dim, first.dim, true))
  if (!other) return
  throw new DimensionError(
    `${fn}(…) necesita magnitudes de la misma clase: ${describeQuantity(first)} y ${describeQuantity(other)}.`,
    first.dim,
    other.dim,
  )
}

/**
 * A result built from a bare number would lose the notes of its argument, so they are merged in
 * here.
 */
const withNotes = (q: Quantity, from: Quantity) => new Quantity(q.si, q.dim, q.unit, mergeNotes(q, from))
