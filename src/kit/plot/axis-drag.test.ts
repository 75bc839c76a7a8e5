/*
 * Drags an axis of a real viewport from point to point and compares the scales it ends with, while
 * the origin has to stay where it was.
 */
import { expect, test } from 'vitest'
import { dragAxis } from './axis-drag.ts'
import { Viewport } from './viewport.ts'

/** A plane of 400 × 300 with its origin at (200, 150) and 40 pixels to the unit. */
function drag(from: [number, number], ...way: [number, number][]) {
  const vp = new Viewport({ width: 400, height: 300 })
  const taken = dragAxis(vp, ...from, () => {})
  for (const point of way) taken?.move(...point)
  taken?.end?.()
  return {
    isTaken: Boolean(taken),
    scales: [vp.sx, vp.sy],
    origin: [vp.toScreenX(0), vp.toScreenY(0)],
  }
}

// The scale is the distance from the origin over the number grabbed: (360 − 200) / 2 = 80. The
// last move of the last case would give −40, so the 20 before it must stay.
test.each<[string, Parameters<typeof drag>, number[]]>([
  [
    'the 2 of x drawn out to where the 4 was',
    [
      [280, 150],
      [360, 150],
    ],
    [80, 40],
  ],
  [
    'the 2 of y drawn in to where the 1 was',
    [
      [203, 70],
      [203, 110],
    ],
    [40, 20],
  ],
  [
    'the −2 of x drawn out',
    [
      [120, 155],
      [80, 290],
    ],
    [60, 40],
  ],
  [
    'across the origin and beyond',
    [
      [280, 150],
      [240, 150],
      [120, 150],
    ],
    [20, 40],
  ],
])('%s', (_, way, scales) => {
  const { origin, ...after } = drag(...way)
  expect(after).toEqual({ isTaken: true, scales: scales.map((scale) => expect.closeTo(scale, 9)) })
  expect(origin).toEqual([expect.closeTo(200, 9), expect.closeTo(150, 9)])
})

test('a hand that trembles stretches nothing, nor does a drag beside the axes or from the origin', () => {
  expect(drag([280, 150], [282, 151])).toMatchObject({ isTaken: true, scales: [40, 40] })
  // The first is 20 pixels off the x axis, beyond the reach of 7; the second is 5 off it, but only
  // 10 from the y axis.
  expect([drag([280, 130]).isTaken, drag([210, 145]).isTaken]).toEqual([false, false])
})
