// An operation is about the vectors that were made since the last answer, or else chosen. What they hold may change.
import { operandNames, VECTOR_FIELDS, VECTOR_OPERATIONS } from '../operations/table.ts'
import type { VectorsAppState } from '../state.ts'
import { isPointName } from './edits.ts'

type State = Pick<VectorsAppState, 'op' | 'made'>
/** The number of components of each vector, in the order of the list. */
type Sizes = ReadonlyMap<string, number>

export function ask(state: State, names: string[]): void {
  state.op.list = names
  state.made = []
}

export const askedVectors = ({ op, made }: State, sizes: Sizes): string[] =>
  (made.length ? made : op.list).filter((name) => sizes.has(name))

/** What is made from now on is for another question. */
export function endQuestion(state: State, sizes: Sizes): void {
  const asked = askedVectors(state, sizes)
  // Only several can depend on one another. Of a single one, the length may be asked for in between.
  const operands = state.op.id === 'dep' ? alikeVectors(asked, sizes) : operandNames(state.op).filter(Boolean)
  ask(state, asked.length < 2 && operands.length > 1 ? operands : asked)
}

const alikeVectors = (asked: string[], sizes: Sizes) =>
  [...sizes.keys()].filter((name) => !asked.length || sizes.get(name) === sizes.get(asked.at(-1)!))

/**
 * So that what is computed is what the choosers show. An operation that takes more or fewer vectors than are asked about keeps what
 * it can of those that stand there, but none of the plane beside one of space; |u| is that of the selected one. Where there are too
 * few, one stays open: nobody asks for u·(v×v).
 */
export function findOperands(state: State, sizes: Sizes, selected: string[]): void {
  const { op } = state
  const names = [...sizes.keys()]
  const asked = askedVectors(state, sizes)
  if (state.made.length) findPoints(op, asked.filter(isPointName))
  for (const point of ['P', 'Q'] as const) if (isPointName(op[point]) && !sizes.has(op[point])) op[point] = ''
  const fields = VECTOR_FIELDS.filter((field) => VECTOR_OPERATIONS[op.id].args.includes(field))
  const standing = [...(fields.length === 1 ? selected : []), ...fields.map((field) => op[field])]
  const near = [...standing, ...names.toReversed()]
  const nearest = [asked, alikeVectors(asked, sizes)]
  const found = new Set(nearest.flatMap((some) => near.filter((name) => some.includes(name))))
  const taken = [...found].slice(0, fields.length)
  const operands = asked.length === fields.length ? asked : names.filter((name) => taken.includes(name))
  for (const [at, field] of fields.entries()) op[field] = operands[at] ?? ''
}

/** The points made last are A and B. */
function findPoints(op: State['op'], made: string[]) {
  if (made.every((name) => [op.P, op.Q].includes(name))) return
  const points = new Set([...made.toReversed(), ...[op.P, op.Q].filter(isPointName)])
  const [P, Q = op.Q] = [...points].slice(0, 2).toSorted()
  Object.assign(op, { P, Q })
}
