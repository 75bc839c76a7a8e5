/*
 * Checks the matrix algebra in two ways: against results worked out by hand, and by letting
 * independent methods confront each other on random matrices. Exact and decimal numbers are both
 * covered, with the texts shown to the user where these explain a choice or a refusal.
 */
import { expect, test } from 'vitest'
import { ApproxNumber } from '../../../engines/exact/fraction.ts'
import {
  cofactorExpansion,
  determinantByReduction,
  inverseByAdjugate,
  sarrusDeterminant,
} from './determinants.ts'
import { FieldMatrix } from './field-matrix.ts'
import { conditionNumbers } from './norms.ts'
import { parseCell } from './polynomial.ts'
import { classifyQuadraticForm, parseQuadraticForm } from './quadratic-form.ts'
import { exactLU, inverseByGaussJordan, rowReduce } from './row-reduction.ts'
import { dice, hilbert, matrix } from './samples.ts'
import {
  changeOfBasis,
  fundamentalSubspaces,
  gramSchmidt,
  independenceTest,
  projectionOnto,
  unitVectorLatex,
} from './spaces.ts'

// Powers group to the right, so 2^3^2 is 2^9 = 512 and not 64, and the minus of -2^2 applies after
// the square. An exponent of 4096 is still taken, 4097 is not.
test.each([
  ['1/3+1/6', '1/2'],
  ['−2,5', '-5/2'],
  ['-(2)(3)', '-6'],
  ['-2^2', '-4'],
  ['2^3^2', '512'],
  ['3e-2', '3/100'],
  ['2^4096/2^4095', '2'],
  ...['2^4097', '2^(1/2)', '(1', '', '1 1/2', '1/0', '1,2,3', '2x', '(9^4096)^4096'].map((text) => [
    text,
    undefined,
  ]),
])('the cell %s is %s', (text, value) => {
  // For a refused text `?.` gives undefined, which is what its row expects.
  expect(parseCell(text!)?.toString()).toBe(value)
})

test('a refused basis is named as the library names it', () => {
  // Q is no basis, because its second column is twice the first: 1·4 − 2·2 = 0.
  const [P, Q] = [matrix('1 1;0 1'), matrix('1 2;2 4')]
  expect(() => changeOfBasis(['P', P], ['Q', Q])).toThrow('La base Q no es válida')
})

test('all ways to a determinant and an inverse agree, and PA = LU', () => {
  const random = dice()
  for (let round = 0; round < 300; round++) {
    const n = random.upTo(5)
    const A = random.matrix(n, n)
    const det = A.det()
    expect(determinantByReduction(A).value).toEqual(det)
    // Rounds alternate between columns and rows, and `- 1` turns the draw into an index counted
    // from 0.
    expect(cofactorExpansion(A, round % 2 ? 'row' : 'col', random.upTo(n) - 1).value).toEqual(det)
    if (n === 3) expect(sarrusDeterminant(A).value).toEqual(det)
    const { inverse } = inverseByGaussJordan(A)
    expect(inverseByAdjugate(A).inverse).toEqual(inverse)
    // For a singular matrix there is no inverse, so the whole chain gives undefined instead of
    // false.
    expect(inverse?.mul(A).isIdentity()).toBe(det.isZero() ? undefined : true)
    const { P, L, U, singular } = exactLU(A)
    // The factorisation has to hold for singular matrices too, not just for invertible ones.
    expect([L.mul(U), singular]).toEqual([P.mul(A), det.isZero()])
  }
  expect(hilbert(10).det().toString()).toBe('1/46206893947914691316295628839036278726983680000000000')
})

test.each([1e-12, 1, 1e12])('the rank of decimals does not depend on their scale: %d', (scale) => {
  const random = dice()
  for (let round = 0; round < 200; round++) {
    const inner = random.upTo(5)
    // A product through `inner` columns has at most that rank, so matrices short of full rank turn
    // up as well. The factor √2 then makes the cells decimal, and rounding must not raise the
    // rank.
    const A = random.matrix(random.upTo(7), inner).mul(random.matrix(inner, random.upTo(7)))
    const decimal = A.scale(new ApproxNumber(Math.SQRT2 * scale))
    expect([decimal.rank(), gramSchmidt(decimal).U.length]).toEqual([A.rank(), A.rank()])
  }
})

test('each rule chooses its pivot, and says why', () => {
  // The first column holds 2, -3 and 1. Natural keeps the 2 and divides by it, simple fetches the
  // 1 from row 3, and partial fetches the -3 from row 2, the largest in absolute value.
  const A = matrix('2 1 -1; -3 -1 2; 1 1 2')
  const first = (pivoting: 'natural' | 'simple' | 'partial') =>
    rowReduce(A, { mode: 'gj', pivoting }).steps[1]!
  expect(first('natural').text).toBe('Se divide la fila 1 entre 2 para que el pivote valga 1.')
  expect(first('simple').text).toBe('Se intercambian las filas 1 y 3 para usar un pivote más cómodo.')
  expect(first('partial').opLatex).toBe('F_{1} \\leftrightarrow F_{2}')
  expect(rowReduce(A).steps[2]!.opLatex).toBe('F_{3} \\leftarrow F_{3} - \\frac{1}{2}F_{1}')
  // Subtracting the rows leaves 0 0 1, whose only entry lies in a column that may hold no pivot:
  // the rank is 1, not 2.
  expect(rowReduce(matrix('1 1 1; 1 1 2'), { pivotCols: 2 }).rank).toBe(1)
})

test('singular is a matter of rank, not of small numbers', () => {
  expect(conditionNumbers(matrix('1 2 3; 4 5 6; 7 8 9'))).toBeUndefined()
  // The determinant is just 1e-15, yet the rank is full, so a condition number of 1/1e-15 is due.
  expect(conditionNumbers(matrix('1 0; 0 1e-15'))!.two / 1e15).toBeCloseTo(1, 12)
  expect(conditionNumbers(hilbert(10))!.two / 1.6026286870217e13).toBeCloseTo(1, 9)
  const small = FieldMatrix.identity(3).scale(new ApproxNumber(Math.SQRT2 / 1e5))
  expect(small.det().toLatex()).toBe('2.82843\\times10^{-15}')
  expect(inverseByAdjugate(small).inverse?.mul(small).isIdentity()).toBe(true)
})

test('subspaces, orthogonal bases and projections', () => {
  const A = matrix('1 2 0; 2 4 1; 3 6 1')
  const { nul, col, leftNul, pivots } = fundamentalSubspaces(A)
  // The second column is twice the first, hence -2,1,0; the third row is the sum of the other two,
  // hence -1,-1,1.
  expect([nul, col, leftNul].map((basis) => basis.join(' '))).toEqual(['-2,1,0', '1,2,3 0,1,1', '-1,-1,1'])
  expect(pivots).toEqual([0, 2])
  expect(independenceTest(matrix('1 0 1; 0 1 1')).text).toContain('En ℝ^2 no puede haber más de 2')
  const { U, dependent } = gramSchmidt(matrix('1 2 1; 1 2 0; 0 0 1'))
  // The second column is twice the first and drops out as index 1. The third, 1,0,1, loses half of
  // 1,1,0 and leaves 1/2,-1/2,1.
  expect([U.join(' '), dependent]).toEqual(['1,1,0 1/2,-1/2,1', [1]])
  expect(unitVectorLatex(U[1]!)).toEqual([
    '\\frac{\\sqrt{6}}{6}',
    '-\\frac{\\sqrt{6}}{6}',
    '\\frac{\\sqrt{6}}{3}',
  ])
  // The factor is (1+2+3)/(1+1+1) = 2.
  expect(projectionOnto(matrix('1; 1; 1'), matrix('1; 2; 3')).p).toEqual(matrix('2; 2; 2'))
})

test.each([
  ['2x^2 + 4xy + 3y^2', '[[2,2],[2,3]]', 'definida positiva'],
  ['xy', '[[0,1/2],[1/2,0]]', 'indefinida'],
  ['-x² − y²', '[[-1,0],[0,-1]]', 'definida negativa'],
  ['x^2 - 2x*y + y^2', '[[1,-1],[-1,1]]', 'semidefinida positiva'],
  ['2*3x_1^2 + 1,5x2^2 + x1*x2*2', '[[6,1],[1,3/2]]', 'definida positiva'],
  ['0x^2 - y^2/2', '[[0,0],[0,-1/2]]', 'semidefinida negativa'],
  ['(x - 2y)² - 4y²', '[[1,-2],[-2,0]]', 'indefinida'],
  ['4xy - y^2 + 2xz', '[[0,2,1],[2,-1,0],[1,0,0]]', 'indefinida'],
])('the form %s', (text, cells, kind) => {
  // A cross term is split over two symmetric cells: 4xy puts 2 in each. With 2 and 3 on the
  // diagonal the determinant is 6 − 4 = 2, so that form is positive definite.
  const { A, vars } = parseQuadraticForm(text)
  expect([A.toText(), classifyQuadraticForm(A, vars).kind]).toEqual([cells, kind])
})

test.each([
  ['2x', 'no es de grado 2'],
  ['x*2', 'no es de grado 2'],
  ['x^3 + y^2', '«x^3» no es de grado 2'],
  ['1 1/2xy', 'dos números separados'],
  ['1/0xy', 'División por cero'],
])('%s is no quadratic form', (text, message) => {
  // A string given to `toThrow` needs to be only a part of the message.
  expect(() => parseQuadraticForm(text)).toThrow(message)
})
