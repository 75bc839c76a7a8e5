import { expect, test } from 'vitest'
import { pointsText, readNumbers, readPoints } from './read-numbers.ts'

test.each([
  ['1,5; 2', 2, [1.5, 2]],
  ['1,5, 2', 2, [1.5, 2]],
  ['(3,-4)', 2, [3, -4]],
  ['A(0,0)', 2, [0, 0]],
  ["P' = (1/2, 3)", 2, [0.5, 3]],
  ['1,5', 1, [1.5]],
  ['1,5,2', 2, null],
  ['1,5, 2', 3, null],
])('%s as %d numbers', (text, count, numbers) => expect(readNumbers(text, count)).toEqual(numbers))

test.each([
  ['(0,0), (4,0), (4,3)', '0, 0; 4, 0; 4, 3'],
  ['A(0,0), B(4,0), C(4,3)', '0, 0; 4, 0; 4, 3'],
  ['A(0,0) B(4,0) C(4,3)', '0, 0; 4, 0; 4, 3'],
  ['(1,5; 2); (-5/3, √2)', '1.5, 2; -5/3, sqrt(2)'],
  ['0, 0; 4, 0; (1+3)/2, 3', '0, 0; 4, 0; 2, 3'],
])('the points %s', (typed, written) => {
  expect(pointsText(readPoints(typed)!)).toBe(written)
  expect(readPoints(written)).toEqual(readPoints(typed))
})
