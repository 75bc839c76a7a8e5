import {
  isConditionalNode,
  isConstantNode,
  isFunctionNode,
  isOperatorNode,
  isParenthesisNode,
  isSymbolNode,
  type MathNode,
} from 'mathjs'
import { eachFunction } from '../functions.ts'
import { functionAliases } from '../tree/names.ts'
import { compileTree, realPower } from './compile.ts'
import { cancelSharedZeros, findSharedZeros, type SharedZero } from './jets/shared-zeros.ts'
import { mathNumber } from './library.ts'
import { calleeOf } from './tree-checks.ts'

/**
 * Derivatives of any order, exact to rounding, by computing with truncated power series. A formula that is
 * differentiated as text grows with every order; its series does not.
 */

/** The Taylor coefficients f⁽ᵏ⁾(x)/k! at one point, from k = 0 up. NaN where the function or a derivative has no value. */
export type Jet = number[]

/** `tvDerivative(body, n, at)` is the n-th derivative of `body`, a formula in `tvU`, where `tvU` is `at`. */
export const DERIVATIVE = { call: 'tvDerivative', variable: 'tvU' }

/**
 * The jets of a tree in one variable, its other names fixed. Throws for a function that has no rule here.
 * A quotient is continued through the zeros that its two sides share: sin(x)/x has its jet at 0.
 */
export function compileJet(
  tree: MathNode,
  variable: string,
  fixed: Record<string, number> = {},
): (x: number, order: number) => Jet {
  const run = fromBothSides(([x], isBeside) => part(x!, isBeside))
  const part = compile(tree, variable, fixed)
  return (x, order) => run([identity(x, order)])
}

/**
 * The jet of a tree in several variables, from a jet for each: [p, d, 0] for each coordinate gives the derivatives at p
 * along d. Throws for a function that has no rule here, and for a definition by cases.
 */
export const compileJetOfSeveral = (node: MathNode, variables: string[]): ((jets: Jet[]) => Jet) =>
  fromBothSides(compileSeveral(node, variables))

function compileSeveral(node: MathNode, variables: string[]): (jets: Jet[], isBeside: boolean) => Jet {
  if (isParenthesisNode(node)) return compileSeveral(node.content, variables)
  const placeOf = (part: MathNode) => (isSymbolNode(part) ? variables.indexOf(part.name) : -1)
  const place = placeOf(node)
  if (place >= 0) return (jets) => jets[place]!
  if (!node.filter((part) => placeOf(part) >= 0).length) {
    const value = compileTree(node, [], {}, { real: true })()
    return (jets) => constant(value, jets[0]!)
  }
  if (isFunctionNode(node) || isOperatorNode(node)) {
    const typed = isFunctionNode(node) ? calleeOf(node) : node.fn
    const name = functionAliases.get(typed) ?? typed
    const [a, b, third] = node.args.map((part) => compileSeveral(part, variables))
    const [unary, binary] = [ruleFor(name), ruleForTwo(name)]
    if (a && !b && unary) return (jets, isBeside) => whereDefined(unary(a(jets, isBeside), isBeside))
    if (a && b && !third && binary)
      return (jets, isBeside) => whereDefined(binary(a(jets, isBeside), b(jets, isBeside), isBeside))
  }
  throw new Error('No se puede derivar esta expresión.')
}

/** f⁽ⁿ⁾ from the coefficients. */
export const derivativeOf = (jet: Jet, n: number) => differentiate(jet, n)[0]!

/**
 * Gives the jet of a part of the formula from that of the variable itself. At a corner, a jump or a root of 0 it has no slope;
 * `isBeside` asks for the series right after that point.
 */
type Part = (x: Jet, isBeside: boolean) => Jet

/**
 * A derivative exists where the series from both sides agree: x·|x| has one at 0, |x| has none. They are powers of the sixth root
 * of the distance, for x·∛x would be none of the distance itself.
 */
function fromBothSides(run: (jets: Jet[], isBeside: boolean) => Jet): (jets: Jet[]) => Jet {
  return (jets) => {
    const jet = run(jets, false)
    if (!Number.isFinite(jet[0]) || jet.every(Number.isFinite)) return jet
    const [after, before] = [1, -1].map((sign) => {
      const roots = run(
        jets.map((u) => inRoots(u, sign)),
        true,
      )
      const end = roots.findIndex((c, k) => k % ROOT && c !== 0)
      return jet.map((_, k) => (end < 0 || ROOT * k < end ? roots[ROOT * k]! * sign ** k : Number.NaN))
    }) as [Jet, Jet]
    const isShared = (k: number) => [after[k]!, k ? after[k]! : jet[0]!].every((c) => isSame(c, before[k]!))
    const apart = jet.findIndex((_, k) => !isShared(k))
    return jet.map((c, k) => (k === 0 ? c : apart < 0 || k < apart ? after[k]! + 0 : Number.NaN))
  }
}

const ROOT = 6
const isSame = (a: number, b: number) => Math.abs(a - b) <= NOISE * Math.abs(a)

/** u(x ± s⁶) for s > 0, with terms to spare for the zeros that a quotient or a root takes. */
function inRoots(u: Jet, sign: number): Jet {
  const jet: Jet = new Array(ROOT * (u.length + 6)).fill(0)
  for (const [k, c] of u.entries()) jet[ROOT * k] = c * sign ** k
  return jet
}

function compile(node: MathNode, variable: string, fixed: Record<string, number>): Part {
  if (isParenthesisNode(node)) return compile(node.content, variable, fixed)
  if (isSymbolNode(node) && node.name === variable) return (x) => x
  const isOwn = (part: MathNode) => isSymbolNode(part) && [variable, DERIVATIVE.call].includes(part.name)
  if (!node.filter(isOwn).length) {
    const value = compileTree(node, [], fixed, { real: true })()
    return (x) => constant(value, x)
  }
  if (isConditionalNode(node)) {
    const [yes, no] = [node.trueExpr, node.falseExpr].map((part) => compile(part, variable, fixed))
    const [one, zero] = [1, 0].map((value) => new mathNumber.ConstantNode(value))
    const holds = compileTree(new mathNumber.ConditionalNode(node.condition, one!, zero!), [variable], fixed)
    return branches(holds, yes!, no!)
  }
  if (!isFunctionNode(node) && !isOperatorNode(node)) throw new Error('No se puede derivar esta expresión.')
  const typed = isFunctionNode(node) ? calleeOf(node) : node.fn
  const [first, second, third] = node.args
  if (typed === DERIVATIVE.call && third && isConstantNode(second)) {
    const [body, at] = [compileJet(first!, DERIVATIVE.variable, fixed), compile(third, variable, fixed)]
    const n = Number(second.value)
    return (x, isBeside) => {
      const u = at(x, isBeside)
      return compose(differentiate(body(u[0]!, n + u.length - 1), n), u)
    }
  }
  const name = functionAliases.get(typed) ?? typed
  const [a, b] = node.args.map((part) => compile(part, variable, fixed))
  const [unary, binary] = [ruleFor(name), ruleForTwo(name)]
  if (a && !b && unary) return (x, isBeside) => whereDefined(unary(a(x, isBeside), isBeside))
  if (a && b && name === 'divide' && node.args.every((part) => part.filter(isOwn).length))
    return quotient(a, b)
  if (a && b && !third && binary)
    return (x, isBeside) => whereDefined(binary(a(x, isBeside), b(x, isBeside), isBeside))
  throw new Error(`No se puede derivar «${typed}».`)
}

function branches(holds: (x: number) => number, yes: Part, no: Part): Part {
  return (x, isBeside) => {
    const at = x[0]!
    const step = 1e-11 * Math.max(1, Math.abs(at))
    if (isBeside) return (holds(at + step * directionOf(x)) ? yes : no)(x, true)
    const own = (holds(at) ? yes : no)(x, false)
    return [at - step, at + step].every((near) => holds(near) === holds(at)) ? own : withoutSlope(own)
  }
}

function quotient(above: Part, below: Part): Part {
  const sides = [above, below].map((part) => (x: number, order: number) => part(identity(x, order), false))
  let known: SharedZero[] | undefined
  return (x, isBeside) => {
    const at = x[0]!
    const v = below(x, isBeside)
    if (isBeside) return divideBeside(above(x, true), v)
    // A slope or a curvature is only spoilt very near such a zero, and the search is spared.
    if (x.length <= 3 && Math.abs(v[0]!) > 0.01) return whereDefined(divide(above(x, false), v))
    known ??= findSharedZeros(sides[0]!, sides[1]!)
    const zeros =
      v[0] === 0 && !known.some((zero) => zero.at === at)
        ? findSharedZeros(sides[0]!, sides[1]!, [at])
        : known
    if (!zeros.length) return whereDefined(divide(above(x, false), v))
    const [top, bottom] = sides.map((side) => cancelSharedZeros(side, zeros, at, x.length - 1))
    return whereDefined(divide(top!, bottom!))
  }
}

/** A sum this small beside its terms is what rounding left of a zero. */
const NOISE = 1e-14
const unlessNoise = (sum: number, size: number) => (Math.abs(sum) < NOISE * size && size < Infinity ? 0 : sum)

function identity(x: number, order: number): Jet {
  const jet = [x]
  for (let k = 1; k <= order; k++) jet.push(k === 1 ? 1 : 0)
  return jet
}

const constant = (value: number, like: Jet): Jet => whereDefined(like.map((_, k) => (k ? 0 : value)))
const isWhole = (x: number) => Math.abs(x - Math.round(x)) < 1e-9
const isConstant = (u: Jet) => u.every((c, k) => k === 0 || c === 0)
const scale = (u: Jet, by: number) => u.map((c) => c * by)
const shift = (u: Jet, by: number) => u.map((c, k) => (k ? c : c + by))
const add = (u: Jet, v: Jet) => u.map((c, k) => (k ? unlessNoise(c + v[k]!, Math.abs(c)) : c + v[k]!))
const subtract = (u: Jet, v: Jet) => add(u, scale(v, -1))
const square = (u: Jet) => multiply(u, u)
const inverse = (u: Jet) => divide(constant(1, u), u)

/** The value alone, at a corner or a jump. */
const withoutSlope = (u: Jet) => u.map((c, k) => (k ? Number.NaN : c))

/** ln x has no slope at −1, whatever 1/x is there. */
const whereDefined = (u: Jet) => (Number.isFinite(u[0]) ? u : withoutSlope(u))

function multiply(u: Jet, v: Jet): Jet {
  return u.map((_, k) => {
    let sum = 0
    let size = 0
    for (let j = 0; j <= k; j++) {
      const term = u[j]! * v[k - j]!
      sum += term
      size += Math.abs(term)
    }
    return unlessNoise(sum, size)
  })
}

function divide(u: Jet, v: Jet): Jet {
  const w: Jet = []
  for (let k = 0; k < u.length; k++) {
    let rest = u[k]!
    for (let j = 0; j < k; j++) rest -= w[j]! * v[k - j]!
    w.push(rest / v[0]!)
  }
  return w
}

/** The k-th coefficient of g(u), from the earlier ones of g′(u). */
function chain(u: Jet, slope: Jet, k: number, degree = k): number {
  let sum = 0
  let size = 0
  for (let j = 1; j <= k && j <= degree; j++) {
    const term = j * u[j]! * slope[k - j]!
    sum += term
    size += Math.abs(term)
  }
  return unlessNoise(sum, size) / k
}

/** Most arguments are linear, and their zeros need not be multiplied. */
const degreeOf = (u: Jet) =>
  Math.max(
    1,
    u.findLastIndex((c) => c !== 0),
  )

/** Both sides without the zeros of the lower one. What the series then lack at their end is unknown. */
function divideBeside(u: Jet, v: Jet): Jet {
  const zeros = v.findIndex((c) => c !== 0)
  if (zeros < 0 || u.slice(0, zeros).some((c) => c !== 0)) return u.map(() => Number.NaN)
  const quotient = divide(u.slice(zeros), v.slice(zeros))
  return u.map((_, k) => quotient[k] ?? Number.NaN)
}

/** g(u), from its value and the series of g′(u). */
const primitive = (value: number, u: Jet, slope: Jet) => u.map((_, k) => (k ? chain(u, slope, k) : value))

function differentiate(u: Jet, n: number): Jet {
  let w = u
  for (let round = 0; round < n; round++) w = w.slice(1).map((c, k) => c * (k + 1))
  return w
}

/** g(u), from the series of g at the value of u. */
function compose(g: Jet, u: Jet): Jet {
  const step = shift(u, -u[0]!)
  return g.reduceRight((sum, c) => shift(multiply(sum, step), c), constant(0, u))
}

function exp(u: Jet): Jet {
  const w = [Math.exp(u[0]!)]
  const degree = degreeOf(u)
  for (let k = 1; k < u.length; k++) w.push(chain(u, w, k, degree))
  return w
}

const log = (u: Jet) => primitive(Math.log(u[0]!), u, inverse(u))

/** Sine and cosine (`sign` −1), or their hyperbolic twins (+1): each is the other's slope. */
function waves(u: Jet, sign: 1 | -1): [Jet, Jet] {
  const x = u[0]!
  const level = (value: number) => (Math.abs(value) <= 2.3e-16 * Math.abs(x) ? 0 : value)
  const s = [sign < 0 ? level(Math.sin(x)) : Math.sinh(x)]
  const c = [sign < 0 ? level(Math.cos(x)) : Math.cosh(x)]
  const degree = degreeOf(u)
  for (let k = 1; k < u.length; k++) {
    s.push(chain(u, c, k, degree))
    c.push(sign * chain(u, s, k, degree))
  }
  return [s, c]
}

function power(u: Jet, p: number, isBeside = false): Jet {
  const x = u[0]!
  if (Number.isInteger(p) && p >= 0 && p <= 1024) {
    if (p === 0) return constant(1, u)
    const half = square(power(u, p >> 1))
    return p % 2 ? multiply(half, u) : half
  }
  if (x === 0) {
    // s¹²(1 + …) to the power 1/3 is s⁴(1 + …).
    const zeros = isBeside && p > 0 ? u.findIndex((c) => c !== 0) : -1
    const first = p * (zeros < 0 ? (isBeside ? u.length : 1) : zeros)
    if (zeros < 0 || !isWhole(first)) return u.map((_, k) => (k < first ? 0 : Number.NaN))
    const rest = power(u.slice(zeros), p)
    return u.map((_, k) => (k < Math.round(first) ? 0 : (rest[k - Math.round(first)] ?? Number.NaN)))
  }
  const w = [x > 0 ? x ** p : realPower(p)(x)]
  for (let k = 1; k < u.length; k++) {
    let sum = 0
    for (let j = 1; j <= k; j++) sum += (p * j - (k - j)) * u[j]! * w[k - j]!
    w.push(sum / (k * x))
  }
  return w
}

/** 1 where the series rises right after its point, −1 where it falls, 0 where it stays. */
const directionOf = (u: Jet) => Math.sign(u.find((c, k) => k && c !== 0) ?? 0)

const stairs =
  (round: (x: number) => number, isJump: (x: number) => boolean) => (u: Jet, isBeside: boolean) => {
    const at = u[0]!
    if (isBeside) return constant(round(isJump(at) ? at + directionOf(u) / 4 : at), u)
    const level = constant(round(at), u)
    return isJump(at) && !isConstant(u) ? withoutSlope(level) : level
  }

function abs(u: Jet, isBeside: boolean): Jet {
  const sign = Math.sign(u[0]! || (isBeside ? directionOf(u) : 0))
  return sign || isConstant(u) ? scale(u, sign || 1) : withoutSlope(u)
}

/** Those that are made of their own slope, and those with corners or steps. All others follow from the slopes in the table. */
const UNARY: Record<string, (u: Jet, isBeside: boolean) => Jet> = {
  unaryMinus: (u) => scale(u, -1),
  unaryPlus: (u) => u,
  exp,
  log,
  ln: log,
  sqrt: (u, isBeside) => power(u, 1 / 2, isBeside),
  cbrt: (u, isBeside) => power(u, 1 / 3, isBeside),
  sin: (u) => waves(u, -1)[0],
  cos: (u) => waves(u, -1)[1],
  sinh: (u) => waves(u, 1)[0],
  cosh: (u) => waves(u, 1)[1],
  abs,
  floor: stairs(Math.floor, Number.isInteger),
  ceil: stairs(Math.ceil, Number.isInteger),
  fix: stairs(Math.trunc, (x) => x !== 0 && Number.isInteger(x)),
  round: stairs(Math.round, (x) => Number.isInteger(x + 0.5)),
  sign: stairs(Math.sign, (x) => x === 0),
}

const slopes = eachFunction('slope')

/** From the slope that the table of functions gives. */
function ruleFor(name: string): (typeof UNARY)[string] | undefined {
  const slope = slopes.get(name)
  if (!slope || UNARY[name]) return UNARY[name]
  const value = compileTree(mathNumber.parse(`${name}(u)`), ['u'], {}, { real: true })
  const slopeOf = compile(mathNumber.parse(slope), 'u', {})
  UNARY[name] = (u) => primitive(value(u[0]!), u, slopeOf(u, false))
  return UNARY[name]
}

const BINARY: Record<string, (u: Jet, v: Jet, isBeside: boolean) => Jet> = {
  add,
  subtract,
  multiply,
  divide,
  pow: (u, v, isBeside) => (isConstant(v) ? power(u, v[0]!, isBeside) : exp(multiply(v, log(u)))),
}

const formulas = eachFunction('formula')

/** From what the table of functions says that it is. */
function ruleForTwo(name: string): (typeof BINARY)[string] | undefined {
  const formula = formulas.get(name)
  if (!formula || BINARY[name]) return BINARY[name]
  const run = compileSeveral(mathNumber.parse(formula), ['u', 'v'])
  BINARY[name] = (u, v, isBeside) => run([u, v], isBeside)
  return BINARY[name]
}
