/*
 * Turns, drags and zooms a view of 6 by 4 units and checks that nothing drifts: neither the first
 * view nor the point under the fingers.
 */
import { expect, test } from 'vitest'
import { FieldExtent } from './extent.ts'

const wide = (equal = true) => new FieldExtent({ x: [-3, 3], y: [-2, 2] }, equal)

test('one scale for both axes, whichever way the screen is turned, and the first view again at the end', () => {
  const extent = wide()
  extent.setSize(300, 400)
  // 6 / 300 = 0.02 units a pixel is more than 4 / 400, so y grows to 400 × 0.02 = 8.
  expect(extent.shown()).toEqual({ x: [-3, 3], y: [-4, 4] })
  extent.setSize(400, 200)
  expect(extent.shown()).toEqual({ x: [-4, 4], y: [-2, 2] })
  extent.setSize(300, 200)
  expect(extent.shown()).toEqual({ x: [-3, 3], y: [-2, 2] })
})

test.each([true, false])('what lies under the fingers stays there (one scale: %s)', (equal) => {
  const extent = wide(equal)
  extent.setSize(600, 300)
  const at = (px: number, py: number) => {
    const { x, y } = extent.shown()
    return [x[0] + ((x[1] - x[0]) * px) / 600, y[1] - ((y[1] - y[0]) * py) / 300]
  }
  const held = at(150, 60)
  extent.pan(90, -30)
  expect(at(240, 30)).toEqual(held.map((value) => expect.closeTo(value, 12)))
  extent.zoom(0.2, 240, 30)
  expect(at(240, 30)).toEqual(held.map((value) => expect.closeTo(value, 12)))
})

test('zooming ends where doubles do, and where there is nothing more to see', () => {
  const extent = wide()
  // The second round starts from the tiny view the first one ended with, so it crosses the whole
  // range, in about eighty doublings.
  for (const factor of [0.5, 2]) {
    let steps = 0
    while (extent.zoom(factor, 10, 10)) steps++
    expect(steps).toBeLessThan(100)
    const { x, y } = extent.shown()
    expect(x[1] - x[0]).toBeGreaterThan(0)
    // Only two digits, since rounding shows in spans this small.
    expect((y[1] - y[0]) / (x[1] - x[0])).toBeCloseTo(2 / 3, 2)
  }
})
