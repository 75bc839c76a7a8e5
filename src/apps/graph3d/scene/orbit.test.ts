/*
 * Checks the camera's distance on wide and narrow canvases, and which way a turn goes.
 */
import { expect, test } from 'vitest'
import { cameraPlace, DEFAULT_VIEW, viewBetween } from './orbit.ts'

test.each([
  [2, 7],
  [0.5, 14],
  [1 / 6, 20],
])('on a canvas of proportion %d the camera stands %d away', (aspect, distance) => {
  // A proportion of 1/6 counts as 0.35, so 7 / 0.35 gives 20.
  expect(Math.hypot(...cameraPlace(DEFAULT_VIEW, aspect).position)).toBeCloseTo(distance)
})

test('a change of view turns the short way round', () => {
  expect(viewBetween({ ...DEFAULT_VIEW, theta: 3 }, { ...DEFAULT_VIEW, theta: -3 }, 1).theta).toBeCloseTo(
    2 * Math.PI - 3,
  )
})
