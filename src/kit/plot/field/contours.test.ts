/*
 * Samples simple functions on small grids and follows them through `marchingSquares` and
 * `joinSegments` to finished lines. Levels, marks and colours are then checked by themselves, with
 * bounds that are equal, infinite or too close together.
 */
import { describe, expect, test } from 'vitest'
import { colorMapColor, colorMapVertexColors } from './color-maps.ts'
import { contourLevels, fieldTicks, joinSegments, marchingSquares } from './contours.ts'

describe('level lines', () => {
  const axis = Float64Array.from({ length: 41 }, (_, i) => -2 + i / 10)
  // Row by row, x running fastest, which is the order `marchingSquares` reads.
  const sample = (f: (x: number, y: number) => number) =>
    [...axis].flatMap((y) => [...axis].map((x) => f(x, y)))

  test('a circle is one closed line of its length', () => {
    const lines = joinSegments(
      marchingSquares(
        axis,
        axis,
        sample((x, y) => x * x + y * y),
        1,
      ),
    )
    // The circle meets the grid exactly at (1, 0), where one cell yields a segment without length;
    // unless that is left out, the line could break there.
    expect(lines).toHaveLength(1)
    const [line] = lines as [number[]]
    expect(line.slice(0, 2)).toEqual(line.slice(-2))
    let length = 0
    for (let k = 2; k < line.length; k += 2)
      length += Math.hypot(line[k]! - line[k - 2]!, line[k + 1]! - line[k - 1]!)
    expect(length).toBeCloseTo(2 * Math.PI, 1)
  })

  test('where a value is missing there is no line', () => {
    const values = sample((x, y) => (Math.hypot(x, y) < 0.15 ? Number.NaN : x))
    // The nine points with |x| and |y| up to 0.1 are NaN, and cells touching them are skipped, so
    // the line near x = 0 breaks between y = −0.2 and 0.2.
    const lines = joinSegments(marchingSquares(axis, axis, values, 0.001))
    expect(lines).toHaveLength(2)
  })

  test.each([
    [
      [1, -1, -1, 1],
      [
        [0, 0.5, 0.5, 0],
        [1, 0.5, 0.5, 1],
      ],
    ], // the corners above the level stand apart
    [
      [1, -0.5, -0.5, 1],
      [
        [0, 2 / 3, 1 / 3, 1],
        [2 / 3, 0, 1, 1 / 3],
      ],
    ], // and here they are joined
  ])('a saddle with the values %o', (values, expected) => {
    // Both cases have the same corners above 0; the mean decides. It is 0 in the first, not above
    // the level, and 0.25 in the second.
    const segments = marchingSquares([0, 1], [0, 1], values, 0)
    expect([segments.slice(0, 4), segments.slice(4)]).toEqual(
      expected.map((segment) => segment.map((x) => expect.closeTo(x))),
    )
  })
})

test.each([
  [0, 18, [0, 2, 4, 6, 8, 10, 12, 14, 16, 18]],
  [-0.25, 0.25, [-0.25, -0.2, -0.15, -0.1, -0.05, 0, 0.05, 0.1, 0.15, 0.2, 0.25]],
  [3, 3, []],
  [1, 1 + 2e-16, []], // the step is finer than doubles
  [0, Number.POSITIVE_INFINITY, []],
])('levels from %d to %d', (lo, hi, levels) => {
  expect(contourLevels(lo, hi)).toEqual(levels.map((level) => expect.closeTo(level, 12)))
})

test('marks of a field', () => {
  // 0.61 / 5 = 0.122 is rounded to a step of 0.1. The comparison is exact, so 3 × 0.1 must come
  // out as 0.3.
  expect(fieldTicks(-0.31, 0.3)).toEqual({ step: 0.1, values: [-0.3, -0.2, -0.1, 0, 0.1, 0.2, 0.3] })
  expect(fieldTicks(1e15, 1e15 + 0.5).values).toEqual([])
})

test('colours lie between the stops of their map', () => {
  expect(colorMapColor('grises', 0.5)).toEqual([0.54, 0.54, 0.56].map((x) => expect.closeTo(x)))
  expect(colorMapColor('coolwarm', 2)).toEqual([0.706, 0.016, 0.15])
  expect(
    colorMapColor('tema', 0.25, [
      [0, 0, 0],
      [1, 0, 0],
      [1, 1, 1],
    ]),
  ).toEqual([0.5, 0, 0])
  // One colour is too few for a map, so viridis steps in, and NaN counts as 0.
  expect(colorMapColor('tema', Number.NaN, [[1, 1, 1]])).toEqual(colorMapColor('viridis', 0))
  expect([...colorMapVertexColors([5, 5], 5, 5, 'grises')]).toHaveLength(6)
})
