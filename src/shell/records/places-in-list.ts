/**
 * For each item of a list that came out of `base`, the place where that was there; none for a new one. Between those that
 * have stayed as they were, changed items stand for each other in their order: records always, numbers and texts if there
 * are as many.
 */
export function placesIn(base: readonly unknown[], list: readonly unknown[]): (number | undefined)[] {
  const [was, is] = [base, list].map((items) => items.map((item) => JSON.stringify(item)))
  const places: (number | undefined)[] = list.map(() => undefined)
  let [from, at] = [0, 0]
  for (const [place, to] of [...commonItems(was!, is!), [was!.length, is!.length] as const]) {
    const areSame = place - from === to - at
    for (; from < place && at < to; at++, from++)
      if (areSame || typeof list[at] === 'object') places[at] = from
    if (to < is!.length) places[to] = place
    ;[from, at] = [place + 1, to + 1]
  }
  return places
}

/** The longest row of equal texts that both lists hold in the same order: their places in each. */
function commonItems(a: readonly string[], b: readonly string[]): (readonly [number, number])[] {
  let start = 0
  while (start < a.length && start < b.length && a[start] === b[start]) start++
  let end = 0
  while (end < Math.min(a.length, b.length) - start && a.at(-1 - end) === b.at(-1 - end)) end++
  const [rows, columns] = [a.length - start - end, b.length - start - end]
  const common = Array.from({ length: start }, (_, at) => [at, at] as const)
  if (rows * columns <= MOST_COMPARISONS) {
    const lengths = Array.from({ length: rows + 1 }, () => new Uint32Array(columns + 1))
    const isEqual = (i: number, j: number) => a[start + i] === b[start + j]
    for (let i = rows - 1; i >= 0; i--)
      for (let j = columns - 1; j >= 0; j--)
        lengths[i]![j] = isEqual(i, j)
          ? lengths[i + 1]![j + 1]! + 1
          : Math.max(lengths[i + 1]![j]!, lengths[i]![j + 1]!)
    for (let i = 0, j = 0; i < rows && j < columns; ) {
      if (isEqual(i, j)) common.push([start + i++, start + j++])
      else if (lengths[i + 1]![j]! >= lengths[i]![j + 1]!) i++
      else j++
    }
  }
  for (let at = end; at > 0; at--) common.push([a.length - at, b.length - at])
  return common
}

/** Longer lists that differ all over are compared by place alone. */
const MOST_COMPARISONS = 4_000_000
