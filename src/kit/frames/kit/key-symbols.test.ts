import { expect, test } from 'vitest'
import { typedSymbol } from './key-symbols.ts'

test.each([
  ['A ∪ [1', '+*π'],
  ['(0, √(2)', '+*π'],
  ['{1, 2', '+*π'],
  ['[0, 1)', '∪∩π'],
  ['(A', '∪∩π'],
  ['((0, 1)', '∪∩π'],
  ['(x < 3', '∪∩π'],
])('after %s in an interval, the keys + × π type %s', (before, typed) => {
  expect(['+', '*', 'pi'].map((key) => typedSymbol('interval', before, key)).join('')).toBe(typed)
})
