import { expect, test } from 'vitest'
import {
  convergenceOrder,
  derivative5Point,
  parseMatrixText,
  parseVectorText,
  stopCriterionText,
} from './numerical-tools.ts'

test.each<[string, number[][]]>([
  [
    '[1, 2; 3, 4]',
    [
      [1, 2],
      [3, 4],
    ],
  ],
  [
    '[[1, 2], [3, 4]]',
    [
      [1, 2],
      [3, 4],
    ],
  ],
  [
    '1,5; 2\n3;4',
    [
      [1.5, 2],
      [3, 4],
    ],
  ],
  [
    '1 2\n\n3 -4e1',
    [
      [1, 2],
      [3, -40],
    ],
  ],
  ['1/2 −3', [[0.5, -3]]],
])('%j is a matrix', (text, matrix) => {
  expect(parseMatrixText(text)).toEqual(matrix)
})

test.each([
  ['1 2\n3', 'Todas las filas deben tener el mismo número de elementos.'],
  ['1 x', '«x» no es un número.'],
  ['1/0', '«1/0» no es un número.'],
  ['[ ]', 'Matriz vacía.'],
])('%j is refused', (text, message) => {
  expect(() => parseMatrixText(text)).toThrow(message)
})

test('a column of numbers is a vector too', () => {
  expect(parseVectorText('[[1],[2],[3]]')).toEqual([1, 2, 3])
  expect(parseVectorText('1; 2\n3')).toEqual([1, 2, 3])
})

test.each([
  ['1,5 2,5 3', [1.5, 2.5, 3]],
  ['1,5; 2', [1.5, 2]],
  ['1,5, 2,5', [1.5, 2.5]],
  ['1,2,3', [1, 2, 3]],
  ['1,2,3 4', [1, 2, 3, 4]],
  ['(2, 0.5)', [2, 0.5]],
])('the commas of %j', (text, vector) => {
  expect(parseVectorText(text)).toEqual(vector)
})

test('stopping and convergence', () => {
  expect(stopCriterionText('abs', 1, 0.01, 1e-8, 1e-9)).toBe('error absoluto < 1e-8')
  expect(stopCriterionText('abs', 1, 0.01, 1e-8, 1e-7)).toBe('')
  expect(stopCriterionText('rel', 0, 0.01, 1e-8, 0)).toBe('')
  expect(convergenceOrder([1, 1e-1, 1e-2, 1e-4])).toBeCloseTo(2, 12)
  expect(convergenceOrder([1e-1, 1e-2, 0])).toBeNull()
  expect(derivative5Point(Math.exp, 1)).toBeCloseTo(Math.E, 11)
})
