import { expect, test } from 'vitest'
import { withLastBrackets, withLastCalls } from './brackets.ts'

test.each([
  ['sin(x', 'sin(x)'],
  ['{x<0: (x, x', '{x<0: (x, x)}'],
  ['sqrt(|x', 'sqrt(|x|)'],
  ['|x| + (1', '|x| + (1)'],
  ['{x<0 || x>1: 2, 3}', '{x<0 || x>1: 2, 3}'],
  ['(x]', '(x]'],
  ['sin x)', 'sin x)'],
])('«%s» is meant as «%s»', (typed, whole) => {
  expect(withLastBrackets(typed)).toBe(whole)
})

test.each([
  ['x^3*ln(x', 'x^3*ln(x)'],
  ['2e^(sqrt(x', '2e^(sqrt(x))'],
  ['log10(x', 'log10(x)'],
  ['(3+4i/(1-2i)', '(3+4i/(1-2i)'],
  ['sin((x+1', 'sin((x+1'],
  ['Ca(OH', 'Ca(OH'],
  ['(1, 5]', '(1, 5]'],
])('a key opened the last bracket of «%s»: «%s»', (typed, whole) => {
  expect(withLastCalls(typed)).toBe(whole)
})
