/*
 * Checks that units, titles and intervals are written without losing a sign or a digit that
 * matters.
 */
import katex from 'katex'
import { expect, test } from 'vitest'
import { intervalText, textLatex, unitLatex } from './texts.ts'

test.each([
  ['', ''],
  ['%', '\\,\\text{\\%}'],
  ['m/s^2', '\\,\\text{m/s}{}^{2}'],
  ['kg·m⁻³', '\\,\\text{kg·m}{}^{-3}'],
  ['Hz^(1/2) s', '\\,\\text{Hz}{}^{1/2}\\text{ s}'],
])('the unit «%s»', (unit, latex) => {
  expect(unitLatex(unit)).toBe(latex)
})

test('no sign of a title breaks its formula or is lost', () => {
  const title = '%grasa_{1}^$&#~\\'
  // Stripping the tags leaves the text as HTML, hence the escaped ampersand.
  expect(katex.renderToString(textLatex(title), { output: 'html' }).replace(/<[^>]*>/g, '')).toBe(
    title.replace('&', '&amp;'),
  )
})

// At five digits both ends would read 1000000, though they lie about 10.5 apart.
test('an interval far from zero keeps its ends apart', () => {
  expect(intervalText([1000000.3614, 1000010.8386], 5)).toBe('[1000000.4, 1000010.8]')
  expect(intervalText([164.6671, Infinity], 5)).toBe('[164.67, ∞)')
})
