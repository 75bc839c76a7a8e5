/*
 * Checks the view that `fitAround` chooses and the verdict of `isCentreSeen` on it, using a bare
 * Viewport without a canvas. The models come from `readFunction` and `expandAt`, so the parser and
 * the expansion take part as well.
 */
import { expect, test } from 'vitest'
import { Viewport } from '../../../kit/plot/viewport.ts'
import { expandAt, readFunction } from '../approximation/model.ts'
import { fitAround, isCentreSeen } from './plots.ts'

test.each([
  ['e^x', 0],
  ['e^x', 3],
  ['e^(2x)', 0],
  ['x^2*e^(-x)', 0],
  ['x^2*e^(-x)', 2],
  ['x^3 - 3x', 0],
  ['tan x', 0],
  ['1/(1-x)', 0],
  ['ln x', 2],
  ['sin x', 2],
  ['1000x', 0],
  ['x/1000', 0],
])('%s about %d is seen around its point, and is flat on neither side', (expr, a) => {
  const vp = new Viewport()
  const model = expandAt(readFunction(expr), a)
  fitAround(vp, model)
  expect(isCentreSeen(model, vp)).toBe(true)
  // On each side f is read at the centre and at 0.75 and 1.5 from it. The spread is a share of the
  // view's height, so 1000x and x/1000 meet the same limit.
  const rises = [-1, 1].map((side) => {
    const heights = [0, 0.75, 1.5].map((by) => model.f(a + side * by))
    return (Math.max(...heights) - Math.min(...heights)) / (vp.ymax - vp.ymin)
  })
  expect(Math.min(...rises)).toBeGreaterThan(0.08)
})

test.each([
  ['e^x', 3, 0],
  ['e^x', 2.5, -3],
  ['x^3', 4, 0],
])('%s is a flat line about its centre after that has gone from %d to %d', (expr, from, to) => {
  const vp = new Viewport()
  const fn = readFunction(expr)
  fitAround(vp, expandAt(fn, from))
  expect(isCentreSeen(expandAt(fn, to), vp)).toBe(false)
})

test('a view that was zoomed and moved shows the centre still', () => {
  const vp = new Viewport()
  const model = expandAt(readFunction('e^x'), 0)
  fitAround(vp, model)
  // Both zooms act on one viewport, so the second starts from what the first left: together 5 ·
  // 0.04 = 0.2.
  for (const factor of [5, 0.04]) {
    vp.zoomAt(vp.toScreenX(0.2), vp.toScreenY(1), factor)
    expect(isCentreSeen(model, vp)).toBe(true)
  }
})
