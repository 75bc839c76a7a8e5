/*
 * Evaluates a negation or one binary operation on operands that already carry their values. Beside
 * the value, every handler builds LaTeX as written, LaTeX with the values put in and, for vectors,
 * one computation per component. evaluateVectorBinary chooses the handler by sign, and among
 * products two vectors reach productOfVectors only after both scalar cases are ruled out. Pieces
 * are bracketed by their binding through leading and following, so a result can be nested in
 * another operation. Combinations that are refused throw a VectorError, often quoting the source
 * rebuilt from the nodes.
 */
import { minus, opposite, over, plus, scalar, times, vector } from '../algebra/components.ts'
import { VectorError } from '../algebra/error.ts'
import { fraction } from '../algebra/latex.ts'
import { type SurdNumber, surdPower } from '../algebra/surd.ts'
import { crossProduct, dotProduct } from '../operations/products.ts'
import { operandText, requireSameDimension } from '../operations/result.ts'
import type { BinaryNode } from './parser.ts'
import { vectorExprSource } from './source.ts'
import {
  ATOM,
  BLOCK,
  type EvaluatedTerm,
  following,
  leading,
  namedOperand,
  type Operand,
  operationTerm,
  PRODUCT,
  refusePlaneCross,
  SUM,
  VECTOR_PRODUCT,
  type Written,
} from './term.ts'

export function evaluateVectorBinary(op: BinaryNode['op'], a: Operand, b: Operand): EvaluatedTerm {
  if (op === '+' || op === '-') return sum(op, a, b)
  if (op === '^') return power(a, b)
  if (op === '/') return quotient(a, b)
  // This has to run before the scalar cases: a·b already has a number as its value, so multiple
  // would take it as a factor of c.
  if (op === '×') refuseCrossOfDot(a, b)
  // An empty op stays empty here, which leaves the choice of separator to product. Two vectors do
  // not use this text; productOfVectors builds its own.
  const tex = product(a.tex, b.tex, op && (op === '×' ? '\\times' : '\\cdot'))
  if (a.val.t === 's') return multiple(a.val.v, a.sub, b, tex)
  if (b.val.t === 's') return multiple(b.val.v, b.sub, a, tex)
  return productOfVectors(op, a, b)
}

/** Read from left to right, a·b×c would be a multiple of c; whoever writes it means the triple product. */
function refuseCrossOfDot({ node, by }: Operand, { node: c, val }: Operand) {
  // A dot between two numbers goes through multiple, which sets no `by`, so 2·3×v passes and stays
  // a multiple of v.
  if (!by || node.k !== 'bin' || node.op !== '·' || val.t === 's') return
  // Regroups (a·b)×c, and the source writer brackets the right factor, so the suggestion reads
  // a·(b×c).
  const triple = vectorExprSource({ k: 'bin', op: '·', a: node.a, b: { k: 'bin', op: '×', a: node.b, b: c } })
  throw new VectorError(
    `¿Querías ${triple}? ${vectorExprSource(node)} es un número, y «×» va entre vectores. Un múltiplo de ${vectorExprSource(c)} se escribe con «*».`,
  )
}

export function negation({ val, tex, sub, comp }: Operand): EvaluatedTerm {
  // Sums and products of vectors bind less than PRODUCT, so they are bracketed after the minus, as
  // is anything that itself starts with a minus.
  const negated = (written: Written) => ({ tex: `-${following(written, PRODUCT)}`, binding: PRODUCT })
  return {
    val: val.t === 's' ? scalar(val.v.neg()) : vector(opposite(val.c)),
    tex: negated(tex),
    sub: negated(sub),
    comp: comp?.map(negated),
  }
}

function sum(op: '+' | '-', a: Operand, b: Operand): EvaluatedTerm {
  // Only the right side can need brackets: u - (v + w) must keep them, while a sum on the left
  // already reads from left to right.
  const join = (x: Written, y: Written) => ({
    tex: `${x.tex} ${op} ${following(y, VECTOR_PRODUCT)}`,
    binding: SUM,
  })
  const lines = { tex: join(a.tex, b.tex), sub: join(a.sub, b.sub) }
  if (a.val.t === 's' && b.val.t === 's')
    return { ...lines, val: scalar(a.val.v[op === '+' ? 'add' : 'sub'](b.val.v)) }
  if (a.val.t !== b.val.t) {
    const source = vectorExprSource({ k: 'bin', op, a: a.node, b: b.node })
    throw new VectorError(`No se puede ${op === '+' ? 'sumar' : 'restar'} un número y un vector (${source}).`)
  }
  const [u, v] = [namedOperand(a), namedOperand(b)]
  // Must come before the components are joined, since `b.comp![i]!` relies on both lists having
  // the same length.
  requireSameDimension(u, v)
  const comp = a.comp!.map((x, i) => join(x, b.comp![i]!))
  return { ...lines, val: vector((op === '+' ? plus : minus)(u.c, v.c)), comp }
}

function power(a: Operand, b: Operand): EvaluatedTerm {
  if (a.val.t !== 's') {
    const u = namedOperand(a)
    const base = operandText(u)
    throw new VectorError(
      `${base}^… no está definido para vectores. ¿Querías ${base}·${base} = |${u.name}|²?`,
    )
  }
  if (b.val.t !== 's') throw new VectorError('El exponente debe ser un número.')
  // Any base looser than ATOM is bracketed, including a fraction or another power; the exponent
  // stands in braces and needs none.
  const raise = (x: Written, y: Written) => ({ tex: `{${leading(x, ATOM)}}^{${y.tex}}`, binding: BLOCK })
  return { val: scalar(surdPower(a.val.v, b.val.v)), tex: raise(a.tex, b.tex), sub: raise(a.sub, b.sub) }
}

function quotient(a: Operand, b: Operand): EvaluatedTerm {
  if (b.val.t !== 's')
    throw new VectorError(`No se puede dividir entre un vector (${vectorExprSource(b.node)}).`)
  // The fraction bar separates both parts, so neither is bracketed.
  const divide = (x: Written, y: Written) => ({ tex: fraction(x.tex, y.tex), binding: BLOCK })
  return {
    val: a.val.t === 's' ? scalar(a.val.v.div(b.val.v)) : vector(over(a.val.c, b.val.v)),
    tex: divide(a.tex, b.tex),
    sub: divide(a.sub, b.sub),
    comp: a.comp?.map((x) => divide(x, b.sub)),
  }
}

/**
 * `tex` comes ready made because it keeps the typed order, whereas the lines with values put the
 * number first. For v*2 with v = (1, 3) the value is (2, 6) and the components read 2·1 and 2·3.
 */
function multiple(k: SurdNumber, factor: Written, { val, sub, comp }: Operand, tex: Written): EvaluatedTerm {
  if (val.t === 's') return { val: scalar(k.mul(val.v)), tex, sub: product(factor, sub, '\\cdot') }
  return {
    val: vector(times(k, val.c)),
    tex,
    sub: product(factor, sub, ''),
    comp: comp!.map((x) => product(factor, x, '\\cdot')),
  }
}

function productOfVectors(op: BinaryNode['op'], a: Operand, b: Operand): EvaluatedTerm {
  const [u, v] = [namedOperand(a), namedOperand(b)]
  if (!op) {
    const [x, y] = [operandText(u), operandText(v)]
    const cross = u.c.length === 3 && v.c.length === 3 ? ` o ${x}×${y} (producto vectorial)` : ''
    throw new VectorError(`Entre dos vectores escribe ${x}·${y} (producto escalar)${cross}.`)
  }
  requireSameDimension(u, v)
  // Checking u is enough, because both vectors have the same dimension by now.
  if (op === '×') refusePlaneCross(u)
  const [run, sign] = op === '×' ? [crossProduct, '\\times'] : [dotProduct, '\\cdot']
  const tex = `${leading(a.tex, BLOCK)}${sign} ${following(b.tex, BLOCK)}`
  return operationTerm(run(u, v), { tex, binding: VECTOR_PRODUCT })
}

/** Side by side, 2 and 3 would read as 23, and 2 and ½ as a mixed number: they get a dot. */
function product(x: Written, y: Written, sign: string): Written {
  const right = following(y, BLOCK)
  // An explicit sign wins. The optional brace in the pattern catches a power such as {2}^{3},
  // which also begins with a digit to the eye.
  const between = sign || (/^(\{?[\d.]|\\frac)/.test(right) ? '\\cdot' : '\\,')
  return { tex: `${leading(x, PRODUCT)}${between} ${right}`, binding: PRODUCT }
}
