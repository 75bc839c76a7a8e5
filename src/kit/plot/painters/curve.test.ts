/*
 * Records the pen's moves on a stub canvas and checks where each stroke of `drawCurve` begins and
 * ends. The pen turns pixels back into world coordinates, `ends` keeps the two ends of each
 * stroke, and `near` states them with a tolerance, so a break in the curve shows as one more
 * stroke.
 */
import { expect, test } from 'vitest'
import { Viewport } from '../viewport.ts'
import { drawCurve } from './curve.ts'

/** What a pen would draw, in world coordinates: one list of points for each stroke. */
function strokes(f: (x: number) => number, domain?: [number, number]) {
  const vp = new Viewport({ width: 800, height: 600, sx: 50, sy: 50 }) // x from −8 to 8, y from −6 to 6
  const drawn: [number, number][][] = []
  const world = (x: number, y: number): [number, number] => [vp.toWorldX(x), vp.toWorldY(y)]
  const pen = {
    beginPath() {},
    stroke() {},
    setLineDash() {},
    moveTo: (x: number, y: number) => drawn.push([world(x, y)]),
    lineTo: (x: number, y: number) => drawn.at(-1)!.push(world(x, y)),
  }
  drawCurve(pen as unknown as CanvasRenderingContext2D, vp, f, 'red', 2, { domain })
  // A moveTo with no lineTo after it leaves no ink.
  return drawn.filter((stroke) => stroke.length > 1)
}

const ends = (f: (x: number) => number, domain?: [number, number]) =>
  strokes(f, domain).map((stroke) => [stroke[0]!, stroke.at(-1)!])

const near = (...points: [number, number][]) => points.map((point) => point.map((x) => expect.closeTo(x, 2)))

// Heights are clamped to −600 and 1200 px, which are y = 18 and −18 here. Samples lie 0.025 apart,
// so 10⁴x climbs 250 between two; twelve halvings bring that under 6 px, or 0.12, and no gap is
// found.
test.each([
  ['a half circle stands on the axis', (x: number) => Math.sqrt(4 - x * x), [near([-2, 0], [2, 0])]],
  // Clamped half a view outside, where nobody sees it.
  [
    'a pole has two sides',
    (x: number) => 1 / (x - 1),
    [near([-8, -1 / 9], [1, -18]), near([1, 18], [8, 1 / 7])],
  ],
  ['a logarithm goes down to the edge', Math.log, [near([0, -18], [8, Math.log(8)])]],
  ['what is steep is still one line', (x: number) => 1e4 * x, [near([-8, -18], [8, 18])]],
  [
    'a hole is too small to be seen',
    (x: number) => Math.sin(x) / x,
    [near([-8, 0.12], [0, 1]), near([0, 1], [8, 0.12])],
  ],
])('%s', (_, f, expected) => {
  expect(ends(f)).toEqual(expected)
})

test('steps have no risers', () => {
  // The heights −8 to 7 make 16 steps; ending at 8 would begin a 17th.
  const steps = ends(Math.floor, [-8, 7.9])
  expect(steps).toHaveLength(16)
  expect(steps[9]).toEqual(near([1, 1], [2, 1]))
})

test('a domain outside the view draws nothing', () => {
  expect(ends(Math.sin, [9, 12])).toEqual([])
  expect(ends(Math.sin, [1, 2])).toEqual([near([1, Math.sin(1)], [2, Math.sin(2)])])
})
