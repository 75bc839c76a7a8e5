import { beforeEach, expect, test, vi } from 'vitest'
import { StateStore } from './store.ts'

const saved = new Map<string, string>()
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

test.each([
  ['{"theme":"aurora"}', { theme: 'aurora', angle: 'rad' }],
  ['{"theme":"aurora","extra":1}', { theme: 'aurora', angle: 'rad', extra: 1 }],
  ['{"theme":', { theme: 'pizarra', angle: 'rad' }],
  ['[1,2]', { theme: 'pizarra', angle: 'rad' }],
  ['"text"', { theme: 'pizarra', angle: 'rad' }],
])('saved %s is read over the defaults', (text, expected) => {
  saved.set('tavelo:settings', text)
  expect(new StateStore().get('settings', { theme: 'pizarra', angle: 'rad' })).toEqual(expected)
})

test('a burst of changes is written once, 250 ms after the last', () => {
  const store = new StateStore()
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
  const store = new StateStore()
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
  expect(heard).toHaveBeenCalledTimes(2)
})

test('a full storage costs a warning, not the value', () => {
  const store = new StateStore()
  const warned = vi.spyOn(console, 'warn').mockImplementation(() => {})
  full = true
  store.set('units', { n: 1 })
  vi.runAllTimers()
  expect(store.get('units', {})).toEqual({ n: 1 })
  expect(warned).toHaveBeenCalledOnce()
  full = false
  store.set('units', { n: 2 })
  store.flush()
  expect(saved.get('tavelo:units')).toBe('{"n":2}')
})
