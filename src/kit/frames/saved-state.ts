import type { StateStore } from '../../shell/records/store.ts'
import type { Schema } from './schema.ts'

export interface SavedState<State> {
  /** The live record: apps change it in place. */
  state: State
  /** Saves soon. Quick calls give one save, after the last; those that go on, as an animation's do, one now and then. */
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
  let [pause, longest]: ReturnType<typeof setTimeout>[] = []
  let leave: (() => void) | undefined
  let isClosed = false

  function flush() {
    clearTimeout(pause)
    clearTimeout(longest)
    leave?.()
    leave = undefined
    store.set(key, structuredClone(state))
  }

  function persist() {
    if (isClosed) return
    clearTimeout(pause)
    pause = setTimeout(flush, delayMs)
    if (leave) return
    longest = setTimeout(flush, LONGEST_DELAY_MS)
    leave = store.beforeFlush(flush)
  }

  function close() {
    flush()
    isClosed = true
  }

  // As it was read, so that the first change can be taken back.
  persist()
  return { state, persist, close, takeOver: () => renew(state, schema.restore(store.get(key, {}))) }
}

/** The store takes its own time after it: together they stay below a second. */
const LONGEST_DELAY_MS = 500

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
