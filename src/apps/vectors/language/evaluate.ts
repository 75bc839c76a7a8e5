import type { AngleUnit } from '../../../engines/engine.ts'
import { builtinFunctionNames, withGreekSigns } from '../../../engines/tree/names.ts'
import { fromDegrees } from '../algebra/angles.ts'
import { scalar, type VectorValue, vector } from '../algebra/components.ts'
import { VectorError } from '../algebra/error.ts'
import { BASIS_TEX, componentsTex, symbolTex } from '../algebra/latex.ts'
import { ONE, SurdNumber, ZERO } from '../algebra/surd.ts'
import type { OperationResult } from '../operations/result.ts'
import { evaluateVectorCall } from './functions.ts'
import { isFunctionName, VECTOR_CONSTANTS } from './names.ts'
import { evaluateVectorBinary, negation } from './operators.ts'
import type { VectorExprNode } from './parser.ts'
import { vectorExprSource } from './source.ts'
import {
  ATOM,
  atom,
  BLOCK,
  type EvaluatedTerm,
  leading,
  type Operand,
  valueTerm,
  type Written,
  writtenNumber,
} from './term.ts'

export interface VectorEnv {
  /** Of the basis vectors i, j and k. */
  dim: 2 | 3
  angle: AngleUnit
  get(name: string): VectorValue | undefined
}

/** The operations that it takes are added to `calls`, inner ones first. */
export function evaluateVectorExpr(node: VectorExprNode, env: VectorEnv, calls: OperationResult[]): Operand {
  const term = evaluateNode(node, env, (part) => evaluateVectorExpr(part, env, calls))
  if (term.by) calls.push(term.by)
  return { ...term, node }
}

export const objectSymbolTex = (name: string, { t }: VectorValue) =>
  symbolTex(name, t === 'v' ? 'vec' : undefined)

function evaluateNode(
  node: VectorExprNode,
  env: VectorEnv,
  evaluate: (part: VectorExprNode) => Operand,
): EvaluatedTerm {
  switch (node.k) {
    case 'num':
      return numberLiteral(node.text)
    case 'id':
      return resolveVectorName(node.name, env)
    case 'tuple': {
      const items = node.items.map(evaluate)
      // Books write the triple product as [u, v, w].
      const isProduct = items.length === 3 && items.every(({ val }) => val.t === 'v')
      return isProduct ? evaluateVectorCall('mixto', items, env.angle) : vectorLiteral(node, items)
    }
    case 'neg':
      return negation(evaluate(node.a))
    case 'degrees':
      return inDegrees(evaluate(node.a), env.angle)
    case 'abs':
      return evaluateVectorCall('abs', [evaluate(node.a)], env.angle)
    case 'call':
      return evaluateVectorCall(node.name, node.items.map(evaluate), env.angle)
    case 'bin':
      return evaluateVectorBinary(node.op, evaluate(node.a), evaluate(node.b))
  }
}

function numberLiteral(text: string): EvaluatedTerm {
  const value = SurdNumber.from(text)
  const tex = /e/i.test(text) ? writtenNumber(value) : atom(text)
  return { val: scalar(value), tex, sub: tex }
}

/** An angle is its number in the chosen unit, whichever it was written in. */
function inDegrees({ val, tex, sub }: Operand, unit: AngleUnit): EvaluatedTerm {
  if (val.t !== 's') throw new VectorError('El signo ° va tras un número, no tras un vector.')
  const marked = (written: Written) => ({ tex: `${leading(written, ATOM)}^{\\circ}`, binding: BLOCK })
  return { val: scalar(fromDegrees(val.v, unit)), tex: marked(tex), sub: marked(sub) }
}

function vectorLiteral(node: VectorExprNode, items: Operand[]): EvaluatedTerm {
  const components = items.map(({ val }, i) => {
    if (val.t === 's') return val.v
    const source = vectorExprSource(node)
    throw new VectorError(
      `La componente ${i + 1} de ${source} es un vector; las componentes deben ser números.`,
    )
  })
  const line = (kind: 'tex' | 'sub') => atom(componentsTex(items.map((item) => item[kind].tex)))
  return { val: vector(components), tex: line('tex'), sub: line('sub'), comp: items.map(({ sub }) => sub) }
}

function resolveVectorName(name: string, env: VectorEnv): EvaluatedTerm {
  if (VECTOR_CONSTANTS.includes(name)) {
    return { val: scalar(SurdNumber.approx(Math.PI)), tex: atom('\\pi'), sub: atom('\\pi') }
  }
  const value = env.get(name)
  if (value) return valueTerm(value, atom(objectSymbolTex(name, value)))
  const axis = ['i', 'j', 'k'].indexOf(name)
  if (axis >= env.dim) throw new VectorError('k solo existe en el espacio (3D); en el plano la base es i, j.')
  if (axis >= 0) {
    const components = Array.from({ length: env.dim }, (_, i) => (i === axis ? ONE : ZERO))
    return valueTerm(vector(components), atom(BASIS_TEX[axis]!))
  }
  if (name === 'e') return { val: scalar(SurdNumber.approx(Math.E)), tex: atom('e'), sub: atom('e') }
  if (name === 'Infinity') throw new VectorError('Con ∞ no se puede calcular aquí.')
  if (builtinFunctionNames.has(name)) {
    throw new VectorError(
      isFunctionName(name)
        ? `«${name}» es una función: escribe ${name}(…).`
        : `La función «${name}» no está en Vectores.`,
    )
  }
  const written = withGreekSigns(name)
  const example = `p. ej. ${written} = ${env.dim === 3 ? '(1, 2, 3)' : '(1, 2)'}`
  throw new VectorError(`«${written}» no está definido. Créalo antes (${example}).`)
}

export function isDefined(name: string, env: VectorEnv): boolean {
  try {
    return env.get(name) !== undefined
  } catch {
    return true
  }
}
