import { expect, test } from 'vitest'
import { withLastBrackets } from './brackets.ts'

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
