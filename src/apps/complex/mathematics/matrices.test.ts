/*
 * Checks elimination, eigenvalues, the answers of the matrix buttons and the reading of a system.
 * Matrices are written as short texts and results compared as text of eight digits, which hides
 * the last roundings. Random matrices then test the parts against one another: eigenvalues against
 * trace and determinant, the inverse against its residual.
 */
import { expect, test } from 'vitest'
import { formatComplex } from '../../../engines/complex/format.ts'
import { type ComplexNumber, complex } from '../../../engines/complex/number.ts'
import { evalComplexExpr } from '../../../kit/complex/compile.ts'
import { MATRIX_OPERATIONS } from '../writing/matrix-operations.ts'
import { complexEigenvalues } from './eigenvalues.ts'
import { complexLU, determinant, invert, solve } from './lu.ts'
import { readSystem } from './system.ts'

/**
 * Rows are parted by a semicolon and a space, cells by one space, so a cell cannot contain a
 * space.
 */
const read = (text: string) =>
  text.split('; ').map((row) => row.split(' ').map((cell) => evalComplexExpr(cell)))
const write = (z: ComplexNumber) => formatComplex(z, { digits: 8 }).text

// The order is part of the expectation: for equal moduli the larger real part comes first, then
// the larger imaginary part. The matrix in 1e-10 must be found as singular as the one it is a
// multiple of, while 1e-15 on a diagonal is a true entry.
test.each([
  ['2i', '2i', '2i'],
  ['0 1; 1 0', '-1', '1 -1'],
  ['2 1-i; 1+i 3', '4', '4 1'],
  ['0 1 0; 0 0 1; 1 0 0', '1', '1 -0.5+0.8660254i -0.5-0.8660254i'],
  ['1 2 3; 4 5 6; 7 8 9', '0', '16.116844 -1.116844 0'],
  ['1e-10 2e-10 3e-10; 4e-10 5e-10 6e-10; 7e-10 8e-10 9e-10', '0', '1.6116844e-9 -1.116844e-10 0'],
  ['1 0; 0 1e-15', '1e-15', '1 1e-15'],
  ['0 0; 0 0', '0', '0 0'],
])('[%s] has the determinant %s and the eigenvalues %s', (text, det, eigenvalues) => {
  const { values, inexact } = complexEigenvalues(read(text))
  expect([write(determinant(complexLU(read(text)))), values.map(write).join(' '), inexact]).toEqual([
    det,
    eigenvalues,
    false,
  ])
})

// The first three have a repeated eigenvalue: 1 three times, 2 twice and 0 twice. In the last, the
// small one is near 0.002, far below the spacing of doubles at 1e15, which is 0.125.
test.each(['0 1 0; 0 0 1; 1 -3 3', '3 1; -1 1', '1 1; -1 -1', '1e15 1; 1 2e-3'])(
  'the eigenvalues of [%s] are called inexact',
  (text) => {
    expect(complexEigenvalues(read(text)).inexact).toBe(true)
  },
)

test.each([
  ['0 1; 1 0', 'det A', '\\det A = -1', '= −∏ uᵢᵢ (número impar'],
  ['1 2; 2 4', 'det A', '\\det A = 0', 'la matriz es singular'],
  ['2i', 'A⁻¹', 'A^{-1} = \\begin{bmatrix}-0.5i\\end{bmatrix}', '‖A·A⁻¹ − I‖ ≈ 0'],
  [
    '2 0; 0 i',
    'Ax = b',
    'A\\mathbf{x} = \\begin{bmatrix}1 \\\\ 1\\end{bmatrix}:\\quad \\mathbf{x} = \\begin{bmatrix}0.5 \\\\ -i\\end{bmatrix}',
    'Ly = Pb',
  ],
])('[%s], asked for %s: %s', (text, button, latex, note) => {
  const A = read(text)
  const { answer } = MATRIX_OPERATIONS.find((operation) => operation.button === button)!
  // With b all ones, diag(2, i) gives x = (1/2, 1/i) = (0.5, −i).
  const b = A.map(() => complex(1))
  expect(answer({ A, b })).toMatchObject({ latex, note: expect.stringContaining(note) })
})

test('a singular matrix has no inverse and solves nothing, but Hilbert’s is regular', () => {
  // The second row is i times the first, so elimination leaves 0 as the last pivot.
  const A = read('1 i; i -1')
  expect(() => invert(A)).toThrow('singular')
  expect(() => solve(complexLU(A), A[0]!)).toThrow('singular')
  const six = [0, 1, 2, 3, 4, 5]
  // The first entry of the inverse of the n × n Hilbert matrix is n², here 36, although the
  // determinant is only about 5e-18.
  expect(write(invert(six.map((r) => six.map((c) => complex(1 / (r + c + 1))))).inverse[0]![0]!)).toBe('36')
})

test('random matrices: eigenvalues give trace and determinant, and a dependent row is noticed', () => {
  let seed = 1
  const random = () => {
    // The product stays below 2^53, so the sequence is exact and each run tests the same matrices.
    seed = (seed * 16807) % 2147483647
    return (seed % 19) - 9
  }
  for (let round = 0; round < 200; round++) {
    const places = [...Array(2 + (round % 5)).keys()]
    // Sizes run from 2 to 6, and odd rounds have imaginary parts. Sevenths are mostly inexact in
    // binary, so rounding is present from the start.
    const A = places.map(() => places.map(() => complex(random() / 7, round % 2 ? random() : 0)))
    const { values } = complexEigenvalues(A)
    const det = determinant(complexLU(A))
    const trace = A.reduce((sum, row, k) => sum.add(row[k]!), complex(0))
    expect(values.reduce((sum, z) => sum.add(z)).equals(trace)).toBe(true)
    expect(values.reduce((product, z) => product.mul(z)).equals(det, 1e-9 * (1 + det.abs()))).toBe(true)
    // A matrix that happens to be singular is passed over, since invert would throw.
    if (det.abs()) expect(invert(A).residual).toBeLessThan(1e-10)
    // Row 0 becomes a combination of the second and the last row, which for size 2 are the same
    // one. Its entries are rounded, so elimination must recognise what is left as 0.
    A[0] = places.map((c) => A[1]![c]!.scale(3).add(A.at(-1)![c]!.mul(complex(0.3, 1))))
    expect(complexLU(A).singular).toBe(true)
  }
})

test('a system is read in the angle unit, with empty cells for 0, and a wrong cell is found by its place', () => {
  const section = {
    n: 2,
    A: [
      ['1,5', ''],
      ['2∠90', 'i'],
    ],
    b: ['1', '-i'],
  }
  const { A, b } = readSystem(section, 'deg')
  expect([...A.flat(), ...b].map(write)).toEqual(['1.5', '0', '2i', 'i', '1', '-i'])
  // Places count from 0 along the rows of A with b as an extra column: for n = 2 the second row
  // starts at 3 and its b is 5. The message counts from 1.
  const fault = (cells: object, place: number, message: string) =>
    expect(() => readSystem({ ...section, ...cells }, 'deg')).toThrow(
      expect.objectContaining({ place, message: expect.stringContaining(message) }),
    )
  fault(
    {
      A: [
        ['1', '2'],
        ['1/0', '1'],
      ],
    },
    3,
    'A(2,1): ',
  )
  fault({ b: ['1', 'x'] }, 5, 'b(2): ')
})
