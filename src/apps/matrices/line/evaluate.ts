import { ApproxNumber, ExactFraction, type Scalar } from '../../../engines/exact/fraction.ts'
import { exactPower } from '../algebra/cell.ts'
import { adjugateMatrix, cofactorMatrix, minorsMatrix } from '../algebra/determinants.ts'
import { FieldMatrix } from '../algebra/field-matrix.ts'
import { matrixNorm } from '../algebra/norms.ts'
import { rowReduce } from '../algebra/row-reduction.ts'
import { refuseCells, refuseOversize } from '../algebra/size.ts'
import { type LineNode, type Operator, parseMatrixLine } from './parser.ts'

export type LineValue = FieldMatrix | Scalar

/** Gives the matrix of a name, if there is one. */
export type MatrixLookup = (name: string) => FieldMatrix | undefined

type LineFunction = [least: number, most: number, apply: (args: LineValue[], name: string) => LineValue]

const ofMatrix = (apply: (A: FieldMatrix) => LineValue): LineFunction => [
  1,
  1,
  ([A], name) => apply(matrixFor(name, A!)),
]
const rank = ofMatrix((A) => new ExactFraction(A.rank()))

export const matrixLineFunctions: Record<string, LineFunction> = {
  det: ofMatrix((A) => A.det()),
  inv: ofMatrix((A) => A.inverse()),
  tr: ofMatrix((A) => A.trace()),
  rango: rank,
  rank,
  adj: ofMatrix(adjugateMatrix),
  cof: ofMatrix(cofactorMatrix),
  menores: ofMatrix(minorsMatrix),
  rref: ofMatrix((A) => rowReduce(A, { mode: 'gj' }).result),
  transpose: ofMatrix((A) => A.T()),
  norm: [1, 2, ([A, p], name) => matrixNorm(matrixFor(name, A!), p && scalarFor('El orden p', p).toNumber())],
  kron: [2, 2, ([A, B]) => applyMatrixOperator('⊗', A!, B!)],
  identidad: [1, 1, ([n]) => identityOf(scalarFor('El tamaño de la identidad', n!))],
}

export const readMatrixLine = (line: string) =>
  parseMatrixLine(line, (name) => Object.hasOwn(matrixLineFunctions, name))

/** The value of a line, exact when its operands are. No part of it may be too long, infinite or undefined. */
export function evaluateMatrixLine(node: LineNode, lookup: MatrixLookup): LineValue {
  const value = nodeValue(node, lookup)
  refuseOversize(value instanceof FieldMatrix ? value.a.flat() : [value])
  return value
}

/** The whole number that a matrix may be raised to. */
export function matrixExponent(value: LineValue): number {
  const exponent = scalarFor('El exponente', value)
  if (!(exponent.exact && exponent.isInt())) {
    throw new Error('El exponente de una matriz debe ser entero (o T para la traspuesta).')
  }
  if (exponent.abs().cmp(1000) > 0) throw new Error('El exponente debe ser un entero entre −1000 y 1000.')
  return exponent.toNumber()
}

function nodeValue(node: LineNode, lookup: MatrixLookup): LineValue {
  const evaluate = (part: LineNode) => evaluateMatrixLine(part, lookup)
  switch (node.t) {
    case 'num':
      return node.v
    case 'var': {
      const matrix = lookup(node.name)
      if (!matrix && node.name === 'I') throw new Error('La identidad de orden n se escribe identidad(n).')
      if (!matrix) throw new Error(`La matriz «${node.name}» no existe (crea una en el Editor).`)
      return matrix
    }
    case 'lit': {
      const rows = node.rows.map((row) =>
        row.map((entry) => scalarFor('Una entrada de matriz', evaluate(entry))),
      )
      refuseCells(rows.length, rows[0]!.length)
      return new FieldMatrix(rows)
    }
    case 'neg':
      return evaluate(node.a).neg()
    case 'post': {
      const value = evaluate(node.a)
      return value instanceof FieldMatrix ? value.T() : value
    }
    case 'pow':
      return power(evaluate(node.a), evaluate(node.e))
    case 'bin':
      return applyMatrixOperator(node.op, evaluate(node.a), evaluate(node.b))
    case 'call': {
      const { name, args } = node
      const [least, most, apply] = matrixLineFunctions[name]!
      if (args.length < least || args.length > most) {
        const count = least === most ? most : `de ${least} a ${most}`
        throw new Error(`${name} recibe ${count} argumento${most === 1 ? '' : 's'}.`)
      }
      const isInfinite = (arg: LineNode, place: number) =>
        name === 'norm' && place === 1 && arg.t === 'var' && /^(inf|oo)$/.test(arg.name)
      return apply(
        args.map((arg, place) => (isInfinite(arg, place) ? new ApproxNumber(Infinity) : evaluate(arg))),
        name,
      )
    }
  }
}

function applyMatrixOperator(op: Operator, a: LineValue, b: LineValue): LineValue {
  if (op === '∘') return matrixFor('Hadamard', a).hadamard(matrixFor('Hadamard', b))
  if (op === '⊗') return matrixFor('Kronecker', a).kron(matrixFor('Kronecker', b))
  if (op === '/') {
    if (!(b instanceof FieldMatrix)) return applyMatrixOperator('*', a, b.inv())
    if (a instanceof FieldMatrix) return a.mul(b.inverse())
    throw new Error('No se puede dividir un número entre una matriz (usa k·inv(B)).')
  }
  if (op === '*') {
    if (a instanceof FieldMatrix) return b instanceof FieldMatrix ? a.mul(b) : a.scale(b)
    return b instanceof FieldMatrix ? b.scale(a) : a.mul(b)
  }
  if (a instanceof FieldMatrix && b instanceof FieldMatrix) return op === '+' ? a.add(b) : a.sub(b)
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
  return base instanceof ExactFraction && exponent.exact && exponent.isInt()
    ? exactPower(base, exponent.toNumber())
    : new ApproxNumber(base.toNumber() ** exponent.toNumber())
}

function identityOf(n: Scalar): FieldMatrix {
  if (!n.isInt() || n.sign() < 1) throw new Error('El tamaño de la identidad debe ser un entero positivo.')
  return FieldMatrix.identity(Math.round(n.toNumber()))
}

function scalarFor(role: string, value: LineValue): Scalar {
  if (value instanceof FieldMatrix) throw new Error(`${role} debe ser un número, no una matriz.`)
  return value
}

function matrixFor(role: string, value: LineValue): FieldMatrix {
  if (!(value instanceof FieldMatrix)) throw new Error(`${role} necesita una matriz, no un número.`)
  return value
}
