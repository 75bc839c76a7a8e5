/**
 * Every generator gives each configuration once, in dictionary order of the positions in the given list, and computes
 * the next one only when it is asked for.
 */

export function* enumerateTuples<T>(list: readonly T[], r: number): Generator<T[]> {
  for (const chosen of sequences({ length: r, to: () => list.length })) yield named(list, chosen)
}

/** Ordered selections without repetition. */
export function* enumerateVariations<T>(list: readonly T[], r: number): Generator<T[]> {
  const supply = list.map(() => 1)
  for (const chosen of sequences({ length: r, to: () => list.length, supply })) yield named(list, chosen)
}

export function enumeratePermutations<T>(list: readonly T[]): Generator<T[]> {
  return enumerateVariations(list, list.length)
}

/** The orderings around a table: the first element keeps its seat. */
export function* enumerateCircular<T>(list: readonly T[]): Generator<T[]> {
  for (const rest of enumeratePermutations(list.slice(1))) yield [...list.slice(0, 1), ...rest]
}

/** The orderings in which no element keeps its place. */
export function* enumerateDerangements<T>(list: readonly T[]): Generator<T[]> {
  const supply = list.map(() => 1)
  const search = {
    length: list.length,
    to: () => list.length,
    supply,
    fits: (place: number, item: number) => place !== item,
  }
  for (const chosen of sequences(search)) yield named(list, chosen)
}

export function* enumerateCombinations<T>(list: readonly T[], r: number): Generator<T[]> {
  const search = {
    length: r,
    from: (chosen: number[]) => (chosen.at(-1) ?? -1) + 1,
    to: (chosen: number[]) => list.length - (r - chosen.length) + 1,
  }
  for (const chosen of sequences(search)) yield named(list, chosen)
}

export function* enumerateCombinationsRep<T>(list: readonly T[], r: number): Generator<T[]> {
  const search = { length: r, from: (chosen: number[]) => chosen.at(-1) ?? 0, to: () => list.length }
  for (const chosen of sequences(search)) yield named(list, chosen)
}

/** The different orderings in which element i occurs `counts[i]` times. */
export function* enumerateMultiset<T>(elements: readonly T[], counts: readonly number[]): Generator<T[]> {
  const length = counts.reduce((sum, count) => sum + count, 0)
  for (const chosen of sequences({ length, to: () => counts.length, supply: [...counts] })) {
    yield named(elements, chosen)
  }
}

/** The same around a table: of all its turns, each ordering shows the one that comes first. */
export function* enumerateNecklaces<T>(elements: readonly T[], counts: readonly number[]): Generator<T[]> {
  const length = counts.reduce((sum, count) => sum + count, 0)
  // After how many places the beginning repeats. A turn could only come first by going below that repetition.
  const periods = [1]
  const from = (chosen: number[]) => {
    const at = chosen.length
    if (!at) return 0
    const period = periods[at - 1]!
    periods[at] = at > 1 && chosen[at - 1] !== chosen[at - 1 - period] ? at : period
    return chosen[at - periods[at]!]!
  }
  const to = (chosen: number[]) => (chosen.length ? counts.length : 1)
  for (const chosen of sequences({ length, from, to, supply: [...counts] })) {
    from(chosen)
    if (length % periods[length]! === 0) yield named(elements, chosen)
  }
}

/** The partitions of the list into blocks: `exactly` so many, or at most `most`. */
export function* enumerateSetPartitions<T>(
  items: readonly T[],
  exactly?: number,
  most = exactly ?? items.length,
): Generator<T[][]> {
  // Each item names its block; a new block is always the next number.
  const used = [0]
  const blocksOf = (chosen: number[]) => {
    const at = chosen.length
    if (at) used[at] = Math.max(used[at - 1]!, chosen[at - 1]! + 1)
    return used[at]!
  }
  const search = {
    length: items.length,
    from: (chosen: number[]) => {
      const mustOpen = exactly !== undefined && items.length - chosen.length <= exactly - blocksOf(chosen)
      return mustOpen ? blocksOf(chosen) : 0
    },
    to: (chosen: number[]) => Math.min(blocksOf(chosen) + 1, most),
  }
  if (exactly !== undefined && (exactly > items.length || (!exactly && items.length))) return
  for (const chosen of sequences(search)) {
    const blocks: T[][] = Array.from({ length: blocksOf(chosen) }, () => [])
    chosen.forEach((block, i) => {
      blocks[block]!.push(items[i]!)
    })
    yield blocks
  }
}

/** The permutations with exactly `count` cycles, each as its cycles. */
export function* enumerateCycles<T>(items: readonly T[], count: number): Generator<T[][]> {
  if (count > items.length || (!count && items.length)) return
  // Each item opens a cycle (0) or sits down behind one of those before it (1, 2, …).
  const opened = (chosen: number[]) => chosen.filter((seat) => seat === 0).length
  const search = {
    length: items.length,
    from: (chosen: number[]) => (opened(chosen) < count ? 0 : 1),
    to: (chosen: number[]) =>
      items.length - chosen.length <= count - opened(chosen) ? 1 : chosen.length + 1,
  }
  for (const chosen of sequences(search)) {
    const next = chosen.map((_, i) => i)
    chosen.forEach((seat, i) => {
      if (seat) [next[i], next[seat - 1]] = [next[seat - 1]!, i]
    })
    const seen = new Set<number>()
    const cycles: T[][] = []
    for (let start = 0; start < next.length; start++) {
      if (seen.has(start)) continue
      const cycle: T[] = []
      for (let at = start; !seen.has(at); at = next[at]!) {
        seen.add(at)
        cycle.push(items[at]!)
      }
      cycles.push(cycle)
    }
    yield cycles
  }
}

/** The ways to write n as a sum of exactly `count` positive parts, the largest first. */
export function* enumeratePartitions(n: number, count: number): Generator<number[]> {
  if (count > n || (!count && n)) return
  const parts: number[] = []
  /** Fills up to `count` parts, each as large as the one before and the rest allow. */
  const fill = (rest: number, largest: number) => {
    let left = rest
    while (parts.length < count) {
      const part = Math.min(largest, left - (count - parts.length - 1))
      parts.push(part)
      left -= part
    }
  }
  fill(n, n)
  for (;;) {
    yield [...parts]
    // The last part that can give one away to those behind it.
    let rest = 0
    let part: number | undefined
    while (parts.length) {
      part = parts.pop()!
      rest += part
      if (rest - part + 1 <= (count - parts.length - 1) * (part - 1)) break
      part = undefined
    }
    if (part === undefined) return
    parts.push(part - 1)
    fill(rest - part + 1, part - 1)
  }
}

/** The texts of so many pairs of brackets that open and close properly. */
export function* enumerateBrackets(pairs: number): Generator<string> {
  for (let text = '('.repeat(pairs) + ')'.repeat(pairs); ; ) {
    yield text
    // The last opening bracket that may close instead; after it, all that are left open first.
    let [at, opening, closing] = [text.length - 1, 0, 0]
    for (; at >= 0; at--) {
      if (text[at] === ')') closing++
      else if (++opening < closing) break
    }
    if (at < 0) return
    text = `${text.slice(0, at)})${'('.repeat(opening)}${')'.repeat(closing - 1)}`
  }
}

interface Search {
  length: number
  /** The first and the end of the choices for the next place, given those before it. */
  from?(chosen: number[]): number
  to(chosen: number[]): number
  /** How often each choice may still be used; without it, without limit. */
  supply?: number[]
  fits?(place: number, choice: number): boolean
}

/** Lists of choices in dictionary order. The list that is yielded changes at the next step. */
export function* sequences({ length, from = () => 0, to, supply, fits }: Search): Generator<number[]> {
  const chosen: number[] = []
  let choice = length ? from(chosen) : 0
  for (;;) {
    if (chosen.length === length) yield chosen
    else {
      const end = to(chosen)
      while (choice < end && ((supply && !supply[choice]) || fits?.(chosen.length, choice) === false))
        choice++
      if (choice < end) {
        if (supply) supply[choice]!--
        chosen.push(choice)
        if (chosen.length < length) choice = from(chosen)
        continue
      }
    }
    if (!chosen.length) return
    choice = chosen.pop()!
    if (supply) supply[choice]!++
    choice++
  }
}

function named<T>(list: readonly T[], chosen: number[]): T[] {
  return chosen.map((i) => list[i]!)
}
