import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { StateStore } from '../../shell/store.ts'
import { createSavedState, mergeOverDefaults } from './saved-state.ts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

function trial() {
  const store = new StateStore()
  const saves: unknown[] = []
  store.subscribe('trial', (value) => saves.push(value))
  return { store, saves, ...createSavedState(store, 'trial', () => ({ tab: 'a', list: [1] }), 300) }
}

test('quick edits give one save, with the last state', () => {
  const { state, persist, saves } = trial()
  for (let i = 0; i < 10; i++) {
    state.list.push(i)
    persist()
    vi.advanceTimersByTime(100)
  }
  expect(saves).toEqual([])
  vi.advanceTimersByTime(200)
  expect(saves).toEqual([{ tab: 'a', list: [1, 0, 1, 2, 3, 4, 5, 6, 7, 8, 9] }])
})

test('leaving the page hands over what waits, and nothing when nothing does', () => {
  const { store, state, persist, saves } = trial()
  state.tab = 'b'
  persist()
  store.flush()
  store.flush()
  vi.advanceTimersByTime(1000)
  expect(saves).toEqual([{ tab: 'b', list: [1] }])
})

test('a saved record is taken as far as it fits the defaults', () => {
  const defaults = { tab: 'a', n: 1, text: '', list: [0], chosen: null, plane: { width: 2, grid: true } }
  const saved = { tab: 'b', n: '5', text: null, list: { 0: 9 }, chosen: 'x', plane: { width: 4 }, old: true }
  expect(mergeOverDefaults(defaults, saved)).toEqual({
    tab: 'b',
    n: 1,
    text: '',
    list: [0],
    chosen: 'x',
    plane: { width: 4, grid: true },
  })
})
