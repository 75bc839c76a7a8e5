import { expect, test } from 'vitest'
import { formatNumber, formatQuantity, unitLatex } from './format.ts'
import { makeQuantity } from './quantity.ts'

test.each([
  [999.99, { sig: 3, notation: 'eng' }, '1×10³', '1\\times 10^{3}'],
  [1e12, {}, '1×10¹²', '1\\times 10^{12}'],
  [999_999_999_999, { sig: 12 }, '999999999999', '999999999999'],
  [999_999_999_999, {}, '1×10¹²', '1\\times 10^{12}'],
  [0.00001, {}, '0.00001', '0.00001'],
  [0.000001, {}, '1×10⁻⁶', '1\\times 10^{-6}'],
  [149_597_870_700, { sig: 12 }, '149597870700', '149597870700'],
  [-2.5, {}, '−2.5', '-2.5'],
  [-0, {}, '0', '0'],
  [1234.5, { sig: 0 }, '1000', '1000'],
  [123.456, { notation: 'fix', decimals: 2 }, '123.46', '123.46'],
  [-0.001, { notation: 'fix', decimals: 0 }, '0', '0'],
  [Number.NaN, {}, 'indefinido', '\\text{indefinido}'],
] as const)('%d with %o', (x, options, text, latex) => {
  expect(formatNumber(x, options)).toEqual({ text, latex })
})

test.each([
  [30, '°', {}, '30°'],
  [3, '‰', {}, '3 ‰'],
  [2500, 'kg', { auto: true }, '2.5 Mg'],
  [12, 'kg', { auto: true }, '12 kg'],
  [0.02, 'm', { auto: true }, '20 mm'],
  [5000, '°C', { auto: true }, '5000 °C'],
  [1, 'mi', { unit: 'km' }, '1.609344 km'],
])('%d %s with %o is %s', (value, unit, options, expected) => {
  expect(formatQuantity(makeQuantity(value, unit), options).text).toBe(expected)
})

test('units are typeset upright, a squared degree in braces', () => {
  expect(unitLatex('kg·m²/s³')).toBe('\\mathrm{kg\\cdot m^{2}/s^{3}}')
  expect(unitLatex('°²')).toBe('\\mathrm{{^{\\circ}}^{2}}')
  expect(unitLatex('µm¹ᐟ²')).toBe('\\mathrm{\\mu m^{1/2}}')
})
