import { normalizeSearchText } from '../../domain/quantities/search-text.ts'
import { topicTaxonomy } from '../home/topics.ts'
import type { CatalogEntry } from './sources.ts'

/** The catalog lists no more of what a search finds. */
export const MOST_ROWS = 300

export interface CatalogSearch {
  /** The open app: its entries win a tie. */
  app?: string | null
  /** A category id, `apps`, or `all`. */
  category?: string
}

/** What can be written or opened from an app. One with functions of its own knows no others, and nobody else knows them. */
export function offeredIn(entries: readonly CatalogEntry[], app?: string | null): CatalogEntry[] {
  const hasOwn = entries.some((entry) => entry.isOwn && entry.app === app)
  const inUse = entries.find(({ kind, app: owner }) => kind === 'app' && owner === app)
  const functions = inUse ? inUse.functions?.split(' ') : ['all']
  const isKnown = (name: string) =>
    functions ? functions.includes('all') || functions.includes(name) : !NEVER_DRAWN.has(name)
  return entries.filter(({ isOwn, kind, name, app: owner }) => {
    if (isOwn) return owner === app
    // Fields that take no root take whole numbers or names: pi is neither.
    if (kind === 'constante') return isKnown('sqrt')
    return kind !== 'funcion' || (!hasOwn && isKnown(name))
  })
}

/** What is computed of numbers, lists and matrices, but has no curve. */
export const NEVER_DRAWN: ReadonlySet<string> = new Set(
  (
    'sum prod random randomInt mean median mode std variance re im conj arg cis CR VR PR multinomial catalan ' +
    'det inv transpose trace rank identity dot cross norm'
  ).split(' '),
)

/**
 * The entries that match every word of the query, best first; without a query, all of them by topic. Where no entry has the
 * very words, those count that say something, in any number and gender: "número combinatorio" finds the combinatorial numbers.
 */
export function searchCatalog(
  entries: readonly CatalogEntry[],
  query: string,
  { app, category = 'all' }: CatalogSearch = {},
): CatalogEntry[] {
  const words = normalizeSearchText(query)
    .split(/[\s,()]+/)
    .filter(Boolean)
  const pool = category === 'all' ? entries : entries.filter((entry) => entry.category === category)
  if (!words.length) return sortByTaxonomy(pool)
  const found = matching(pool, words, app)
  return found.length
    ? found
    : matching(
        pool,
        words.filter((word) => !JOINING_WORDS.has(word)).map((word) => word.replace(ENDING, '')),
        app,
      )
}

const JOINING_WORDS = new Set('a al con de del el en entre la las los mas o para por que un una y'.split(' '))
const ENDING = /(?<=....)(?:[aeo]s?|s)$/

function matching(pool: readonly CatalogEntry[], words: string[], app?: string | null): CatalogEntry[] {
  const found: { entry: CatalogEntry; score: number }[] = []
  if (!words.length) return []
  for (const entry of pool) {
    const scores = words.map((word) => scoreWord(word, foldedFields(entry)))
    if (scores.includes(0)) continue
    // The apps' tools are many and named in plain words: "raíz" must find the square root before them.
    const weight = entry.kind === 'herramienta' ? 0.6 : 1
    found.push({ entry, score: weight * scores.reduce((a, b) => a + b) + (app && entry.app === app ? 5 : 0) })
  }
  return found.sort((a, b) => b.score - a.score).map(({ entry }) => entry)
}

const TOPICS = topicTaxonomy.flatMap(({ id, sub }) => sub.map((topic) => `${id}/${topic.id}`))
const PLACES = new Map(TOPICS.map((topic, at) => [topic, at]))

/** An app's own functions come first; the apps, which belong to no topic, last. */
function sortByTaxonomy(entries: readonly CatalogEntry[]): CatalogEntry[] {
  const placeOf = ({ isOwn, category, sub }: CatalogEntry) =>
    isOwn ? -1 : (PLACES.get(`${category}/${sub}`) ?? PLACES.size)
  return entries.toSorted((a, b) => placeOf(a) - placeOf(b))
}

/** The entry that explains a name typed in a formula: by its name, else by another name; the open app's one first. */
export function findEntry(
  entries: readonly CatalogEntry[],
  name: string | null,
  app?: string | null,
): CatalogEntry | null {
  if (!name) return null
  const typed = entries.filter(({ kind }) => kind !== 'app')
  for (const group of [
    typed.filter((entry) => entry.name === name),
    typed.filter(({ aliases }) => aliases?.includes(name)),
    typed.filter((entry) => entry.isOwn && entry.name === name.toUpperCase()),
  ]) {
    if (group.length) return group.find((entry) => entry.app === app) ?? group[0]!
  }
  return null
}

type FoldedEntry = Record<'name' | 'signature' | 'area' | 'description', string> & { aliases: string[] }

const folded = new WeakMap<CatalogEntry, FoldedEntry>()

function foldedFields(entry: CatalogEntry): FoldedEntry {
  let fields = folded.get(entry)
  if (!fields) {
    fields = {
      name: normalizeSearchText(entry.name),
      signature: normalizeSearchText(entry.signature),
      area: normalizeSearchText(entry.area),
      description: normalizeSearchText(entry.description),
      aliases: (entry.aliases ?? []).map(normalizeSearchText),
    }
    folded.set(entry, fields)
  }
  return fields
}

function scoreWord(word: string, { name, aliases, signature, area, description }: FoldedEntry): number {
  if (name === word) return 100
  // "media" is a name of the mean, and only the beginning of "mediana".
  if (aliases.includes(word)) return 90
  if (name.startsWith(word)) return 80 - Math.min(20, name.length - word.length)
  if (aliases.some((alias) => alias.startsWith(word))) return 55
  if (name.includes(word)) return 50
  if (aliases.some((alias) => alias.includes(` ${word}`))) return 40
  if (signature.includes(word)) return 30
  if (area.includes(word)) return 20
  return description.includes(word) ? 10 : 0
}
