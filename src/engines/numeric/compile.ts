import {
  type ConstantNode,
  isComplex,
  isConditionalNode,
  isConstantNode,
  isFunctionNode,
  isOperatorNode,
  isParenthesisNode,
  isRelationalNode,
  isSymbolNode,
  type MathNode,
} from 'mathjs'
import { eachFunction, NUMBER_FUNCTIONS } from '../functions.ts'
import { functionAliases } from '../tree/names.ts'
import { expressionSurface as functions } from './library.ts'
import { calleeOf } from './tree-checks.ts'

/**
 * A function of the variables from a syntax tree, the other names fixed. It computes on plain doubles, and asks the
 * library only where complex numbers or matrices may lead back to a real value. With `real` no step may leave the real
 * numbers: (√x)² and ln x − ln(x − 1) have no value at −1. Odd roots of negative numbers are real either way.
 */
export function compileTree(
  tree: MathNode,
  variables: string[],
  fixed: Record<string, number> = {},
  { real: staysReal = false } = {},
): (...values: number[]) => number {
  const places = new Map(variables.map((name, k) => [name, k]))
  const constants = new Map(Object.entries({ tvDeg: Math.PI / 180, ...fixed }))
  const values: number[] = variables.map(() => Number.NaN)
  const watch = staysReal ? { metZero: false } : undefined
  const real = compileReal(tree, { values, places, constants, watch })
  if (real?.isLogical) return () => Number.NaN

  let slow: ((values: number[]) => number) | undefined
  const throughLibrary = () => {
    slow ??= compileWithLibrary(tree, variables, constants)
    return slow(values)
  }
  const run = real ? (watch ? watched(real.run, watch) : real.run) : throughLibrary
  const evaluate =
    real?.complex === 2 && !staysReal
      ? () => {
          const result = run()
          return Number.isNaN(result) ? throughLibrary() : result
        }
      : run
  if (variables.length === 1) {
    return (x) => {
      values[0] = x as number
      return evaluate()
    }
  }
  return (...given) => {
    for (let k = 0; k < variables.length; k++) values[k] = given[k] as number
    return evaluate()
  }
}

/**
 * A piece of a formula on doubles. `complex` tells what a NaN may hide: 0 nothing, 1 a value that is not real,
 * 2 complex steps that may end in a real value.
 */
interface Real {
  run: () => number
  complex: 0 | 1 | 2
  isLogical?: boolean
  /** Its value when that never changes. */
  fixed?: number
}

interface Names {
  values: number[]
  places: Map<string, number>
  constants: Map<string, number>
  /** Told when a divisor or the argument of a logarithm is 0. */
  watch?: { metZero: boolean }
}

/** Doubles pass through infinity and come back: x/ln x would be 0 at 0, where it has no value. */
function watched(run: () => number, watch: { metZero: boolean }): () => number {
  return () => {
    watch.metZero = false
    const value = run()
    return watch.metZero && Number.isFinite(value) ? Number.NaN : value
  }
}

const realConstants: Record<string, number> = {
  pi: Math.PI,
  e: Math.E,
  phi: (1 + Math.sqrt(5)) / 2,
  tau: 2 * Math.PI,
  Infinity: Number.POSITIVE_INFINITY,
}

const constant = (value: number): Real => ({ run: () => value, complex: 0, fixed: value })

/** Null for what has no place among real numbers: the imaginary unit, lists, texts. */
function compileReal(node: MathNode, names: Names): Real | null {
  if (isConstantNode(node)) return typeof node.value === 'number' ? constant(node.value) : null
  if (isParenthesisNode(node)) return compileReal(node.content, names)
  if (isSymbolNode(node)) {
    const place = names.places.get(node.name)
    const { values } = names
    if (place !== undefined) return { run: () => values[place]!, complex: 0 }
    const value = names.constants.get(node.name) ?? realConstants[node.name]
    return value === undefined ? null : constant(value)
  }
  if (isConditionalNode(node)) {
    const [test, yes, no] = [node.condition, node.trueExpr, node.falseExpr].map((part) =>
      compileReal(part, names),
    )
    if (!test || !yes || !no) return null
    const complex = test.complex ? 2 : (Math.max(yes.complex, no.complex) as Real['complex'])
    return { run: () => (test.run() ? yes.run() : no.run()), complex }
  }
  if (isRelationalNode(node)) {
    const { conditionals, params } = node as unknown as { conditionals: string[]; params: MathNode[] }
    const parts = params.map((part) => compileReal(part, names))
    if (!parts.every((part) => part !== null)) return null
    const tests = conditionals.map((name) => operators[name]!)
    const run = () => Number(tests.every((test, k) => test(parts[k]!.run(), parts[k + 1]!.run())))
    return { run, complex: 0, isLogical: true }
  }
  if (!isOperatorNode(node) && !isFunctionNode(node)) return null
  const args = node.args.map((part) => compileReal(part, names))
  const delicate = isFunctionNode(node)
    ? /^l(n|og\d*)$/.test(calleeOf(node))
      ? 0
      : -1
    : node.fn === 'divide'
      ? 1
      : -1
  const [part, { watch }] = [args[delicate], names]
  if (watch && part && !part.fixed) {
    const run = () => {
      const value = part.run()
      if (value === 0) watch.metZero = true
      return value
    }
    args[delicate] = { run, complex: part.complex }
  }
  if (isFunctionNode(node)) return compileCall(calleeOf(node), node.args, args)
  return args.every((part) => part !== null) ? compileOperator(node.fn, args) : null
}

const isNear = (a: number, b: number) =>
  a === b || Math.abs(a - b) <= 1e-12 * Math.max(Math.abs(a), Math.abs(b))

const operators: Record<string, (a: number, b: number) => number> = {
  add: (a, b) => a + b,
  subtract: (a, b) => a - b,
  multiply: (a, b) => a * b,
  divide: (a, b) => a / b,
  dotMultiply: (a, b) => a * b,
  dotDivide: (a, b) => a / b,
  pow: (a, b) => a ** b,
  dotPow: (a, b) => a ** b,
  mod: NUMBER_FUNCTIONS.mod.real,
  equal: (a, b) => Number(isNear(a, b)),
  unequal: (a, b) => Number(!isNear(a, b)),
  smaller: (a, b) => Number(a < b && !isNear(a, b)),
  larger: (a, b) => Number(a > b && !isNear(a, b)),
  smallerEq: (a, b) => Number(a <= b || isNear(a, b)),
  largerEq: (a, b) => Number(a >= b || isNear(a, b)),
  and: (a, b) => Number(Boolean(a) && Boolean(b)),
  or: (a, b) => Number(Boolean(a) || Boolean(b)),
  xor: (a, b) => Number(Boolean(a) !== Boolean(b)),
}
const logical = new Set('equal unequal smaller larger smallerEq largerEq and or xor not'.split(' '))

function compileOperator(name: string, [a, b]: Real[]): Real | null {
  if (!a) return null
  const f = a.run
  if (name === 'unaryMinus') {
    return a.fixed === undefined ? { run: () => -f(), complex: a.complex } : constant(-a.fixed)
  }
  if (name === 'unaryPlus') return a
  if (name === 'not') return { run: () => Number(!f()), complex: a.complex, isLogical: true }
  if (name === 'factorial') return compileCall(name, [], [a])
  const operator = operators[name]
  if (!b || !operator) return null
  if (a.fixed !== undefined && b.fixed !== undefined && !logical.has(name)) {
    const value = name === 'pow' ? realPower(b.fixed)(a.fixed) : operator(a.fixed, b.fixed)
    if (!Number.isNaN(value)) return constant(value)
  }
  const g = b.run
  const complex = (a.complex && b.complex ? 2 : Math.max(a.complex, b.complex)) as Real['complex']
  if (logical.has(name)) return { run: () => operator(f(), g()), complex: complex ? 2 : 0, isLogical: true }
  switch (name) {
    // Written out: the engine inlines them, and plots sample them a million times a second.
    case 'add':
      return { run: () => f() + g(), complex }
    case 'subtract':
      return { run: () => f() - g(), complex }
    case 'multiply':
      return { run: () => f() * g(), complex }
    case 'divide':
      return { run: () => f() / g(), complex }
    case 'pow': {
      const power = b.fixed
      if (power === 2) return { run: () => f() ** 2, complex: a.complex && 2 }
      if (a.fixed === Math.E) return { run: () => Math.exp(g()), complex: b.complex && 2 }
      const isReal =
        (power !== undefined && Number.isInteger(power)) || (a.fixed !== undefined && a.fixed >= 0)
      if (power !== undefined && !isReal) {
        const raise = realPower(power)
        return { run: () => raise(f()), complex: complex ? 2 : 1 }
      }
      return { run: () => f() ** g(), complex: complex ? 2 : isReal ? 0 : 1 }
    }
  }
  return { run: () => operator(f(), g()), complex: complex && 2 }
}

/** Raises to a fixed power. A fraction with an odd denominator takes the real root: (−8)^(2/3) is 4. */
export function realPower(power: number): (base: number) => number {
  for (let q = 3; q < 1000 && !Number.isInteger(power); q += 2) {
    const p = Math.round(power * q)
    if (Math.abs(power * q - p) > 4 * Number.EPSILON * Math.abs(p)) continue
    if (q === 3) return (base) => Math.cbrt(base) ** p
    return (base) => (base < 0 && p % 2 ? -1 : 1) * Math.abs(base) ** power
  }
  return (base) => base ** power
}

const realFunctions = new Map<string, (...numbers: number[]) => number>([
  ...eachFunction('real'),
  [
    'factorial',
    (x) => (Number.isNaN(x) || (x < 0 && x % 1 === 0) ? Number.NaN : orNaN(() => functions.gamma!(x + 1))),
  ],
])
/** Functions that leave the real numbers outside their domain. */
const partialFunctions = new Set(eachFunction('isPartial').keys())

function compileCall(typed: string, nodes: MathNode[], args: (Real | null)[]): Real | null {
  const name = functionAliases.get(typed) ?? typed
  if (name === 'tvTrig' || name === 'tvAtrig') {
    const [which, unit] = [nodes[0], nodes[2]].map((node) => String((node as ConstantNode).value))
    return args[1] ? compileAngleFunction(name, which!, args[1], unit!) : null
  }
  if (!args.every((part) => part !== null)) return null
  const [f, g, ...others] = args.map(({ run }) => run)
  const known = realFunctions.get(name)
  if (!known || !f) return throughFunction(name, args)
  const complex = args.some((part) => part.complex) ? 2 : partialFunctions.has(name) ? 1 : 0
  if (!g) return { run: () => known(f()), complex }
  if (!others.length) return { run: () => known(f(), g()), complex }
  return { run: () => known(...args.map(({ run }) => run())), complex }
}

function compileAngleFunction(
  name: string,
  which: string,
  { run, complex }: Real,
  unit: string,
): Real | null {
  const direct = realFunctions.get(which)
  const halfTurn = unit === 'deg' ? 180 : unit === 'grad' ? 200 : Math.PI
  if (!direct) return { run: () => orNaN(() => functions[name]!(which, run(), unit)), complex: 2 }
  if (name === 'tvAtrig') {
    return {
      run: () => (direct(run()) * halfTurn) / Math.PI,
      complex: complex ? 2 : partialFunctions.has(which) ? 1 : 0,
    }
  }
  if (unit === 'rad') return { run: () => direct(run()), complex: complex && 2 }
  return {
    run() {
      const x = run()
      // The multiples of 15° hold every angle with a simple exact value, and every pole.
      return (x * 12) % halfTurn === 0
        ? orNaN(() => functions.tvTrig!(which, x, unit))
        : direct((x * Math.PI) / halfTurn)
    },
    complex: complex && 2,
  }
}

/** Any other function of the library, on plain numbers. */
function throughFunction(name: string, args: Real[]): Real | null {
  const known = functions[name]
  if (typeof known !== 'function') return null
  const run = () => {
    const values = args.map((part) => part.run())
    return values.some(Number.isNaN) ? Number.NaN : orNaN(() => known(...values))
  }
  return { run, complex: 2 }
}

function compileWithLibrary(tree: MathNode, variables: string[], constants: Map<string, number>) {
  const code = tree.compile()
  const scope = new Map<string, unknown>(constants)
  return (values: number[]) => {
    variables.forEach((name, k) => {
      scope.set(name, values[k])
    })
    return orNaN(() => code.evaluate(scope))
  }
}

/** A real value as a double; NaN for an error and for every other kind of value. */
function orNaN(run: () => unknown): number {
  try {
    const value = run()
    if (typeof value === 'number') return value
    if (!isComplex(value)) return Number.NaN
    return Math.abs(value.im) < 1e-10 * Math.max(1, Math.abs(value.re)) ? value.re : Number.NaN
  } catch {
    return Number.NaN
  }
}
