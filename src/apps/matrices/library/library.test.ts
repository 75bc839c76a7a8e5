/*
 * Tests the path of a matrix from typed or pasted text to stored cells and on to a readable
 * operand. The cases cover how cells are classified, what is refused, what survives saving and
 * restoring, and how pasted blocks are split and merged.
 */
import { expect, test } from 'vitest'
import { matrixLatex } from '../algebra/latex.ts'
import { filled, readGridPaste, TEMPLATES, withBlock } from './editing.ts'
import { librarySchema, storeMatrix } from './library.ts'
import { loadMatrixOperand } from './operand.ts'

/**
 * The cells form a single row of A, so the place named in an error is the position of the
 * argument.
 */
const read = (...row: string[]) => loadMatrixOperand({ A: { cells: [row] } }, 'A')

// One cell decides for the whole matrix: a root or a ≈ makes it real, a letter or a non-real
// number makes it symbolic.
test.each([
  [['2,5', '', ' 1/3 '], 'exact', '[[5/2,0,1/3]]'],
  [['sqrt(2)', '≈0,5'], 'real', '[[sqrt(2),0.5]]'],
  [['2,5', 'sqrt(2)', '1,5a', 'log(x)'], 'symbolic', '[[5/2,sqrt(2),1.5*a,log10(x)]]'],
  [['1+2i', 'sqrt(-1)', 'a11'], 'symbolic', '[[1+2*i,sqrt(-1),a11]]'],
])('the cells %j', (row, kind, text) => {
  // Spaces are stripped so that the spacing of the algebra engine's text does not matter.
  const operand = read(...row)
  expect([operand.kind, operand.text.replaceAll(' ', '')]).toEqual([kind, text])
})

test.each(['1 1/2', '1/0', '1,2,3', '2^4097', 'a,b', '2+', '≈x', 'a],[b', 'x-3y=-8', 'x=3'])(
  'the cell %s is refused',
  (typed) => {
    // The valid 1 in front proves that the message points at the faulty cell and not just at the
    // first.
    expect(() => read('1', typed)).toThrow('fila 1, columna 2 de A')
  },
)

// In doubles, sin(pi) is about 1.2e-16 and sqrt(2)^2-2 about 4.4e-16. The third value is smaller
// than both, yet it stays, since nothing in it cancels.
test('a zero that rounding has missed is 0, a small number is not', () => {
  const [row] = read('sin(pi)', 'sqrt(2)^2-2', 'sqrt(2)*1e-20').mat!.a
  expect(row!.map((cell) => cell.isZero())).toEqual([true, true, false])
})

// The first row is √2 times the second, so the rank is 1. With fewer digits saved, the rows would
// stop being proportional and the rank would become 2.
test('a stored decimal stays a decimal, with all its digits', () => {
  const library = {
    A: {
      cells: [
        ['sqrt(2)', '2'],
        ['1', 'sqrt(2)'],
      ],
    },
  }
  const A = loadMatrixOperand(library, 'A').mat!
  storeMatrix(library, 'B', A)
  const { kind, mat, latex } = loadMatrixOperand(library, 'B')
  expect([kind, mat!.rank(), mat, latex]).toEqual(['real', 1, A, `\\approx ${matrixLatex(A)}`])
})

test('a saved library loses only what is malformed, and deleted examples stay deleted', () => {
  const good = { cells: [['1', 'x']] }
  // In order: rows of unequal length, a cell that is no string, no record, no rows, and a key that
  // is not one capital.
  const saved = {
    A: { cells: [['1'], ['2', '3']] },
    B: { cells: [[1]] },
    C: null,
    D: { cells: [] },
    ab: good,
    Q: good,
  }
  expect(librarySchema.restore(saved)).toEqual({ Q: good })
  // With nothing left to keep, the examples come back; above, Q alone was enough to keep them out.
  expect(Object.keys(librarySchema.restore({})).join('')).toBe('ABCHJS')
})

// The comma changes its role with its surroundings: decimal in `1,5 2,5`, a separator in `1 2, 3`.
// `10 000;20 000` is one row of two cells, as a blank before exactly three digits groups
// thousands. Eleven lines exceed the largest side, and blank text has no rows, so both give
// undefined.
test.each([
  ['1,5 2,5\n3 4', '1.5 2.5; 3 4'],
  ['1\t\t3\r\n\t5\t6,5\r\n', '1 0 3; 0 5 6.5'],
  ['1;2,5\n"3"', '1 2.5; 3 0'],
  ['1 2, 3\n\n4 5 6', '1 2 3; 4 5 6'],
  ['[[1, log(8,2)],\n [3/4, -4]]', '1 log(8,2); 3/4 -4'],
  ['[1, 2; 3, 4]', '1 2; 3 4'],
  ['A = [1,2;\n 3,4]', '1 2; 3 4'],
  ['[1, 2,5; -1/2, 4]', '1 2.5; -1/2 4'],
  ['[1 2 3]', '1 2 3'],
  ['[1; 2]', '1; 2'],
  ['1 2; 3 - 4 5', '1 2; 3-4 5'],
  ['10 000;20 000', '10 000 20 000'],
  ['1\n'.repeat(11), undefined],
  [' \n', undefined],
])('pasting %j', (text, cells) => {
  expect(
    readGridPaste(text)
      ?.cells.map((row) => row.join(' '))
      .join('; '),
  ).toBe(cells)
})

test('brackets whose rows differ are no matrix', () => {
  expect(() => readGridPaste('[1, 2; 3]')).toThrow('mismo número')
})

test('a block grows the matrix up to ten rows, and the letters are no constants', () => {
  const fresh = [
    ['0', '0', '0'],
    ['0', '0', '0'],
    ['0', '0', '0'],
  ]
  // An untouched matrix of zeros takes the size of the block instead of keeping its 3×3.
  expect(withBlock(fresh, [['1', '2']], [0, 0])).toEqual([['1', '2']])
  // Three rows placed from index 8 would need eleven, so the last one, 5 6, is cut off.
  const grown = withBlock([['7']], readGridPaste('1;2\n3;4\n5;6')!.cells, [8, 1])
  expect([grown.length, grown[0], grown[9]]).toEqual([10, ['7', '0', '0'], ['0', '3', '4']])
  // The 30 cells outnumber the 24 letters, so the sequence starts again at a after z.
  expect(filled(grown, TEMPLATES.letters!).flat().join('')).toMatch(/^abcdfghjk[^ei]+$/)
})
