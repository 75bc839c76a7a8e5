import { normalizeSearchText } from '../search-text.ts'
import { unitFamilyOfDimension } from './families.ts'
import { UNIT_REGISTRY, type UnitRecord } from './registry.ts'

export interface UnitSearchResult {
  sym: string
  /** What goes into an expression. */
  show: string
  name: string
  family: string | null
  system: string
}

/** The units that a typed text may mean, the likeliest first. Of several spellings of a unit, one is given. */
export function searchUnits(query: string, limit = 30): UnitSearchResult[] {
  const typed = query.trim()
  const wanted = normalizeSearchText(typed)
  if (!wanted) return []
  const matches: { entry: Entry; rank: number }[] = []
  for (const entry of entries()) {
    const rank = rankOf(entry, typed, wanted)
    if (rank < NO_MATCH) matches.push({ entry, rank })
  }
  matches.sort((a, b) => a.rank - b.rank || a.entry.order - b.entry.order)
  const found = new Map<string, Entry>()
  for (const { entry } of matches) {
    if (found.size >= limit) break
    if (!found.has(entry.record.show)) found.set(entry.record.show, entry)
  }
  return [...found.values()].map(({ record: { sym, show, name, system }, family }) => ({
    sym,
    show,
    name,
    family,
    system,
  }))
}

const NO_MATCH = 6

function rankOf(entry: Entry, typed: string, wanted: string): number {
  const { record, symbol, name, familyName } = entry
  if (record.sym === typed || record.show === typed) return 0
  if (record.sym.toLowerCase() === wanted) return 1
  if (symbol.startsWith(wanted)) return 2
  if (name.startsWith(wanted)) return 3
  if (name.includes(wanted)) return 4
  return familyName.startsWith(wanted) ? 5 : NO_MATCH
}

/** A unit with its texts as searches compare them, and its place among equally good matches. */
interface Entry {
  record: UnitRecord
  family: string | null
  symbol: string
  name: string
  familyName: string
  order: number
}

let known: Entry[] | undefined

/** Made for the first search and kept: comparing texts takes most of a search's time. */
function entries(): Entry[] {
  if (known) return known
  const { compare } = new Intl.Collator('es')
  const families = new Map([...UNIT_REGISTRY.values()].map(({ dim }) => [dim, unitFamilyOfDimension(dim)]))
  known = [...UNIT_REGISTRY.values()]
    .sort(
      (a, b) =>
        Number(a.prefixed) - Number(b.prefixed) || a.sym.length - b.sym.length || compare(a.sym, b.sym),
    )
    .map((record, order) => {
      const family = families.get(record.dim)?.name ?? null
      return {
        record,
        family,
        symbol: normalizeSearchText(record.sym),
        name: normalizeSearchText(record.name),
        familyName: normalizeSearchText(family ?? ''),
        order,
      }
    })
  return known
}
