/** The last write of each window that whoever saved a record had read, by the windows' names. */
export type Seen = Readonly<Record<string, number>>

/**
 * Two windows may save a record at the same moment, neither knowing of the other, and the storage keeps the later one. So each
 * record ends with what its writer had seen, and the other window finds its own write missing.
 */
export function markSeen(text: string, seen: Seen, window: string, count: number): string {
  if (text === '{}') return text
  const { [window]: _, ...others } = seen
  const recent = Object.entries(others).slice(-MOST_WINDOWS)
  return `${text.slice(0, -1)}${MARK}${JSON.stringify({ ...Object.fromEntries(recent), [window]: count })}}`
}

export function splitSeen(marked: string | null): { text: string | null; seen: Seen } {
  const at = marked?.lastIndexOf(MARK) ?? -1
  if (!marked || at < 0) return { text: marked, seen: {} }
  return { text: `${marked.slice(0, at)}}`, seen: JSON.parse(marked.slice(at + MARK.length, -1)) }
}

/** Inside a text the quotes would be escaped. */
const MARK = ',"seenWrites":'
const MOST_WINDOWS = 8
