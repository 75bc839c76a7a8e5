import type { SavedKey, StateStore } from '../../shell/store.ts'
import type { Schema } from './schema.ts'

export interface SavedState<State> {
  /** The live record: apps change it in place. */
  state: State
  /** Saves soon; a row of calls gives one save, after the last. */
  persist(): void
  /** Saves now. */
  flush(): void
}

/**
 * Keeps an app's state in the store; what was saved is taken as far as it fits the schema. Closing or hiding the page
 * within the delay loses nothing: what is still waiting is handed over then.
 */
export function createSavedState<State extends object>(
  store: StateStore,
  key: SavedKey,
  schema: Schema<State>,
  delayMs = 250,
): SavedState<State> {
  const state = schema.restore(store.get(key, {}))
  let timer: ReturnType<typeof setTimeout> | undefined
  let leave: (() => void) | undefined

  function flush() {
    clearTimeout(timer)
    leave?.()
    leave = undefined
    store.set(key, structuredClone(state))
  }

  function persist() {
    clearTimeout(timer)
    timer = setTimeout(flush, delayMs)
    leave ??= store.beforeFlush(flush)
  }

  return { state, persist, flush }
}
