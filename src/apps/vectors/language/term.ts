import { type VectorValue, vector } from '../algebra/components.ts'
import { VectorError } from '../algebra/error.ts'
import { componentsTex, wrap } from '../algebra/latex.ts'
import type { SurdNumber } from '../algebra/surd.ts'
import type { NamedVector, OperationResult } from '../operations/result.ts'
import type { VectorExprNode } from './parser.ts'
import { vectorExprSource } from './source.ts'

/** A piece of LaTeX that knows how tightly it holds together, so that whoever uses it can bracket it. */
export interface Written {
  tex: string
  binding: number
}

/** From loose to tight. Products of vectors do not associate, so they are bracketed inside any other product. */
export const [SUM, VECTOR_PRODUCT, PRODUCT, BLOCK, ATOM] = [0, 1, 2, 3, 4]

/** A part of an expression, with the lines that explain its value. */
export interface EvaluatedTerm {
  val: VectorValue
  /** As it was written. */
  tex: Written
  /** With the values put in. */
  sub: Written
  /** Of a vector: the computation of each component. */
  comp?: Written[]
  /** The operation whose result it is. */
  by?: OperationResult
}

/** A term together with the node that it came from. */
export type Operand = EvaluatedTerm & { node: VectorExprNode }

export const atom = (tex: string): Written => ({ tex, binding: ATOM })

/** At the head of an operation: bracketed when it binds less than `least`. */
export const leading = ({ tex, binding }: Written, least: number) => (binding < least ? wrap(tex) : tex)

/** After a sign of operation, where a minus needs brackets too. */
export const following = (written: Written, least: number) =>
  written.tex.startsWith('-') ? wrap(written.tex) : leading(written, least)

export function writtenNumber(x: SurdNumber): Written {
  const tex = x.toLatex()
  return { tex, binding: /^[\d.]+$/.test(tex) ? ATOM : /^\\(frac|sqrt)/.test(tex) ? BLOCK : PRODUCT }
}

/** A term whose value is put in whole. */
export function valueTerm(val: VectorValue, tex: Written): EvaluatedTerm {
  if (val.t === 's') return { val, tex, sub: writtenNumber(val.v) }
  return { val: vector(val.c), tex, sub: atom(componentsTex(val.c)), comp: val.c.map(writtenNumber) }
}

export const operationTerm = (by: OperationResult, tex: Written): EvaluatedTerm => ({
  ...valueTerm(by.value!, tex),
  by,
})

export function namedOperand({ node, val, tex }: Operand): NamedVector {
  const name = vectorExprSource(node)
  if (val.t !== 'v') throw new VectorError(`${name} es un número; aquí va un vector.`)
  if (node.k === 'id' && !tex.tex.startsWith('\\hat')) return { name, c: val.c }
  return { name, c: val.c, written: { tex: tex.tex, compound: node.k === 'bin' || node.k === 'neg' } }
}

export function refusePlaneCross(u: NamedVector): void {
  if (u.c.length === 3) return
  throw new VectorError(
    'El producto vectorial es de ℝ³. En el plano usa cross2(u, v), que da su componente z.',
  )
}
