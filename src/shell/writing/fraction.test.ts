/*
 * Checks when one side of a fraction gets brackets in a plain line, by joining the three parts
 * that `sideOf` returns.
 */
import { expect, test } from 'vitest'
import { sideOf } from './fraction.ts'

/**
 * A refused text stays undefined here, so it can't pass for an empty side.
 */
const written = (text: string, about: Parameters<typeof sideOf>[1]) => {
  const side = sideOf(text, about)
  return side && side.opening + side.text + side.closing
}

// A sign counts above the bar only behind another character: -3 stays bare there, but becomes (-3)
// below.
test.each([
  ['100', '100', '100'],
  ['-3', '-3', '(-3)'],
  ['3+2', '(3+2)', '(3+2)'],
  ['2,5+1,5', '(2,5+1,5)', '(2,5+1,5)'],
  ['2pi', '2pi', '(2pi)'],
  ['2*3', '2*3', '(2*3)'],
  ['1/2', '1/2', '(1/2)'],
  ['6.02e-23', '6.02e-23', '6.02e-23'],
  ['sqrt(3', 'sqrt(3)', 'sqrt(3)'],
  ['2sqrt(3', '2sqrt(3)', '(2sqrt(3))'],
  ['(2+3)', '(2+3)', '(2+3)'],
  ['(2+3)x', '(2+3)x', '((2+3)x)'],
  ['x^2', 'x^2', 'x^2'],
  ['8 cm', undefined, undefined],
  ['2; 3', undefined, undefined],
  ['2)', undefined, undefined],
])('%s stands above a bar as %s, and below it as %s', (text, above, below) => {
  expect(written(text, { isAbove: true })).toBe(above)
  expect(written(text, {})).toBe(below)
})

test('below a bar, a unit is that of the whole, but π is no unit', () => {
  expect(written('8cm', { hasUnits: true })).toBe('8cm')
  // The unit pattern rejects pi right after the digits, so this stays a product.
  expect(written('2pi', { hasUnits: true })).toBe('(2pi)')
  expect(written('8x', {})).toBe('(8x)')
})
