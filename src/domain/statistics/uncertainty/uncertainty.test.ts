/*
 * Checks how results are rounded and written, and how uncertainty is worked out from repeated
 * readings, from the instrument and through a formula. The expected figures come from closed forms
 * or reference values, compared to a set number of digits.
 */
import { expect, test } from 'vitest'
import { expectDigits } from '../expect-digits.ts'
import { uncertaintyPropagation, uncertaintySeries, uncertaintyTypeAB } from './measurements.ts'
import { roundUncertainty } from './round-uncertainty.ts'

// 0.0634 keeps one digit, while 0.0156 keeps two because it begins with 1. 0.096 rounds up to 0.1,
// which then fixes the value at one decimal. The last row is too far apart for a double, so each
// number is written on its own.
test.each([
  [9.7912345, 0.0634, '9.79', '0.06', '9.79(6)'],
  [9.7912345, 0.0156, '9.791', '0.016', '9.791(16)'],
  [1234.5, 25, '1235', '25', '1235(25)'],
  [5, 0.096, '5.0', '0.1', '5.0(1)'],
  [2.675, 0.03, '2.68', '0.03', '2.68(3)'], // as on paper, though the double is a little less
  [123456, 2345, '123500', '2300', '123500(2300)'],
  [1.602176634e-19, 3.4e-25, '1.602177e-19', '0.000003e-19', '1.602177(3)e-19'],
  [2.5e-120, 1.2e-121, '2.50e-120', '0.12e-120', '2.50(12)e-120'],
  [1, 3e-200, '1', '3e-200', '1 ± 3e-200'],
])('%d ± %d', (value, uncertainty, vTxt, uTxt, compact) => {
  expect(roundUncertainty(value, uncertainty)).toMatchObject({ vTxt, uTxt, compact })
})

test('without an uncertainty the value stays as it is', () => {
  expect(roundUncertainty(9.79123, 0)).toMatchObject({ v: 9.79123, dec: null, compact: '9.79123' })
  expect(() => roundUncertainty(Number.NaN, 1)).toThrow('El valor debe ser un número.')
})

test('a series, and the instrument beside it', () => {
  const data = [10.1, 10.2, 10.15]
  const series = uncertaintySeries(data)
  // t for 2 degrees of freedom, from R.
  expectDigits([series.mean, series.uA, series.k], [10.15, 0.05 / Math.sqrt(3), 4.30265272974946])
  // uRes equals uA here, so uc² is twice uA² and the degrees of freedom are 2 · 2² = 8. The blank
  // accuracy counts as 0.
  const both = uncertaintyTypeAB({ data, resolution: '0,1', accuracy: '' })
  expectDigits([both.uRes, both.nuEff, both.k], [0.1 / Math.sqrt(12), 8, 2])
  // Equal readings have no scatter, so the degrees of freedom are infinite and Student's factor
  // becomes the normal 1.96.
  expect(uncertaintyTypeAB({ data: [3, 3, 3], accuracy: 1, k: 't' }).k).toBeCloseTo(1.959964, 6)
  expect(() => uncertaintyTypeAB({ data, resolution: -1 })).toThrow('deben ser números positivos')
  // For seven readings, about 0.16 are expected as far out as 13, below the limit of 0.5.
  expect(uncertaintySeries([...data, 10.12, 10.18, 10.14, 13]).chauvenet).toMatchObject({
    suspect: true,
    x: 13,
  })
})

test('uncertainties pass through a formula', () => {
  const g = uncertaintyPropagation(
    ({ L = 0, T = 0 }) => (4 * Math.PI ** 2 * L) / T ** 2,
    [
      { name: 'L', v: 1.25, u: 0.002 },
      { name: 'T', v: 2.243, u: 0.015 },
    ],
  )
  // T adds about 0.131 and L about 0.016, so T comes first in the rows.
  expect(g.dominant.name).toBe('T')
  expectDigits([g.dominant.c, g.rows[1]!.c], [(-2 * g.y) / 2.243, g.y / 1.25], 8)
  expect(g.round.compact).toBe('9.81(13)')
  // A charge of 1.6e-19 and an angle of 0 each need a step of their own size.
  const small = uncertaintyPropagation(
    ({ q = 0, a = 0 }) => q * 1e19 + 5 * Math.sin(a),
    [
      { name: 'q', v: 1.6e-19, u: 1e-22 },
      { name: 'a', v: 0, u: 0.1 },
    ],
  )
  // a leads with 5 · 0.1 = 0.5 against 0.001 for q. The −12 allows an error of 5e11 in 1e19.
  expect(small.rows.map(({ c }) => c)).toEqual([expect.closeTo(5, 6), expect.closeTo(1e19, -12)])
  // The central difference at 0 needs the root of a negative number, which is NaN.
  expect(() => uncertaintyPropagation(({ a = 0 }) => Math.sqrt(a), [{ name: 'a', v: 0, u: 1 }])).toThrow(
    'No se pudo derivar la fórmula',
  )
})
