import {
  addDimensions,
  type DimensionVector,
  isDimensionless,
  sameDimension,
  scaleDimension,
  subtractDimensions,
  withoutAngle,
} from '../dimensions.ts'
import { evaluateUnitsNode } from '../language/evaluate.ts'
import type { UnitsNode } from '../language/parser.ts'
import type { Quantity } from '../quantity.ts'
import { kindOf, type Reading, spellOut } from './name-readings.ts'

/** How the names of a formula are read, and its kinds of quantities. */
export type Choice = ReadonlyMap<string, Reading>

/**
 * A dimension that an expression may have, and the likeliest choice that gives it. The usual readings cost nothing. None stands
 * for any: the expression has a free name.
 */
interface Possibility {
  dim: DimensionVector | null
  choice: Choice
  cost: number
}

/** More of them are not followed for one expression. */
const MOST_POSSIBILITIES = 200

/** How many pairs of possibilities all searches for one answer may still try: somebody is waiting. */
export interface Effort {
  left: number
}

/**
 * The likeliest choice with which all members have one dimension. `isComplete` says that there is no other where none was
 * found. A free name may be a quantity of any kind.
 */
export function findChoice(
  members: readonly UnitsNode[],
  readingsOf: (name: string) => readonly Reading[],
  vars: Readonly<Record<string, Quantity>>,
  effort: Effort,
  isFree = (_name: string) => false,
): { found?: Possibility; isComplete: boolean } {
  let isComplete = true
  const names = members.flatMap(namesIn)
  const repeated = new Map<string, boolean>()
  function isRepeated(name: string): boolean {
    if (!repeated.has(name))
      repeated.set(name, names.filter((word) => word.includes(name) || kindOf(word) === name).length > 1)
    return repeated.get(name)!
  }

  function possibilities(node: UnitsNode): Possibility[] {
    const [name, exponent] = wordOf(node)
    if (name !== undefined && isFree(name)) return [{ dim: null, choice: new Map(), cost: 0 }]
    if (name !== undefined && readingsOf(name).length) {
      return likeliest(
        readingsOf(name).flatMap((reading, at) =>
          possibilities(spellOut(name, reading, exponent)).map(({ dim, choice, cost }) => ({
            dim,
            choice: new Map(choice).set(typeof reading === 'string' ? name : kindOf(name), reading),
            cost: cost + at,
          })),
        ),
      )
    }
    if (node.t === 'neg') return possibilities(node.a)
    if (node.t === 'call') return possibilities(asOperation(node))
    if (node.t !== 'bin')
      return [
        { dim: evaluateUnitsNode(node, { vars, dimensionsOnly: true }).dim, choice: new Map(), cost: 0 },
      ]
    const [left, right] = [possibilities(node.a), possibilities(node.b)]
    const found: Possibility[] = []
    for (const a of left) {
      for (const b of right) {
        if (--effort.left < 0) break
        const dim = combined(node, a.dim, b.dim)
        const choice = dim !== undefined && joined(a.choice, b.choice)
        if (choice) found.push({ dim, choice, cost: a.cost + b.cost })
      }
    }
    return likeliest(found)
  }

  /** One for each dimension, and for each reading of the names that stand elsewhere, too. */
  function likeliest(found: Possibility[]): Possibility[] {
    const best = new Map<string, Possibility>()
    for (const one of found.sort((a, b) => a.cost - b.cost)) {
      const elsewhere = [...one.choice].flatMap(([name, reading]) =>
        isRepeated(name) ? [name, unitOf(reading)] : [],
      )
      const key = [one.dim && withoutAngle(one.dim), ...elsewhere.sort()].join()
      if (!best.has(key)) best.set(key, one)
    }
    if (best.size > MOST_POSSIBILITIES) isComplete = false
    return [...best.values()].slice(0, MOST_POSSIBILITIES)
  }

  const difference = members.reduce((a, b) => ({ t: 'bin', op: '-', a, b }))
  const [found] = possibilities(difference)
  return { found, isComplete: isComplete && effort.left >= 0 }
}

/** A name with its exponent, if the node is one. */
export const wordOf = (node: UnitsNode): [name?: string, exponent?: UnitsNode] =>
  node.t === 'name'
    ? [node.name]
    : node.t === 'bin' && node.op === '^' && node.a.t === 'name'
      ? [node.a.name, node.b]
      : []

export function namesIn(node: UnitsNode): string[] {
  if (node.t === 'name') return [node.name]
  if (node.t === 'call') return node.args.flatMap(namesIn)
  return [...('a' in node ? namesIn(node.a) : []), ...('b' in node ? namesIn(node.b) : [])]
}

/** The name, or its letters where it is read as their product. */
export const lettersOf = (name: string, readingsOf: (name: string) => readonly Reading[]): string[] =>
  readingsOf(name)[0] === 'product' ? namesIn(spellOut(name, 'product')) : [name]

/** The node with other parts. */
export const mapParts = (node: UnitsNode, change: (part: UnitsNode) => UnitsNode): UnitsNode =>
  node.t === 'call'
    ? { ...node, args: node.args.map(change) }
    : node.t === 'neg'
      ? { ...node, a: change(node.a) }
      : node.t === 'bin'
        ? { ...node, a: change(node.a), b: change(node.b) }
        : node

const ROOTS: Readonly<Record<string, number>> = { sqrt: 2, raiz: 2, cbrt: 3 }

/** sen and ln take a number; roots, abs and max take any quantity. */
export const takesNumber = (fn: string) => !ROOTS[fn] && !/^(?:root|abs|min|max|hypot)$/.test(fn)

/** What a function asks of dimensions, as signs ask it: √x is x^(1/2), and sen x wants a number, as 1 + x does. */
function asOperation({ fn, args }: Extract<UnitsNode, { t: 'call' }>): UnitsNode {
  const [first, second] = args as [UnitsNode, UnitsNode?]
  const degree: UnitsNode | undefined =
    fn === 'root' ? second : ROOTS[fn] ? { t: 'num', v: ROOTS[fn] } : undefined
  const one: UnitsNode = { t: 'num', v: 1 }
  if (degree)
    return { t: 'bin', op: '^', a: { t: 'neg', a: first }, b: { t: 'bin', op: '/', a: one, b: degree } }
  return [...(takesNumber(fn) ? [one] : []), ...args].reduce((a, b) => ({ t: 'bin', op: '+', a, b }))
}

export const isZero = (node: UnitsNode) => node.t === 'num' && node.v === 0

/** Undefined where both don't go together. */
function combined(
  { op, a, b }: Extract<UnitsNode, { t: 'bin' }>,
  left: DimensionVector | null,
  right: DimensionVector | null,
): DimensionVector | null | undefined {
  if (!left || !right) return '+-'.includes(op) ? (left ?? right) : null
  if (op === '*') return addDimensions(left, right)
  if (op === '/') return subtractDimensions(left, right)
  if (op !== '^') return isZero(a) ? right : isZero(b) || sameDimension(left, right, true) ? left : undefined
  if (!isDimensionless(right, true)) return undefined
  // Of x^n, n could be any number.
  return scaleDimension(left, namesIn(b).length ? 1 : evaluateUnitsNode(b).si)
}

const unitOf = (reading: Reading) => (typeof reading === 'string' ? reading : reading.unit)

/** Null where a name would have two readings. */
function joined(one: Choice, other: Choice): Choice | null {
  const all = new Map(one)
  for (const [name, reading] of other) {
    if (unitOf(all.get(name) ?? reading) !== unitOf(reading)) return null
    all.set(name, reading)
  }
  return all
}
