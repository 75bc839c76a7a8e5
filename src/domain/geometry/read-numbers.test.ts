import { expect, test } from 'vitest'
import { formatLineEquation } from './lines.ts'
import { pointsText, readNumbers, readPoints } from './read-numbers.ts'
import { readTypedLine } from './typed-line.ts'

test.each([
  ['1,5; 2', 2, [1.5, 2]],
  ['1,5, 2', 2, [1.5, 2]],
  ['(3,-4)', 2, [3, -4]],
  ['A(0,0)', 2, [0, 0]],
  ['[1, −2]', 2, [1, -2]],
  ["P' = (1/2, 3)", 2, [0.5, 3]],
  ['1,5', 1, [1.5]],
  ['(1.250; 2,5)', 2, [1250, 2.5]],
  ['1,250, 2.5', 2, [1250, 2.5]],
  ['1.250, 3', 2, [1.25, 3]],
  // The commas of a tight list are no decimal ones.
  ['1,2,1.250', 3, [1, 2, 1.25]],
  ['1,5,2', 2, null],
  ['1,5, 2', 3, null],
])('%s as %d numbers', (text, count, numbers) => expect(readNumbers(text, count)).toEqual(numbers))

test.each([
  ['(0,0), (4,0), (4,3)', '0, 0; 4, 0; 4, 3'],
  ['A(0,0), B(4,0), C(4,3)', '0, 0; 4, 0; 4, 3'],
  ['A(0,0) B(4,0) C(4,3)', '0, 0; 4, 0; 4, 3'],
  ['(1,5; 2); (-5/3, √2)', '1.5, 2; -5/3, sqrt(2)'],
  ['[0, 2], [1, -4]', '0, 2; 1, -4'],
  ['-3,5; 0; -1; 2', '-3.5, 0; -1, 2'],
  ['0, 0; 4, 0; (1+3)/2, 3', '0, 0; 4, 0; 2, 3'],
  ['(0; 0), (1.250; 0), (0; 2,5)', '0, 0; 1250, 0; 0, 2.5'],
  ['(9/8, 1), (2, 3)', '1.1250, 1; 2, 3'],
])('the points %s', (typed, written) => {
  expect(pointsText(readPoints(typed)!)).toBe(written)
  expect(readPoints(written)).toEqual(readPoints(typed))
})

test('a slip among points is refused', () => {
  expect(['0,0; 4,0; 4; 3', '0, 0; 4; 3; 2', '1,2; 3'].map(readPoints)).toEqual([null, null, null])
})

test.each([
  ['y = 2x + 1', '2x-y+1 = 0'],
  ['r ≡ 3x − y = 5', '3x-y-5 = 0'],
  ['s: x/2 + y/3 = 1', '3x+2y-6 = 0'],
  ['(x−1)/2 = (y+3)/4', '2x-y-5 = 0'],
  ['(x−1)/2 = (y+3)/0', 'y+3 = 0'],
  ['(x,y)=(1,2)+t(3,4)', '4x-3y+2 = 0'],
  ['(x, y) = (1,5; 2) − λ·(3; −4)', '4x+3y-12 = 0'],
  ['x = 1 + 2t, y = −3 + 4t', '2x-y-5 = 0'],
  ['x = 1,5 − λ; y = 2', 'y-2 = 0'],
  ['x = t; y = t²', null],
  ['x = s; y = 2t', null],
  ['x = 2; y = 3', null],
  ['y = x²', null],
])('the line %s', (typed, equation) => {
  const line = readTypedLine(typed)
  expect(line && formatLineEquation(line)).toBe(equation)
})
