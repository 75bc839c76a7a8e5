/*
 * Drives `StateStore` against a map that stands in for local storage, with fake timers so that the
 * save delay passes only when a test says so. Several stores over that one map play the windows of
 * one browser. The map sends no storage events, so a test calls `hear`, `changedElsewhere` and
 * `takeOver` itself, in the order it wants to try. Map and `full` flag are shared by the tests and
 * reset before each.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { StateStore } from './store.ts'

const saved = new Map<string, string>()

/**
 * Keys have to be kept before their first `get`, or the store never looks for them in the storage.
 * In `units`, `a` and `b` have fields of their own, so they count as unopened while missing or
 * `{}`; in `stats`, each window has its own `tab` and `cur`.
 */
function savingStore() {
  const store = new StateStore()
  for (const key of ['settings', 'calculator', 'cas']) store.keep(key)
  store.keep('units', { fields: { a: { fields: {} }, b: { fields: {} } } })
  store.keep('stats', { fields: { tab: { is: 'place' }, cur: { is: 'view' } } })
  return store
}

/**
 * While true, writes throw but reads still work, as with a browser whose quota is used up.
 */
let full = false

beforeEach(() => {
  saved.clear()
  full = false
  vi.useFakeTimers()
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => saved.get(key) ?? null,
    setItem: (key: string, text: string) => {
      if (full) throw new Error('QuotaExceededError')
      saved.set(key, text)
    },
  })
})

// A text cut short, a list and a bare string are no records: nothing is spread over the defaults,
// which then stand whole.
test.each([
  ['{"theme":"aurora"}', { theme: 'aurora', angle: 'rad' }],
  ['{"theme":"aurora","extra":1}', { theme: 'aurora', angle: 'rad', extra: 1 }],
  ['{"theme":', { theme: 'pizarra', angle: 'rad' }],
  ['[1,2]', { theme: 'pizarra', angle: 'rad' }],
  ['"text"', { theme: 'pizarra', angle: 'rad' }],
])('saved %s is read over the defaults', (text, expected) => {
  saved.set('tavelo:settings', text)
  expect(savingStore().get('settings', { theme: 'pizarra', angle: 'rad' })).toEqual(expected)
})

test('a burst of changes is written once, 250 ms after the last', () => {
  const store = savingStore()
  // Each `set` restarts the timer, and 240 ms is short of 250: after ten rounds, 2400 ms have gone
  // by without a write, and 10 ms more complete the last wait.
  for (let n = 1; n <= 10; n++) {
    store.set('units', { n })
    vi.advanceTimersByTime(240)
  }
  expect(saved.size).toBe(0)
  vi.advanceTimersByTime(10)
  expect(saved.get('tavelo:units')).toBe('{"n":10}')
  store.set('not persisted', { n: 1 })
  vi.runAllTimers()
  expect([...saved.keys()]).toEqual(['tavelo:units'])
})

test('a flush first collects what the apps still hold', () => {
  const store = savingStore()
  // The hand-over itself calls `set`, so `flush` must gather before it lists the keys that wait,
  // or this one would be missed.
  store.beforeFlush(() => store.set('units', { typed: 'half a line' }))
  store.flush()
  expect(saved.get('tavelo:units')).toBe('{"typed":"half a line"}')
})

test('after freezing, nothing reaches the storage, and subscribers are still told', () => {
  const store = savingStore()
  const heard = vi.fn()
  store.subscribe('units', heard)
  store.set('units', { n: 1 })
  // Drops the timer of the first change too, so not even `{"n":1}` is written.
  store.freeze()
  store.set('units', { n: 2 })
  store.flush()
  vi.runAllTimers()
  expect(saved.size).toBe(0)
  expect(heard).toHaveBeenCalledTimes(2)
})

function watchedStore() {
  const store = savingStore()
  const news: string[] = []
  store.onNews = (what) => news.push(what)
  return { store, news }
}

test('a full storage is told, and what it refused is saved at the next change of anything', () => {
  const { store, news } = watchedStore()
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  full = true
  for (const n of [1, 2]) {
    store.set('units', { n })
    store.flush()
  }
  // News comes only when the state turns: the second refusal finds the store already failing and
  // adds none.
  expect(news).toEqual(['unsaved'])
  full = false
  // Any write also retries the refused keys, so saving `stats` brings `units` along.
  store.set('stats', {})
  vi.runAllTimers()
  expect(saved.get('tavelo:units')).toBe('{"n":2}')
  full = true
  store.set('units', { n: 3 })
  vi.runAllTimers()
  expect(news).toEqual(['unsaved', 'saved', 'unsaved'])
})

test('what two windows add to a history is all kept, and each can take over the rest', () => {
  saved.set('tavelo:cas', '{"entries":[{"id":1}],"mode":"exact"}')
  const [one, two] = [savingStore(), savingStore()]
  const add = (store: StateStore, id: number) =>
    store.update<{ entries: object[] }>('cas', (cas) => ({ ...cas, entries: [...cas.entries, { id }] }), {
      entries: [],
    })
  // Fixes what this window knows at entry 1; reading later, it would find 2 and 3 already there
  // and have nothing to join.
  one.get('cas', {})
  add(two, 2)
  add(two, 3)
  two.flush()
  expect(one.changedElsewhere()).toEqual(['cas'])
  add(one, 4)
  one.flush()
  const joined = { entries: [{ id: 1 }, { id: 2 }, { id: 3 }, { id: 4 }], mode: 'exact' }
  expect(JSON.parse(saved.get('tavelo:cas')!)).toEqual(joined)
  // The first window is behind as well: its save put all four entries into the storage, but it
  // still holds only 1 and 4.
  for (const store of [one, two]) {
    expect(store.changedElsewhere()).toEqual(['cas'])
    store.takeOver('cas')
    expect([store.get('cas', {}), store.changedElsewhere()]).toEqual([joined, []])
  }
})

test('of two windows that save at the same moment, neither loses anything, and what one then deletes is gone', () => {
  const before = '{"entries":[{"id":1}]}'
  saved.set('tavelo:cas', before)
  const [one, two] = [savingStore(), savingStore()]
  const entries = (store: StateStore) =>
    store.get<{ entries: { id: number }[] }>('cas', { entries: [] }).entries
  for (const store of [one, two]) entries(store)
  one.set('cas', { entries: [{ id: 1 }, { id: 2 }] })
  one.flush()
  const first = saved.get('tavelo:cas')!
  // Puts the old text back, so that the second window finds just what it had read and writes 1 and
  // 3 without joining: entry 2 is lost for now.
  saved.set('tavelo:cas', before)
  two.set('cas', { entries: [{ id: 1 }, { id: 3 }] })
  two.flush()
  // Does nothing, as the first window wrote on `before`, not on `first`. The next call matches
  // what the second one replaced, and that one puts entry 2 back.
  one.hear({ key: 'tavelo:cas', oldValue: first, newValue: saved.get('tavelo:cas')! })
  two.hear({ key: 'tavelo:cas', oldValue: before, newValue: first })
  for (const store of [one, two]) {
    store.takeOver('cas')
    expect(entries(store)).toEqual([{ id: 1 }, { id: 2 }, { id: 3 }])
  }
  // Both now have 1, 2 and 3 as their base, so the missing entries count as deleted, not as
  // unknown.
  two.set('cas', { entries: [{ id: 3 }] })
  two.flush()
  one.takeOver('cas')
  expect(entries(one)).toEqual([{ id: 3 }])
})

test('a window that lies open writes nothing, however often another one changes what it holds', () => {
  saved.set('tavelo:units', '{"a":1}')
  const idle = savingStore()
  idle.set('units', { a: 2 })
  idle.flush()
  for (let a = 3; a < 40; a++) {
    const other = savingStore()
    other.set('units', { ...other.get('units', {}), a })
    other.flush()
    // Its app fills in a field, and computes another, whenever it reads the record.
    if (a % 3) idle.takeOver('units')
    // What is set within `reading` goes into the base too, so the save sees no difference and
    // leaves the storage alone.
    idle.reading('units', () => idle.set('units', { ...idle.get('units', {}), b: a }))
    idle.flush()
    vi.runAllTimers()
    expect(saved.get('tavelo:units')).toBe(`{"a":${a}}`)
  }
  // Outside `reading` this is the user's work and is written. The last round, 39, was not taken
  // over: this window still holds 38, but never changed it, so the join keeps 39.
  idle.set('units', { ...idle.get('units', {}), c: 1 })
  vi.runAllTimers()
  expect(JSON.parse(saved.get('tavelo:units')!)).toMatchObject({ a: 39, c: 1 })
})

test('a tab that is opened for the first time goes over nothing that another window has written there', () => {
  saved.set('tavelo:units', '{"open":"a","a":{"text":"1"},"b":{}}')
  const [one, two] = [savingStore(), savingStore()]
  for (const store of [one, two]) store.get('units', {})
  const begun = one.get('units', {})
  two.set('units', { open: 'b', a: { text: '1' }, b: { text: '5' } })
  two.flush()
  one.set('units', { open: 'b', a: { text: '3' }, b: {} })
  one.reading('units', () => one.set('units', { open: 'b', a: { text: '3' }, b: { text: 'example' } }))
  const joined = { open: 'b', a: { text: '3' }, b: { text: '5' } }
  // In `begun`, `b` is still empty and thus left out; the filled-in example is no work of the
  // user's and yields to the 5.
  one.takeOver('units', begun)
  expect(one.get('units', {})).toEqual(joined)
  vi.runAllTimers()
  expect(JSON.parse(saved.get('tavelo:units')!)).toEqual(joined)
})

test('what was taken back while news waited stays taken back', () => {
  saved.set('tavelo:units', '{"order":"a","text":"1"}')
  const [one, two] = [savingStore(), savingStore()]
  for (const store of [one, two]) store.get('units', {})
  const begun = one.get('units', {})
  two.set('units', { order: 'a', text: '2' })
  two.flush()
  one.set('units', { order: 'b', text: '1' })
  one.flush()
  // Not saved yet: the base says `b`, so going back to `a` is a change of its own and outlasts the
  // saved `b`.
  one.set('units', { order: 'a', text: '1' })
  one.takeOver('units', begun)
  expect(one.get('units', {})).toEqual({ order: 'a', text: '2' })
})

test('a record is read whatever an older version has left in it', () => {
  saved.set('tavelo:settings', '{"theme":"nord","seenWrites":{"x1":3},"angle":"deg"}')
  expect(savingStore().get('settings', {})).toEqual({ theme: 'nord', angle: 'deg' })
})

test('another window that goes elsewhere in an app is no news, and takes nobody along', () => {
  saved.set('tavelo:stats', '{"tab":"data","cur":{"r":0},"list":[1]}')
  const [one, two] = [savingStore(), savingStore()]
  for (const store of [one, two]) store.get('stats', {})
  two.set('stats', { tab: 'reg', cur: { r: 5 }, list: [1] })
  two.flush()
  expect(one.changedElsewhere()).toEqual([])
  // The first time only places differed, which are replaced by one's own before comparing; now the
  // list differs too.
  two.set('stats', { tab: 'reg', cur: { r: 5 }, list: [1, 2] })
  two.flush()
  expect(one.changedElsewhere()).toEqual(['stats'])
  one.takeOver('stats')
  expect(one.get('stats', {})).toEqual({ tab: 'data', cur: { r: 0 }, list: [1, 2] })
})

test('what could not be saved stays, whatever another window saves, and joins it as soon as there is room', () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  saved.set('tavelo:calculator', '{"history":[{"id":1},{"id":2}]}')
  const { store, news } = watchedStore()
  store.get('calculator', {})
  full = true
  const own = { history: [{ id: 1 }, { id: 2 }, { id: 3 }] }
  store.set('calculator', own)
  store.flush()
  // The other window deletes entry 1. The refused record is the older one, so the deletion holds
  // and only entry 3 is added.
  saved.set('tavelo:calculator', '{"history":[{"id":2}]}')
  const joined = { history: [{ id: 2 }, { id: 3 }] }
  store.takeOver('calculator')
  store.flush()
  expect([store.get('calculator', {}), news]).toEqual([joined, ['unsaved']])
  full = false
  // Nothing was set since; the key is written because it is still among the refused.
  store.flush()
  expect([saved.get('tavelo:calculator'), news]).toEqual([JSON.stringify(joined), ['unsaved', 'saved']])
})

test('a storage that is emptied gets back what is in use', () => {
  const store = savingStore()
  store.set('units', { n: 1 })
  store.flush()
  saved.clear()
  // An empty storage is no news to take over; `flush` writes the record again though no change is
  // waiting.
  expect(store.changedElsewhere()).toEqual([])
  store.flush()
  expect(saved.get('tavelo:units')).toBe('{"n":1}')
})
