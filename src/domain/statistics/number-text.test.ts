/*
 * Pins down how numbers and signed sums are written for display, in LaTeX and in ASCII. One table
 * sends each number through all three writers, with zero, NaN and infinity among the cases; the
 * other writes each sum in both modes.
 */
import { expect, test } from 'vitest'
import { joinTerms, statNumberAscii, statNumberLatex, statNumberText } from './number-text.ts'

test.each([
  [0.00001234, 3, '1.23×10⁻⁵', '1.23\\times10^{-5}', '1.23*10^(-5)'],
  [123.4567, 4, '123.5', '123.5', '123.5'],
  [2.675, 3, '2.68', '2.68', '2.68'], // as on paper, though the double is a little less
  [7.619853e-24, 4, '7.62×10⁻²⁴', '7.62\\times10^{-24}', '7.62*10^(-24)'],
  [1234567890, 3, '1.23×10⁹', '1.23\\times10^{9}', '1.23*10^(9)'],
  [0, 6, '0', '0', '0'],
  [Number.NaN, 6, '—', '\\text{—}', 'NaN'],
  [-Infinity, 6, '−∞', '-\\infty', '-Infinity'],
])('%d with %d digits', (x, digits, text, latex, ascii) => {
  expect([statNumberText(x, digits), statNumberLatex(x, digits), statNumberAscii(x, digits)]).toEqual([
    text,
    latex,
    ascii,
  ])
})

// Zero terms vanish unless nothing else remains, and a coefficient of 1 is dropped in LaTeX but
// kept in ASCII.
test.each([
  [[{ c: 2 }, { c: -1, t: 'x' }], '2 - x', '2 - 1*x'],
  [[{ c: -0.5, t: 'x' }, { c: 0 }], '-0.5x', '-0.5*x'],
  [[{ c: 2e-7, t: 'x' }], '2\\times10^{-7}\\,x', '2*10^(-7)*x'],
  [[{ c: 0 }, { c: 0, t: 'x' }], '0', '0'],
])('the sum of %o', (terms, tex, ascii) => {
  expect([joinTerms(terms), joinTerms(terms, 'ascii')]).toEqual([tex, ascii])
})
