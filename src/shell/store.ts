import { joinRecords } from './join-records.ts'
import { differOnlyInPlace, fromOwnPlace } from './own-place.ts'
import { markSeen, type Seen, splitSeen } from './seen-writes.ts'

/** What every saved key carries in front of its name in local storage. */
export const STORAGE_PREFIX = 'tavelo:'

const SAVE_DELAY_MS = 250
const MOST_MISSED = 4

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
  /** The page's name among several windows, which may save at the same moment; without one it takes itself for the only one. */
  window = ''
  private readonly values = new Map<string, unknown>()
  private readonly subscribers = new Map<string, Set<Subscriber>>()
  private readonly saves = new Map<string, ReturnType<typeof setTimeout>>()
  private readonly handOvers = new Set<() => void>()
  /** Each record as this page last read or gave it: the storage holds another one when another window has changed it. */
  private readonly own = new Map<string, string | null>()
  private readonly unsaved = new Set<string>()
  /** What each record was when the page began its last writes: who has not seen one of them has begun there, too. */
  private readonly begun = new Map<string, { count: number; last: (string | null)[] }>()
  /** Records as they were taken over from another window. */
  private readonly adopted = new Map<string, string>()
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
    // Whoever empties the storage has not asked for what is in use here to go, nor has one who saved at the same moment.
    const lost = [...this.own].flatMap(([key, own]) => {
      const { text, seen } = readStored(key)
      return own && (text === null || this.missedWrites(key, seen)) ? key : []
    })
    this.write([...this.saves.keys(), ...lost])
    this.saves.clear()
  }

  /** Whether this page holds work that the storage has refused. */
  isUnsaved(): boolean {
    return this.unsaved.size > 0
  }

  /**
   * The keys under which another window has saved what this page does not have, but for those that it could not save itself.
   * That somebody has gone elsewhere in an app is no such news.
   */
  changedElsewhere(): string[] {
    if (this.frozen || this.isSwapped()) return []
    return [...this.own].flatMap(([key, own]) => {
      const { text: stored } = readStored(key)
      if (stored === null || stored === own || this.unsaved.has(key)) return []
      if (!isElsewhereOnly(own, stored)) return key
      this.own.set(key, stored)
      return []
    })
  }

  /**
   * Takes the saved record in the place of this page's, but for some fields and for where it is in the app, after saving what
   * the page has changed. Where that fails, the page keeps its own.
   */
  takeOver(key: string, fields: object = {}): void {
    this.flush()
    if (this.unsaved.has(key)) return
    const saved = this.read(key)
    const own = (this.values.get(key) ?? {}) as Record<string, unknown>
    if (!saved) return
    const record = { ...fromOwnPlace(own, saved), ...fields }
    this.adopted.set(key, JSON.stringify(record))
    this.hold(key, record)
  }

  /** Stops saving for the rest of the page's life; memory and subscribers go on. */
  freeze(): void {
    for (const timer of this.saves.values()) clearTimeout(timer)
    this.saves.clear()
    this.frozen = true
  }

  private read(key: string): Record<string, unknown> | undefined {
    const { text } = readStored(key)
    this.own.set(key, text)
    const saved = parseRecord(text)
    if (text && !saved) this.onNews('unreadable')
    return saved
  }

  private put(key: string, text: string, seen: Seen) {
    const { count, last } = this.begun.get(key) ?? { count: 0, last: [] }
    const marked = this.window ? markSeen(text, seen, this.window, count + 1) : text
    localStorage.setItem(STORAGE_PREFIX + key, marked)
    this.begun.set(key, { count: count + 1, last: [...last, this.own.get(key) ?? null].slice(-MOST_MISSED) })
  }

  /** How many of this page's last writes the one had not seen that saved after them. */
  private missedWrites(key: string, seen: Seen): number {
    const { count, last } = this.begun.get(key) ?? { count: 0, last: [] }
    const isMarked = Object.keys(seen).length > 0
    return isMarked ? Math.min(count - (seen[this.window] ?? 0), last.length) : 0
  }

  /** What could not be saved before is tried again, last: the others may have made room for it. */
  private write(keys: string[]) {
    if (this.frozen || this.isSwapped()) return
    const wasFailing = this.unsaved.size > 0
    for (const key of new Set([...keys, ...this.unsaved])) {
      this.unsaved.delete(key)
      try {
        const text = JSON.stringify(this.values.get(key))
        const { text: stored, seen } = readStored(key)
        const missed = this.missedWrites(key, seen)
        const own = (missed ? this.begun.get(key)!.last.at(-missed) : this.own.get(key)) ?? null
        // Two windows that only repeat what they hear would overwrite what is done meanwhile.
        if ((text === own || (!missed && text === this.adopted.get(key))) && stored !== null) continue
        this.adopted.delete(key)
        const theirs = stored === own ? undefined : parseRecord(stored)
        const joined = theirs
          ? JSON.stringify(joinRecords(parseRecord(own) ?? {}, theirs, JSON.parse(text)))
          : text
        if (joined !== stored) this.put(key, joined, seen)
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

function readStored(key: string): { text: string | null; seen: Seen } {
  try {
    return splitSeen(localStorage.getItem(STORAGE_PREFIX + key))
  } catch {
    return { text: null, seen: {} }
  }
}

function isElsewhereOnly(own: string | null, other: string): boolean {
  const [here, there] = [parseRecord(own), parseRecord(other)]
  return Boolean(here && there && differOnlyInPlace(here, there))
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
