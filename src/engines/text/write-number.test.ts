/*
 * Pins the number writer from two sides. A table gives the exact text and LaTeX for an input and a
 * style, and a second run sends the typed form back through `Number`.
 */
import { expect, test } from 'vitest'
import { writeNumber } from './write-number.ts'

// Some rows sit where rounding carries into a new digit: 999.99 at three digits becomes 1000, so
// its exponent goes from 2 to 3 before `eng` picks the power.
test.each([
  [0.1 + 0.2, {}, '0.3', '0.3'],
  [-1.5e-7, {}, '−1.5×10⁻⁷', '-1.5\\times10^{-7}'],
  [999_999.9, { digits: 6 }, '1×10⁶', '1\\times10^{6}'],
  [123_456, { digits: 3 }, '1.23×10⁵', '1.23\\times10^{5}'],
  [123_456, { digits: 3, full: [-4, 9] }, '123000', '123000'],
  [0.00012, { full: [-3, 5], comma: true }, '1,2×10⁻⁴', '1{,}2\\times10^{-4}'],
  [2.675, { digits: 3 }, '2.68', '2.68'], // as on paper, though the double is a little less
  [999.99, { digits: 3, notation: 'eng' }, '1×10³', '1\\times10^{3}'],
  [-12_345, { digits: 4, notation: 'eng', comma: true }, '−12,35×10³', '-12{,}35\\times10^{3}'],
  [1.005, { decimals: 2 }, '1.01', '1.01'],
  [-0.001, { decimals: 2, comma: true }, '0,00', '0{,}00'],
  [0.5, { decimals: 0 }, '1', '1'],
  [1e21, { decimals: 2 }, '1×10²¹', '1\\times10^{21}'],
  [2.5, { atMost: 4 }, '2.5', '2.5'],
  [0.00001234, { atMost: 4 }, '0.00001234', '0.00001234'],
  [1_234_567_891, { atMost: 4 }, '1.235×10⁹', '1.235\\times10^{9}'],
  [0.000_123, { decimals: 3, full: [-3, 12] }, '1.23×10⁻⁴', '1.23\\times10^{-4}'],
  [0, { atMost: 4 }, '0', '0'],
  [-0, {}, '0', '0'],
  [2n ** 200n, { digits: 4 }, '1.607×10⁶⁰', '1.607\\times10^{60}'],
  ['0.00250', {}, '0.0025', '0.0025'],
  [Number.NEGATIVE_INFINITY, { decimals: 2 }, '−∞', '-\\infty'],
  [Number.NaN, {}, '—', '\\text{—}'],
] as const)('%s with %o', (x, style, text, latex) => {
  // The rows hold no `typed`, and `toMatchObject` lets it pass unchecked.
  expect(writeNumber(x, style)).toMatchObject({ text, latex })
})

test.each([Math.PI, -1e-300, 5e-324, 123456789012345680000, 0.1 + 0.2])(
  '%d is typed so that it reads back',
  (x) => {
    // The shortest numeral of a double has at most 17 digits, so this style drops none.
    expect(Number(writeNumber(x, { digits: 17 }).typed)).toBe(x)
  },
)
