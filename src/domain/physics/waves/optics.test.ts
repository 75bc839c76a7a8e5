/*
 * Traces rays through mirrors and lenses and compares where they cross with the image that the
 * Gauss formula gives. The same seven set-ups run in three units of length, so a tolerance that
 * didn't scale with the lengths would fail. The other tests cover the blur of paraxial rays and
 * the rays that are left out or miss.
 */
import { expect, test } from 'vitest'
import { traceLensRays, traceMirrorRays } from './optics.ts'

const TRACERS = { mirror: traceMirrorRays, lens: traceLensRays }

test.each([
  ['mirror', 10, 30, 15, -2],
  ['mirror', 10, 5, -10, 8],
  ['mirror', -10, 10, -5, 2],
  ['mirror', Infinity, 8, -8, 4],
  ['lens', 10, 25, 50 / 3, -8 / 3],
  ['lens', 10, 5, -10, 8],
  ['lens', -10, 20, -20 / 3, 4 / 3],
] as const)('the rays of a %s with f = %d meet at the Gauss image of p = %d', (kind, f, p, q, hi) => {
  for (const unit of [1, 1e-9, 1e4]) {
    const { gauss, cuts } = TRACERS[kind]({ p: p * unit, h: 4 * unit, f: f * unit })
    expect(cuts).toHaveLength(kind === 'lens' ? 3 : 1)
    for (const { x, y } of [{ x: gauss.q, y: gauss.hi }, ...cuts]) {
      expect([x / unit, y / unit]).toEqual([expect.closeTo(q, 9), expect.closeTo(hi, 9)])
    }
    expect(cuts.every(({ real }) => real === q > 0)).toBe(true)
  }
})

test('paraxial rays blur the image of a spherical mirror', () => {
  const spread = (h: number) => traceMirrorRays({ p: 30, h, f: 10, rays: [1, 2, 3, 4] }).spread
  expect(spread(4)).toBeGreaterThan(0.1)
  expect(spread(0.04)).toBeLessThan(0.001)
})

test('rays that cannot be drawn are absent, and those that miss take no part', () => {
  expect(traceMirrorRays({ p: 20, h: 4, f: 10 }).rays.map(({ n }) => n)).toEqual([2])
  expect(traceLensRays({ p: 10, h: 4, f: 10 })).toMatchObject({ gauss: { q: Infinity }, cuts: [] })
  // Half the aperture is 3. Ray 1 arrives at height 4 and misses; ray 3 arrives at 4 − 25 · 4/15 ≈
  // −2.67 and passes, so only rays 2 and 3 can cross.
  const narrow = traceLensRays({ p: 25, h: 4, f: 10, aperture: 6 })
  expect(narrow).toMatchObject({ rays: [{ hit: null, dir: null }, {}, {}], cuts: [{ i: 2, j: 3 }] })
})
