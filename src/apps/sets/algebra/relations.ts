/** Relations on one finite set. Elements go by their places in `A`. */

import { readPart } from '../../../domain/logic/connectives.ts'
import { evalFol } from '../../../domain/logic/first-order/evaluate.ts'
import { parseFolCondition } from '../../../domain/logic/first-order/syntax.ts'
import { formatSetValue, type SetValue, setValueKey } from '../../../domain/sets/finite-set.ts'
import { readArrows } from './elements.ts'

/**
 * The matrix is square: both its sides are `A.length` long and in the order of `A`. Cells are
 * reached with `!`, so a missing row would throw instead of reading as false.
 */
export interface FiniteRelation {
  A: SetValue[]
  /** `matrix[a][b]` says that a R b. */
  matrix: boolean[][]
}

/**
 * Holds places in `A`, not the elements themselves; `A[a]` gives the value back.
 */
export type Pair = [a: number, b: number]

/**
 * `why` serves both outcomes: the general rule when it holds, the concrete counterexample when it
 * does not.
 */
export interface Verdict {
  holds: boolean
  why: string
}

/** From "(1,2), (2,3)" or from a rule in x and y, or in the letters that it begins with. Throws what cannot be read. */
export function relationFromRule(A: SetValue[], typed: string): FiniteRelation {
  // A list of arrows comes back as pairs; a string is what still has to be read as a rule.
  const given = readArrows(typed)
  const text = typeof given === 'string' ? given : ''
  // Blank text, "∅" and "{}" give the empty relation. A list of pairs enters here too, because its
  // `text` was set to ''.
  if (/^\s*(∅|\{\s*\})?\s*$/.test(text)) {
    // Elements are matched by key, so equal values that are different objects still find their
    // place.
    const places = new Map(A.map((value, at) => [setValueKey(value), at]))
    const relation = relationWhere(A, () => false)
    for (const pair of typeof given === 'string' ? [] : given) {
      const [a, b] = pair.map((value, side) => {
        const place = places.get(setValueKey(value))
        if (place !== undefined) return place
        throw new Error(
          `En ${formatSetValue(pair)}: ${formatSetValue(value)} no está en el conjunto de ${side ? 'llegada' : 'partida'}.`,
        )
      })
      // A pair typed twice sets the same cell again, so duplicates vanish.
      relation.matrix[a!]![b!] = true
    }
    return relation
  }
  // For "a R b ⇔ a < b" the head is "a R b ⇔ ", 8 characters long, and "a < b" is left to parse
  // with a and b as its variables. Without a head, `exec` gives null and the defaults x and y
  // apply to the whole text.
  const [head = '', x = 'x', y = 'y'] = RULE_HEAD.exec(text) ?? []
  const formula = readPart(head.length, () => parseFolCondition(text.slice(head.length), [x, y]))
  const { evaluate } = evalFol({ domain: A })
  // The formula is parsed once and evaluated for every ordered pair, the first letter bound to the
  // row's element and the second to the column's.
  return relationWhere(A, (a, b) => evaluate(formula, new Map([[x, A[a]!] as const, [y, A[b]!] as const])))
}

/** "a R b ⇔ …" */
const RULE_HEAD = /^\s*([a-z])\s*R\s*([a-z])\s*(?:⇔|⟺|↔|<=>|<->|:|si y s[oó]lo si|si)\s*/

/**
 * Builds a new matrix but shares `A` with the caller. Loops (a, a) are asked for as well.
 */
export const relationWhere = (A: SetValue[], holds: (a: number, b: number) => boolean): FiniteRelation => ({
  A,
  matrix: A.map((_, a) => A.map((_, b) => holds(a, b))),
})

/**
 * Pairs come row by row. The double brackets are needed because `flatMap` removes one level and
 * must leave the tuple whole.
 */
export const pairsOf = ({ matrix }: FiniteRelation): Pair[] =>
  matrix.flatMap((row, a) => row.flatMap((holds, b): Pair[] => (holds ? [[a, b]] : [])))

export const inverseRelation = ({ A, matrix }: FiniteRelation) => relationWhere(A, (a, b) => matrix[b]![a]!)

/** R ∘ R */
export const squareRelation = ({ A, matrix }: FiniteRelation) =>
  relationWhere(A, (a, c) => matrix[a]!.some((holds, b) => holds && matrix[b]![c]!))

/** Each property, with the first witness against it. */
export function relationProperties({ A, matrix }: FiniteRelation) {
  const R = (a: number, b: number) => matrix[a]![b]!
  const name = (a: number) => formatSetValue(A[a]!)
  const pair = (a: number, b: number) => `(${name(a)}, ${name(b)})`
  // Scans the pairs in the order of `A` and stops at the first objection, so the witness is the
  // earliest one. An empty `A` gives no objection and all the properties hold.
  function verdict(why: string, objection: (a: number, b: number) => string | false): Verdict {
    for (const a of A.keys()) {
      for (const b of A.keys()) {
        const against = objection(a, b)
        if (against) return { holds: false, why: against }
      }
    }
    return { holds: true, why }
  }
  // A lone loop (1, 1) passes antisimétrica but refutes asimétrica. `total` compares an element
  // with itself too, so a missing loop refutes it.
  return {
    reflexiva: verdict('Todo a ∈ A cumple a R a.', (a) => !R(a, a) && `${pair(a, a)} no está.`),
    irreflexiva: verdict('Ningún a cumple a R a.', (a) => R(a, a) && `${pair(a, a)} está.`),
    simétrica: verdict(
      'Cada par tiene su recíproco.',
      (a, b) => R(a, b) && !R(b, a) && `${pair(a, b)} está, pero ${pair(b, a)} no.`,
    ),
    antisimétrica: verdict(
      'Si a R b y b R a, entonces a = b.',
      (a, b) =>
        a !== b && R(a, b) && R(b, a) && `${pair(a, b)} y ${pair(b, a)} están con ${name(a)} ≠ ${name(b)}.`,
    ),
    asimétrica: verdict(
      'Nunca a R b y b R a a la vez.',
      (a, b) =>
        R(a, b) && R(b, a) && (a === b ? `${pair(a, a)} está.` : `${pair(a, b)} y ${pair(b, a)} están.`),
    ),
    transitiva: verdict('Si a R b y b R c, entonces a R c.', (a, b) => {
      // With just (a, b) and (b, c), places 0 and 1 lead to c = 2, as (a, c) is absent. Place 0 is
      // a valid witness, hence the test `c >= 0`.
      const c = R(a, b) ? A.findIndex((_, c) => R(b, c) && !R(a, c)) : -1
      return c >= 0 && `${pair(a, b)} y ${pair(b, c)} están, pero ${pair(a, c)} no.`
    }),
    total: verdict(
      'Cualquier par de elementos es comparable.',
      (a, b) => !R(a, b) && !R(b, a) && `${name(a)} y ${name(b)} no están relacionados en ningún sentido.`,
    ),
  }
}

/** The pairs that each closure adds. The transitive one is Warshall's. */
export function relationClosures({ A, matrix }: FiniteRelation) {
  // The rows are copied because `added` still compares with the untouched `matrix`.
  const reached = matrix.map((row) => [...row])
  // The middle element `k` must be the outer loop: after its round, `reached` knows the paths
  // whose inner steps are among places 0 to k. For 0→1→2→3, round 1 adds (0, 2) and round 2 then
  // adds (0, 3).
  for (const [k, through] of reached.entries()) {
    for (const row of reached) if (row[k]) for (const j of through.keys()) row[j] ||= through[j]!
  }
  const added = (holds: (a: number, b: number) => boolean) =>
    pairsOf(relationWhere(A, (a, b) => holds(a, b) && !matrix[a]![b]))
  return {
    reflexive: added((a, b) => a === b),
    symmetric: added((a, b) => matrix[b]![a]!),
    transitive: added((a, b) => reached[a]![b]!),
  }
}

/** Of an equivalence. */
export const equivalenceClasses = ({ matrix }: FiniteRelation): number[][] =>
  matrix.filter((row, a) => row.indexOf(true) === a).map((row) => [...row.keys()].filter((b) => row[b]))

/** Of a partial order. */
export function orderBounds({ A, matrix }: FiniteRelation, subset: number[]) {
  // An empty subset makes `every` true, so all elements count as bounds.
  const upper = [...A.keys()].filter((u) => subset.every((s) => matrix[s]![u]))
  const lower = [...A.keys()].filter((l) => subset.every((s) => matrix[l]![s]))
  // The supremum is the upper bound that lies below all upper bounds, itself included, which
  // relies on reflexivity. It stays undefined where no bound is least.
  const sup = upper.find((u) => upper.every((other) => matrix[u]![other]))
  return { upper, lower, sup, inf: lower.find((l) => lower.every((other) => matrix[other]![l])) }
}

/** Of a partial order. */
export function partialOrderInfo(order: FiniteRelation) {
  const all = [...order.A.keys()]
  const strict = relationWhere(order.A, (a, b) => a !== b && order.matrix[a]![b]!)
  // Marks the strict pairs that have an element between them. Under divisibility on {1, 2, 4} that
  // is (1, 4), so the cover keeps (1, 2) and (2, 4). Loops must be gone first, or each pair would
  // pass through its own end.
  const twoSteps = squareRelation(strict).matrix
  const cover = pairsOf(strict).filter(([a, b]) => !twoSteps[a]![b])
  const { inf: least, sup: greatest } = orderBounds(order, all)
  const hasBounds = (a: number, b: number) => {
    const { sup, inf } = orderBounds(order, [a, b])
    return sup !== undefined && inf !== undefined
  }
  // The cover suffices for minimal and maximal elements, since in a finite order whatever has
  // something below it also covers something. The lattice test skips equal and swapped pairs,
  // whose bounds add nothing new.
  return {
    cover,
    least,
    greatest,
    minimal: all.filter((a) => !cover.some((pair) => pair[1] === a)),
    maximal: all.filter((a) => !cover.some((pair) => pair[0] === a)),
    lattice: all.every((a) => all.slice(a + 1).every((b) => hasBounds(a, b))),
  }
}
