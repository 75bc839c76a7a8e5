/*
 * Pins how numbers, matrices and other results are written as text, LaTeX and decimals, mostly at
 * the edges where rounding, notation or exactness changes the outcome.
 */
import { expect, test } from 'vitest'
import { exactOrDecimalLatex, formatBigInt, formatReal, formatValue, piMultipleText } from './format.ts'
import { mathNumber as math } from './library.ts'

// Rounding can change the form: 999999.9 to six digits becomes 1000000, which needs seven, hence
// 1e6; in eng, 999999 carries from 1000e3 to 1e6. A negative that rounds to zero loses its sign.
test.each([
  [0.1 + 0.2, 'auto', 12, '0.3'],
  [1234567, 'sci', 3, '1.23e6'],
  [1e-7, 'auto', 12, '1e-7'],
  [123456, 'auto', 3, '1.23e5'],
  [999999.9, 'auto', 6, '1e6'],
  [-0.00001, 'fix', 4, '0.0000'],
  [0.5, 'fix', 0, '1'],
  [1e21, 'fix', 2, '1e21'],
  [12345, 'eng', 3, '12.3e3'],
  [999999, 'eng', 3, '1e6'],
  [0, 'fix', 2, '0.00'],
  [Number.NEGATIVE_INFINITY, 'auto', 12, '-Infinity'],
] as const)('%d in %s with %d digits', (x, notation, digits, expected) => {
  expect(formatReal(x, notation, digits).text).toBe(expected)
})

// The limit is 40 digits: 10^39 has exactly 40 and stays whole, 10^40 + 7 has 41 and is cut in
// LaTeX, while its text keeps them all.
test('long whole numbers are shortened for the screen only', () => {
  const [long, short] = [10n ** 40n + 7n, 10n ** 39n]
  expect(formatBigInt(long).text).toBe(String(long))
  expect(formatBigInt(long).latex).toBe('1\\ldots\\times10^{40}\\;\\text{(41 cifras)}')
  expect(formatBigInt(short).latex).toBe(String(short))
  expect(formatBigInt(-99999n, { digits: 3 }).numeric).toBe('-1e5')
})

// Fifty nines show both rules: the cut digits keep exponent 49, while rounding carries to -1e50.
test.each([
  [2n ** 200n, '1.60693804425\\ldots\\times10^{60}', '1.60693804426e60'], // 1606938044258990…
  [1n - 10n ** 50n, '-9.99999999999\\ldots\\times10^{49}', '-1e50'],
])('the digits before an ellipsis are the true ones; only the decimal is rounded', (n, start, numeric) => {
  expect(formatBigInt(n)).toMatchObject({ latex: expect.stringContaining(start), numeric })
})

// The real part 1e-20 is below 1e-14 of the modulus, so it counts as noise and only i remains.
test.each([
  [math.fraction(-3, 4), '-3/4', '-\\frac{3}{4}', '-0.75'],
  [math.complex(3, -1), '3-i', '3-i', '3-i'],
  [math.complex(0, 2.5), '5/2*i', '\\frac{5}{2}\\,i', '2.5i'],
  [math.complex(1e-20, 1), 'i', 'i', 'i'],
  [0.75, '3/4', '\\frac{3}{4}', '0.75'],
  [[1, 0.5], '[1, 1/2]', '\\begin{bmatrix}1 & \\frac{1}{2}\\end{bmatrix}', '[1, 0.5]'],
  [true, 'true', '\\text{verdadero}', 'true'],
])('%s in exact mode', (value, text, latex, numeric) => {
  expect(formatValue(value, { mode: 'exact' }, math)).toMatchObject({ text, latex, numeric })
})

test('what cannot be shown says so', () => {
  expect(() => formatValue(() => 1, {}, math)).toThrow('faltan sus argumentos')
  expect(() => formatValue(undefined, {}, math)).toThrow('La expresión no produjo ningún valor.')
  expect(() => formatValue([[[1]]], {}, math)).toThrow('Solo se muestran matrices de 1 o 2 dimensiones.')
})

test('multiples of pi and closed forms', () => {
  expect([(-3 * Math.PI) / 4, Math.PI, 0, 1].map((x) => piMultipleText(x))).toEqual(['−3π/4', 'π', '0', null])
  expect(exactOrDecimalLatex(Math.sqrt(2))).toEqual({ latex: '\\sqrt{2}', exact: true })
  expect(exactOrDecimalLatex(Math.exp(0.3))).toEqual({ latex: '1.349859', exact: false })
  // At this size the largest denominator allowed for a multiple of π falls below 1, so a chance
  // fit must not pass as exact.
  expect(exactOrDecimalLatex(1557113871987.6543).exact).toBe(false)
})
