/*
 * Computes the value of a parsed matrix line by walking its tree recursively, with names resolved
 * through the given lookup. Each node's operands are evaluated first and then combined, either by
 * matrix algebra or by scalar arithmetic, depending on which of them are matrices. Every recursive
 * step passes through the exported entry point, so intermediate results meet the same size check
 * as the final one. Fractions stay exact until an operation needs decimals.
 */
import { ApproxNumber, ExactFraction } from '../../../engines/exact/fraction.ts'
import { FieldMatrix } from '../algebra/field-matrix.ts'
import { exactPower } from '../algebra/polynomial.ts'
import { refuseCells, refuseOversize } from '../algebra/size.ts'
import { readCell } from '../library/operand.ts'
import { type LineValue, matrixFor, matrixLineFunctions, numberFunction, scalarFor } from './functions.ts'
import type { LineNode, Operator } from './parser.ts'

/** Gives the matrix of a name, if there is one. */
export type MatrixLookup = (name: string) => FieldMatrix | undefined

/** The value of a line, exact when its operands are. No part of it may be too long, infinite or undefined. */
export function evaluateMatrixLine(node: LineNode, lookup: MatrixLookup): LineValue {
  const value = nodeValue(node, lookup)
  // A scalar is wrapped as a list of one, so that both kinds of value go through the same check.
  refuseOversize(value instanceof FieldMatrix ? value.a.flat() : [value])
  return value
}

/** The whole number that a matrix may be raised to. */
export function matrixExponent(value: LineValue): number {
  const exponent = scalarFor('El exponente', value)
  // An approximate number is refused even if its value happens to be whole, such as a decimal 2.
  if (!(exponent.exact && exponent.isInt())) {
    throw new Error('El exponente de una matriz debe ser entero (o T para la traspuesta).')
  }
  // Both limits are allowed: ±1000 passes, 1001 does not.
  if (exponent.abs().cmp(1000) > 0) throw new Error('El exponente debe ser un entero entre −1000 y 1000.')
  return exponent.toNumber()
}

function nodeValue(node: LineNode, lookup: MatrixLookup): LineValue {
  // Recursing through evaluateMatrixLine rather than nodeValue is what applies the size check to
  // every part.
  const evaluate = (part: LineNode) => evaluateMatrixLine(part, lookup)
  switch (node.t) {
    case 'num':
      return node.v
    case 'var': {
      const { name } = node
      // A stored matrix takes precedence; only then are pi, e and phi read, by the same reader as
      // a typed cell.
      const value = lookup(name) ?? (CONSTANTS.test(name) ? readCell(name)?.value : undefined)
      if (value) return value
      if (name === 'I') throw new Error('La identidad de orden n se escribe identidad(n).')
      const advice = /^[A-Z]$/.test(name)
        ? '(crea una en el Editor)'
        : '(su nombre es una sola mayúscula, de la A a la Z)'
      throw new Error(`La matriz «${name}» no existe ${advice}.`)
    }
    case 'lit': {
      // Entries may be whole expressions, but each must come out as a number: a matrix inside a
      // matrix is refused.
      const rows = node.rows.map((row) =>
        row.map((entry) => scalarFor('Una entrada de matriz', evaluate(entry))),
      )
      refuseCells(rows.length, rows[0]!.length)
      return new FieldMatrix(rows)
    }
    case 'neg':
      return evaluate(node.a).neg()
    case 'post': {
      // Transposing a number leaves it as it is.
      const value = evaluate(node.a)
      return value instanceof FieldMatrix ? value.T() : value
    }
    case 'pow':
      return power(evaluate(node.a), evaluate(node.e))
    case 'bin':
      return applyMatrixOperator(node.op, evaluate(node.a), evaluate(node.b))
    case 'degrees':
      // The factor π/180 is a decimal, so an angle in degrees becomes approximate here. Arguments
      // of number functions avoid this, as `call` hands them over with their ° sign.
      return scalarFor('Un ángulo', evaluate(node.a)).mul(new ApproxNumber(Math.PI / 180))
    case 'call':
      return call(node, evaluate)
  }
}

const CONSTANTS = /^(pi|e|phi)$/

function call({ name, args }: LineNode & { t: 'call' }, evaluate: (part: LineNode) => LineValue): LineValue {
  // On a matrix, abs is the determinant, as in the notation |A|. With another number of arguments,
  // the name goes on to the checks below.
  if (name === 'abs' && args.length === 1) {
    const value = evaluate(args[0]!)
    return value instanceof FieldMatrix ? value.det() : value.abs()
  }
  // An own-property test keeps inherited names such as toString from passing for functions.
  if (!Object.hasOwn(matrixLineFunctions, name)) {
    // Number functions take their arguments as text. An exact 1/3 travels as a fraction and 45°
    // keeps its sign, so neither is turned into a decimal on the way.
    const text = (arg: LineNode): string => {
      if (arg.t === 'degrees') return `${text(arg.a)}°`
      const value = scalarFor(`Lo que recibe ${name}`, evaluate(arg))
      return String(value.exact ? value : value.toNumber())
    }
    return numberFunction(name, args.map(text))
  }
  const [least, most, apply] = matrixLineFunctions[name]!
  if (args.length < least || args.length > most) {
    const count = least === most ? most : `de ${least} a ${most}`
    throw new Error(`${name} recibe ${count} argumento${most === 1 ? '' : 's'}.`)
  }
  // Only the second argument of norm may be infinite. It is built directly because evaluating it
  // would look for a matrix of that name.
  const isInfinite = (arg: LineNode, place: number) =>
    name === 'norm' && place === 1 && arg.t === 'var' && /^Infinity$/.test(arg.name)
  return apply(
    args.map((arg, place) => (isInfinite(arg, place) ? new ApproxNumber(Infinity) : evaluate(arg))),
    name,
  )
}

function applyMatrixOperator(op: Operator, a: LineValue, b: LineValue): LineValue {
  if (op === '∘') return matrixFor('Hadamard', a).hadamard(matrixFor('Hadamard', b))
  if (op === '⊗') return matrixFor('Kronecker', a).kron(matrixFor('Kronecker', b))
  if (op === '/') {
    // Dividing by a number is multiplying by its inverse, whether the left side is a matrix or a
    // number.
    if (!(b instanceof FieldMatrix)) return applyMatrixOperator('*', a, b.inv())
    // The inverse goes on the right: A/B is A·B⁻¹, which in general differs from B⁻¹·A.
    if (a instanceof FieldMatrix) return a.mul(b.inverse())
    throw new Error('No se puede dividir un número entre una matriz (usa k·inv(B)).')
  }
  if (op === '*') {
    if (a instanceof FieldMatrix) return b instanceof FieldMatrix ? a.mul(b) : a.scale(b)
    return b instanceof FieldMatrix ? b.scale(a) : a.mul(b)
  }
  if (a instanceof FieldMatrix && b instanceof FieldMatrix) return op === '+' ? a.add(b) : a.sub(b)
  // Only + and − get this far, and exactly one operand is a matrix.
  if (a instanceof FieldMatrix || b instanceof FieldMatrix) {
    throw new Error(
      'No se puede sumar un número y una matriz (usa k·identidad(n) si quieres sumar k a la diagonal).',
    )
  }
  return op === '+' ? a.add(b) : a.sub(b)
}

function power(base: LineValue, raised: LineValue): LineValue {
  if (base instanceof FieldMatrix) return base.pow(matrixExponent(raised))
  const exponent = scalarFor('El exponente', raised)
  // Only a fraction raised to an exact whole number stays exact: (2/3)^2 is 4/9, while 4^(1/2)
  // goes through doubles and gives an approximate 2.
  return base instanceof ExactFraction && exponent.exact && exponent.isInt()
    ? exactPower(base, exponent.toNumber())
    : new ApproxNumber(base.toNumber() ** exponent.toNumber())
}
