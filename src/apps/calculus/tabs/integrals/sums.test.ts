import { expect, test } from 'vitest'
import { compileCalcFunction } from '../../tools/reading.ts'
import { compareQuadrature, referenceIntegral, riemannSum, withHolesFilled } from './sums.ts'

test.each([
  ['sin(x)/x', (1 + Math.sin(1)) / 2],
  ['abs(x)/x', Number.NaN],
  ['sqrt(x-1)', Number.NaN],
])('a sum samples a hole, but no jump and nothing outside the domain: %s', (text, sum) => {
  expect(riemannSum(withHolesFilled(compileCalcFunction(text)), 0, 1, 1, 'trap').value.toFixed(12)).toBe(
    sum.toFixed(12),
  )
})

test.each([
  ['left', 8, 8, 0.2734375],
  ['right', 8, 8, 0.3984375],
  ['mid', 8, 8, 0.33203125],
  ['trap', 8, 8, 0.3359375],
  ['simpson', 7, 8, 1 / 3],
] as const)('the %s sum of x² on [0, 1] with n = %d', (kind, asked, n, value) => {
  expect(riemannSum((x) => x * x, 0, 1, asked, kind)).toMatchObject({
    n,
    dx: 1 / n,
    value: expect.closeTo(value, 14),
  })
})

test('the reference is not fooled by samples that agree, nor by a pole', () => {
  expect(referenceIntegral((x) => Math.sin(x) ** 2, 0, 4 * Math.PI)).toBeCloseTo(2 * Math.PI, 11)
  expect(referenceIntegral((x) => x * Math.exp(-x * x), 0, 30)).toBeCloseTo(0.5, 11)
  expect(referenceIntegral((x) => x ** 3, -2, 2)).toBe(0)
  const { ref, rows } = compareQuadrature((x) => 1 / x ** 2, -1, 2, 3)
  expect([ref, ...rows.map(({ err }) => err)]).toEqual([null, ...Array(6).fill(Number.NaN)])
})

test.each([
  [1, [1, 1, 2, 3, 2, null]],
  [2000, [2000, 2000, 2000, 2001, 20, null]],
])('each method takes the n that it can: %d', (n, used) => {
  expect(compareQuadrature(Math.exp, 0, 1, n).rows.map((row) => row.n)).toEqual(used)
})
