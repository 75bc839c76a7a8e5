import { afterEach, expect, test, vi } from 'vitest'
import { createStepping } from './stepping.ts'

afterEach(() => vi.useRealTimers())

test('steps play to the last one, which starts them over; a step by hand pauses them, and a new speed holds at once', () => {
  vi.useFakeTimers()
  let [interval, playing] = [100, false]
  const shown: number[] = []
  const steps = createStepping({
    show: (index) => shown.push(index),
    playing: (isPlaying) => {
      playing = isPlaying
    },
    interval: () => interval,
  })
  steps.toggle()
  expect(playing).toBe(false)
  steps.load(4, true)
  steps.toggle()
  vi.advanceTimersByTime(1000)
  expect([shown, playing]).toEqual([[0, 1, 2, 3], false])
  steps.toggle()
  interval = 10
  steps.retime()
  vi.advanceTimersByTime(25)
  steps.prev()
  vi.advanceTimersByTime(1000)
  expect([shown.slice(4), steps.index(), playing]).toEqual([[0, 1, 2, 1], 1, false])
  steps.load(2)
  steps.next()
  expect(steps.index()).toBe(1)
})
