import { placesIn } from './places-in-list.ts'
import { type Fields, isFields, type Roles, rolesIn, same } from './roles.ts'

interface Entry {
  readonly id: unknown
}

/**
 * One value out of two that have been made of the same one, `base`. What only one of them has changed is as it made it, down to
 * a cell, a block or a line of a text; what both have changed is taken from `ours`, whose user was last. This is also how a
 * change is taken back, from what it has made: fields that are in neither `base` nor `ours` stay as they are.
 */
export function join(
  base: unknown,
  theirs: unknown,
  ours: unknown,
  roles: Roles = {},
  isRow = false,
): unknown {
  if (same(ours, base)) return theirs
  if (same(theirs, base) || same(theirs, ours)) return ours
  const joined = roles.joinWhole?.(base, theirs, ours)
  if (joined !== undefined) return joined
  if (Array.isArray(theirs) && Array.isArray(ours))
    return joinLists(Array.isArray(base) ? base : [], theirs, ours, roles, isRow)
  if (roles.is === 'answer') return ours
  if (isFields(theirs) && isFields(ours)) return joinFields(isFields(base) ? base : {}, theirs, ours, roles)
  if (!isLongText(theirs) && !isLongText(ours)) return ours === undefined ? theirs : ours
  // A program's: what a form holds has a `joinWhole`.
  const lines = [base, theirs, ours].map((text) => String(text ?? '').split('\n'))
  return joinLists(lines[0]!, lines[1]!, lines[2]!).join('\n')
}

/**
 * The `joinWhole` of cells that are typed one by one. Where several are others at once, they were pasted, filled in or computed:
 * with some of another window's among them, they would be what nobody has written.
 */
export const joinCells = (base: unknown, _theirs: unknown, ours: unknown): unknown =>
  changedCells(base, ours) > 1 ? ours : undefined

function changedCells(was: unknown, is: unknown): number {
  if (!Array.isArray(is)) return Number(!same(was, is))
  const known = was as unknown[] | undefined
  return is.slice(0, known?.length).reduce((sum, cell, at) => sum + changedCells(known?.[at], cell), 0)
}

function joinFields(common: Fields, theirs: Fields, ours: Fields, roles: Roles): Fields {
  const isExample = (record: Fields) =>
    Object.keys(record).some((name) => record[name] === true && rolesIn(roles, name).is === 'example')
  // Example data that both have replaced are no common ground.
  const base = isExample(common) && !isExample(theirs) && !isExample(ours) ? {} : common
  const isOurs = (name: string) =>
    roles.together?.some((group) => group.includes(name) && group.some((one) => !same(ours[one], base[one])))
  const joined = Object.keys({ ...theirs, ...ours }).map((name) => [
    name,
    isOurs(name) ? ours[name] : join(base[name], theirs[name], ours[name], rolesIn(roles, name)),
  ])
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

function joinLists(
  base: unknown[],
  theirs: unknown[],
  ours: unknown[],
  roles: Roles = {},
  isRow = false,
): unknown[] {
  const ofItems = roles.is === 'answer' ? roles : roles.items
  const joinItems = (was: unknown, there: unknown, here: unknown) => join(was, there, here, ofItems, true)
  if (isEntryList(theirs) && isEntryList(ours)) {
    const known = isEntryList(base) ? base : []
    return joinEntries(known, theirs, roles.is ? ours : renamed(ours, known, theirs), joinItems as never)
  }
  const [known, there, here] = [base, theirs, ours].map((list) => {
    // In a matrix, what counts is the column.
    const places = isRow && list.length === base.length ? [...base.keys()] : placesIn(base, list)
    return list.map((item, at) => ({ id: places[at] ?? Symbol(), item }))
  })
  const joined = joinEntries(known!, there!, here!, (was, { item }, own) => ({
    id: own.id,
    item: joinItems(was?.item, item, own.item),
  })).map(({ item }) => item)
  // One that has lost its shape would be none.
  return isGrid(theirs) && isGrid(ours) && !isGrid(joined) ? ours : joined
}

/** Our entries, with an id of its own for each that is another thing than theirs of the same id: two windows may have given it to two new ones. */
export function renamed<Item extends Entry>(
  ours: readonly Item[],
  base: readonly Item[],
  theirs: readonly Item[],
): Item[] {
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

const isLongText = (value: unknown) => typeof value === 'string' && value.includes('\n')
const isEntryList = (value: unknown): value is Entry[] =>
  Array.isArray(value) && value.every((item) => isFields(item) && item.id !== undefined)
const isGrid = (list: unknown[]) =>
  list.every((row) => Array.isArray(row) && row.length === (list[0] as unknown[]).length)
