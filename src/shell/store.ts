/** What every saved key carries in front of its name in local storage. */
export const STORAGE_PREFIX = 'tavelo:'

const SAVED_KEYS = [
  'settings',
  'calculator',
  'cas',
  'graph2d',
  'program',
  'complex',
  'vector',
  'combinatorics',
  'stats',
  'units',
  'logic',
  'sets',
  'optim',
  'numerical',
  'taylor',
  'fourier',
  'finance',
  'graph3d',
  'multivar',
  'graphs',
  'numtheory',
  'matrices',
  'trig',
  'geometry',
  'ode',
  'calculus',
  'periodic',
  'conics',
  'physics',
  'sheet',
  'algorithms',
  'vectors',
] as const

/** The keys that outlive the page: the settings and one for each app. Any other key is held in memory only. */
export type SavedKey = (typeof SAVED_KEYS)[number]
export const PERSISTED_KEYS: ReadonlySet<string> = new Set(SAVED_KEYS)

const SAVE_DELAY_MS = 250

type Subscriber = (value: never) => void

/**
 * The page's keyed state. Values are held as they are, not copied; a persisted key is read from storage on its
 * first `get` and written 250 ms after its last change.
 */
export class StateStore {
  private readonly values = new Map<string, unknown>()
  private readonly subscribers = new Map<string, Set<Subscriber>>()
  private readonly saves = new Map<string, ReturnType<typeof setTimeout>>()
  private readonly handOvers = new Set<() => void>()
  private frozen = false

  /** The key's value. The first read decides: saved fields over `defaults`; later defaults are ignored. */
  get<T extends object>(key: string, defaults: T): T {
    if (!this.values.has(key)) {
      const saved = PERSISTED_KEYS.has(key) ? readSaved(key) : undefined
      this.values.set(key, saved ? { ...defaults, ...saved } : defaults)
    }
    return this.values.get(key) as T
  }

  set<T>(key: string, value: T): void {
    this.values.set(key, value)
    if (PERSISTED_KEYS.has(key) && !this.frozen) {
      clearTimeout(this.saves.get(key))
      this.saves.set(
        key,
        setTimeout(() => this.write(key), SAVE_DELAY_MS),
      )
    }
    const subscribers = this.subscribers.get(key)
    for (const subscriber of [...(subscribers ?? [])]) {
      if (!subscribers?.has(subscriber)) continue
      try {
        subscriber(value as never)
      } catch (error) {
        console.error(`[store] suscriptor de "${key}" falló:`, error)
      }
    }
  }

  update<T extends object>(key: string, change: (value: T) => T, defaults: T): void {
    this.set(key, change(this.get(key, defaults)))
  }

  subscribe<T>(key: string, subscriber: (value: T) => void): () => void {
    const set = this.subscribers.get(key) ?? new Set()
    this.subscribers.set(key, set)
    set.add(subscriber as Subscriber)
    return () => void set.delete(subscriber as Subscriber)
  }

  /** Registers a function that hands over state held elsewhere; called each time before the store flushes. */
  beforeFlush(handOver: () => void): () => void {
    this.handOvers.add(handOver)
    return () => void this.handOvers.delete(handOver)
  }

  /** Writes now every key set since the last flush, also those whose value was changed in place after its save. */
  flush(): void {
    for (const handOver of [...this.handOvers]) {
      try {
        handOver()
      } catch (error) {
        console.error('[store] no se pudo recoger el estado pendiente:', error)
      }
    }
    for (const [key, timer] of this.saves) {
      clearTimeout(timer)
      this.write(key)
    }
    this.saves.clear()
  }

  /** Stops saving for the rest of the page's life; memory and subscribers go on. */
  freeze(): void {
    for (const timer of this.saves.values()) clearTimeout(timer)
    this.saves.clear()
    this.frozen = true
  }

  private write(key: string) {
    try {
      localStorage.setItem(STORAGE_PREFIX + key, JSON.stringify(this.values.get(key)))
    } catch (error) {
      console.warn(`[store] no se pudo guardar "${key}":`, error)
    }
  }
}

function readSaved(key: string): object | undefined {
  try {
    const saved: unknown = JSON.parse(localStorage.getItem(STORAGE_PREFIX + key) || 'null')
    return saved && typeof saved === 'object' && !Array.isArray(saved) ? saved : undefined
  } catch {
    return undefined
  }
}

export const store = new StateStore()

/** Saves everything when the page closes or goes to the background, the last moment that phones grant. */
export function saveWhenLeaving(target: StateStore = store): void {
  addEventListener('pagehide', () => target.flush())
  document.addEventListener('visibilitychange', () => {
    if (document.visibilityState === 'hidden') target.flush()
  })
}
