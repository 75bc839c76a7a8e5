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
import type { Chapter } from './default-symbols.ts'
import { kindOf, type Reading, readingsOf, spellOut } from './name-readings.ts'

/** How the names of a formula are read, and its kinds of quantities. */
export type Choice = ReadonlyMap<string, Reading>

/** A dimension that an expression may have, and the likeliest choice that gives it. The usual readings cost nothing. */
interface Possibility {
  dim: DimensionVector
  choice: Choice
  cost: number
}

/** With two rare meanings, most wrong formulas would be right. */
const MOST_RARE = 1

/** More of them are not followed for one expression. */
const MOST_POSSIBILITIES = 100

/** The likeliest choice with which all members have one dimension, where the names of a chapter mean what they do there. */
export function findChoice(
  members: readonly UnitsNode[],
  chapter: Chapter,
  vars: Readonly<Record<string, Quantity>>,
): Possibility | undefined {
  const names = members.flatMap(namesIn)
  const isRepeated = (name: string) =>
    names.filter((word) => word.includes(name) || kindOf(word, chapter) === name).length > 1

  function possibilities(typed: UnitsNode): Possibility[] {
    const node = simplified(typed)
    const [name, exponent] = wordOf(node)
    const readings = name === undefined || Object.hasOwn(vars, name) ? [] : readingsOf(name, chapter)
    if (name !== undefined && readings.length) {
      return likeliest(
        readings.flatMap((reading) =>
          possibilities(spellOut(name, reading, exponent)).map(({ dim, choice }) =>
            withCost({
              dim,
              choice: new Map([...choice, [name, reading], ...meant(name, reading)]),
            }),
          ),
        ),
      )
    }
    if (node.t === 'neg') return possibilities(node.a)
    if (node.t === 'call') return possibilities(asOperation(node))
    if (node.t !== 'bin') {
      const { dim } = evaluateUnitsNode(node, { vars, dimensionsOnly: true })
      return [withCost({ dim, choice: new Map() })]
    }
    const [left, right] = [possibilities(node.a), possibilities(node.b)]
    return likeliest(
      left.flatMap((a) =>
        right.flatMap((b) => {
          const dim = combined(node, a.dim, b.dim)
          const choice = dim && joined(a.choice, b.choice)
          return choice ? withCost({ dim, choice }) : []
        }),
      ),
    )
  }

  /** What is meant by P1 is meant by P, too. */
  const meant = (name: string, reading: Reading): [string, Reading][] =>
    typeof reading === 'string' ? [] : [[kindOf(name, chapter), reading]]

  /** One for each dimension, and for each reading of the names that stand elsewhere, too. */
  function likeliest(found: Possibility[]): Possibility[] {
    const best = new Map<string, Possibility>()
    for (const one of found.sort((a, b) => a.cost - b.cost)) {
      const elsewhere = [...one.choice].flatMap(([name, reading]) =>
        isRepeated(name) ? [name, unitOf(reading)] : [],
      )
      const key = [withoutAngle(one.dim), ...elsewhere.sort()].join()
      if (!best.has(key)) best.set(key, one)
    }
    return [...best.values()].slice(0, MOST_POSSIBILITIES)
  }

  const difference = members.reduce((a, b) => ({ t: 'bin', op: '-', a, b }))
  return possibilities(difference).find(({ cost }) => cost <= MOST_RARE)
}

/** How rare the meanings are. A number with a unit that books leave out is none of them. */
function withCost(one: Omit<Possibility, 'cost'>): Possibility {
  const ranks = new Map<string, number>()
  for (const [name, reading] of one.choice)
    if (typeof reading !== 'string' && !/^\d/.test(name)) ranks.set(reading.description, reading.rank)
  return { ...one, cost: [...ranks.values()].reduce((sum, rank) => sum + rank, 0) }
}

/** A name or a number with its exponent, if the node is one. */
export const wordOf = (node: UnitsNode): [name?: string, exponent?: UnitsNode] =>
  node.t === 'name'
    ? [node.name]
    : node.t === 'num'
      ? [String(node.v)]
      : node.t === 'bin' && node.op === '^' && node.a.t === 'name'
        ? [node.a.name, node.b]
        : []

/** What counts for dimensions: of [A]^a only that a is some number, and no unit of the k in ln k. */
export function simplified(node: UnitsNode): UnitsNode {
  const one: UnitsNode = { t: 'num', v: 1 }
  if (node.t === 'call' && /^l(?:n|og)/.test(node.fn)) return one
  if (node.t === 'bin' && node.op === '^' && node.b.t === 'name') return { ...node, b: one }
  return node
}

export function namesIn(node: UnitsNode): string[] {
  if (node.t === 'name') return [node.name]
  if (node.t === 'call') return node.args.flatMap(namesIn)
  return [...('a' in node ? namesIn(node.a) : []), ...('b' in node ? namesIn(node.b) : [])]
}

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
const takesNumber = (fn: string) => !ROOTS[fn] && !/^(?:root|abs|min|max|hypot)$/.test(fn)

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
  left: DimensionVector,
  right: DimensionVector,
): DimensionVector | undefined {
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
