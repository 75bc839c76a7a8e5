/*
 * Tests the simulation clock without a browser: frames, time and controls are stubbed, and each
 * test counts the steps and readings that hand-given frames cause.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { createSimClock } from './clock.ts'

vi.mock('../../../kit/frames/tool-parts.ts', () => ({
  tgRunButton: () => ({ set() {} }),
  // The sixth argument of `tgSlider` is the clock's speed setter, so calling `oninput` sets the
  // speed directly.
  tgSlider: (...options: unknown[]) => ({ oninput: options[5] }),
}))
afterEach(() => vi.unstubAllGlobals())

/** A playing clock whose frames are given by hand. */
function playByHand(speed: number, pausesAtStep = Infinity) {
  let pending: FrameRequestCallback | undefined
  vi.stubGlobal('requestAnimationFrame', (frame: FrameRequestCallback) => {
    pending = frame
    return 1
  })
  vi.stubGlobal('cancelAnimationFrame', () => {
    pending = undefined
  })
  let now = 0
  vi.stubGlobal('performance', { now: () => now })
  const seen = { steps: 0, read: [] as number[] }
  const clock = createSimClock({
    step: () => ++seen.steps === pausesAtStep && clock.pause(),
    render() {},
    readouts: () => seen.read.push(seen.steps),
  })
  clock.speedSl.oninput!(speed as never)
  clock.play()
  function frames(count: number, ms: number) {
    for (let i = 0; i < count; i++) {
      const frame = pending
      pending = undefined
      now += ms
      frame?.(now)
    }
  }
  return { seen, frames }
}

test.each([
  [0.1, 24],
  [3, 721],
])('at %d× a second has %d steps, and ten readings', (speed, steps) => {
  // Sixty frames of 16.7 ms make 1.002 s. At 240 steps a second that is 24.05 steps at speed 0.1
  // and 721.4 at 3. A reading falls on every sixth frame, after 100.2 ms.
  const { seen, frames } = playByHand(speed)
  frames(60, 16.7)
  expect([seen.steps, seen.read.length]).toEqual([steps, 10])
})

test('a frozen page is not caught up with', () => {
  const { seen, frames } = playByHand(1)
  frames(1, 10_000)
  expect(seen.steps).toBeLessThanOrEqual(24)
})

test('a pause from inside a step ends with that frame, and its last state is read', () => {
  const { seen, frames } = playByHand(1, 2)
  // A frame of 17 ms is due 4.08 steps. The pause in the second reads 2 at once, and the finished
  // frame reads 4.
  frames(5, 17)
  expect([seen.steps, seen.read.at(-1)]).toEqual([4, 4])
})
