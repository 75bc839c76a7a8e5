import { DERIVATIVE } from '../../../engines/numeric/jets.ts'
import { ownName } from '../../../engines/text/wording.ts'
import { isDefinition } from '../../../engines/tree/definition.ts'
import { grouped, operation, partsOf, substitute, type Tree, withParts } from '../../../engines/tree/tree.ts'
import { writeText } from '../../../engines/tree/write-text.ts'
import { classifyGraphLine, type GraphLineClass, splitHead } from './classify.ts'
import { refuseLong, writeCases } from './formula.ts'
import {
  calledFunction,
  collectNames,
  formula,
  graphConstantNames,
  graphFunctionNames,
  type IsFunction,
  normalizeGraphText,
} from './line.ts'

/** A function of that name has been deleted, and lines still use it. */
export const GONE = Symbol('gone')
/** More than one line answers to that name. */
export const SEVERAL = Symbol('several')

/**
 * The line, as typed, of the object with that name or label. `r =` asks for the only curve that is written so, and `x`
 * for x(t) = …, whose label is another one.
 */
export type Lookup = (name: string) => string | undefined | typeof GONE | typeof SEVERAL

/**
 * A function of the list: its value, or a derivative, at a place. The derivative of order 0 is the value continued through
 * a hole: 1 for sin(x)/x at 0.
 */
export type UserFunction = (at: Tree, order?: number) => Tree

/** `f(t) = …`, or `F = kx + 1`, a formula with x and without y. */
const DEFINITION = /^\s*\p{L}[\p{L}\d_₀-₉]*\s*(?:\([^()]*\)\s*=|=[^y]*(?<!e|ma)x[^y]*$)/u

/** Whether a letter before a bracket is called in a line of this company. */
export const calledIn =
  (lookup: Lookup): IsFunction =>
  (name) => {
    const src = lookup(name)
    return src === GONE || (typeof src === 'string' && DEFINITION.test(src))
  }

/** Where f is another line, f(x) = 0 and f(x) = g(x) are equations: their left side is in brackets and names nothing. */
export function asEquation(tree: Tree, text: string, lookup: Lookup): Tree {
  const { name, v, body } = splitHead(tree)
  const [head] = partsOf(tree)
  const isThere = (name: string) => {
    const src = lookup(name)
    return typeof src === 'string' && src !== text
  }
  if (
    !name ||
    !v ||
    head?.kind !== 'call' ||
    !isThere(name) ||
    isDefinition({ name, params: [v] }, body, isThere)
  )
    return tree
  const sides = [{ kind: 'bracket' as const, open: '(' as const, rows: [[head]] }, body]
  return operation('=', ...sides.map((side) => substitute(side, { [v]: formula('x') })))
}

/** Writes the functions of other lines into one line. `expand` does the same, and their macros, for those lines. */
export function createInliner(lookup: Lookup, expand: (line: Tree) => Tree) {
  const known = new Map<string, GraphLineClass | null>()
  const underWay = new Set<string>()

  /** What the line of that name is; null when there is none. */
  function lineOf(name: string): GraphLineClass | null {
    if (underWay.has(name)) throw new Error(CIRCULAR)
    if (!known.has(name)) {
      const src = lookup(name)
      if (src === GONE) throw new Error(missing(name))
      if (src === SEVERAL) {
        throw new Error(`Hay varias curvas «${name} …»: escribe la etiqueta de una, p. ej. ${name[0]}1.`)
      }
      underWay.add(name)
      known.set(
        name,
        src === undefined ? null : classifyGraphLine(expand(normalizeGraphText(src, calledIn(lookup)))),
      )
      underWay.delete(name)
    }
    return known.get(name)!
  }

  /** With `f(2x)` and `f'(x)` written out. `own` is the function that the line itself defines. */
  function inlineCalls(tree: Tree, own?: string): Tree {
    const inlined = withParts(tree, (part) => inlineCalls(part, own))
    const called = inlined.kind === 'call' && calledFunction(inlined.name)
    if (!called || inlined.kind !== 'call') return inlined
    const { name, primes } = called
    if (name === own) throw new Error(CIRCULAR)
    const line = lineOf(name)
    const f = line && asUserFunction(line)
    if (!line) throw new Error(missing(name, primes ? '' : ` Un producto se escribe ${name}·(…).`))
    if (!f || inlined.parts.length !== 1) throw new Error(cannotUse(name))
    const value = f(inlined.parts[0]!, primes.length || undefined)
    return refuseLong(inlined.power ? formula('f^n', { f: value, n: inlined.power }) : value)
  }

  /** A whole line with its calls written out; the head of a definition is no call. */
  function inlineLine(tree: Tree): Tree {
    if (tree.kind === 'bracket' && !tree.open) {
      const [first, ...others] = tree.rows.flat()
      const { name } = splitHead(first!)
      if (others.some((other) => other.kind === 'operation' && other.sign === '='))
        throw new Error('Escribe cada ecuación en su propia línea.')
      return { ...tree, rows: [[inlineLine(first!), ...others.map((other) => inlineCalls(other, name))]] }
    }
    if (tree.kind !== 'operation' || tree.sign !== '=') return asCurve(tree)
    const { name } = splitHead(tree)
    const [head, body] = tree.parts as [Tree, Tree]
    if (nameIn(head) === 'y') return { ...tree, parts: [head, asCurve(body)] }
    const isHead = name || (head.kind === 'call' && body.kind === 'bracket')
    return { ...tree, parts: [isHead ? head : inlineCalls(head), inlineCalls(body, name)] }
  }

  /** Without a head, C(q)/q is a curve as C(q) = q² + 10 is, and no height with a slider q. */
  function asCurve(tree: Tree): Tree {
    const inlined = inlineCalls(tree)
    const isPlace = inlined.kind === 'bracket' && (inlined.open === '{' || !grouped(inlined))
    const isFormula = inlined.kind === 'call' ? isComputed(inlined.name) : !isPlace
    const v = isFormula && variableIn(tree)
    return v && !collectNames(inlined).has('x')
      ? inlineCalls(substitute(tree, { [v]: formula('x') }))
      : inlined
  }

  /** The letter of a function's definition, where the function is called with it. */
  function variableIn(tree: Tree): string | undefined {
    const line = tree.kind === 'call' && lineOf(tree.name.replace(/'+$/, ''))
    const v = line && line.kind === 'function' && line.parts.v
    return v && v !== 'y' && collectNames(inlineCalls(partsOf(tree)[0]!)).has(v)
      ? v
      : partsOf(tree).map(variableIn).find(Boolean)
  }

  /** What a macro or an area is given as a curve: the name of a line, or a line of its own. */
  function curveOf(arg: Tree): { line: GraphLineClass; name?: string } {
    const isCalled =
      arg.kind === 'call' && /^(?:x|theta)$/.test(nameIn(arg.parts[0]) ?? '') && /^[a-z]\d*$/i.test(arg.name)
    const name = isCalled ? arg.name : nameIn(arg)
    const isFree = name && !/^(?:[xyt]|theta)$/.test(name) && !graphConstantNames.has(name)
    const line = isFree ? (lineOf(name) ?? lineOf(`${name} =`)) : null
    if (line) return { line, name }
    if (isFree) throw new Error(missing(name, ` Una recta horizontal se escribe y = ${name}.`))
    return { line: classifyGraphLine(expand(arg)) }
  }

  function functionOf(arg: Tree): UserFunction {
    const { line, name } = curveOf(arg)
    const f = asUserFunction(line)
    if (!f) throw new Error(name ? cannotUse(name) : `«${writeText(arg)}» no es una función de x.`)
    return f
  }

  /** A function's name alone is no number: it would become a slider of the same name. */
  function refuseBareFunctions({ params }: GraphLineClass, own?: string) {
    for (const name of params) {
      if (name === own) throw new Error(ownName(name))
      const line = typeof lookup(name) === 'string' && lineOf(name)
      if (line && line.kind === 'function')
        throw new Error(`«${name}» es una función: escribe ${name}(${line.parts.v}).`)
    }
  }

  return { inlineCalls, inlineLine, curveOf, functionOf, refuseBareFunctions }
}

export type Inliner = ReturnType<typeof createInliner>

const cannotUse = (name: string) => `«${name}» no es una función de x (y = …): no se puede usar aquí.`

const isComputed = (name: string) => graphFunctionNames.has(name) || name === DERIVATIVE.call

const CIRCULAR = 'Referencia circular entre funciones definidas.'

const missing = (name: string, otherwise = '') =>
  name === 'r'
    ? 'No hay ninguna curva «r» en la lista: defínela antes, p. ej. r = 1 + cos θ.'
    : `No hay ninguna función «${name}» en la lista: defínela antes, p. ej. ${name}${/^[xy]$/.test(name) ? '(t) = t^2' : '(x) = x^2'}.${otherwise}`

const nameIn = (tree: Tree | undefined): string | undefined => {
  const inside = tree && tree.kind === 'bracket' ? grouped(tree) : tree
  return inside?.kind === 'name' ? inside.name : undefined
}

function asUserFunction({ kind, parts }: GraphLineClass): UserFunction | null {
  if (kind !== 'function') return null
  const body = writeCases(parts.branches)
  return (at, order) => {
    if (order === undefined) return substitute(body, { [parts.v]: at })
    const inside = substitute(body, { [parts.v]: { kind: 'name', name: DERIVATIVE.variable } })
    const n: Tree = { kind: 'number', digits: `${order}`, written: `${order}` }
    return { kind: 'call', name: DERIVATIVE.call, parts: [inside, n, at], isOwn: true }
  }
}
