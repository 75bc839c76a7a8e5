import { expect, test } from 'vitest'
import { buildMatrixLatex, matrixNameLatex, matrixSize, nextMatrixName } from './matrix-latex.ts'

test('a matrix of any size, filled as asked', () => {
  expect(buildMatrixLatex(2, 3, 'identidad')).toBe('\\begin{bmatrix}1&0&0\\\\0&1&0\\end{bmatrix}')
  expect(buildMatrixLatex(1, 2, 'huecos', 'vmatrix')).toBe(
    '\\begin{vmatrix}\\placeholder{}&\\placeholder{}\\end{vmatrix}',
  )
  const random = buildMatrixLatex(20, 20, 'aleatoria').match(/-?\d+/g)!.map(Number)
  expect(random).toHaveLength(400)
  expect([Math.min(...random), Math.max(...random)]).toEqual([-9, 9])
  expect(['25', '0', '', '2.6', '-3'].map(matrixSize)).toEqual([20, 1, 1, 3, 1])
})

test('names for matrices', () => {
  expect(nextMatrixName([])).toBe('A')
  expect(nextMatrixName([...'ABCD'])).toBe('F') // E is a number
  expect(nextMatrixName([...'ABCDEFGH'])).toBe('J')
  expect(nextMatrixName([...'ABCDFGHJKLMNPQRSUVWXYZ', 'M_1'])).toBe('M_2')
  expect(['A_12', 'M_{1}', 'Ab2', 'A-1', 'A_', '2A', ''].map(matrixNameLatex)).toEqual([
    'A_{12}',
    'M_{1}',
    'Ab2',
    null,
    null,
    null,
    null,
  ])
})
