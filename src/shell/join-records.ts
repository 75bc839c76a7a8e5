type Fields = { readonly [field: string]: unknown }
interface Entry {
  readonly id: unknown
}

/**
 * One record out of two that two windows have made of the same `base`. Lists of entries keep what either has added.
 * Of the other fields each window gives those that it has changed; when both have changed the same one, they may
 * depend on each other, and all are taken from `ours`, whose user was last.
 */
export function joinRecords(base: Fields, theirs: Fields, ours: Fields): Fields {
  const fields = Object.keys({ ...theirs, ...ours })
  const lists = fields.filter((field) => isEntryList(theirs[field]) && isEntryList(ours[field]))
  const isChanged = (record: Fields, field: string) =>
    !lists.includes(field) && !same(record[field], base[field])
  const isClash = fields.some(
    (field) => isChanged(theirs, field) && isChanged(ours, field) && !same(theirs[field], ours[field]),
  )
  const joined = fields.map((field) => [
    field,
    lists.includes(field)
      ? joinEntries(
          isEntryList(base[field]) ? base[field] : [],
          theirs[field] as Entry[],
          ours[field] as Entry[],
        )
      : (isClash || isChanged(ours, field) ? ours : theirs)[field],
  ])
  return Object.fromEntries(joined)
}

/** The entries of both lists in an order that neither contradicts. What one has deleted stays only if the other has changed it. */
export function joinEntries<Item extends Entry>(
  base: readonly Item[],
  theirs: readonly Item[],
  ours: readonly Item[],
): Item[] {
  const [known, here, there] = [base, ours, theirs].map(
    (list) => new Map(list.map((item) => [item.id, item])),
  )
  const isChanged = (item: Item) => !same(item, known!.get(item.id))
  const joined = theirs
    .filter((item) => here!.has(item.id) || isChanged(item))
    .map((item) => {
      const own = here!.get(item.id)
      return own && isChanged(own) ? own : item
    })
  let next = joined.length
  for (const item of ours.toReversed()) {
    const at = joined.findIndex(({ id }) => id === item.id)
    if (at >= 0) next = at
    else if (!there!.has(item.id) && isChanged(item)) joined.splice(next, 0, item)
  }
  return joined
}

const same = (a: unknown, b: unknown) => a === b || JSON.stringify(a) === JSON.stringify(b)

const isEntryList = (value: unknown): value is Entry[] =>
  Array.isArray(value) && value.every((item) => item && typeof item === 'object' && item.id !== undefined)
