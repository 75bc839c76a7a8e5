import { joinRecords } from './join-records.ts'

/** What every saved key carries in front of its name in local storage. */
export const STORAGE_PREFIX = 'tavelo:'

const SAVE_DELAY_MS = 250

/**
 * `unsaved`: the storage refuses a write, and `saved`: all that it refused has been saved. `unreadable`: a record is
 * damaged, and the next save will replace it.
 */
export type StoreNews = 'unsaved' | 'saved' | 'unreadable'

type Subscriber = (value: never) => void

/**
 * The page's keyed state. Values are held as they are, not copied; a persisted key is read from storage on its
 * first `get` and written 250 ms after its last change, joined with what another window has saved since.
 */
export class StateStore {
  onNews: (news: StoreNews) => void = () => {}
  /** Whether the storage now holds the data of another session, an exam's or the user's own, which this page must not touch. */
  isSwapped: () => boolean = () => false
  private readonly values = new Map<string, unknown>()
  private readonly subscribers = new Map<string, Set<Subscriber>>()
  private readonly saves = new Map<string, ReturnType<typeof setTimeout>>()
  private readonly handOvers = new Set<() => void>()
  /** Each record as this page last read or gave it: the storage holds another one when another window has changed it. */
  private readonly own = new Map<string, string | null>()
  private readonly unsaved = new Set<string>()
  private frozen = false
  private readonly saved: Set<string>

  /** Of these keys the values outlive the page; those of any other are held in memory only. */
  constructor(saved: Iterable<string> = ['settings']) {
    this.saved = new Set(saved)
  }

  /** From now on the key outlives the page. */
  keep(key: string): void {
    this.saved.add(key)
  }

  /** The key's value. The first read decides: saved fields over `defaults`; later defaults are ignored. */
  get<T extends object>(key: string, defaults: T): T {
    if (!this.values.has(key)) {
      const saved = this.saved.has(key) ? this.read(key) : undefined
      this.values.set(key, saved ? { ...defaults, ...saved } : defaults)
    }
    return this.values.get(key) as T
  }

  set<T>(key: string, value: T): void {
    if (this.saved.has(key) && !this.frozen) {
      clearTimeout(this.saves.get(key))
      this.saves.set(
        key,
        setTimeout(() => this.write([key]), SAVE_DELAY_MS),
      )
    }
    this.hold(key, value)
  }

  private hold(key: string, value: unknown) {
    this.values.set(key, value)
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

  /** Has state that is held elsewhere handed over, without writing anything. */
  gather(): void {
    for (const handOver of [...this.handOvers]) {
      try {
        handOver()
      } catch (error) {
        console.error('[store] no se pudo recoger el estado pendiente:', error)
      }
    }
  }

  /** Writes now every key set since the last flush, also those whose value was changed in place after its save. */
  flush(): void {
    this.gather()
    for (const timer of this.saves.values()) clearTimeout(timer)
    // Whoever empties the storage has not asked for what is in use here to go.
    const emptied = [...this.own].flatMap(([key, own]) => (own && storedText(key) === null ? key : []))
    this.write([...this.saves.keys(), ...emptied])
    this.saves.clear()
  }

  /** Whether this page holds work that the storage has refused. */
  isUnsaved(): boolean {
    return this.unsaved.size > 0
  }

  /** The keys under which another window has saved what this page does not have, but for those that it could not save itself. */
  changedElsewhere(): string[] {
    if (this.frozen || this.isSwapped()) return []
    return [...this.own].flatMap(([key, own]) => {
      const stored = storedText(key)
      return stored === null || stored === own || this.unsaved.has(key) ? [] : key
    })
  }

  /**
   * Takes the saved record in the place of this page's, but for some fields, after saving what the page has changed in it.
   * Where that fails, the page keeps its own.
   */
  takeOver(key: string, fields: object = {}): void {
    this.flush()
    if (this.unsaved.has(key)) return
    const saved = this.read(key)
    if (saved) this.hold(key, { ...saved, ...fields })
  }

  /** Stops saving for the rest of the page's life; memory and subscribers go on. */
  freeze(): void {
    for (const timer of this.saves.values()) clearTimeout(timer)
    this.saves.clear()
    this.frozen = true
  }

  private read(key: string): object | undefined {
    const text = storedText(key)
    this.own.set(key, text)
    const saved = parseRecord(text)
    if (text && !saved) this.onNews('unreadable')
    return saved
  }

  /** What could not be saved before is tried again, last: the others may have made room for it. */
  private write(keys: string[]) {
    if (this.frozen || this.isSwapped()) return
    const wasFailing = this.unsaved.size > 0
    for (const key of new Set([...keys, ...this.unsaved])) {
      this.unsaved.delete(key)
      try {
        const text = JSON.stringify(this.values.get(key))
        const stored = storedText(key)
        const own = this.own.get(key) ?? null
        if (text === own && stored !== null) continue
        const theirs = stored === own ? undefined : parseRecord(stored)
        const joined = theirs
          ? JSON.stringify(joinRecords(parseRecord(own) ?? {}, theirs, JSON.parse(text)))
          : text
        if (joined !== stored) localStorage.setItem(STORAGE_PREFIX + key, joined)
        this.own.set(key, text)
      } catch (error) {
        console.warn(`[store] no se pudo guardar "${key}":`, error)
        this.unsaved.add(key)
      }
    }
    const isFailing = this.unsaved.size > 0
    if (isFailing !== wasFailing) this.onNews(isFailing ? 'unsaved' : 'saved')
  }
}

export const store = new StateStore()

function storedText(key: string): string | null {
  try {
    return localStorage.getItem(STORAGE_PREFIX + key)
  } catch {
    return null
  }
}

function parseRecord(text: string | null): Record<string, unknown> | undefined {
  try {
    const saved: unknown = JSON.parse(text || 'null')
    return saved && typeof saved === 'object' && !Array.isArray(saved)
      ? (saved as Record<string, unknown>)
      : undefined
  } catch {
    return undefined
  }
}
