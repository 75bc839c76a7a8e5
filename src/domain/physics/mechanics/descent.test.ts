/*
 * Checks the race of beads and the tautochrone against reference times, closed formulas, energy
 * and numerical derivatives.
 */
import { expect, test } from 'vitest'
import {
  descend,
  exactCycloidTime,
  exactLineTime,
  raceCurves,
  tautochroneBead,
  tautochroneTime,
} from './descent.ts'

const g = 9.81

test('the five times of a race, against a quadrature with more digits', () => {
  // The times come in the order of the keys: cycloid, line, parabola, circle, ellipse.
  const times = Object.values(raceCurves(3, 2)).map((curve) => descend(curve, g).time.toPrecision(6))
  expect(times).toEqual(['0.980435', '1.15116', '1.01877', '1.00429', '0.984834'])
})

test.each([
  [0.5, 5],
  [8, 0.3],
  [2, 2],
])('to (%d, −%d) every curve arrives, the cycloid first, and at the exact times', (X, Y) => {
  const curves = raceCurves(X, Y)
  const best = descend(curves.cycloid, g).time
  expect(best / exactCycloidTime(X, Y, g)).toBeCloseTo(1, 11)
  expect(descend(curves.line, g).time / exactLineTime(X, Y, g)).toBeCloseTo(1, 11)
  for (const curve of Object.values(curves)) {
    const { time, beadAt } = descend(curve, g)
    expect(time).toBeGreaterThanOrEqual(best)
    // A second after arrival the bead must rest at B.
    expect(beadAt(time + 1)).toEqual({ pos: [expect.closeTo(X, 9), expect.closeTo(-Y, 9)], vel: [0, 0] })
  }
})

test('on the straight line a bead is uniformly accelerated', () => {
  const { pos, vel } = descend(raceCurves(4, 3).line, g).beadAt(1)
  // The slope 3 in 5 gives an acceleration of 0.6·g, so after 1 s the bead has gone 0.3·g ≈ 2.94 m
  // of the 5 m and is still on its way.
  expect([Math.hypot(...pos), Math.hypot(...vel)]).toEqual([expect.closeTo(0.3 * g), expect.closeTo(0.6 * g)])
})

test.each([-0.25, -0.95])('a bead let go at %dπ keeps its energy and is at the bottom in time', (part) => {
  const at = (t: number) => tautochroneBead(1, g, part * Math.PI, t)
  const { pos, vel } = at(0.6)
  // It starts at rest, so its energy per kilogram is g times its first height.
  expect(Math.hypot(...vel) ** 2 / 2 + g * pos[1]).toBeCloseTo(g * at(0).pos[1], 9)
  expect(vel[0]).toBeCloseTo((at(0.600001).pos[0] - pos[0]) / 1e-6, 3)
  expect(Math.hypot(...at(tautochroneTime(1, g)).pos)).toBeCloseTo(0, 9)
})
