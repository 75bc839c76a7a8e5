import type { CasDefinition, CasRequest } from '../../../engines/engine.ts'
import { INTERRUPTED } from '../../../kit/entry-id.ts'
import * as saved from '../../../kit/frames/schema.ts'
import { longText, savedSteps } from '../../../kit/saved-steps.ts'
import { joinEntries } from '../../../shell/records/join.ts'
import type { StateStore } from '../../../shell/records/store.ts'
import type { CasEntry } from './entries.ts'

/** What the notebook keeps between sessions. */
export interface NotebookState {
  /** Oldest first. */
  entries: CasEntry[]
  definitions: CasDefinition[]
  mode: 'exact' | 'decimal'
  /** The input line shows plain text instead of a formula. */
  textMode: boolean
  /** The line that is being written, which takes back its own steps. */
  draft: string
}

export const MOST_ENTRIES = 200

const needed = saved.required(longText)
const maybe = saved.optional(longText)
const name = saved.required(saved.text('').where(Boolean))
const texts = saved.list('', 100)

/** Which fields a request has depends on its operation; the notebook itself reads only these. */
const request = new saved.Schema<CasRequest>(
  () => ({ op: 'evaluate' }),
  (value) => {
    const { op, name = '', body = '', expr = '', params = [] } = (value ?? {}) as CasRequest
    const isSound =
      Array.isArray(params) && [op, name, body, expr, ...params].every((field) => typeof field === 'string')
    return isSound ? (value as CasRequest) : undefined
  },
)

const success = saved.record({
  ok: saved.required(true),
  text: needed,
  precise: maybe,
  latex: needed,
  numeric: maybe,
  inputLatex: maybe,
  angle: saved.optional(saved.choice(['rad', 'deg', 'grad'])),
  letters: maybe,
  steps: saved.required(savedSteps),
  warnings: saved.required(texts),
})
const failure = saved.record({ ok: saved.required(false), error: needed, steps: savedSteps, warnings: texts })
const NO_ANSWER = failure.restore({ ok: false, error: INTERRUPTED })

/** A line that had no answer yet says so, and can be edited and sent again. */
const answer = saved.either(
  success.where(({ ok }) => ok),
  failure.where(({ ok }) => !ok),
  new saved.Schema(
    () => NO_ANSWER,
    (value) => (value === undefined ? NO_ANSWER : undefined),
  ),
)

const savedEntry = saved.record({
  id: name,
  input: needed,
  srcLatex: maybe,
  req: saved.required(request),
  angle: saved.optional(saved.choice(['deg', 'grad'])),
  cancelled: saved.optional(true),
  open: saved.optional(true),
  result: saved.required(answer),
})

export const schema = saved.record({
  entries: saved.answer(saved.history(savedEntry, MOST_ENTRIES)),
  definitions: saved.list({ name, params: saved.required(texts), body: needed }, 1000),
  mode: saved.optional(saved.choice(['exact', 'decimal'])),
  textMode: saved.view(false),
  draft: saved.draft(longText),
})

/** The notebook as it was left, without what is damaged. */
export function loadNotebook(store: StateStore, mode: NotebookState['mode']): NotebookState {
  store.keep('cas', schema.roles)
  const state = schema.restore(store.get('cas', {}))
  const entries = state.entries.map((entry) => ({ ...entry, status: 'done' }) as CasEntry)
  return { ...state, entries, mode: state.mode ?? mode }
}

export function saveNotebook(store: StateStore, state: NotebookState): void {
  const entries = fitEntries(state.entries).map((entry) =>
    // Another window may still be computing it: only an answer is saved as one.
    entry.result === NO_ANSWER ? { ...entry, result: undefined } : entry,
  )
  store.set('cas', { ...state, entries })
}

/** Brings a notebook in use in line with what another window has saved. Lines at work here go on. */
export function joinNotebook(state: NotebookState, saved: NotebookState): void {
  const here = new Map(state.entries.map((entry) => [entry.id, entry]))
  const isSame = (entry: CasEntry, { result }: CasEntry) =>
    entry.status !== 'done' || JSON.stringify(entry.result) === JSON.stringify(result)
  const done = state.entries.filter(({ status }) => status === 'done')
  const entries = joinEntries(done, saved.entries, state.entries).map((entry) => {
    const known = here.get(entry.id)
    return known && isSame(known, entry) ? known : entry
  })
  Object.assign(state, saved, { entries: entries.slice(-MOST_ENTRIES), textMode: state.textMode })
}

/** The entries as they are saved: when the newest have taken the room, older ones lose their steps, and then go. */
function fitEntries(entries: readonly CasEntry[]): CasEntry[] {
  const kept: CasEntry[] = []
  let taken = 0
  for (const entry of entries.toReversed()) {
    const size = sizeOf(entry)
    const fitted = taken + size > ROOM_WITH_STEPS && entry.result?.ok ? withoutSteps(entry) : entry
    taken += fitted === entry ? size : sizeOf(fitted)
    if (taken > ROOM) break
    kept.push(fitted)
  }
  return kept.reverse()
}

/** In characters: the browser grants some five million to all apps together. */
const ROOM_WITH_STEPS = 500_000
const ROOM = 900_000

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
