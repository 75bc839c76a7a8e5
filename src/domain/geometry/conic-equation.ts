/*
 * Turns a typed equation into the six coefficients of a conic. Both sides become syntax trees,
 * which are expanded from the leaves up into quotients of two polynomials, in fractions as long as
 * the numbers allow it. The difference of the sides leaves one numerator, whose coefficients
 * become doubles at the end; its invariants before and after are compared. The helpers throw an
 * Error with the message to show, and parseConicEquation turns it into a refusal.
 */
import { isFunctionNode, isOperatorNode, isSymbolNode, type MathNode } from 'mathjs'
import {
  ApproxNumber,
  ExactFraction,
  fractionOne,
  fractionZero,
  type Scalar,
} from '../../engines/exact/fraction.ts'
import { angleInUse } from '../../engines/numeric/angle-in-use.ts'
import { compileInUnit, readFormula } from '../../engines/numeric/formula.ts'
import { withGreekSigns } from '../../engines/tree/names.ts'
import { settleParts } from '../../engines/tree/one-writer.ts'
import { conicOf, normalizeConic, TOO_FINE } from './conic-coefficients.ts'
import { type ConicAnalysis, classifyConic, conicInvariants, type GeneralConic } from './conics.ts'
import type { Refusal } from './lines.ts'

/** With `linear`, it is the line D·x + E·y + F = 0. */
export type ConicReading = { ok: true; q: GeneralConic; linear?: true } | Refusal

/** Reads an equation in x and y by expanding it, in fractions where it can. It never throws. */
export function parseConicEquation(text: string, { allowLinear = false } = {}): ConicReading {
  if (!text.trim()) return refuse('Escribe una ecuación en x e y.')
  // Without a sign the right side is 0, so «x² + y² − 4» is read as x² + y² − 4 = 0. A second sign
  // leaves something in `more`.
  const [left = '', right = '0', ...more] = settleParts(text).text.split('=')
  if (more.length) return refuse('Usa un solo signo «=».')
  const trees: MathNode[] = []
  for (const side of [left, right]) {
    const formula = readFormula(side, ['x', 'y'], { parameters: 'free', angle: angleInUse() })
    if (!formula.ok) return refuse(`No entiendo la ecuación: ${formula.error}`)
    const [stray] = formula.params
    if (stray) return refuse(`Sobra la letra «${withGreekSigns(stray)}»: la ecuación solo puede tener x e y.`)
    trees.push(formula.tree)
  }
  try {
    // A quotient is 0 where its numerator is, so the numerator gives the conic: y = 4/x becomes
    // (xy − 4)/x, hence B = 1 and F = −4. The degree is tested after this subtraction, because
    // higher terms may cancel.
    const [polynomial, under] = difference(...(trees.map(expand) as [Quotient, Quotient]))
    if (polynomial.some(({ x, y }) => x + y > 2)) return refuse(NOT_QUADRATIC)
    const exact = POWERS.map(
      ([x, y]) => polynomial.find((term) => term.x === x && term.y === y)?.value ?? fractionZero,
    )
    const q = conicOf(exact.map((value) => value.toNumber()))
    // Where x²/x = y, no axis belongs to it.
    if (degreeOf(under) && !conicInvariants(q).det) return refuse(NOT_QUADRATIC)
    if (q.A || q.B || q.C)
      return keepsItsKind(exact, q) ? { ok: true, q: normalizeConic(q) } : refuse(TOO_FINE)
    if (!allowLinear) return refuse('No tiene términos de segundo grado: es una recta.')
    return q.D || q.E
      ? { ok: true, q: normalizeConic(q), linear: true }
      : refuse('La ecuación no tiene x ni y.')
  } catch (error) {
    const { message } = error as Error
    return refuse(message === NOT_QUADRATIC ? message : `No entiendo la ecuación: ${message}`)
  }
}

/** What the conic of an equation is. */
export function classifyEquation(text: string): ConicAnalysis {
  const read = parseConicEquation(text)
  return read.ok ? classifyConic(read.q) : read
}

const NOT_QUADRATIC = 'No es una ecuación de segundo grado en x e y (polinómica).'
/**
 * The exponents of x and y for A to F. conicOf takes the values by position, so this order must
 * stay.
 */
const POWERS = [
  [2, 0],
  [1, 1],
  [0, 2],
  [1, 0],
  [0, 1],
  [0, 0],
]
/** Higher terms may cancel, as in (x + 1)³ − x³; beyond this degree nobody means them to. */
const HIGHEST_DEGREE = 8
const refuse = (error: string): Refusal => ({ ok: false, error })

/** Terms value·xˣ·yʸ, none of them zero and no two alike. */
type Polynomial = { x: number; y: number; value: Scalar }[]

/** Of y = 4/x both sides are taken times x. */
type Quotient = [over: Polynomial, under: Polynomial]

/**
 * The arguments are expanded before their operator. What is neither x, y nor an operator goes to
 * `evaluated`, which throws if it contains x or y: sin(2) is a number, sin(x) is refused.
 */
function expand(node: MathNode): Quotient {
  const one = constant(fractionOne)
  if (isSymbolNode(node) && (node.name === 'x' || node.name === 'y')) {
    return [[{ x: Number(node.name === 'x'), y: Number(node.name === 'y'), value: fractionOne }], one]
  }
  if (!isOperatorNode(node)) return [evaluated(node), one]
  const [first, second = [[], one]] = node.args.map(expand) as [Quotient, Quotient?]
  const [over, under] = first
  switch (node.fn as string) {
    case 'unaryMinus':
      return [negated(over), under]
    case 'add':
      return difference(first, [negated(second[0]), second[1]])
    case 'subtract':
      return difference(first, second)
    case 'multiply':
      return [product(over, second[0]), product(under, second[1])]
    case 'divide':
      return timesInverse(first, second)
    default: {
      // An exponent that is not whole, or is beyond 100, leaves the power to be evaluated as a
      // number: 2^0.5 is approximate, x^0.5 is refused. A negative one inverts the base first, so
      // x^−2 goes from 1/x to 1/x². With 0 nothing is multiplied and `one` remains.
      const exponent = constantIn(second[0]).toNumber()
      if (!Number.isInteger(exponent) || Math.abs(exponent) > 100) return [evaluated(node), one]
      const base = exponent < 0 ? timesInverse([one, one], first) : first
      const raised = (part: Polynomial) =>
        Array<Polynomial>(Math.abs(exponent)).fill(part).reduce(product, one)
      return [raised(base[0]), raised(base[1])]
    }
  }
}

/**
 * The zero polynomial has no terms and so degree −Infinity, which sends a division by it to the
 * constant branch of timesInverse.
 */
const degreeOf = (polynomial: Polynomial) => Math.max(...polynomial.map(({ x, y }) => x + y))

const difference = ([a, b]: Quotient, [c, d]: Quotient): Quotient => [
  sum(product(a, d), negated(product(c, b))),
  product(b, d),
]

/**
 * A constant divisor is taken into the numerator: x²/2 is ½x² over 1. The degree of `under` stays
 * 0, so parseConicEquation does not take it for a division by x or y.
 */
function timesInverse([a, b]: Quotient, [c, d]: Quotient): Quotient {
  return degreeOf(c) > 0
    ? [product(a, d), product(b, c)]
    : [product(product(a, d), constant(constantIn(c).inv())), b]
}

/** A number, or a function of numbers. */
function evaluated(node: MathNode): Polynomial {
  if (node.filter((part) => isSymbolNode(part) && (part.name === 'x' || part.name === 'y')).length) {
    throw new Error(NOT_QUADRATIC)
  }
  const value = compileInUnit(node, angleInUse(), [])()
  if (!Number.isFinite(value)) throw new Error('Hay un valor que no es un número real.')
  // The cosine of a right angle comes out as 6e-17.
  if (isFunctionNode(node) && /^(sin|cos|tan|cot)$/.test(node.fn.name) && Math.abs(value) < 1e-15) return []
  // A numeral with all the digits of a double has been rounded already.
  const isExact = node.type === 'ConstantNode' && Number(value.toPrecision(14)) === value
  // Roots and function values are approximate from here on, and one ApproxNumber among the
  // coefficients makes keepsItsKind pass without a comparison.
  return constant(isExact ? ExactFraction.from(value) : new ApproxNumber(value))
}

function constant(value: Scalar): Polynomial {
  return value.isZero() ? [] : [{ x: 0, y: 0, value }]
}

function constantIn(polynomial: Polynomial): Scalar {
  if (polynomial.some(({ x, y }) => x || y)) throw new Error(NOT_QUADRATIC)
  return polynomial[0]?.value ?? fractionZero
}

const negated = (polynomial: Polynomial) => polynomial.map((term) => ({ ...term, value: term.value.neg() }))

/**
 * Terms are pushed as new objects, so adding to them leaves the operands as they were. Those that
 * have cancelled go out at the end, since a Polynomial holds no zero terms.
 */
function sum(...parts: Polynomial[]): Polynomial {
  const terms: Polynomial = []
  for (const { x, y, value } of parts.flat()) {
    const alike = terms.find((term) => term.x === x && term.y === y)
    if (alike) alike.value = bounded(alike.value.add(value))
    else terms.push({ x, y, value: bounded(value) })
  }
  return terms.filter(({ value }) => !value.isZero())
}

/**
 * The degree is checked before like terms are merged, so a product beyond the limit throws even if
 * its highest terms would cancel.
 */
function product(first: Polynomial, second: Polynomial): Polynomial {
  const terms = first.flatMap((p) =>
    second.map((q) => ({ x: p.x + q.x, y: p.y + q.y, value: p.value.mul(q.value) })),
  )
  if (terms.some(({ x, y }) => x + y > HIGHEST_DEGREE)) throw new Error(NOT_QUADRATIC)
  return sum(terms)
}

/** Nested powers would make fractions of any length. */
function bounded(value: Scalar): Scalar {
  const size = Math.abs(value.toNumber())
  if (!value.isZero() && !(size < 1e300 && size > 1e-300))
    throw new Error('Hay un número demasiado grande o demasiado pequeño.')
  return value instanceof ExactFraction && value.d > LONGEST_DENOMINATOR ? ApproxNumber.of(value) : value
}
const LONGEST_DENOMINATOR = 10n ** 60n

/** A small circle far from the origin, say, loses its radius when its fractions become doubles. */
function keepsItsKind(exact: Scalar[], q: GeneralConic): boolean {
  if (!exact.every((value) => value instanceof ExactFraction)) return true
  const [A, B, C, D, E, F] = exact as [
    ExactFraction,
    ExactFraction,
    ExactFraction,
    ExactFraction,
    ExactFraction,
    ExactFraction,
  ]
  // The formulas of conicInvariants in exact fractions, with 4ACF − B²F gathered into −disc·F, so
  // a change in one needs the other. For x² + y² − 4 = 0 both values are −4.
  const disc = B.mul(B).sub(A.mul(C).mul(4))
  const det = B.mul(D).mul(E).sub(disc.mul(F)).sub(A.mul(E).mul(E)).sub(C.mul(D).mul(D)).div(4)
  const rounded = conicInvariants(q)
  // The tolerance is relative, so a true 0 asks for exactly 0: a degenerate conic has to stay
  // degenerate in doubles.
  const agree = (truth: number, found: number) => Math.abs(truth - found) <= 1e-6 * Math.abs(truth)
  return agree(disc.toNumber(), rounded.disc) && agree(det.toNumber(), rounded.det)
}
