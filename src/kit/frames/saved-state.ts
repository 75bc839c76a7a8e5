import type { StateStore } from '../../shell/records/store.ts'
import type { Schema } from './schema.ts'

export interface SavedState<State> {
  /** The live record: apps change it in place. */
  state: State
  /** Saves soon; a row of calls gives one save, after the last. */
  persist(): void
  /** Saves now, for the last time: what still comes of an app that is gone would put its old record over a newer one. */
  close(): void
  /** Takes the record as the store has it now, into the same live one. */
  takeOver(): void
}

/**
 * Keeps an app's state in the store; what was saved is taken as far as it fits the schema. Closing or hiding the page
 * within the delay loses nothing: what is still waiting is handed over then.
 */
export function createSavedState<State extends object>(
  store: StateStore,
  key: string,
  schema: Schema<State>,
  delayMs = 250,
): SavedState<State> {
  store.keep(key, schema.roles)
  const state = schema.restore(store.get(key, {}))
  let timer: ReturnType<typeof setTimeout> | undefined
  let leave: (() => void) | undefined
  let isClosed = false

  function flush() {
    clearTimeout(timer)
    leave?.()
    leave = undefined
    store.set(key, structuredClone(state))
  }

  function persist() {
    if (isClosed) return
    clearTimeout(timer)
    timer = setTimeout(flush, delayMs)
    leave ??= store.beforeFlush(flush)
  }

  function close() {
    flush()
    isClosed = true
  }

  // As it was read, so that the first change can be taken back.
  persist()
  return { state, persist, close, takeOver: () => renew(state, schema.restore(store.get(key, {}))) }
}

/** The parts of a record stay the same objects: whoever holds one sees it change. */
function renew(record: object, next: object) {
  const fields = record as Record<string, unknown>
  for (const name of Object.keys(fields)) if (!(name in next)) delete fields[name]
  for (const [name, value] of Object.entries(next)) {
    if (isFields(value) && isFields(fields[name])) renew(fields[name], value)
    else fields[name] = value
  }
}

const isFields = (value: unknown): value is object =>
  typeof value === 'object' && value !== null && !Array.isArray(value)
