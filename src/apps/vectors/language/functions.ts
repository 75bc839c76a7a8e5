import type { AngleUnit } from '../../../engines/engine.ts'
import { factorial } from '../../../engines/exact/counts.ts'
import { functionNamed, numbersTakenBy } from '../../../engines/functions.ts'
import { functionLatex } from '../../../engines/text/write-latex.ts'
import { fromRadians, sineAndCosine } from '../algebra/angles.ts'
import { scalar, type VectorValue, vector, vectorValueText } from '../algebra/components.ts'
import { VectorError } from '../algebra/error.ts'
import { bars, equalTo, wrap } from '../algebra/latex.ts'
import { SurdNumber, surdPower } from '../algebra/surd.ts'
import {
  distanceBetween,
  unitVector,
  vectorAngle,
  vectorBetween,
  vectorNorm,
} from '../operations/measures.ts'
import {
  crossProduct,
  dotProduct,
  planeCrossProduct,
  projection,
  tripleProduct,
} from '../operations/products.ts'
import { type NamedVector, type OperationResult, requireSameDimension } from '../operations/result.ts'
import type { FunctionName } from './names.ts'
import {
  atom,
  BLOCK,
  type EvaluatedTerm,
  namedOperand,
  type Operand,
  operationTerm,
  PRODUCT,
  refusePlaneCross,
  type Written,
} from './term.ts'

export function evaluateVectorCall(name: FunctionName, args: Operand[], unit: AngleUnit): EvaluatedTerm {
  const first = args[0]?.val
  const rule = FUNCTIONS[name === 'det' && args.length > 2 ? 'triple' : name] ?? ofTable(name, args.length)
  const isOfNumbers = 'of' in rule
  const { needs = '1 número' } = rule
  const count = Number.parseInt(needs, 10)
  if (args.length !== count) {
    const example = isOfNumbers ? ['x', 'n'] : ['u', 'v', 'w']
    throw new VectorError(`${name} necesita ${needs}: ${name}(${example.slice(0, count).join(', ')}).`)
  }
  if (isOfNumbers) {
    const [x, ...others] = args.map(({ val }) => {
      if (val.t === 's') return val.v
      throw new VectorError(`${name}(…) necesita ${count > 1 ? 'números' : 'un número'}, no un vector.`)
    })
    const write = (kind: 'tex' | 'sub') => rule.write(...args.map((arg) => arg[kind].tex))
    return { val: scalar(rule.of(x!, unit, ...others)), tex: write('tex'), sub: write('sub') }
  }
  if (rule === NORM && first?.t === 's') {
    if (name !== 'abs') throw new VectorError(`${name}(…) es para vectores; para un número usa |x| o abs(x).`)
    const { tex, sub } = args[0]!
    return { val: scalar(first.v.abs()), tex: atom(bars(tex.tex)), sub: atom(bars(sub.tex)) }
  }
  const operands = args.map(namedOperand) as Three
  const written = args.map(({ tex }) => tex.tex).join(', ')
  const tex = rule === NORM ? bars(written) : `\\operatorname{${name}}${wrap(written)}`
  const result = rule.run(operands, unit)
  if (!rule.part) return operationTerm(result, atom(tex))
  const value = rule.part(result.extra!)
  const answer = `${tex} ${equalTo(value)}`
  const text = `${name}(${operands.map((operand) => operand.name).join(', ')}) = ${vectorValueText(value)}`
  return operationTerm(
    { ...result, value, steps: [...result.steps, { tex: answer }], tex: answer, text },
    atom(tex),
  )
}

type Three = [NamedVector, NamedVector, NamedVector]

interface OfVectors {
  needs: `${1 | 2 | 3} ${string}`
  run(operands: Three, unit: AngleUnit): OperationResult
  /** Its value, where that is not the operation's own. */
  part?(extra: Extra): VectorValue
}

type Extra = NonNullable<OperationResult['extra']>

interface OfNumber {
  /** Without it, one. */
  needs?: string
  of(x: SurdNumber, unit: AngleUnit, ...others: SurdNumber[]): SurdNumber
  write(...numbers: string[]): Written
}

const ofTwo = (run: (u: NamedVector, v: NamedVector, unit: AngleUnit) => OperationResult): OfVectors => ({
  needs: '2 vectores',
  run: ([u, v], unit) => run(u, v, unit),
})

const ofNumber = (operator: string, of: OfNumber['of']): OfNumber => ({
  of,
  write: (x) => ({ tex: `\\${operator}${wrap(x)}`, binding: BLOCK }),
})

const inverse = (name: 'asin' | 'acos') =>
  ofNumber(name.replace('a', 'arc'), (x, unit) => {
    if (x.abs().sub(1).sign() > 0) {
      throw new VectorError(`${name}(${x.toText()}) no existe: el argumento debe estar entre −1 y 1.`)
    }
    return fromRadians(Math[name](x.abs().eq(1) ? x.sign() : x.toNumber()), unit)
  })

/** In brackets, unless it is digits alone. */
const compact = (tex: string) => (/^[\d.]+$/.test(tex) ? tex : wrap(tex))

/** A whole value stays exact. */
const real = (f: (x: number) => number) => (x: SurdNumber) => SurdNumber.from(f(x.toNumber()))

const logarithm = (operator: string, f: (x: number) => number) =>
  ofNumber(operator, (x) => {
    if (x.sign() <= 0) throw new VectorError('El logaritmo solo admite números positivos.')
    return real(f)(x)
  })

const NORM: OfVectors = { needs: '1 vector', run: ([u]) => vectorNorm(u) }
const UNIT: OfVectors = { needs: '1 vector', run: ([u]) => unitVector(u) }
const TRIPLE: OfVectors = { needs: '3 vectores', run: (operands) => tripleProduct(...operands) }

/** One that gives no exact numbers, for a call with so many. */
function ofTable(name: string, count: number): OfNumber {
  const [fewest, most] = numbersTakenBy(name)!
  const needed = Math.max(fewest, Math.min(count, most))
  return {
    needs: `${needed} número${needed > 1 ? 's' : ''}`,
    of(x, unit, ...others) {
      const { real, angle } = functionNamed(name)!
      const numbers = [x, ...others]
      const scale = angle === 'taken' ? Math.PI / { deg: 180, grad: 200, rad: Math.PI }[unit] : 1
      const value = real!(...numbers.map((number) => number.toNumber() * scale))
      if (!Number.isFinite(value)) {
        const written = numbers.map((number) => number.toText()).join('; ')
        throw new VectorError(`${name}(${written}) no es un número real.`)
      }
      return angle === 'given' ? fromRadians(value, unit) : SurdNumber.from(value)
    },
    write: (...numbers) => ({
      tex: `${functionLatex(name)}${wrap(numbers.join(';'))}`,
      binding: BLOCK,
    }),
  }
}

const FUNCTIONS: Partial<Record<FunctionName, OfVectors | OfNumber>> = {
  dot: ofTwo(dotProduct),
  cross: ofTwo((u, v) => {
    requireSameDimension(u, v)
    refusePlaneCross(u)
    return crossProduct(u, v)
  }),
  cross2: ofTwo(planeCrossProduct),
  det: ofTwo(planeCrossProduct),
  norm: NORM,
  mag: NORM,
  abs: NORM,
  unit: UNIT,
  versor: UNIT,
  angle: ofTwo(vectorAngle),
  proj: ofTwo(projection),
  comp: { ...ofTwo(projection), part: ({ comp }: Extra) => scalar(comp!) },
  perp: { ...ofTwo(projection), part: ({ perp }: Extra) => vector(perp!) },
  area: { ...ofTwo(crossProduct), part: ({ area }: Extra) => scalar(area!) },
  triple: TRIPLE,
  mixto: TRIPLE,
  dist: { ...ofTwo(distanceBetween), needs: '2 puntos' },
  vec: { ...ofTwo(vectorBetween), needs: '2 puntos' },
  sqrt: { of: (x) => x.sqrt(), write: (x) => ({ tex: `\\sqrt{${x}}`, binding: BLOCK }) },
  sin: ofNumber('sin', (x, unit) => sineAndCosine(x, unit)[0]),
  cos: ofNumber('cos', (x, unit) => sineAndCosine(x, unit)[1]),
  tan: ofNumber('tan', (x, unit) => {
    const [sin, cos] = sineAndCosine(x, unit)
    if (cos.isZero()) throw new VectorError(`tan(${x.toText()}) no existe: el coseno de ese ángulo es 0.`)
    return sin.div(cos)
  }),
  asin: inverse('asin'),
  acos: inverse('acos'),
  atan: ofNumber('arctan', (x, unit) => fromRadians(Math.atan(x.toNumber()), unit)),
  ln: ofNumber('ln', (x) => {
    if (x.sign() <= 0) throw new VectorError('ln solo admite números positivos.')
    const excess = x.sub(1).toNumber()
    return SurdNumber.approx(Math.abs(excess) < 0.5 ? Math.log1p(excess) : Math.log(x.toNumber()))
  }),
  log: {
    needs: '2 números',
    of: (x, _, base) => logarithmOf(x, base!),
    write: (x, base) => ({ tex: `\\log_{${base}}${wrap(x)}`, binding: BLOCK }),
  },
  log10: logarithm('log', Math.log10),
  log2: logarithm('log_2', Math.log2),
  exp: ofNumber('exp', (x) => SurdNumber.nonZero(Math.exp(x.toNumber()))),
  cbrt: { of: real(Math.cbrt), write: (x) => ({ tex: `\\sqrt[3]{${x}}`, binding: BLOCK }) },
  nthRoot: {
    needs: '2 números',
    of: (x, _, n) => nthRoot(x, n!),
    write: (x, n) => ({ tex: `\\sqrt[${n}]{${x}}`, binding: BLOCK }),
  },
  factorial: {
    of(n) {
      if (!n.isInt() || n.sign() < 0) {
        throw new VectorError(`El factorial de ${n.toText()} no existe: solo lo tienen los enteros desde 0.`)
      }
      if (n.toNumber() > 170) throw new VectorError(`${n.toText()}! es demasiado grande.`)
      return SurdNumber.from(factorial(n.q!.n))
    },
    write: (n) => ({ tex: `${compact(n)}!`, binding: BLOCK }),
  },
  mod: {
    needs: '2 números',
    of: (x, _, n) => x.sub(n!.mul(Math.floor(x.div(n!).toNumber()))),
    write: (x, n) => ({ tex: `${compact(x)}\\bmod ${compact(n!)}`, binding: PRODUCT }),
  },
}

function logarithmOf(x: SurdNumber, base: SurdNumber): SurdNumber {
  if (x.sign() <= 0) throw new VectorError('El logaritmo solo admite números positivos.')
  if (base.sign() <= 0 || base.eq(1)) throw new VectorError('La base de un logaritmo es positiva y no es 1.')
  const power = Math.log(x.toNumber()) / Math.log(base.toNumber())
  const whole = SurdNumber.from(Math.round(power))
  return surdPower(base, whole).eq(x) ? whole : SurdNumber.approx(power)
}

/** An odd root of a negative number is negative. */
function nthRoot(x: SurdNumber, n: SurdNumber): SurdNumber {
  if (!n.isInt() || n.sign() < 1) throw new VectorError('El índice de una raíz es un entero positivo.')
  if (n.eq(2)) return x.sqrt()
  const isOdd = n.q!.n % 2n !== 0n
  if (x.sign() < 0 && !isOdd) throw new VectorError('Raíz de índice par de un número negativo.')
  const root = Math.abs(x.toNumber()) ** (1 / n.toNumber())
  const whole = Math.round(root)
  const size = surdPower(SurdNumber.from(whole), n).eq(x.abs()) ? whole : root
  return SurdNumber.from(x.sign() < 0 ? -size : size)
}
