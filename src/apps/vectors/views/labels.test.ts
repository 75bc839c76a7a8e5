/*
 * Labels that ask for one spot must get separate boxes inside the canvas, and one far outside must
 * come back where it was.
 */
import { expect, test } from 'vitest'
import { createLabelRoom } from './labels.ts'

const SIZE = { width: 40, height: 14 }

test.each([
  [100, 100],
  [195, 5], // in a corner, where half the ways out are closed
])('names that ask for the same place, (%d, %d), stand apart and whole', (x, y) => {
  const room = createLabelRoom({ width: 200, height: 200 })
  const places = [1, 2, 3].map(() => room.take({ x, y, ...SIZE }))
  for (const [i, place] of places.entries()) {
    expect(place.x + SIZE.width <= 200 && place.y >= SIZE.height).toBe(true)
    for (const other of places.slice(0, i)) {
      // Boxes hang upwards from the baseline y, so two are apart once x differs by a width or y by
      // a height.
      expect(Math.abs(place.x - other.x) >= SIZE.width || Math.abs(place.y - other.y) >= SIZE.height).toBe(
        true,
      )
    }
  }
})

test('the name of something far off the canvas stays off it', () => {
  const room = createLabelRoom({ width: 200, height: 200 })
  expect(room.take({ x: -300, y: 900, ...SIZE })).toMatchObject({ x: -300, y: 900 })
})
