import type { StateStore } from '../../shell/store.ts'

export interface SavedState<State> {
  /** The live record: apps change it in place. */
  state: State
  /** Saves soon; a row of calls gives one save, after the last. */
  persist(): void
  /** Saves now. */
  flush(): void
}

/**
 * Keeps an app's state in the store. Closing or hiding the page within the delay loses nothing: what is still waiting
 * is handed over then.
 */
export function createSavedState<State extends object>(
  store: StateStore,
  key: string,
  restore: (saved: Partial<State>) => State,
  delayMs: number,
): SavedState<State> {
  const state = restore(structuredClone(store.get<Partial<State>>(key, {})))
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

/**
 * The saved fields over the defaults, as far as they fit: a field of another kind keeps its default, one that the
 * defaults lack is dropped, and a record keeps the default fields that its saved one lacks.
 */
export function mergeOverDefaults<State extends object>(defaults: State, saved: object): State {
  const merged: Record<string, unknown> = {}
  for (const [field, standard] of Object.entries(defaults)) {
    const value = (saved as Record<string, unknown>)[field]
    const fits =
      value !== undefined && value !== null && (standard === null || kind(value) === kind(standard))
    if (!fits) merged[field] = standard
    else merged[field] = kind(standard) === 'record' ? { ...standard, ...(value as object) } : value
  }
  return merged as State
}

function kind(value: unknown) {
  if (Array.isArray(value)) return 'list'
  return value !== null && typeof value === 'object' ? 'record' : typeof value
}
