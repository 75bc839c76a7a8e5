import { ComplexNumber, complex, I } from '../../engines/complex/number.ts'
import type { AngleUnit } from '../../engines/engine.ts'
import { inverseTrigFunctionNames, withGreekSigns } from '../../engines/tree/names.ts'
import { cleanSum, complexFunctionTable, complexGamma } from './functions.ts'
import { type ComplexExprNode, freeVariables, parseComplexExpr } from './parser.ts'

/** The values of variables. */
export type ComplexEnvironment = ReadonlyMap<string, ComplexNumber>

type Evaluate = (env: ComplexEnvironment) => ComplexNumber

/** The value of a typed expression. Whatever keeps it from having one throws an `Error` that tells the user why. */
export function evalComplexExpr(
  text: string,
  env: ComplexEnvironment = new Map(),
  { angle }: { angle?: AngleUnit } = {},
): ComplexNumber {
  return compileComplexTree(parseComplexExpr(text, { vars: env.keys() }), { angle })(env)
}

/** A typed function of one complex variable, to be evaluated at every point of a plane. */
export function compileZFunction(
  text: string,
  {
    variable = 'z',
    angle,
    env = new Map(),
  }: { variable?: string; angle?: AngleUnit; env?: ComplexEnvironment } = {},
): (z: ComplexNumber) => ComplexNumber {
  const names = [variable, ...env.keys()]
  // f(z) = z², w = z²
  const formula = text.replace(new RegExp(`^\\s*(?:[A-Za-z] *\\( *${variable} *\\)|w) *=`), '')
  const tree = parseComplexExpr(formula, { vars: names })
  for (const name of freeVariables(tree))
    if (!names.includes(name)) undefinedVariable(name, ` Usa ${variable}.`)
  const evaluate = compileComplexTree(tree, { angle })
  const values = new Map(env)
  return (z) => evaluate(values.set(variable, z))
}

/** Turns a tree into a function of its variables' values. */
export function compileComplexTree(
  tree: ComplexExprNode,
  { angle = 'rad' }: { angle?: AngleUnit } = {},
): Evaluate {
  const unit = unitOf(angle)

  function compile(node: ComplexExprNode): Evaluate {
    switch (node.t) {
      case 'num':
        return always(complex(node.v))
      case 'const':
        return always(complex(node.name === 'e' ? Math.E : Math.PI))
      case 'imag':
        return always(I)
      case 'var': {
        const { name } = node
        return (env) => env.get(name) ?? undefinedVariable(name)
      }
      case 'neg': {
        const a = compile(node.a)
        return (env) => a(env).neg()
      }
      case 'abs': {
        const a = compile(node.a)
        return (env) => complex(a(env).abs())
      }
      case 'fact': {
        const a = compile(node.a)
        return (env) => complexGamma(a(env).add(complex(1)))
      }
      case 'deg': {
        const a = compile(node.a)
        const degree = Math.PI / 180 / unit.radians
        return (env) => a(env).scale(degree)
      }
      case 'angle': {
        const [r, th] = [compile(node.r), compile(node.th)]
        return (env) => phasor(unit, r(env), th(env))
      }
      case 'bin':
        return compileOperation(node.op, node.a, compile(node.a), compile(node.b))
      case 'call':
        return compileCall(node.name, node.args.map(compile), unit)
      default:
        throw new Error('Expresión no válida.')
    }
  }
  return compile(tree)
}

interface Unit {
  /** In one unit. */
  radians: number
  /** The point of the unit circle at an angle. It is exact at multiples of 30° and 45°: sin 180° is 0, tan 90° a pole. */
  direction(angle: number): ComplexNumber
}

function unitOf(angle: AngleUnit): Unit {
  const radians = { rad: 1, deg: Math.PI / 180, grad: Math.PI / 200 }[angle]
  const step = Math.PI / 12 / radians
  return {
    radians,
    direction(angle) {
      const steps = angle / step
      const whole = Math.round(steps)
      // A dozen roundings of a typed angle; near 0 the sine is as small as the angle and must not become 0.
      const isWhole =
        whole !== 0 && Math.abs(whole) < 1e7 && Math.abs(steps - whole) <= 3e-15 * Math.abs(whole)
      const exact = isWhole && EXACT_DIRECTIONS[((whole % 24) + 24) % 24]
      return exact || ComplexNumber.polar(1, angle * radians)
    },
  }
}

/** Every 15°, where four times the squares of sine and cosine are whole numbers. */
const EXACT_DIRECTIONS = Array.from({ length: 24 }, (_, k) => {
  const exact = (x: number) => (Math.sign(x) * Math.sqrt(Math.round(4 * x * x))) / 2 + 0
  const { re, im } = ComplexNumber.polar(1, (k * Math.PI) / 12)
  return k % 2 && k % 3 ? null : complex(exact(re), exact(im))
})

const always =
  (value: ComplexNumber): Evaluate =>
  () =>
    value

function undefinedVariable(name: string, advice = ''): never {
  throw new Error(`Variable no definida: «${withGreekSigns(name)}».${advice}`)
}

function compileOperation(op: string, base: ComplexExprNode, a: Evaluate, b: Evaluate): Evaluate {
  if (op === '+') return (env) => cleanSum(a(env), b(env))
  if (op === '-') return (env) => cleanSum(a(env), b(env).neg())
  if (op === '*') return (env) => ontoAxis(a(env).mul(b(env)))
  if (op === '/') return (env) => ontoAxis(a(env).div(b(env)))
  const isExponential = base.t === 'const' && base.name === 'e'
  return isExponential ? (env) => ontoAxis(b(env).exp()) : (env) => ontoAxis(a(env).pow(b(env)))
}

/** A result within a few roundings of an axis lies on it; otherwise chance would choose its side of a branch cut. */
function ontoAxis(z: ComplexNumber): ComplexNumber {
  const re = Math.abs(z.re)
  const im = Math.abs(z.im)
  if (re + im === Number.POSITIVE_INFINITY) return z
  return im < 2e-15 * re ? complex(z.re) : re < 2e-15 * im ? complex(0, z.im) : z
}

/** What follows ∠ belongs to the angle, so 10∠30/(2+i) has a complex one: its real part alone would be a wrong answer. */
function phasor(unit: Unit, r: ComplexNumber, theta: ComplexNumber): ComplexNumber {
  if ([r, theta].some(({ re, im }) => Math.abs(im) > 1e-13 * Math.abs(re))) {
    throw new Error('En r∠θ, r y θ deben ser reales: escribe cada fasor entre paréntesis.')
  }
  return unit.direction(theta.re).scale(r.re)
}

function compileCall(name: string, args: Evaluate[], unit: Unit): Evaluate {
  const [first] = args as [Evaluate]
  const { radians } = unit
  if (name === 'arg') {
    return (env) => {
      const z = first(env)
      return complex(z.abs() ? z.arg() / radians : Number.NaN)
    }
  }
  if (name === 'cis') {
    return (env) => {
      const z = first(env)
      return z.im === 0 ? unit.direction(z.re) : I.mul(z).scale(radians).exp()
    }
  }
  const apply = complexFunctionTable.get(name)
  if (!apply) throw new Error(`Función desconocida: ${name}`)
  const onCircle = ON_CIRCLE.get(name)
  if (onCircle) {
    return (env) => {
      const z = first(env)
      return z.im === 0 ? onCircle(unit.direction(z.re)) : apply(z.scale(radians))
    }
  }
  const run: Evaluate =
    args.length === 1 ? (env) => apply(first(env)) : (env) => apply(...args.map((argument) => argument(env)))
  if (radians !== 1 && inverseTrigFunctionNames.has(name)) {
    return (env) => {
      const { re, im } = run(env)
      return complex(re / radians, im / radians)
    }
  }
  return (env) => ontoAxis(run(env))
}

/** The trigonometric functions of a real angle, from its point of the unit circle. */
const ON_CIRCLE: ReadonlyMap<string, (point: ComplexNumber) => ComplexNumber> = new Map([
  ['sin', ({ im }) => complex(im)],
  ['cos', ({ re }) => complex(re)],
  ['tan', ({ re, im }) => complex(im).div(complex(re))],
  ['sec', ({ re }) => complex(re).inv()],
  ['csc', ({ im }) => complex(im).inv()],
  ['cot', ({ re, im }) => complex(re).div(complex(im))],
] satisfies [string, (point: ComplexNumber) => ComplexNumber][])
