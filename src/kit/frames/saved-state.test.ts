/*
 * Runs the saved state against a real store under fake timers, so that the delays can be stepped
 * through. Edits change the live record in place, `persist` schedules a copy for the store, and
 * `flush` or `close` hands it over early.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { StateStore } from '../../shell/records/store.ts'
import { createSavedState } from './saved-state.ts'
import { list, record } from './schema.ts'

vi.stubGlobal('localStorage', { getItem: () => null, setItem() {} })
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

function trial() {
  const store = new StateStore()
  const saves: unknown[] = []
  store.subscribe('logic', (value) => saves.push(value))
  return {
    store,
    saves,
    ...createSavedState(store, 'logic', record({ tab: 'a', list: list(0, 20, [1]) }), 300),
  }
}

test('quick edits give one save, with the last state', () => {
  const { state, persist, saves } = trial()
  // Ten edits take 400 ms, within the 500 ms limit that began when the state was created; that
  // limit then gives the one save and clears the pause.
  for (let i = 0; i < 10; i++) {
    state.list.push(i)
    persist()
    vi.advanceTimersByTime(40)
  }
  expect(saves).toEqual([])
  vi.advanceTimersByTime(300)
  expect(saves).toEqual([{ tab: 'a', list: [1, 0, 1, 2, 3, 4, 5, 6, 7, 8, 9] }])
})

test('an animation does not hold up what is new, and is not saved frame by frame', () => {
  const setItem = vi.spyOn(localStorage, 'setItem')
  const { state, persist } = trial()
  // Calls come about 17 ms apart, so the 300 ms pause never runs out; during these 3 s it is the
  // 500 ms limit that saves.
  for (let frame = 0; frame < 180; frame++) {
    state.list[0] = frame
    if (frame === 60) state.tab = 'new'
    persist()
    vi.advanceTimersByTime(1000 / 60)
    if (frame === 120) expect(setItem.mock.lastCall?.[1]).toContain('new')
  }
  expect(setItem.mock.calls.length).toBeLessThan(10)
})

test('what still comes of an app that is gone does not reach the record', () => {
  const { store, state, persist, close } = trial()
  state.tab = 'b'
  persist()
  close()
  store.set('logic', { tab: 'b', list: [2] })
  // Has no effect after `close`, so the record set just before stands.
  persist()
  store.flush()
  vi.runAllTimers()
  expect(store.get('logic', {})).toEqual({ tab: 'b', list: [2] })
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
