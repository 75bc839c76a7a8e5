/*
 * Tests the eigenvalue code, from exact eigenvalues and Jordan forms to closed formulas and
 * decimal eigenvectors. Expected results are either written out by hand or follow from how the
 * matrix was built, as when known Jordan blocks are hidden by a change of basis. Formulas are also
 * evaluated by mathjs, which checks their text independently of the code that wrote it.
 */
import { evaluate, flatten, norm, subtract } from 'mathjs'
import { expect, test } from 'vitest'
import { ExactFraction } from '../../../engines/exact/fraction.ts'
import { FieldMatrix } from '../algebra/field-matrix.ts'
import { dice, hilbert, matrix } from '../algebra/samples.ts'
import { cayleyHamilton } from './characteristic.ts'
import { expClosedForm, powerClosedForm } from './closed-forms.ts'
import { decimalEigen } from './decimal.ts'
import { jordanForm } from './jordan.ts'
import { diagonalize, exactEigen, orthogonalDiagonalize } from './spectrum.ts'

// The second column lists each eigenvalue with its block sizes: 0:1,1 is the eigenvalue 0 with two
// blocks of size 1. It is empty for the last matrix, whose polynomial λ³ − 2 has no rational or
// quadratic factor.
test.each([
  ['4 1; 2 3', '2:1 5:1', 'Diagonalizable'],
  ['3', '3:1', 'Diagonalizable'],
  ['0 0; 0 0', '0:1,1', 'Diagonalizable'],
  ['2 1 0; 0 2 1; 0 0 2', '2:3', 'para λ = 2 la multiplicidad'],
  ['1/3 7; 0 -2/7', '-2/7:1 1/3:1', 'Diagonalizable'],
  ['0 -1; 1 0', '-i:1 i:1', 'sobre ℂ'],
  ['1 1; 1 0', '1/2-1/2*sqrt(5):1 1/2+1/2*sqrt(5):1', 'sobre ℝ'],
  ['0 -2 1 0; 2 0 0 1; 0 0 0 -2; 0 0 2 0', '-2*i:2 2*i:2', 'No es diagonalizable'],
  ['0 1 0; 0 0 1; 2 0 0', '', 'sobre ℂ'],
])('eigenvalues and blocks of %s', (cells, found, verdict) => {
  const A = matrix(cells)
  const { eigen } = exactEigen(A)
  expect(eigen.map(({ text, sizes }) => `${text}:${sizes}`).join(' ')).toBe(found)
  expect(diagonalize(A).reason).toContain(verdict)
})

test('rational eigenvalues are found whatever the number of divisors, and irrational ones keep their digits', () => {
  const thousands = matrix('1000 2000 3000 4000 5000').a[0]!
  expect(exactEigen(FieldMatrix.diagonal(thousands)).eigen.map(({ value }) => value)).toEqual(thousands)
  const { eigen, pending } = exactEigen(hilbert(10))
  expect(eigen).toEqual([])
  // The smallest root is about 1e-13, which a comparison to 12 decimals could not tell from 0.
  // Dividing by the expected value makes the tolerance relative.
  expect(pending[0]!.roots[0]!.re / 1.0931538193796657e-13).toBeCloseTo(1, 12)
  expect(pending[0]!.roots[9]!.re).toBeCloseTo(1.7519196702651776, 14)
})

test('a repeated cubic factor is diagonalisable only when it loses all its dimensions', () => {
  // Two independent copies of a matrix with polynomial λ³ − 2, so that the factor is repeated but
  // no block is larger than 1.
  const twice = matrix('1 0; 0 1').kron(matrix('0 1 0; 0 0 1; 2 0 0'))
  expect(diagonalize(twice).diagonalizable).toBe(true)
  // The identity above the diagonal links the two copies. The characteristic polynomial stays (λ³
  // − 2)², but each root now has one block of size 2.
  const linked = twice.add(matrix('0 1; 0 0').kron(FieldMatrix.identity(3)))
  expect(diagonalize(linked).diagonalizable).toBe(false)
  expect(jordanForm(linked).message).toContain('bloques de tamaño 2')
})

test('Jordan blocks hidden by a change of basis are recovered, with their closed forms', () => {
  const random = dice()
  for (let round = 0; round < 80; round++) {
    // The values are halves from a small range, so that blocks can share an eigenvalue.
    const blocks = Array.from({ length: random.upTo(4) }, () => ({
      value: new ExactFraction(random.upTo(3) - 2, 2),
      size: random.upTo(round % 2 ? 2 : 3),
    }))
    // Each row points to its own block object, and the ones of J are placed by identity. Two
    // blocks of equal value and size therefore stay apart: with owners a, a, b there is a 1 at (0,
    // 1) and none at (1, 2).
    const owners = blocks.flatMap((block) => Array(block.size).fill(block))
    const n = owners.length
    const J = FieldMatrix.tabulate(n, n, (i, j) =>
      i === j ? owners[i].value : new ExactFraction(Number(j === i + 1 && owners[i] === owners[j])),
    )
    const P = random.matrix(n, n)
    // A singular P has no inverse and can't change the basis, so that round is skipped.
    if (P.rank() < n) continue
    const A = P.mul(J).mul(P.inverse())
    const jordan = jordanForm(A)
    const listed = (list: typeof jordan.blocks) => list.map(({ value, size }) => `${value}:${size}`).sort()
    // Both lists are sorted because the blocks were drawn in no particular order. The empty latex
    // only satisfies the type and is not compared.
    expect(listed(jordan.blocks)).toEqual(listed(blocks.map((block) => ({ ...block, latex: '' }))))
    const checks = [jordan.factors!, powerClosedForm(A, exactEigen(A)), expClosedForm(A, exactEigen(A))].map(
      ({ check }) => check,
    )
    expect(checks).toEqual([true, true, true])
    const { holds, inverse } = cayleyHamilton(A)
    expect([holds, inverse]).toEqual([true, A.rank() < n ? undefined : A.inverse()])
  }
})

test('closed forms read as they should', () => {
  const closed = (cells: string) => {
    const A = matrix(cells)
    return { power: powerClosedForm(A, exactEigen(A)), exp: expClosedForm(A, exactEigen(A)) }
  }
  // At n = 1 the second entry gives 6 − 4 = 2, the entry of the matrix itself.
  expect(closed('3 2; 0 2').power.entries[0]).toEqual(['3^{n}', '2 \\cdot 3^{n} - 2 \\cdot 2^{n}'])
  const { power, exp } = closed('-2 1 0; 0 -2 1; 0 0 -2')
  expect(power.entries[0]![2]).toBe('\\binom{n}{2}\\,\\left(-2\\right)^{n-2}')
  expect(exp.entries[0]![2]).toBe('\\frac{1}{2}t^{2}\\,e^{-2t}')
  // The square of this matrix is 0, so from n = 2 on no term is left in the formula, and below
  // that it does not hold.
  expect(closed('0 1; 0 0')).toMatchObject({
    power: { note: 'Válida para n ≥ 2 (hay un bloque nilpotente de tamaño 2).' },
    exp: { text: '[[1,t],[0,1]]' },
  })
})

test.each([
  '1 1; 1 0',
  '0 -1; 1 0',
  '1 -3; 1/2 2',
  '1 2 3; 4 5 6; 7 8 9',
  '1 1 5 0; 1 0 0 2; 0 0 3 1; 0 0 0 3',
  '0 2 0 0; 1 0 0 0; 0 0 0 2; 0 0 1 0',
])(
  'the formula of the powers of %s, with irrational or complex eigenvalues, gives its fifth power',
  (cells) => {
    const A = matrix(cells)
    // For matrices of this size `check` compares the formula with A⁴, so the fifth power tests
    // another exponent.
    const { text, check } = powerClosedForm(A, exactEigen(A))
    const error = subtract(evaluate(text, { n: 5 }), A.pow(5).toNumbers()) as number[][]
    expect([norm(flatten(error)), check]).toEqual([expect.closeTo(0, 6), true])
  },
)

// One matrix for each reason to refuse: an unresolved cubic factor, and the roots ±2i with blocks
// of size 2.
test.each(['0 1 0; 0 0 1; 2 0 0', '0 -2 1 0; 2 0 0 1; 0 0 0 -2; 0 0 2 0'])(
  'the powers of %s get no formula',
  (cells) => {
    expect(() => powerClosedForm(matrix(cells), exactEigen(matrix(cells)))).toThrow('requiere autovalores')
  },
)

test('orthogonal eigenvectors inside a repeated eigenvalue', () => {
  // The columns of U are orthogonal but not of unit length: UᵀU holds their squared lengths 2, 6
  // and 3. The zeros beside them include the pair that shares the eigenvalue 1.
  const { U, D, check } = orthogonalDiagonalize(matrix('2 1 1; 1 2 1; 1 1 2')).factors!
  expect([U.T().mul(U).toText(), D.diagonal().join(), check]).toEqual([
    '[[2,0,0],[0,6,0],[0,0,3]]',
    '1,1,4',
    true,
  ])
})

test('decimal eigenvalues: noise is 0, and a repeated one is doubted', () => {
  // The matrix is singular, so its middle eigenvalue must come out as exactly 0. Its eigenvector
  // is (−1, 2, −1)/√6, with the largest entry turned positive.
  const { values, isDoubtful } = decimalEigen(matrix('~1 2 3; 4 5 6; 7 8 9'))
  expect([values[1]!.re, isDoubtful]).toEqual([0, false])
  expect(values[1]!.vector[1]!.re).toBeCloseTo(2 / Math.sqrt(6), 12)
  // The polynomial is (λ − 1)³, a triple eigenvalue that rounding pulls apart into close ones.
  expect(decimalEigen(matrix('0 ~1 0; 0 0 1; 1 -3 3')).isDoubtful).toBe(true)
})

test('a tiny eigenvalue of a regular matrix is not 0', () => {
  // 1e-15 lies under the threshold for noise, 1e-14 times the largest entry, and survives only
  // because the matrix has full rank.
  expect(decimalEigen(matrix('~1.5 0; 0 1e-15')).values.map(({ re }) => re)).toEqual([1e-15, 1.5])
})

test('complex eigenvalues have eigenvectors too', () => {
  const A = matrix('~1.5 -2 0 1; 3 1 4 0; 0 -5 2 1; 1 0 0 -3')
  const { values } = decimalEigen(A)
  expect(values.filter(({ im }) => im)).toHaveLength(2)
  for (const { re, im, vector } of values) {
    expect(Math.hypot(...vector.flatMap((z) => [z.re, z.im]))).toBeCloseTo(1, 12)
    for (const [i, row] of A.toNumbers().entries()) {
      // Row i of A·v, for the real or the imaginary part of v. A is real, so the parts don't mix
      // here, only in the product λ·v below.
      const image = (part: 're' | 'im') => row.reduce((sum, a, j) => sum + a * vector[j]![part], 0)
      expect(image('re')).toBeCloseTo(re * vector[i]!.re - im * vector[i]!.im, 11)
      expect(image('im')).toBeCloseTo(re * vector[i]!.im + im * vector[i]!.re, 11)
    }
  }
})
