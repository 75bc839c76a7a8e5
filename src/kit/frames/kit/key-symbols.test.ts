/*
 * Checks which symbol a keypad key types, given the kind of field and the text before it.
 */
import { expect, test } from 'vitest'
import { typedSymbol } from './key-symbols.ts'

test.each([
  ['A ∪ [1', '+*π'],
  ['(0, √(2)', '+*π'],
  ['{1, 2', '+*π'],
  ['|2x', '+*π'],
  ['|2x + 1| > 3', '∪∩π'],
  ['[0, 1)', '∪∩π'],
  ['(A', '∪∩π'],
  ['((0, 1)', '∪∩π'],
  ['(x < 3', '∪∩π'],
])('after %s in an interval, the keys + × π type %s', (before, typed) => {
  expect(['+', '*', 'pi'].map((key) => typedSymbol('interval', before, key)).join('')).toBe(typed)
})

test('the keypad, which has no braces, writes sets with its square brackets', () => {
  // Each key sees what the earlier ones typed: the first + follows a closed brace and becomes ∪,
  // while the minus falls inside an open one and stays.
  const written = [...'[1,2]+[3-1]'].reduce((before, key) => before + typedSymbol('sets', before, key), '')
  expect(written).toBe('{1,2}∪{3-1}')
})

test('the key ± types what the field can read', () => {
  const typed = (['logic', 'sets', 'interval', 'fol', 'plain'] as const).map((kind) =>
    typedSymbol(kind, '', '+-'),
  )
  expect(typed).toEqual(['¬', '−', '-', '-', '-'])
})
