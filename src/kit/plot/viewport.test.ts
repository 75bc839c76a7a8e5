/*
 * Checks the arithmetic of a view: mapping between pixels and world units, scale limits, fitting,
 * restoring and blending. Expected values often rest on the default view, 800 by 600 pixels at
 * scale 40 about the origin. The last test drives a view through its owner's helper, where the
 * order of resizing and panning decides the result.
 */
import { expect, test } from 'vitest'
import { createOwnView, lerpView, Viewport } from './viewport.ts'

test('the point under the pointer stays while zooming, also beyond the last scale', () => {
  const vp = new Viewport({ cx: 3, cy: -2, sx: 50, sy: 20 })
  // The factors run on one view: 65, then held at 1e9, then at 1e-7, where zero and NaN leave it
  // too.
  for (const factor of [1.3, 1e12, 1e-30, 0, Number.NaN]) {
    const before = [vp.toWorldX(700), vp.toWorldY(100)]
    vp.zoomAt(700, 100, factor)
    expect([vp.toWorldX(700), vp.toWorldY(100)]).toEqual(before.map((x) => expect.closeTo(x, 4)))
    expect(vp.sx).toBeGreaterThanOrEqual(1e-7)
    expect(vp.sx).toBeLessThanOrEqual(1e9)
  }
})

// Equal ends are widened by half their size, at least 0.5: 3 becomes 1.5 to 4.5.
test.each([
  [[-1, 3, 2, 4], { xmin: -1, xmax: 3, ymin: 2, ymax: 4 }],
  [[3, -1, 4, 2], { xmin: -1, xmax: 3, ymin: 2, ymax: 4 }],
  [[3, 3, -1, 1], { xmin: 1.5, xmax: 4.5, ymin: -1, ymax: 1 }],
  [[0, 0, 0, 0], { xmin: -0.5, xmax: 0.5, ymin: -0.5, ymax: 0.5 }],
] as const)('fitting %o shows %o', ([x0, x1, y0, y1], bounds) => {
  const vp = new Viewport()
  vp.fit(x0, x1, y0, y1, 0)
  for (const [edge, value] of Object.entries(bounds))
    expect(vp.bounds()).toHaveProperty(edge, expect.closeTo(value))
})

test('data of any size fill the view, also in a copy of it and after zooming', () => {
  const vp = new Viewport()
  vp.fit(1e-19, 5e-19, 0, 2e30, 0)
  expect([vp.clone().toScreenX(5e-19), vp.clone().toScreenY(2e30)]).toEqual(
    [800, 0].map((px) => expect.closeTo(px)),
  )
  const again = new Viewport()
  again.assign(JSON.parse(JSON.stringify(vp)))
  expect(again.toScreenX(5e-19)).toBeCloseTo(800)
  // The x scale, 2e21, may shrink although it is beyond 1e9, since the limit stretches to the
  // scale it starts from.
  vp.zoomAt(0, 0, 0.5)
  expect(vp.toScreenX(5e-19)).toBeCloseTo(400)
})

test('an axis is stretched about its anchor, and never past the origin', () => {
  const vp = new Viewport()
  vp.setAxisScale('x', 80, 0, 400)
  expect(vp.toScreenX(2)).toBe(560)
  vp.setAxisScale('x', -80, 0, 400)
  expect(vp.sx).toBe(80)
})

test('of a saved view only finite numbers count', () => {
  const vp = new Viewport()
  // Zero is finite, so it is taken and raised to 1e-7; the string is not converted.
  vp.assign({ cx: '5', cy: Number.NaN, sx: 0 } as never)
  expect(vp.signature()).toBe('0|0|1e-7|40|800|600')
})

test('between two views the zoom runs at a constant rate', () => {
  const [from, to] = [
    { cx: 0, cy: 2, sx: 1, sy: 10 },
    { cx: 4, cy: 0, sx: 100, sy: 10 },
  ]
  expect(lerpView(from, to, 0.5)).toEqual({ cx: 2, cy: 1, sx: expect.closeTo(10), sy: expect.closeTo(10) })
})

test('a change of size repeats the view that the owner chose, not one that was moved', () => {
  const vp = new Viewport({ width: 300, height: 200 })
  const { show, showAgain } = createOwnView(vp)
  show(() => vp.fit(0, 10, 0, 1, 0))
  vp.setSize(1000, 500)
  showAgain()
  expect(vp.xmax).toBeCloseTo(10)
  vp.pan(-100, 0)
  vp.setSize(300, 200)
  // The pan moved cx from 5 to 6, so nothing is refitted; a refit would give 300 / 10 = 30.
  showAgain()
  expect(vp.sx).toBe(100)
})
