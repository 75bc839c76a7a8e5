import { expandImplicitProducts, graphFunctionNames } from '../../../engines/text/graph-text.ts'
import { readCall, readTuple, splitGraphArgs } from './brackets.ts'
import {
  type Comparator,
  flipped,
  type ParsedCondition,
  parseConditions,
  parsePiecewise,
  splitChain,
} from './conditions.ts'
import { parseRangeSuffix } from './range-suffix.ts'

/** What a line of each kind is made of. The texts are normalised, their products written out. */
export interface PartsByKind {
  /** (x, y), (x, y, u_y) or (x, y, u_x, u_y). */
  scatter: { pts: number[][] }
  region: { args: string[] }
  slopefield: { expr: string }
  vectorfield: { P: string; Q: string }
  /** A plain function is one branch without a condition. */
  function: { v: string; branches: { cond: ParsedCondition | null; expr: string }[] }
  /** Holds where every `expr op 0` does; `explicit` when that is y against a function of x. */
  inequality: { system: Bound[]; explicit: Bound | null }
  vector: { x0: string; y0: string; x1: string; y1: string }
  parametric: { x: string; y: string; tmin: string; tmax: string }
  point: { x: string; y: string }
  /** With `auto` the curve is drawn over its period. */
  polar: { r: string; v: string; tmin: string; tmax: string; auto: boolean }
  /** The curve is where `expr` is 0. */
  implicit: { expr: string }
}

export type GraphKind = keyof PartsByKind

export type GraphLineClass = Shape & {
  /** The free names, sorted: each gets a slider. */
  params: string[]
}

/** Says what a normalised line is. Throws a sentence for the user when it is nothing that can be drawn. */
export function classifyGraphLine(text: string): GraphLineClass {
  if (!text) throw new Error('Escribe una expresión.')
  const names = new Set<string>()
  const line: Line = { text, names, expand: (piece) => expandImplicitProducts(piece, names) }
  let shape: Shape | null = null
  for (const form of FORMS) shape ??= form(line)
  shape ??= bareExpression(line)
  const own = ownVariables(shape)
  return { ...shape, params: [...names].filter((name) => !own.includes(name)).sort() }
}

/** The name that a line gives itself: the f of `f(x) = …`, the A of `A = (1, 2)`. */
export function nameOfLine(text: string): string | undefined {
  const name = splitHead(text).name ?? splitPair(splitGraphArgs(text)[0]!)?.name
  return name === 'x' || name === 'y' ? undefined : name
}

/** `f(x) = body` or `y1 = body` in its parts; of any other line, the body alone. */
export function splitHead(text: string): { name?: string; v?: string; body: string } {
  const headed = text.replace(/^(y_?\d+) ?=/i, '$1(x) =')
  const [, name, v, body] = /^([a-z]\w*) ?\( ?([a-z]|theta) ?\) ?=(.*)$/is.exec(headed) ?? []
  return name && !graphFunctionNames.has(name) ? { name, v, body: body!.trim() } : { body: text }
}

export const isAreaWord = (word: string) => /^([aAáÁ]rea|IntegralBetween)$/.test(word)

type Shape = { [Kind in GraphKind]: { kind: Kind; parts: PartsByKind[Kind] } }[GraphKind]

interface Bound {
  expr: string
  op: Comparator
}

interface Line {
  text: string
  /** The free names of all that has been expanded. */
  names: Set<string>
  expand(piece: string): string
}

/** The first that fits decides. */
const FORMS: ((line: Line) => Shape | null)[] = [
  data,
  area,
  slopeField,
  vectorField,
  piecewise,
  restrictedFunction,
  vector,
  curveOrPoint,
  inequality,
  equation,
]

function ownVariables(shape: Shape): string[] {
  if (shape.kind === 'function' || shape.kind === 'polar') return [shape.parts.v]
  if (shape.kind === 'parametric') return ['t']
  return shape.kind === 'vector' ? [] : ['x', 'y']
}

function argumentsOf(text: string, words: RegExp): string[] | null {
  const call = readCall(text)
  return call && words.test(call.word) ? call.args : null
}

function data({ text }: Line): Shape | null {
  const args = argumentsOf(text, /^(datos|puntos|data)$/i)
  if (!args) return null
  if (!args.length) throw new Error('datos(…) necesita al menos un punto.')
  const pts = args.map((arg) => readTuple(arg)?.map((number) => (number ? Number(number) : Number.NaN)) ?? [])
  if (!pts.every((point) => point.length >= 2 && point.length <= 4 && point.every(Number.isFinite))) {
    throw new Error('Usa datos((x1, y1), (x2, y2), …); con barras de error: (x, y, u_y) o (x, y, u_x, u_y).')
  }
  return { kind: 'scatter', parts: { pts } }
}

function area({ text }: Line): Shape | null {
  const call = readCall(text)
  if (!call || !isAreaWord(call.word)) return null
  if (call.args.length < 1 || call.args.length > 4) {
    throw new Error('Usa area(f, g), area(f, g, a, b), area(f, a, b) o area(r, θ1, θ2).')
  }
  return { kind: 'region', parts: { args: call.args } }
}

function slopeField({ text, expand }: Line): Shape | null {
  const args = argumentsOf(text, /^(slope|slopefield|pendientes?)$/i)
  const slope = args?.length === 1 ? args[0] : /^(?:y ?['′’]|dy ?\/ ?dx) ?=(.*)$/s.exec(text)?.[1]?.trim()
  if (slope === '') throw new Error('Falta un lado de la ecuación.')
  return slope ? { kind: 'slopefield', parts: { expr: expand(slope) } } : null
}

function vectorField({ text, expand }: Line): Shape | null {
  const args = argumentsOf(text, /^(vector ?field|campo( ?vectorial)?)$/i)
  if (!args) return null
  const [P, Q, ...more] = (args.length === 1 && readTuple(args[0]!)) || args
  if (!P || !Q || more.length) throw new Error('Usa vectorfield(P, Q), p. ej. vectorfield(-y, x).')
  return { kind: 'vectorfield', parts: { P: expand(P), Q: expand(Q) } }
}

/** The right side of `f(x) = …` or `y = …`, or else the whole text. */
function functionBody(text: string) {
  const { v = 'x', body } = splitHead(text)
  return { v, body: body.replace(/^y ?= ?/, '') }
}

function functionOf(v: string, branches: { cond: string | null; expr: string }[], line: Line): Shape {
  const { expand, names } = line
  const expandCondition = (parsed: ParsedCondition | null) =>
    parsed && {
      or: parsed.or.map(({ and }) => ({
        and: and.map(({ lhs, op, rhs }) => ({ lhs: expand(lhs), op, rhs: expand(rhs) })),
      })),
    }
  const expanded = branches.map(({ cond, expr }) => ({
    cond: cond === null ? null : expandCondition(parseConditions(cond)),
    expr: expand(expr),
  }))
  if (v !== 'y' && names.has('y')) {
    throw new Error('Para usar y escribe una ecuación, p. ej. y = x^2 o x^2 + y^2 = 9.')
  }
  return { kind: 'function', parts: { v, branches: expanded } }
}

function piecewise(line: Line): Shape | null {
  const { v, body } = functionBody(line.text)
  const branches = parsePiecewise(body)
  return branches && functionOf(v, branches, line)
}

function restrictedFunction(line: Line): Shape | null {
  const [base = '', cond = '', ...more] = splitGraphArgs(line.text)
  const { v, body } = functionBody(base)
  const mentions = (name: string) => new RegExp(`(?<![a-z])${name}(?![a-z])`).test(cond)
  const isOfCurve = v === 'x' && (mentions('t') || mentions('theta'))
  if (more.length || !/[<>]/.test(cond) || !mentions(v) || isOfCurve) return null
  if (/[<>=]/.test(body) || splitPair(base)) return null
  return functionOf(v, [{ cond, expr: body }], line)
}

function vector({ text, expand }: Line): Shape | null {
  const pairs = argumentsOf(text, /^vector$/i)?.map(readTuple)
  if (!pairs) return null
  if (!pairs.length || pairs.length > 2 || !pairs.every((pair) => pair?.length === 2)) {
    throw new Error('Usa vector((x0,y0),(x1,y1)) o vector((x,y)).')
  }
  const [x0, y0, x1, y1] = ['0', '0', ...(pairs.flat() as string[])].slice(-4).map(expand)
  return { kind: 'vector', parts: { x0: x0!, y0: y0!, x1: x1!, y1: y1! } }
}

function splitPair(text: string): { name?: string; pair: string[] } | null {
  const [, name, rest = ''] = /^(?:([a-z]\w*)(?: ?\(t\))? ?= ?)?(\(.*)$/is.exec(text) ?? []
  const pair = readTuple(rest)
  return pair?.length === 2 ? { name, pair } : null
}

/** All that may take a range of its parameter; no line with a comma gets past here. */
function curveOrPoint({ text, names, expand }: Line): Shape | null {
  const { base, v, min, max } = parseRangeSuffix(text)
  if (splitGraphArgs(base).length > 1) {
    throw new Error('No entiendo la coma. Para un rango usa: (x(t), y(t)), 0 <= t <= 2pi')
  }
  const range = () => ({ tmin: expand(min || '0'), tmax: expand(max || '2*pi') })
  const named = splitPair(base)
  if (named) {
    const [x, y] = named.pair.map(expand) as [string, string]
    if (names.has('t')) return { kind: 'parametric', parts: { x, y, ...range() } }
    if (names.has('x') || names.has('y')) {
      throw new Error('Un punto no puede depender de x o y. Para curvas usa el parámetro t.')
    }
    const isVector = /^[a-z]/.test(named.name ?? '')
    if (!min && isVector) return { kind: 'vector', parts: { x0: '0', y0: '0', x1: x, y1: y } }
    if (!min) return { kind: 'point', parts: { x, y } }
  }
  const radius = /^r(?: ?\(theta\))? ?= ?(.+)$/s.exec(base)?.[1]
  if (radius && v !== 'x') {
    const r = expand(radius)
    const angle = names.has('t') && !names.has('theta') ? 't' : 'theta'
    return { kind: 'polar', parts: { r, v: angle, ...range(), auto: !min } }
  }
  if (min) throw new Error('El rango solo aplica a curvas paramétricas o polares.')
  return null
}

function inequality({ text, expand }: Line): Shape | null {
  const chain = splitChain(text)
  if (!/[<>]/.test(text) || (chain.length === 1 && !/&&|\|\|/.test(text))) return null
  if (chain.length === 3 && chain.includes('')) throw new Error('Falta un lado de la inecuación.')
  const [alternative, ...others] = parseConditions(text)!.or
  if (others.length) throw new Error('Entre inecuaciones usa && (y lógico); || aún no está soportado.')
  const system = alternative!.and.map(({ lhs, op, rhs }) => ({
    expr: `(${expand(lhs)})-(${expand(rhs)})`,
    op,
  }))
  const { lhs, op, rhs } = alternative!.and[0]!
  const solved = system.length === 1 ? solvedForY(lhs, rhs) : null
  const explicit = solved === null ? null : { expr: expand(solved), op: lhs === 'y' ? op : flipped(op) }
  return { kind: 'inequality', parts: { system, explicit } }
}

function equation(line: Line): Shape | null {
  const [lhs = '', ...rest] = splitGraphArgs(line.text, ['='])
  if (!rest.length) return null
  const rhs = rest.join('=')
  if (!lhs || !rhs) throw new Error('Falta un lado de la ecuación.')
  const { v } = splitHead(line.text)
  if (v) return functionOf(v, [{ cond: null, expr: rhs }], line)
  const solved = solvedForY(lhs, rhs)
  if (solved !== null) return functionOf('x', [{ cond: null, expr: solved }], line)
  const expr = `(${line.expand(lhs)})-(${line.expand(rhs)})`
  if (!line.names.has('x') && !line.names.has('y')) {
    throw new Error(
      'La ecuación necesita x o y, en minúscula. Una polar se escribe r = …; las demás letras se fijan con su deslizador.',
    )
  }
  return { kind: 'implicit', parts: { expr } }
}

function bareExpression(line: Line): Shape {
  return functionOf('x', [{ cond: null, expr: line.text }], line)
}

/** The side that y stands alone against, when y is not in it. */
function solvedForY(lhs: string, rhs: string): string | null {
  const other = lhs === 'y' ? rhs : rhs === 'y' ? lhs : null
  const names = new Set<string>()
  if (other !== null) expandImplicitProducts(other, names)
  return names.has('y') ? null : other
}
