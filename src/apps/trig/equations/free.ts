/** Any equation or inequation with one letter, solved with numbers on an interval. */
import {
  isConditionalNode,
  isFunctionNode,
  isOperatorNode,
  isParenthesisNode,
  isSymbolNode,
  type MathNode,
} from 'mathjs'
import type { Failure } from '../../../engines/engine.ts'
import { findLandmarks } from '../../../engines/numeric/analysis/landmarks.ts'
import type { Landmarks } from '../../../engines/numeric/analysis/search.ts'
import { compileTree } from '../../../engines/numeric/compile.ts'
import { type Formula, readFormula } from '../../../engines/numeric/formula.ts'
import { calleeOf } from '../../../engines/numeric/tree-checks.ts'
import { askDegrees, lostDegreesIn } from '../../../engines/tree/lost-degrees.ts'

export interface Relation {
  ok: true
  /** Its only letter, as the engines write it: theta for θ. */
  variable: string
  left: Formula
  right: Formula
  sign: '=' | '<' | '<=' | '>' | '>='
}

/** A stretch on which a relation holds; a single point when its ends are one. */
export interface Piece {
  from: number
  to: number
  hasFrom: boolean
  hasTo: boolean
}

export interface SolutionSet {
  pieces: Piece[]
  /** The single points where the sides meet. */
  roots: number[]
  /** The sides are equal wherever both have a value. */
  isIdentity: boolean
  /** False when the sides are too wild for the work allowed: there may be more. */
  complete: boolean
}

export function readRelation(text: string, written?: readonly string[]): Relation | Failure {
  const parts = text
    .replaceAll('≤', '<=')
    .replaceAll('≥', '>=')
    .split(/([<>]=|[<>]|(?<!!)=)/)
  const sign = parts[1]
  if (!sign) return { ok: false, error: 'Falta «=», «<» o «>».' }
  if (parts.length > 3) return { ok: false, error: 'Escribe un solo signo «=», «<» o «>».' }
  const typed = [parts[0]!, parts[2]!]
  const read = (variables: string[]) =>
    typed.map((part) => readFormula(part, variables, { parameters: 'free', written }))
  const letters = new Set(read([]).flatMap((side) => (side.ok ? side.params : [])))
  const [variable = 'x', another] = letters
  const [left, right] = read([variable])
  if (!left!.ok) return left!
  if (!right!.ok) return right!
  if (another) return { ok: false, error: 'Usa una sola letra: la de la incógnita.' }
  if (!letters.size) return { ok: false, error: 'Escribe la incógnita como x.' }
  const degrees = typed.map(lostDegreesIn).find(Boolean)
  if (degrees) return { ok: false, error: askDegrees(degrees) }
  return { ok: true, variable, left: left!, right: right!, sign: sign as Relation['sign'] }
}

/** Cuts the interval wherever the truth of the relation can change, and judges each cut and each stretch between two. */
export function solveRelation(relation: Relation, lo: number, hi: number): SolutionSet {
  const { left, right, sign } = relation
  const gaps = findGaps(relation, lo, hi)
  const marks =
    landmarksOfFactors(relation, lo, hi) ??
    landmarksBetween(gaps, left, right, lo, hi) ??
    findLandmarks(left.fn, lo, hi, { minus: right.fn, samples: 4000 })
  const blur = (x: number) => Math.max(Math.min(1e-9 * Math.abs(x), 1e-6 * (hi - lo)), 1e-15 * (hi - lo))
  const cuts = mergeCuts(blur, {
    end: [lo, hi],
    undefined: [...gaps.places, ...marks.poles, ...marks.holes],
    root: marks.roots,
    edge: marks.edges,
    plain: [...marks.jumps, ...marks.zeroSpans.flat()],
  })
  // An unfinished search says nothing of what lies past its last finding.
  const reached = marks.complete
    ? hi
    : Math.max(lo, ...[marks.roots, marks.poles, marks.edges].map((list) => list.at(-1) ?? lo))

  const jumps = new Set(marks.jumps)
  const allowsEqual = sign.includes('=')
  const difference = (x: number) => left.fn(x) - right.fn(x)
  function holdsAt(x: number): boolean {
    const value = difference(x)
    if (Number.isNaN(value)) return false
    const isZero = marks.zeroSpans.some(([from, to]) => x >= from && x <= to) && !jumps.has(x)
    if (isZero || value === 0) return allowsEqual
    return sign.includes(value < 0 ? '<' : '>')
  }
  function holdsAtCut({ x, kinds }: Cut): boolean {
    if (kinds.has('undefined')) return false
    if (kinds.has('root')) return allowsEqual
    // Rounding may put an edge of the domain just outside it.
    const isOutside = (kinds.has('edge') || kinds.has('end')) && Number.isNaN(difference(x))
    return isOutside ? holdsAt(x - blur(x)) || holdsAt(x + blur(x)) : holdsAt(x)
  }

  const pieces: Piece[] = []
  let heldBefore = false
  for (const [index, cut] of cuts.entries()) {
    const { x } = cut
    if (x > reached + blur(x)) break
    const next = cuts[index + 1]?.x
    const holdsHere = holdsAtCut(cut)
    const holdsAfter = next !== undefined && next <= reached + blur(next) && holdsAt(x + 0.4142 * (next - x))
    if (heldBefore) Object.assign(pieces.at(-1)!, { to: x, hasTo: holdsHere })
    if (holdsHere ? !heldBefore : holdsAfter)
      pieces.push({ from: x, to: x, hasFrom: holdsHere, hasTo: holdsHere })
    heldBefore = holdsAfter
  }
  // A root can lie nearer to a pole than the search resolves, as that of tan x = 10⁹.
  const hidesRoot = cuts.some(({ x, kinds }, index) =>
    [cuts[index - 1], cuts[index + 1]].some((other) => {
      if (!other || !kinds.has('undefined')) return false
      const near = difference(x + Math.sign(other.x - x) * Math.max(1e-14 * Math.abs(x), 1e-300))
      return Math.abs(near) > 1e6 && near * difference(x + 0.4142 * (other.x - x)) < 0
    }),
  )
  const roots = cuts.filter(({ kinds }) => kinds.has('root') && !kinds.has('undefined')).map(({ x }) => x)
  return {
    pieces,
    roots,
    isIdentity: marks.zeroThroughout && marks.complete,
    complete: marks.complete && gaps.complete && !hidesRoot,
  }
}

/**
 * Those of a product that is compared with 0. Around the threefold root of cos x·(1 − sen x) its values are all rounding,
 * while each factor has a plain root there.
 */
function landmarksOfFactors(
  { variable, left, right }: Relation,
  lo: number,
  hi: number,
): Landmarks | undefined {
  const product = `${right.tree}` === '0' ? left.tree : `${left.tree}` === '0' ? right.tree : undefined
  const factors = product ? factorsOf(product).filter((factor) => varies(factor, variable)) : []
  if (!factors.length || factors[0] === product) return
  const fns = factors.map((factor) => compileTree(factor, [variable], {}, { real: true }))
  const each = fns.map((fn) => findLandmarks(fn, lo, hi, { samples: 4000 }))
  // Rounding may put an edge of the domain just outside it.
  const hasValue = (x: number) =>
    fns.every((fn) => [x, x - 1e-9, x + 1e-9].some((near) => !Number.isNaN(fn(near))))
  const marks = gathered(each)
  return {
    ...marks,
    roots: marks.roots.filter(hasValue),
    zeroThroughout: each.some(({ zeroThroughout }) => zeroThroughout),
  }
}

/**
 * Those clear of the places where a denominator vanishes: beside π/2, values of cos x/(1 − sen x) are all rounding, in which a
 * search gets lost. Nothing where a solution may hide there, or where the sides come together, as (1 − cos x)/sin²x and 1/2 do at 0.
 */
function landmarksBetween(
  { places, complete }: Gaps,
  { fn: left }: Formula,
  { fn: right }: Formula,
  lo: number,
  hi: number,
): Landmarks | undefined {
  const margin = 1e-5 * (hi - lo)
  function isPlainBeside(gap: number): boolean {
    return [-margin, margin]
      .filter((step) => gap + step > lo && gap + step < hi)
      .every((step) => {
        const differences = [1, 2, 3, 5, 8].map((part) => left(gap + step / part) - right(gap + step / part))
        const isFarFromZero = Math.abs(differences[0]!) > 1e-3 * Math.abs(left(gap + step))
        return (
          isFarFromZero && differences.slice(1).every((next, index) => next / differences[index]! > 0.999)
        )
      })
  }
  if (!complete || !places.length || !places.every(isPlainBeside)) return
  const borders = [lo, ...places.flatMap((gap) => [gap - margin, gap + margin]), hi]
  const samples = 200 + Math.round(4000 / places.length)
  return gathered(
    borders.flatMap((from, index) => {
      const to = borders[index + 1]!
      return index % 2 === 0 && from < to ? [findLandmarks(left, from, to, { minus: right, samples })] : []
    }),
  )
}

function gathered(found: Landmarks[]): Landmarks {
  const all = (kind: 'roots' | 'poles' | 'jumps' | 'holes' | 'edges') => found.flatMap((marks) => marks[kind])
  return {
    roots: all('roots'),
    poles: all('poles'),
    jumps: all('jumps'),
    holes: all('holes'),
    edges: all('edges'),
    zeroSpans: found.flatMap(({ zeroSpans }) => zeroSpans),
    zeroThroughout: found.every(({ zeroThroughout }) => zeroThroughout),
    complete: found.every(({ complete }) => complete),
  }
}

function factorsOf(tree: MathNode): MathNode[] {
  if (isParenthesisNode(tree)) return factorsOf(tree.content)
  if (!isOperatorNode(tree)) return [tree]
  const [first, second] = tree.args as MathNode[]
  if (tree.fn === 'multiply') return [first!, second!].flatMap(factorsOf)
  if (tree.fn === 'unaryMinus') return factorsOf(first!)
  return tree.fn === 'pow' && Number(`${second}`) > 0 ? factorsOf(first!) : [tree]
}

type CutKind = 'end' | 'undefined' | 'root' | 'edge' | 'plain'

interface Cut {
  x: number
  kinds: Set<CutKind>
}

/** In order. Places that cannot be told apart are one cut, at the place of the kind that is listed first. */
function mergeCuts(blur: (x: number) => number, places: Record<CutKind, number[]>): Cut[] {
  const all = Object.entries(places).flatMap(([kind, list], rank) =>
    list.map((x) => ({ x, kind: kind as CutKind, rank })),
  )
  const cuts: (Cut & { rank: number })[] = []
  for (const { x, kind, rank } of all.sort((p, q) => p.x - q.x)) {
    const last = cuts.at(-1)
    if (!last || x - last.x > blur(x)) cuts.push({ x, rank, kinds: new Set([kind]) })
    else {
      last.kinds.add(kind)
      if (rank < last.rank) Object.assign(last, { x, rank })
    }
  }
  return cuts
}

interface Gaps {
  /** In order. */
  places: number[]
  complete: boolean
}

/**
 * Where a formula divides by zero or takes the logarithm of it. Values cannot show these places: no double is π/2, so
 * tan x · cos x has the value 1 there.
 */
function findGaps({ variable, left, right }: Relation, lo: number, hi: number): Gaps {
  const divisors = new Map<string, (x: number) => number>()
  function note(inner: MathNode, outer: keyof typeof OUTER) {
    if (!varies(inner, variable)) return
    const fn = compileTree(inner, [variable], {}, { real: true })
    divisors.set(`${outer} ${inner}`, (x) => OUTER[outer](fn(x)))
  }
  function visit(node: MathNode) {
    // A branch is not evaluated where its condition fails.
    if (isConditionalNode(node)) return
    if (isOperatorNode(node) && node.fn === 'divide') note(node.args[1]!, 'itself')
    if (isOperatorNode(node) && node.fn === 'pow' && compileTree(node.args[1]!, [variable])(Number.NaN) < 0) {
      note(node.args[0]!, 'itself')
    }
    const outer = isFunctionNode(node) && UNDEFINED_AT_ZERO_OF.get(calleeOf(node))
    if (outer) note(node.args[0]!, outer)
    node.forEach(visit)
  }
  visit(left.tree)
  visit(right.tree)
  const maxEvaluations = 150_000 / Math.max(1, divisors.size)
  const found = [...divisors.values()].map((fn) => findLandmarks(fn, lo, hi, { maxEvaluations }))
  return {
    places: found.flatMap(({ roots }) => roots).sort((one, other) => one - other),
    complete: found.every(({ complete }) => complete),
  }
}

const varies = (tree: MathNode, variable: string) =>
  tree.filter((node) => isSymbolNode(node) && node.name === variable).length > 0

const OUTER = { sin: Math.sin, cos: Math.cos, itself: (u: number) => u }

const UNDEFINED_AT_ZERO_OF = new Map<string, keyof typeof OUTER>([
  ['tan', 'cos'],
  ['sec', 'cos'],
  ['cot', 'sin'],
  ['csc', 'sin'],
  ...['ln', 'log', 'log10', 'log2'].map((name) => [name, 'itself'] as const),
])
