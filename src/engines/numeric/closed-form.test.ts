import { expect, test } from 'vitest'
import { continuedFractionApprox, recognizeClosedForm } from './closed-form.ts'

test.each([
  [0.75, '3/4'],
  [-2.5, '-5/2'],
  [3.0000000000001, '3'],
  [0, '0'],
  [(3 * Math.PI) / 4, '3*pi/4'],
  [-Math.PI, '-pi'],
  [2 * Math.sqrt(3), '2*sqrt(3)'],
  [Math.SQRT1_2, 'sqrt(2)/2'],
  [Math.sqrt(1.7), 'sqrt(170)/10'],
  [(1 + Math.sqrt(5)) / 2, '(1+sqrt(5))/2'],
  [1 - Math.SQRT2, '1-sqrt(2)'],
  [Math.exp(0.3), undefined],
  [1e13, undefined],
  [1234000000.000617, undefined],
  [761378000000, '761378000000'],
  [1e-10, undefined],
])('%d is %s', (x, text) => {
  expect(recognizeClosedForm(x)?.text).toBe(text)
})

test('numbers without a form are hardly ever given one, at any size', () => {
  // Logarithms of whole numbers are neither fractions nor roots.
  const claimed = Array.from({ length: 3000 }, (_, k) => Math.log(3 * k + 7) * 10 ** (k % 11))
    .map((x) => recognizeClosedForm(x)?.text)
    .filter((text) => text && !text.includes('ln'))
  expect(claimed.length).toBeLessThan(10)
})

test('the first convergent within the tolerance, or none', () => {
  expect(continuedFractionApprox(0.333333333333, 10, 1e-6)).toEqual([1, 3])
  expect(continuedFractionApprox(0.333333333333, 10, 1e-15)).toBeNull()
})
