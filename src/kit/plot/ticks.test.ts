/*
 * Pins down the arithmetic of axis marks: choosing a step, placing the marks and writing their
 * numbers. Most cases are table rows of inputs and exact results, many of them close to a rounding
 * limit. They share no state, so their order is free.
 */
import { describe, expect, test } from 'vitest'
import { formatAtScale, formatPiTick, formatTick, makeTicks, niceStep, upwardTicks } from './ticks.ts'
import { Viewport } from './viewport.ts'

// For 0.3 the power of ten is 0.1 and the ratio 3, so the step is 5 · 0.1; 0 and NaN fall back to
// 1.
test.each([
  [0.3, 0.5],
  [7, 10],
  [1 + 1e-10, 1],
  [2e-9, 2e-9],
  [0, 1],
  [Number.NaN, 1],
])('the step for a span of %d is %d', (span, step) => {
  expect(niceStep(span).step).toBe(step)
})

describe('marks', () => {
  test('majors and minors divide the range between them', () => {
    expect(makeTicks(-1, 1, 40)).toEqual({
      step: 2,
      minorStep: 0.5,
      minorCount: 4,
      majors: [0],
      minors: [-1, -0.5, 0.5, 1],
      pi: false,
    })
    // In doubles 0.7 / 0.1 is 6.999999999999999, so without the tolerance of 1e-9 the seventh mark
    // would be lost.
    expect(makeTicks(0.1, 0.7, 800).majors).toHaveLength(7)
  })

  test('multiples of π, and decimals where the view is finer than π/24', () => {
    const { step, majors, pi } = makeTicks(0, 10, 50, { pi: true })
    expect([step, majors, pi]).toEqual([Math.PI, [0, 1, 2, 3].map((k) => k * Math.PI), true])
    expect(makeTicks(0, 0.1, 5000, { pi: true })).toMatchObject({ pi: false, step: 0.02 })
  })

  test.each([
    [1e16, 1e16 + 4, 1e3], // finer than doubles
    [0, 1e9, 80], // too many
    [Number.NEGATIVE_INFINITY, 1, 80],
    [1, 0, 80],
  ])('none, and no endless loop, from %d to %d', (min, max, pxPerUnit) => {
    expect(makeTicks(min, max, pxPerUnit)).toMatchObject({ majors: [], minors: [] })
  })

  // At 18 px per unit, 46 px want 2.56 and get 5; half of that wants 1.28 and gets 2.
  test.each([
    { sy: 18, step: 2 }, // ±4.4 on a low graph, where 5 and −5 have no room
    { sy: 11.3, height: 112, step: 2 },
    { sy: 16, height: 300, step: 5 },
    { sy: 18, sx: 18, step: 5 }, // the numbers of the x axis tell this scale too
    { sy: 1.3, cy: 8, height: 132, step: 20 },
    { sy: 1.3, cy: 8, height: 132, letter: '', step: 50 }, // with no letter at the top, 50 has room
  ])('a y axis has more numbers than its 0: %o', ({ step, letter, ...view }) => {
    expect(upwardTicks(new Viewport({ height: 160, ...view }), 46, letter).step).toBe(step)
  })
})

// At a step of 1e5, 9.99e6 keeps two digits and so rounds up to 10⁷.
test.each([
  [100, 50, '100'],
  [1234567, 1, '1.234567·10⁶'],
  [-0.00005, 0.00001, '−5·10⁻⁵'],
  [0.1 + 0.2, 0.1, '0.3'],
  [1e-10, 0.5, '0'],
  [-0.2, 1, '0'],
  [1e6, 2e5, '10⁶'],
  [9.99e6, 1e5, '10⁷'],
  [1.5e7, 5e6, '1.5·10⁷'],
  [-2, 1, '−2'],
  [Number.NaN, 1, ''],
])('%d at a step of %d is written %s', (value, step, text) => {
  expect(formatTick(value, step)).toBe(text)
})

test.each([
  [(3 * Math.PI) / 4, '3π/4'],
  [-Math.PI / 2, '−π/2'],
  [2 * Math.PI, '2π'],
  [(4 * Math.PI) / 6, '2π/3'],
  [(-7 * Math.PI) / 12, '−7π/12'],
  [Math.PI / 5, '0.6'],
])('%d as a multiple of π is %s', (value, text) => {
  expect(formatPiTick(value, 0.5)).toBe(text)
})

// At 100 pixels per unit half a pixel is 0.005: 0.004 lies below it, and 1.23456 keeps four
// digits.
test.each([
  [0.004, 100, '0'],
  [1.23456, 100, '1.235'],
  [123.4, 0.01, '123'],
  [Number.POSITIVE_INFINITY, 1, '—'],
])('%d read off at %d pixels per unit is %s', (value, pxPerUnit, text) => {
  expect(formatAtScale(value, pxPerUnit)).toBe(text)
})
