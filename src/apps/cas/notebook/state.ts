import type { CasDefinition } from '../../../engines/engine.ts'
import type { StateStore } from '../../../shell/store.ts'
import type { CasEntry } from './entries.ts'

/** What the notebook keeps between sessions. */
export interface NotebookState {
  /** Oldest first. */
  entries: CasEntry[]
  definitions: CasDefinition[]
  mode: 'exact' | 'decimal'
  /** The input line shows plain text instead of a formula. */
  textMode: boolean
}

export const MOST_ENTRIES = 200

/** The notebook as it was left. A line that had no answer yet says so, and can be edited and sent again. */
export function loadNotebook(store: StateStore, mode: NotebookState['mode']): NotebookState {
  const saved = store.get<Partial<NotebookState>>('cas', {})
  const entries = listOf(
    saved.entries,
    ({ id, input, req }) => Boolean(id && req?.op) && typeof input === 'string',
  )
  return {
    entries: entries
      .slice(-MOST_ENTRIES)
      .map((entry) => (entry.result ? entry : { ...entry, ...INTERRUPTED })),
    definitions: listOf(
      saved.definitions,
      ({ name, params, body }) => Boolean(name && body) && Array.isArray(params),
    ),
    mode: saved.mode === 'exact' || saved.mode === 'decimal' ? saved.mode : mode,
    textMode: saved.textMode === true,
  }
}

export function saveNotebook(store: StateStore, state: NotebookState): void {
  store.set<NotebookState>('cas', { ...state, entries: fitEntries(state.entries) })
}

/** The entries as they are saved: when the newest have taken the room, older ones lose their steps, and then go. */
function fitEntries(entries: readonly CasEntry[]): CasEntry[] {
  const kept: CasEntry[] = []
  let taken = 0
  for (const entry of entries.toReversed()) {
    const size = sizeOf(entry)
    const saved = taken + size > ROOM_WITH_STEPS && entry.result?.ok ? withoutSteps(entry) : entry
    taken += saved === entry ? size : sizeOf(saved)
    if (taken > ROOM) break
    kept.push(saved)
  }
  return kept.reverse()
}

/** In characters: the browser grants some five million to all apps together. */
const ROOM_WITH_STEPS = 500_000
const ROOM = 900_000

const INTERRUPTED = {
  status: 'done',
  result: { ok: false, error: 'La página se cerró antes de terminar este cálculo.', steps: [], warnings: [] },
} satisfies Partial<CasEntry>

const sizes = new WeakMap<object, number>()

/** An answer never changes, and it is what takes the room: each is measured once. */
function sizeOf({ result, input }: CasEntry): number {
  if (!result) return input.length
  const size = sizes.get(result) ?? JSON.stringify(result).length
  sizes.set(result, size)
  return size + 2 * input.length
}

function withoutSteps(entry: CasEntry): CasEntry {
  const result = entry.result
  return result?.ok ? { ...entry, result: { ...result, steps: [] } } : entry
}

function listOf<Item>(saved: Item[] | undefined, isSound: (item: Item) => boolean): Item[] {
  return Array.isArray(saved) ? saved.filter((item) => item && isSound(item)) : []
}
