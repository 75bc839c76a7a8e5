/*
 * Checks which answers enter a larger formula bare and which gain brackets.
 */
import { expect, test } from 'vitest'
import { asOneValue } from './one-value.ts'

test.each(['3', '0.3333', 'x_1', 'sqrt(2)', 'f(x+1, g(2))', '(1+sqrt(2))', '[[1, 2], [3, 4]]', '{-2, 2}'])(
  '%s stays as it is',
  (text) => expect(asOneValue(text)).toBe(text),
)

// f(x)g(x) has two groups left outside its letters, so it isn't one call.
test.each([
  '-1.25',
  '1/3',
  '1+sqrt(2)',
  '1.5e20',
  '2x',
  '2(x+1)',
  '(1+x)*(1-x)',
  'f(x)g(x)',
  '30°',
  '3!',
  'exp(2)',
])('%s needs brackets', (text) => expect(asOneValue(text)).toBe(`(${text})`))
