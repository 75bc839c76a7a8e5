/*
 * Runs StateStore against a Map in the place of localStorage and with faked timers, so that each
 * test decides what is stored and when the save delay ends. The stores share that Map but hold
 * their values themselves, which lets two of them act as two pages.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { StateStore } from './store.ts'

const saved = new Map<string, string>()
let full = false

beforeEach(() => {
  saved.clear()
  full = false
  vi.useFakeTimers()
  vi.stubGlobal('localStorage', {
    // A missing key must give null, as in the browser: the store compares with null to tell that
    // nothing is stored.
    getItem: (key: string) => saved.get(key) ?? null,
    setItem: (key: string, text: string) => {
      // The store catches whatever a write throws, so the kind of error does not matter.
      if (full) throw new Error('QuotaExceededError')
      saved.set(key, text)
    },
  })
})

// Cut-off JSON, a list and a bare text are no records, so the defaults stand alone; unknown fields
// such as `extra` are kept.
test.each([
  ['{"theme":"aurora"}', { theme: 'aurora', angle: 'rad' }],
  ['{"theme":"aurora","extra":1}', { theme: 'aurora', angle: 'rad', extra: 1 }],
  ['{"theme":', { theme: 'pizarra', angle: 'rad' }],
  ['[1,2]', { theme: 'pizarra', angle: 'rad' }],
  ['"text"', { theme: 'pizarra', angle: 'rad' }],
])('saved %s is read over the defaults', (text, expected) => {
  // Has to be stored before the first `get`, which reads the record once and then answers from
  // memory.
  saved.set('tavelo:settings', text)
  expect(new StateStore().get('settings', { theme: 'pizarra', angle: 'rad' })).toEqual(expected)
})

test('a burst of changes is written once, 250 ms after the last', () => {
  const store = new StateStore()
  // A new change clears the key's earlier timer, and each pause of 240 ms ends 10 ms short of the
  // delay of 250.
  for (let n = 1; n <= 10; n++) {
    store.set('units', { n })
    vi.advanceTimersByTime(240)
  }
  expect(saved.size).toBe(0)
  // 240 and 10 make the full 250 ms since the last change.
  vi.advanceTimersByTime(10)
  expect(saved.get('tavelo:units')).toBe('{"n":10}')
  // A key that is not among the saved ones starts no timer and lives in memory only.
  store.set('not persisted', { n: 1 })
  vi.runAllTimers()
  expect([...saved.keys()]).toEqual(['tavelo:units'])
})

test('a flush first collects what the apps still hold', () => {
  const store = new StateStore()
  // The function runs before the flush lists the keys to write, so that what it sets can still be
  // among them.
  store.beforeFlush(() => store.set('units', { typed: 'half a line' }))
  store.flush()
  expect(saved.get('tavelo:units')).toBe('{"typed":"half a line"}')
})

test('after freezing, nothing reaches the storage, and subscribers are still told', () => {
  const store = new StateStore()
  const heard = vi.fn()
  store.subscribe('units', heard)
  store.set('units', { n: 1 })
  store.freeze()
  store.set('units', { n: 2 })
  store.flush()
  vi.runAllTimers()
  expect(saved.size).toBe(0)
  // One call for each `set`: subscribing does not report the present value, and freezing stops the
  // saving only.
  expect(heard).toHaveBeenCalledTimes(2)
})

function watchedStore() {
  const store = new StateStore()
  const troubles: string[] = []
  store.onTrouble = (trouble) => troubles.push(trouble)
  return { store, troubles }
}

test('a full storage is told once, and what it refused is saved at the next change of anything', () => {
  const { store, troubles } = watchedStore()
  // The store logs each refused write with console.warn, which would fill the test output.
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  full = true
  for (const n of [1, 2]) {
    store.set('units', { n })
    store.flush()
  }
  expect(troubles).toEqual(['unsaved'])
  full = false
  store.set('stats', {})
  vi.runAllTimers()
  expect(saved.get('tavelo:units')).toBe('{"n":2}')
  full = true
  store.set('units', { n: 3 })
  vi.runAllTimers()
  expect(troubles).toEqual(['unsaved', 'unsaved'])
})

test('a page never writes over what another has saved since', () => {
  const [older, newer] = [watchedStore(), watchedStore()]
  older.store.set('units', { n: 1 })
  vi.runAllTimers()
  newer.store.update('units', ({ n }) => ({ n: n + 1 }), { n: 0 })
  vi.runAllTimers()
  older.store.flush()
  expect(older.troubles).toEqual([])
  older.store.set('units', { n: 'a late answer' })
  older.store.flush()
  expect(saved.get('tavelo:units')).toBe('{"n":2}')
  expect(older.troubles).toEqual(['outdated'])
  expect([older.store.isOutdated(), newer.store.isOutdated()]).toEqual([true, false])
})

test.each([
  ['{"angle":"rad","lastApp":"cas"}', false],
  ['{"angle":"deg"}', true],
])('settings that another tab changes to %s outdate this one: %s', (text, expected) => {
  saved.set('tavelo:settings', '{"angle":"rad"}')
  const store = new StateStore()
  // This read makes the store remember the record; without it there would be nothing to compare
  // the later one with.
  store.get('settings', {})
  // Goes past the store, straight into the storage, as a change from another tab does.
  saved.set('tavelo:settings', text)
  expect(store.isOutdated()).toBe(expected)
})
