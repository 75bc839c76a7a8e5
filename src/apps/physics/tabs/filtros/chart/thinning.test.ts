/*
 * Checks that thinning a column keeps its extremes.
 */
import { expect, test } from 'vitest'
import { thinned } from './thinning.ts'

test('a notch and a peak inside one column are kept, in their order', () => {
  const heights = [5, 4, 90, 3, -7, 2, 1, 6, 8]
  // Seven points share column 0; the last two have their own.
  const kept = thinned(heights.map((y, at) => [at < 7 ? at / 10 : at, y]))
  expect(kept.map(([, y]) => y)).toEqual([5, 90, -7, 1, 6, 8])
})
