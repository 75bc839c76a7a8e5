/*
 * Checks the text of formatted quantities, with and without conversion or a chosen prefix, and the
 * LaTeX of unit texts.
 */
import { expect, test } from 'vitest'
import { formatQuantity, unitLatex } from './format.ts'
import { makeQuantity } from './quantity.ts'

// The sign ° follows its number without a space and ‰ does not; °C takes no prefix even at 5000.
test.each([
  [30, '°', {}, '30°'],
  [3, '‰', {}, '3 ‰'],
  [2500, 'kg', { auto: true }, '2.5 Mg'],
  [12, 'kg', { auto: true }, '12 kg'],
  [0.02, 'm', { auto: true }, '20 mm'],
  [5000, '°C', { auto: true }, '5000 °C'],
  [1, 'mi', { unit: 'km' }, '1.609344 km'],
  [149_597_870_700, 'm', {}, '149597870700 m'],
  [-0.000_001, 'm', {}, '−1×10⁻⁶ m'],
])('%d %s with %o is %s', (value, unit, options, expected) => {
  expect(formatQuantity(makeQuantity(value, unit), options).text).toBe(expected)
})

test('units are typeset upright, a squared degree in braces', () => {
  expect(unitLatex('kg·m²/s³')).toBe('\\mathrm{kg\\cdot m^{2}/s^{3}}')
  expect(unitLatex('°²')).toBe('\\mathrm{{^{\\circ}}^{2}}')
  expect(unitLatex('µm¹ᐟ²')).toBe('\\mathrm{\\mu m^{1/2}}')
})
