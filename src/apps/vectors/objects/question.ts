// An operation is about the vectors that somebody chose for it. In the other places stand those that were made since the last answer, or
// else asked about. What they hold may change.
import { operandNames, VECTOR_FIELDS, VECTOR_OPERATIONS, type VectorField } from '../operations/table.ts'
import type { VectorsAppState } from '../state.ts'
import { isPointName } from './edits.ts'

type State = Pick<VectorsAppState, 'op' | 'made'>
/** The number of components of each vector, in the order of the list. */
type Sizes = ReadonlyMap<string, number>

export function ask(state: State, names: string[]): void {
  state.op.list = names
  state.made = []
}

/** Chooses vectors for the operations that take as many: they stay there while they exist. */
export function choose({ op }: State, names: string[]): void {
  op.chosen[names.length] = names
}

const vectorFields = ({ id }: State['op']) =>
  VECTOR_FIELDS.filter((field) => VECTOR_OPERATIONS[id].args.includes(field))

/** Chooses the vector that now stands in a field, and no other. */
export function chooseIn(state: State, field: VectorField): void {
  const fields = vectorFields(state.op)
  const known = state.op.chosen[fields.length] ?? []
  choose(
    state,
    fields.map((one, at) => (one === field ? state.op[field] : (known[at] ?? ''))),
  )
}

/** After a step back, the places that were chosen hold what they held then. */
export function followRecord({ op }: State): void {
  const fields = vectorFields(op)
  const known = op.chosen[fields.length]
  if (known) op.chosen[fields.length] = fields.map((field, at) => (known[at] ? op[field] : ''))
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
  const fields = vectorFields(op)
  const chosen = fields.map((_, at) => names.find((name) => name === op.chosen[fields.length]?.[at]))
  if (chosen.some(Boolean)) {
    const others = besideChosen(op, chosen, asked, sizes)
    for (const [at, field] of fields.entries()) op[field] = chosen[at] ?? others.shift() ?? ''
    return
  }
  const standing = [...(fields.length === 1 ? selected : []), ...fields.map((field) => op[field])]
  const near = [...standing, ...names.toReversed()]
  const nearest = [asked, alikeVectors(asked, sizes)]
  const found = new Set(nearest.flatMap((some) => near.filter((name) => some.includes(name))))
  const taken = [...found].slice(0, fields.length)
  const operands = asked.length === fields.length ? asked : names.filter((name) => taken.includes(name))
  for (const [at, field] of fields.entries()) op[field] = operands[at] ?? ''
}

/** For the places that nobody has chosen: those asked about last, or else what stands there. */
function besideChosen(
  op: State['op'],
  chosen: (string | undefined)[],
  asked: string[],
  sizes: Sizes,
): string[] {
  const free = vectorFields(op).filter((_, at) => !chosen[at])
  const others = [...asked]
  for (const name of chosen) if (name && others.includes(name)) others.splice(others.indexOf(name), 1)
  const standing = free.map((field) => op[field]).filter((name) => sizes.has(name))
  const rest = alikeVectors(chosen.filter(Boolean) as string[], sizes).filter(
    (name) => !chosen.includes(name),
  )
  return [...new Set([...rest, ...standing, ...others].toReversed())].slice(0, free.length).toReversed()
}

/** The points made last are A and B. */
function findPoints(op: State['op'], made: string[]) {
  if (made.every((name) => [op.P, op.Q].includes(name))) return
  const points = new Set([...made.toReversed(), ...[op.P, op.Q].filter(isPointName)])
  const [P, Q = op.Q] = [...points].slice(0, 2).toSorted()
  Object.assign(op, { P, Q })
}
