/*
 * Ranks the keys against a typed query. searchSuperKeys() splits the normalised query into words,
 * has scoreWord() rate each against an index entry and adds up the points. The index is built at
 * the first search that has a word and then kept.
 */
import { normalizeSearchText } from '../../domain/quantities/search-text.ts'
import { type SuperKeyboardKey, walkSuperKeys } from './keys.ts'

const MOST_FOUND = 60

/** The keys that match every word of the query, best first. */
export function searchSuperKeys(query: string): SuperKeyboardKey[] {
  const words = normalizeSearchText(query).split(/\s+/).filter(Boolean)
  if (!words.length) return []
  index ??= buildIndex()
  const found: { key: SuperKeyboardKey; score: number }[] = []
  for (const entry of index) {
    let score = 0
    // One word with 0 points rules the key out, and every() stops there; the partial score is
    // never used.
    const fits = words.every((word) => {
      const points = scoreWord(word, entry)
      score += points
      return points > 0
    })
    if (fits) found.push({ key: entry.key, score })
  }
  // Equal scores keep the order of the index, as the sort is stable.
  return found
    .sort((a, b) => b.score - a.score)
    .slice(0, MOST_FOUND)
    .map(({ key }) => key)
}

interface IndexedKey {
  key: SuperKeyboardKey
  name: string
  /** The key's words, its section and its tab. */
  around: string
  /** What one would type for it: its id, its plain text and its LaTeX command. */
  exact: string[]
}

let index: IndexedKey[] | undefined

function buildIndex(): IndexedKey[] {
  const entries = new Map<string, IndexedKey>()
  for (const { key, tab, section } of walkSuperKeys()) {
    // A key that stands in several sections is found by the first one only.
    if (entries.has(key.id)) continue
    const command = key.latex.match(/\\(?:operatorname\{)?([a-zA-Z]+)/)?.[1]
    entries.set(key.id, {
      key,
      name: normalizeSearchText(key.name),
      around: normalizeSearchText([key.tags, section.title, tab.name].filter(Boolean).join(' ')),
      exact: [key.id, key.ascii?.replace(/\($/, ''), command].flatMap((name) =>
        name ? normalizeSearchText(name) : [],
      ),
    })
  }
  return [...entries.values()]
}

/**
 * The first rule that fits decides. A word equal to the id (120) and another that opens the name
 * (100) give the key 220.
 */
function scoreWord(word: string, { name, around, exact }: IndexedKey): number {
  if (exact.includes(word)) return 120
  if (name.startsWith(word)) return 100
  if (name.split(/[\s,()/]+/).some((part) => part.startsWith(word))) return 70
  if (name.includes(word)) return 40
  if (exact.some((text) => text.startsWith(word))) return 60
  if (around.split(/\s+/).some((part) => part.startsWith(word))) return 20
  return around.includes(word) ? 10 : 0
}
