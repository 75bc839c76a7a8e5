import { keepDrafts, withDrafts, withOwnDrafts } from './drafts.ts'
import { join } from './join.ts'
import { type Fields, isFields, isUnopened, type Roles, same, seenFrom } from './roles.ts'
import { attempt } from './storage.ts'

/** What every saved key carries in front of its name in local storage. */
export const STORAGE_PREFIX = 'tavelo:'

const SAVE_DELAY_MS = 250

/**
 * `unsaved`: the storage refuses a write, and `saved`: all that it refused has been saved. `unreadable`: a record is
 * damaged, and the next save will replace it.
 */
export type StoreNews = 'unsaved' | 'saved' | 'unreadable'

type Subscriber = (value: never) => void

interface Entry {
  value: unknown
  /** The record as this page has last read or saved it: what differs from it now is the work of its user. */
  base: string
  /** What the storage held then, as far as this page has it. Another text there is another window's. */
  stored: string | null
  /** What the last write has replaced there. */
  writtenOn?: string | null
}

/**
 * The page's keyed state. Values are held as they are, not copied; a persisted key is read from storage on its first `get`,
 * and what its user changes is written 250 ms later. Several windows may have one key in use: each writes only its own
 * changes, into the record that it finds in the storage.
 */
export class StateStore {
  onNews: (news: StoreNews) => void = () => {}
  /** Whether the storage now holds the data of another session, an exam's or the user's own, which this page must not touch. */
  isSwapped: () => boolean = () => false
  private readonly entries = new Map<string, Entry>()
  private readonly subscribers = new Map<string, Set<Subscriber>>()
  private readonly saves = new Map<string, ReturnType<typeof setTimeout>>()
  private readonly handOvers = new Set<() => void>()
  private readonly unsaved = new Set<string>()
  private readonly kept = new Map<string, Roles>()
  /** The data are erased, or an exam's: nothing of this page is to outlive it. */
  frozen = false

  /** From now on the key outlives the page; the values of others are held in memory only. */
  keep(key: string, roles: Roles = {}): void {
    this.kept.set(key, roles)
  }

  /** What the parts of the key's record are. */
  rolesOf(key: string): Roles {
    return this.kept.get(key) ?? {}
  }

  /** The key's value. The first read decides: saved fields over `defaults`; later defaults are ignored. */
  get<T extends object>(key: string, defaults: T): T {
    if (!this.entries.has(key)) {
      const stored = this.kept.has(key) ? readStored(key) : null
      const saved = this.parse(stored)
      const value = withOwnDrafts(key, { ...defaults, ...saved }, this.rolesOf(key))
      this.entries.set(key, { value, base: this.textOf(key, value), stored })
    }
    return this.entries.get(key)!.value as T
  }

  set<T>(key: string, value: T): void {
    if (this.kept.has(key) && !this.frozen) {
      clearTimeout(this.saves.get(key))
      this.saves.set(
        key,
        setTimeout(() => {
          // A line that was sent goes with it.
          this.gather()
          this.write([key])
        }, SAVE_DELAY_MS),
      )
    }
    this.hold(key, value)
  }

  private hold(key: string, value: unknown) {
    this.entries.set(key, { base: '{}', stored: null, ...this.entries.get(key), value })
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

  /** Lets an app read its record. What it fills in there, or computes anew, is no work of its user's, and is not written. */
  reading<T>(key: string, read: () => T): T {
    this.gather()
    const before = this.entries.has(key) && JSON.stringify(this.entries.get(key)!.value)
    const result = read()
    this.gather()
    const entry = this.entries.get(key)
    if (entry) {
      const base = JSON.parse(entry.base)
      const known = before ? JSON.parse(before) : base
      entry.base = this.textOf(key, join(known, entry.value, base, this.rolesOf(key)))
    }
    return result
  }

  /** Writes now every key set since the last flush, also those whose value was changed in place after its save. */
  flush(): void {
    this.gather()
    for (const timer of this.saves.values()) clearTimeout(timer)
    const emptied = [...this.entries].flatMap(([key, { stored }]) =>
      stored !== null && readStored(key) === null ? key : [],
    )
    this.write([...this.saves.keys(), ...emptied])
    this.saves.clear()
  }

  /** Whether this page holds work that the storage has refused. */
  isUnsaved(): boolean {
    return this.unsaved.size > 0
  }

  /**
   * The keys under which another window has saved what this page does not have. That somebody has gone elsewhere in an app is
   * no such news.
   */
  changedElsewhere(): string[] {
    if (this.frozen || this.isSwapped()) return []
    return [...this.entries].flatMap(([key, entry]) => {
      const stored = this.kept.has(key) ? readStored(key) : null
      if (stored === null || stored === entry.stored) return []
      const [here, there] = [parseRecord(entry.stored), parseRecord(stored)]
      if (!here || !there || !same(seenFrom(here, there, this.rolesOf(key)), here)) return key
      entry.stored = stored
      return []
    })
  }

  /**
   * Takes the saved record, seen from where this page is in it. What its user has changed and not saved yet stays on top; but
   * what could not be saved is older than what the other window has. `begun` is the record in which he began to write something
   * that he has finished only now: it is newer than theirs, though it was saved before.
   */
  takeOver(key: string, begun: object = {}): void {
    this.gather()
    const stored = readStored(key)
    const saved = this.parse(stored)
    const entry = this.entries.get(key)
    if (!saved || !entry) return
    const own = JSON.parse(JSON.stringify(entry.value))
    const [base, roles] = [JSON.parse(entry.base), this.rolesOf(key)]
    const opened = Object.entries(begun).filter(([name]) => !isUnopened(begun as Fields, name, roles))
    const theirs = join({ ...base, ...Object.fromEntries(opened) }, saved, base, roles)
    const joined = this.unsaved.has(key) ? join(base, own, theirs, roles) : join(base, theirs, own, roles)
    Object.assign(entry, { base: this.textOf(key, seenFrom(own, saved, roles)), stored })
    this.hold(key, seenFrom(own, joined as Fields, roles))
  }

  /**
   * Another window has saved a record. When this one has written on the same text, neither knowing of the other, and was the
   * later, the storage has lost what the other changed: it is put back.
   */
  hear({ key, oldValue, newValue }: Pick<StorageEvent, 'key' | 'oldValue' | 'newValue'>): void {
    const name = key?.slice(STORAGE_PREFIX.length) ?? ''
    const entry = this.entries.get(name)
    // Whoever empties the storage has not asked for what is in use here to go.
    if (key === null || (entry && newValue === null)) this.flush()
    if (!entry || !newValue || oldValue !== entry.writtenOn || this.frozen || this.isSwapped()) return
    entry.writtenOn = newValue
    const [base, theirs, stored] = [oldValue, newValue, readStored(name)].map(parseRecord)
    const joined = JSON.stringify(join(base, theirs, stored, this.rolesOf(name)))
    try {
      if (joined !== JSON.stringify(stored)) localStorage.setItem(STORAGE_PREFIX + name, joined)
    } catch (error) {
      console.warn(`[store] no se pudo guardar "${name}":`, error)
    }
  }

  /** Stops saving for the rest of the page's life; memory and subscribers go on. */
  freeze(): void {
    for (const timer of this.saves.values()) clearTimeout(timer)
    this.saves.clear()
    this.frozen = true
  }

  private parse(text: string | null): Fields | undefined {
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
        this.save(key, this.entries.get(key)!)
      } catch (error) {
        console.warn(`[store] no se pudo guardar "${key}":`, error)
        this.unsaved.add(key)
      }
    }
    const isFailing = this.unsaved.size > 0
    if (isFailing !== wasFailing) this.onNews(isFailing ? 'unsaved' : 'saved')
  }

  /** A record as it is saved. */
  private textOf = (key: string, value: unknown) =>
    JSON.stringify(withDrafts(value as Fields, {}, this.rolesOf(key)))

  /** Writes what was changed here into the record that is in the storage. */
  private save(key: string, entry: Entry) {
    const { base, stored } = entry
    const found = readStored(key)
    keepDrafts(key, entry.value as Fields, this.rolesOf(key))
    const text = this.textOf(key, entry.value)
    if (text === base && found !== null) return
    const theirs = found === stored ? undefined : parseRecord(found)
    const put = theirs
      ? JSON.stringify(join(JSON.parse(base), theirs, JSON.parse(text), this.rolesOf(key)))
      : text
    localStorage.setItem(STORAGE_PREFIX + key, put)
    // Joined with theirs, it is not what this page has.
    Object.assign(entry, { base: text, stored: text, writtenOn: found })
  }
}

export const store = new StateStore()

const readStored = (key: string) => attempt(() => localStorage.getItem(STORAGE_PREFIX + key), null)

function parseRecord(text: string | null): Fields | undefined {
  const saved = attempt<unknown>(() => JSON.parse(text || 'null'), null)
  if (!isFields(saved)) return undefined
  // A saved record may hold a mark of who had read it, which is none of the app's fields.
  const { seenWrites: _, ...record } = saved
  return record
}
