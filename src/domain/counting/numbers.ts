const THIN_SPACE = '\u2009'

export function digitCount(value: bigint): number {
  return digitsOf(value).length
}

/** The number with its digits in groups of three: 190 569 292. */
export function groupDigits(value: bigint): string {
  return groups(value).join(THIN_SPACE)
}

/** The number for a formula. Beyond `maximum` digits its middle is left out. */
export function bigIntLatex(value: bigint, maximum = Number.POSITIVE_INFINITY): string {
  const all = groups(value)
  if (digitCount(value) <= maximum) return all.join('\\,')
  const tail = 3
  const head = Math.max(1, Math.floor(maximum / 3) - tail)
  return `${all.slice(0, head).join('\\,')}\\ldots ${all.slice(-tail).join('\\,')}`
}

/** The rows 0 to `last` of Pascal's triangle. */
export function pascalRows(last: number): bigint[][] {
  const rows = [[1n]]
  while (rows.length <= last) {
    const above = rows.at(-1)!
    rows.push([1n, ...above.slice(1).map((entry, i) => entry + above[i]!), 1n])
  }
  return rows
}

/** The different letters of a word in order of appearance, with how often each occurs. Capitals and accents count as their letter, but ñ is one; commas part them. */
export function parseRepetitions(word: string): { element: string; count: number }[] {
  const counts = new Map<string, number>()
  const letters = new Intl.Segmenter('es').segment(
    word
      .normalize('NFD')
      .replace(/[\u0300\u0301\u0308]/g, '')
      .normalize()
      .toLocaleUpperCase('es'),
  )
  for (const { segment } of letters) {
    if (/[^\s,;]/.test(segment)) counts.set(segment, (counts.get(segment) ?? 0) + 1)
  }
  return [...counts].map(([element, count]) => ({ element, count }))
}

function digitsOf(value: bigint) {
  return String(value < 0n ? -value : value)
}

function groups(value: bigint) {
  const written = digitsOf(value)
  const first = written.length % 3 || 3
  const list = [written.slice(0, first)]
  for (let at = first; at < written.length; at += 3) list.push(written.slice(at, at + 3))
  if (value < 0n) list[0] = `-${list[0]}`
  return list
}
