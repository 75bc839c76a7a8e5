import { capitalAxis } from '../../../engines/text/wording.ts'
import { greekNames, withGreekSigns } from '../../../engines/tree/names.ts'
import { operation, partsOf, substitute, type Tree } from '../../../engines/tree/tree.ts'
import {
  type Comparator,
  type Comparison,
  flipped,
  isCondition,
  type ParsedCondition,
  parseConditions,
  parsePiecewise,
} from './conditions.ts'
import { collectNames, formula, graphConstantNames, graphFunctionNames, itemsOf } from './line.ts'

/** What a line of each kind is made of. */
export interface PartsByKind {
  /** (x, y), (x, y, u_y) or (x, y, u_x, u_y). */
  scatter: { pts: number[][] }
  region: { args: Tree[] }
  slopefield: { expr: Tree }
  vectorfield: { P: Tree; Q: Tree }
  /** A plain function is one branch without a condition. */
  function: { v: string; branches: { cond: ParsedCondition | null; expr: Tree }[] }
  /** Holds where every `expr op 0` does; `explicit` when that is y against a function of x. */
  inequality: { system: Bound[]; explicit: Bound | null }
  vector: { x0: Tree; y0: Tree; x1: Tree; y1: Tree }
  parametric: { x: Tree; y: Tree; tmin: Tree; tmax: Tree }
  point: { x: Tree; y: Tree }
  /** With `auto` the curve is drawn over its period. */
  polar: { r: Tree; v: string; tmin: Tree; tmax: Tree; auto: boolean }
  /** The curve is where `expr` is 0. */
  implicit: { expr: Tree }
}

export type GraphKind = keyof PartsByKind

export type GraphLineClass = Shape & {
  /** The free names, sorted: each gets a slider. */
  params: string[]
}

/** Says what a line is. Throws a sentence for the user when it is nothing that can be drawn. */
export function classifyGraphLine(tree: Tree): GraphLineClass {
  const names = new Set<string>()
  const line: Line = {
    tree,
    names,
    uses(piece) {
      collectNames(piece, names)
      return piece
    },
  }
  let shape: Shape | null = null
  for (const form of FORMS) shape ??= form(line)
  shape ??= functionOf('x', [{ cond: null, expr: tree }], line)
  const own = ownVariables(shape)
  const axis = /^(?:function|implicit|inequality)$/.test(shape.kind)
    ? own.find((name) => /[xy]/.test(name) && !names.has(name) && names.has(name.toUpperCase()))
    : undefined
  if (axis) throw new Error(capitalAxis(axis))
  return { ...shape, params: [...names].filter((name) => !own.includes(name)).sort() }
}

/** The name that a line gives itself: the f of `f(x) = …`, the A of `A = (1, 2)`. */
export function nameOfLine(tree: Tree): string | undefined {
  const [first] = itemsOf(tree)
  const name = splitHead(first!).name ?? splitPair(first!)?.name
  return name === 'x' || name === 'y' ? undefined : name
}

/** `f(x) = body`, `y1 = body` or `F = kx` in its parts; of any other line, the body alone. */
export function splitHead(tree: Tree): { name?: string; v?: string; body: Tree } {
  const [head, body] = sidesOf(tree)
  if (head?.kind === 'name' && (/^y_?\d+$/i.test(head.name) || (isFreeName(head.name) && isOfX(body!))))
    return { name: asCalled(head.name), v: 'x', body: body! }
  const [v, ...more] = head?.kind === 'call' ? head.parts : []
  const isHead = head?.kind === 'call' && v?.kind === 'name' && !more.length && /^\p{L}\w*$/u.test(head.name)
  return isHead && !graphFunctionNames.has(head.name)
    ? { name: head.name, v: v.name, body: body! }
    : { body: tree }
}

/** In φ(x) the letter itself is the name. */
const asCalled = (name: string) => (withGreekSigns(name).length === 1 ? withGreekSigns(name) : name)

/** Not so the π of π = 2x, an equation. */
const isFreeName = (name: string) => !/^[xyXY]$/.test(name) && !graphConstantNames.has(name)

/** Whether it is a formula with x and without y. The other letters have their sliders. */
const isOfX = (tree: Tree) => !splitPair(tree) && hasName(tree, 'x') && !hasName(tree, 'y')

const hasName = (tree: Tree, name: string): boolean =>
  isName(tree, name) || partsOf(tree).some((part) => hasName(part, name))

export const isAreaWord = (word: string) => /^(?:[aá]rea|IntegralBetween)$/i.test(word)

type Shape = { [Kind in GraphKind]: { kind: Kind; parts: PartsByKind[Kind] } }[GraphKind]

interface Bound {
  expr: Tree
  op: Comparator
}

interface Line {
  tree: Tree
  /** The free names of all that is used. */
  names: Set<string>
  uses(piece: Tree): Tree
}

/** The first that fits decides. */
const FORMS: ((line: Line) => Shape | null)[] = [
  data,
  area,
  slopeField,
  vectorField,
  piecewise,
  restrictedFunction,
  inequality,
  vector,
  curveOrPoint,
  equation,
]

function ownVariables(shape: Shape): string[] {
  if (shape.kind === 'function' || shape.kind === 'polar') return [shape.parts.v]
  if (shape.kind === 'parametric') return ['t']
  return shape.kind === 'vector' ? [] : ['x', 'y']
}

/** Both sides of an equation; none of anything else. */
const sidesOf = (tree: Tree): Tree[] => (tree.kind === 'operation' && tree.sign === '=' ? tree.parts : [])

const isName = (tree: Tree | undefined, name: string) => tree?.kind === 'name' && tree.name === name

/** r(θ) or r₁(θ). */
const isRadius = (tree: Tree | undefined) =>
  tree?.kind === 'call' && /^r(?:_?\d+)?$/.test(tree.name) && isName(tree.parts[0], 'theta')

function argumentsOf(tree: Tree, words: RegExp): Tree[] | null {
  return tree.kind === 'call' && words.test(tree.name) ? tree.parts : null
}

function data({ tree }: Line): Shape | null {
  const args = argumentsOf(tree, /^(?:datos|puntos|data)$/i)
  if (!args) return null
  if (!args.length) throw new Error('datos(…) necesita al menos un punto.')
  const pts = args.map((arg) => itemsOf(arg, '(').map(plainNumber))
  if (!pts.every((point) => point.length >= 2 && point.length <= 4 && point.every(Number.isFinite))) {
    throw new Error('Usa datos((x1, y1), (x2, y2), …); con barras de error: (x, y, u_y) o (x, y, u_x, u_y).')
  }
  return { kind: 'scatter', parts: { pts } }
}

/** Of a number with its sign: a sheet sends thousands. */
function plainNumber(tree: Tree): number {
  if (tree.kind === 'number') return Number(tree.digits)
  return tree.kind === 'operation' && tree.sign === '-' && tree.parts.length === 1
    ? -plainNumber(tree.parts[0]!)
    : Number.NaN
}

function area({ tree }: Line): Shape | null {
  const args = tree.kind === 'call' && isAreaWord(tree.name) && tree.parts
  if (!args) return null
  if (args.length < 1 || args.length > 4) {
    throw new Error('Usa area(f, g), area(f, g, a, b), area(f, a, b) o area(r, θ1, θ2).')
  }
  return { kind: 'region', parts: { args } }
}

function slopeField({ tree, uses }: Line): Shape | null {
  const args = argumentsOf(tree, /^(?:slope|slopefield|pendientes?)$/i)
  const [head, right] = sidesOf(tree)
  const slope = args?.length === 1 ? args[0] : right && slopeOf(head!, right)
  return slope ? { kind: 'slopefield', parts: { expr: uses(slope) } } : null
}

/** What y′, dy/dx or dP/dt is. The field is that of y over x, whatever their letters. */
function slopeOf(head: Tree, right: Tree): Tree | undefined {
  if (head.kind !== 'operation') return undefined
  const names = head.parts.map((part) => (part.kind === 'name' ? part.name : ''))
  if (head.sign === "'" && names[0] === 'y')
    return collectNames(right).has('x') ? right : substitute(right, { t: X })
  if (head.sign !== '/' || !names.every((name) => /^d\p{L}$/u.test(name))) return undefined
  const [y, x] = names.map((name) => greekNames.get(name[1]!) ?? name[1]!) as [string, string]
  // y goes up: dx/dy is no slope here.
  if (x === 'y') return undefined
  const isFree = (name: string) => name === y || name === x || !collectNames(right).has(name)
  return ['x', 'y'].every(isFree) ? substitute(right, { [y]: Y, [x]: X }) : undefined
}

function vectorField({ tree, uses }: Line): Shape | null {
  const args = argumentsOf(tree, /^(?:vector ?field|vectorial|field|campo)$/i)
  if (!args) return null
  const [P, Q, ...more] = args.length === 1 ? itemsOf(args[0]!, '(') : args
  if (!P || !Q || more.length) throw new Error('Usa vectorfield(P, Q), p. ej. vectorfield(-y, x).')
  return { kind: 'vectorfield', parts: { P: uses(P), Q: uses(Q) } }
}

/** The right side of `f(x) = …` or `y = …`, or else the whole. */
function functionBody(tree: Tree) {
  const { v = 'x', body } = splitHead(tree)
  const [left, right] = sidesOf(body)
  return { v, body: isName(left, 'y') ? right! : body }
}

function functionOf(v: string, branches: { cond: Tree | null; expr: Tree }[], line: Line): Shape {
  const { uses, names } = line
  const used = branches.map(({ cond, expr }) => {
    const parsed = cond && parseConditions(cond)
    for (const { lhs, rhs } of parsed?.or.flatMap(({ and }) => and) ?? []) [lhs, rhs].forEach(uses)
    return { cond: parsed, expr: uses(expr) }
  })
  if (v !== 'y' && names.has('y')) {
    throw new Error('Para usar y escribe una ecuación, p. ej. y = x^2 o x^2 + y^2 = 9.')
  }
  return { kind: 'function', parts: { v, branches: used } }
}

function piecewise(line: Line): Shape | null {
  const [first, ...others] = itemsOf(line.tree)
  const { v, body } = functionBody(first!)
  const branches = parsePiecewise(
    others.length ? { kind: 'bracket', open: '', rows: [[body, ...others]] } : body,
  )
  return branches && functionOf(v, branches, line)
}

function restrictedFunction(line: Line): Shape | null {
  const [base, cond, ...more] = itemsOf(line.tree)
  if (!cond || more.length || !isCondition(cond) || isRadius(sidesOf(base!)[0])) return null
  const { v, body } = functionBody(base!)
  const mentioned = collectNames(cond)
  const isOfCurve = v === 'x' && (mentioned.has('t') || mentioned.has('theta'))
  if (!mentioned.has(v) || isOfCurve) return null
  if (sidesOf(body).length || isCondition(body) || splitPair(base!)) return null
  return functionOf(v, [{ cond, expr: body }], line)
}

function vector({ tree, uses }: Line): Shape | null {
  const pairs = argumentsOf(tree, /^vector$/i)?.map((arg) => itemsOf(arg, '('))
  if (!pairs) return null
  if (!pairs.length || pairs.length > 2 || !pairs.every((pair) => pair.length === 2)) {
    throw new Error('Usa vector((x0,y0),(x1,y1)) o vector((x,y)).')
  }
  const [x0, y0, x1, y1] = [ZERO, ZERO, ...pairs.flat()].slice(-4).map(uses)
  return { kind: 'vector', parts: { x0: x0!, y0: y0!, x1: x1!, y1: y1! } }
}

const [X, Y] = [formula('x'), formula('y')]
const ZERO = formula('0')
const TURN = formula('2pi')

function splitPair(tree: Tree): { name?: string; pair: Tree[] } | null {
  const [head, right] = sidesOf(tree)
  const pair = itemsOf(right ?? tree, '(')
  if (pair.length !== 2) return null
  if (!head) return { pair }
  const isNamed = head.kind === 'name' || (head.kind === 'call' && isName(head.parts[0], 't'))
  return isNamed ? { name: head.name, pair } : null
}

/** The `a < t < b` behind a curve. */
function rangeOf(tree: Tree | undefined): { v: string; min: Tree; max: Tree } | null {
  if (tree?.kind !== 'operation' || !/^<=?$/.test(tree.sign)) return null
  const [low, ...others] = parseConditions(tree)!.or[0]!.and
  const [high, ...more] = others
  const v = low!.rhs.kind === 'name' && low!.rhs.name
  return high && !more.length && v && /^(?:x|t|theta)$/.test(v) && low!.op[0] === '<'
    ? { v, min: low!.lhs, max: high.rhs }
    : null
}

/** All that may take a range of its parameter; no line with a comma gets past here. */
function curveOrPoint({ tree, names, uses }: Line): Shape | null {
  const [base, suffix, ...more] = itemsOf(tree)
  const range = rangeOf(suffix)
  if (more.length || (suffix && !range)) {
    throw new Error(
      'No entiendo la coma o el punto y coma. Cada curva va en su propia línea, y un rango así: (x(t), y(t)), 0 <= t <= 2pi',
    )
  }
  const ends = () => ({ tmin: uses(range?.min ?? ZERO), tmax: uses(range?.max ?? TURN) })
  const named = splitPair(base!)
  if (named) {
    const [x, y] = named.pair.map(uses) as [Tree, Tree]
    if (names.has('t')) return { kind: 'parametric', parts: { x, y, ...ends() } }
    if (names.has('x') || names.has('y')) {
      throw new Error('Un punto no puede depender de x o y. Para curvas usa el parámetro t.')
    }
    const isVector = /^[a-z]/.test(named.name ?? '')
    if (!range && isVector) return { kind: 'vector', parts: { x0: ZERO, y0: ZERO, x1: x, y1: y } }
    if (!range) return { kind: 'point', parts: { x, y } }
  }
  const [head, radius] = sidesOf(base!)
  if ((isName(head, 'r') || isRadius(head)) && range?.v !== 'x' && !isOfX(radius!)) {
    const r = uses(radius!)
    const angle = names.has('t') && !names.has('theta') ? 't' : 'theta'
    return { kind: 'polar', parts: { r, v: angle, ...ends(), auto: !range } }
  }
  if (range) throw new Error('El rango solo aplica a curvas paramétricas o polares.')
  return null
}

const difference = ({ lhs, rhs }: Pick<Comparison, 'lhs' | 'rhs'>) => operation('-', lhs, rhs)

/** One, or a system: `x + y ≤ 4, x ≥ 0`. */
function inequality({ tree, uses }: Line): Shape | null {
  const items = itemsOf(tree)
  if (!items.every(isCondition)) return null
  const comparisons = items.flatMap((item) => {
    const [alternative, ...others] = parseConditions(item)!.or
    if (others.length) throw new Error('Entre inecuaciones usa && (y lógico); || aún no está soportado.')
    return alternative!.and
  })
  const system = comparisons.map((one) => ({ expr: uses(difference(one)), op: one.op }))
  const { lhs, op, rhs } = comparisons[0]!
  const solved = system.length === 1 ? solvedForY(lhs, rhs) : null
  const explicit = solved && { expr: solved, op: isName(lhs, 'y') ? op : flipped(op) }
  return { kind: 'inequality', parts: { system, explicit } }
}

function equation(line: Line): Shape | null {
  const [lhs, rhs] = sidesOf(line.tree)
  if (!lhs || !rhs) return null
  const { v } = splitHead(line.tree)
  if (v) return functionOf(v, [{ cond: null, expr: rhs }], line)
  const solved = solvedForY(lhs, rhs)
  if (solved) return functionOf('x', [{ cond: null, expr: solved }], line)
  const expr = line.uses(difference({ lhs, rhs }))
  if (!line.names.has('x') && !line.names.has('y')) {
    const [name, ...others] = line.names
    const last = others.at(-1)
    // ρ = 2 sen θ is rather a polar curve.
    if (isName(lhs, name!) && last && isFreeName(name!) && !line.names.has('theta'))
      throw new Error(
        `¿De qué letra depende? Escribe, por ejemplo, ${withGreekSigns(name!.replace(`_${last}`, ''))}(${withGreekSigns(last)}) = … Las demás tendrán su deslizador.`,
      )
    throw new Error(
      'La ecuación necesita x o y, en minúscula. Una polar se escribe r = …; las demás letras se fijan con su deslizador.',
    )
  }
  return { kind: 'implicit', parts: { expr } }
}

/** The side that y stands alone against, when y is not in it. */
function solvedForY(lhs: Tree, rhs: Tree): Tree | null {
  const other = isName(lhs, 'y') ? rhs : isName(rhs, 'y') ? lhs : null
  return other && !collectNames(other).has('y') ? other : null
}
