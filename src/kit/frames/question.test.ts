/*
 * Checks which formulas `isDoubtful` flags because it is unclear where a part without brackets
 * ends.
 */
import { expect, test } from 'vitest'
import { isDoubtful } from './question.ts'

test.each(
  '1/2x, 1/xy, 1/2(x+1), 3x^2y, x^1/2, x e^-2x, e^2x, √2x, √x^2, sen 2x, sen x^2, ln x/x, 3+sen πx/2'.split(
    ', ',
  ),
)('%s could be meant otherwise', (text) => {
  expect(isDoubtful(text)).toBe(true)
})

// The split also yields an empty text, which must not be flagged.
test.each(
  'x^2, (x^2-4)/(x-2), x^2*sin(x), x^3-2x-5, x²sen(x), e^(-2x), x^2/2, e^x/2, 2x/3, sen x cos x, sqrt(x)/2, 1/(2x), 5 km/h, 3xy, x^2 y, 0, , x^'.split(
    ', ',
  ),
)('%s has one reading', (text) => {
  expect(isDoubtful(text)).toBe(false)
})
