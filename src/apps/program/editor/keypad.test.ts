/*
 * Mixes lines that lack just a colon to begin a block with others, and expects lacksColon to pick
 * out the first group.
 */
import { expect, test } from 'vitest'
import { lacksColon } from './keypad.ts'

test('Enter adds a colon only where a line lacks it to begin a block', () => {
  const lacking = [
    'for i in range(5)',
    '    if a[1:2] == "x:y"',
    'def f(a: int)',
    'else',
    'while (n > 1)',
    'except ValueError',
  ]
  // Open brackets, comments and one-line bodies rule a line out.
  const others = [
    'for i in range(5):',
    'if a: print(a)',
    'if (a and',
    'forma = 3',
    'x = [i for i in a]',
    'else:',
    'while n  # sí',
    '',
  ]
  expect([...lacking, ...others].filter(lacksColon)).toEqual(lacking)
})
