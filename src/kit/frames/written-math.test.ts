import { expect, test } from 'vitest'
import { writtenNumbers } from './written-math.ts'

test.each([
  ['-8.88e-16', '−8.88×10⁻¹⁶'],
  ['(-3, -∞); t < -2,5e+21', '(−3, −∞); t < −2,5×10²¹'],
  // None of these is a sign or a power of ten.
  ['2020-2024, R_K-90, -0-1, 3e-x, 1e5, x2e-3', '2020-2024, R_K-90, -0-1, 3e-x, 1e5, x2e-3'],
])('%s is shown as %s', (text, shown) => {
  expect(writtenNumbers(text)).toBe(shown)
})
