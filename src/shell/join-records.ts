import { placesIn } from './places-in-list.ts'

type Fields = { readonly [field: string]: unknown }
interface Entry {
  readonly id: unknown
}

/**
 * One record out of two that two windows have made of the same one, `common`. What only one of them has changed is as it made it,
 * down to a cell, a block or a line of a text; what both have changed is taken from `ours`, whose user was last.
 */
export function joinRecords(common: Fields, theirs: Fields, ours: Fields): Fields {
  // Example data that both have replaced are no common ground.
  const base = common.example === true && !theirs.example && !ours.example ? {} : common
  const fields = Object.keys({ ...theirs, ...ours })
  const isChangedByBoth = (field: string) =>
    !same(ours[field], base[field]) && !same(theirs[field], base[field]) && !isParted(ours[field])
  const isClash = fields.some(isChangedByBoth)
  const joined = fields.map((field) => {
    const isOurs = isClash && TIED.test(field)
    return [field, isOurs ? ours[field] : join(base[field], theirs[field], ours[field], field)]
  })
  return Object.fromEntries(joined.filter(([, value]) => value !== undefined))
}

/**
 * The entries of both lists in an order that neither contradicts. What one has deleted stays only if the other has changed it.
 * Of what both have changed, each entry is ours unless `joinItems` makes one of the two.
 */
export function joinEntries<Item extends Entry>(
  base: readonly Item[],
  theirs: readonly Item[],
  ours: readonly Item[],
  joinItems = (_base: Item | undefined, _theirs: Item, own: Item) => own,
): Item[] {
  const [known, here, there] = [base, ours, theirs].map(
    (list) => new Map(list.map((item) => [item.id, item])),
  )
  const isChanged = (item: Item) => !same(item, known!.get(item.id))
  const joined = theirs
    .filter((item) => here!.has(item.id) || isChanged(item))
    .map((item) => {
      const own = here!.get(item.id)
      return own && isChanged(own) ? joinItems(known!.get(item.id), item, own) : item
    })
  let next = joined.length
  for (const item of ours.toReversed()) {
    const at = joined.findIndex(({ id }) => id === item.id)
    if (at >= 0) next = at
    else if (!there!.has(item.id) && isChanged(item)) joined.splice(next, 0, item)
  }
  return joined
}

function join(base: unknown, theirs: unknown, ours: unknown, field = ''): unknown {
  if (same(ours, base)) return theirs
  if (same(theirs, base) || same(theirs, ours) || WHOLE.test(field)) return ours
  if (Array.isArray(theirs) && Array.isArray(ours))
    return joinLists(Array.isArray(base) ? base : [], theirs, ours, field)
  if (isGraph(base) && isGraph(theirs) && isGraph(ours)) return joinGraphs(base, theirs, ours)
  if (isFields(theirs) && isFields(ours)) return joinRecords(isFields(base) ? base : {}, theirs, ours)
  if (!isLongText(theirs) && !isLongText(ours)) return ours === undefined ? theirs : ours
  const lines = [base, theirs, ours].map((text) => String(text ?? '').split('\n'))
  return joinLists(lines[0]!, lines[1]!, lines[2]!).join('\n')
}

function joinLists(base: unknown[], theirs: unknown[], ours: unknown[], field = ''): unknown[] {
  const areAnswers = ANSWERS.test(field)
  const joinItems = (was: unknown, there: unknown, here: unknown) =>
    areAnswers ? here : join(was, there, here, ROW)
  if (isEntryList(theirs) && isEntryList(ours)) {
    const known = isEntryList(base) ? base : []
    return joinEntries(known, theirs, areAnswers ? ours : renamed(ours, known, theirs), joinItems as never)
  }
  const [known, there, here] = [base, theirs, ours].map((list) => {
    // In a matrix, what counts is the column.
    const places = field === ROW && list.length === base.length ? [...base.keys()] : placesIn(base, list)
    return list.map((item, at) => ({ id: places[at] ?? Symbol(), item }))
  })
  const joined = joinEntries(known!, there!, here!, (was, { item }, own) => ({
    id: own.id,
    item: joinItems(was?.item, item, own.item),
  })).map(({ item }) => item)
  // One that has lost its shape would be none.
  return isGrid(theirs) && isGrid(ours) && !isGrid(joined) ? ours : joined
}

/** Edges name their ends by place: our new vertices come after theirs, and where some are gone nothing else would fit. */
function joinGraphs(base: Graph, theirs: Graph, ours: Graph): unknown {
  const [was, there, here] = [base, theirs, ours].map(({ nodes }) => nodes.length)
  if (there! < was! || here! < was!) return ours
  const place = (end: number) => (end < was! ? end : end + there! - was!)
  const edges = ours.edges.map((edge) => ({ ...edge, u: place(edge.u), v: place(edge.v) }))
  return joinRecords(base, theirs, { ...ours, edges })
}

/** Two windows may have given the same id to two new things. */
function renamed(ours: Entry[], base: Entry[], theirs: Entry[]): Entry[] {
  const taken = new Set([...base, ...theirs, ...ours].map(({ id }) => id))
  const isNew = (item: Entry) =>
    !base.some(({ id }) => id === item.id) &&
    theirs.some((other) => other.id === item.id && !same(other, item))
  return ours.map((item) => {
    if (!isNew(item)) return item
    let id = `${item.id}b`
    while (taken.has(id)) id += 'b'
    return { ...item, id }
  })
}

const ROW = 'row of a list'
/** Lists of these names hold what has been computed: each answer belongs to its line. */
const ANSWERS = /^(?:history|entries)$/
/** An answer outside of them. */
const WHOLE = /^(?:ans|last\w?)$/
/** Fields of these names tell how the ones beside them are meant. */
const TIED = /^(?:unit\w*|typed\w*)$/

const same = (a: unknown, b: unknown) => a === b || JSON.stringify(a) === JSON.stringify(b)

const isFields = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value)
interface Graph extends Fields {
  nodes: unknown[]
  edges: { u: number; v: number }[]
}
const isGraph = (value: unknown): value is Graph =>
  isFields(value) && Array.isArray(value.nodes) && Array.isArray(value.edges)
const isLongText = (value: unknown) => typeof value === 'string' && value.includes('\n')
const isParted = (value: unknown) => typeof value === 'object' && value !== null
const isEntryList = (value: unknown): value is Entry[] =>
  Array.isArray(value) && value.every((item) => isFields(item) && item.id !== undefined)
const isGrid = (list: unknown[]) =>
  list.every((row) => Array.isArray(row) && row.length === (list[0] as unknown[]).length)
