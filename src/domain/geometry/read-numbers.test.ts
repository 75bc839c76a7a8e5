import { expect, test } from 'vitest'
import { readNumbers } from './read-numbers.ts'

test.each([
  ['1,5; 2', 2, [1.5, 2]],
  ['1,5, 2', 2, [1.5, 2]],
  ['(3,-4)', 2, [3, -4]],
  ['1,5', 1, [1.5]],
  ['1,5,2', 2, null],
  ['1,5, 2', 3, null],
])('%s as %d numbers', (text, count, numbers) => expect(readNumbers(text, count)).toEqual(numbers))
