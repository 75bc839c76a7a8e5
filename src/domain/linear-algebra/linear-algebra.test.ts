/*
 * Checks the matrix kernels in two ways: random matrices must be rebuilt by the product of their
 * factors, and small matrices must give results known by hand. Closeness is judged relative to the
 * size of the expected matrix. The random matrices draw from one shared seed, so a draw added or
 * moved changes those that follow.
 */
import { expect, test } from 'vitest'
import {
  type Dense,
  diagonal,
  identity,
  largestDifference,
  largestEntry,
  product,
  scaled,
  tabulate,
  transpose,
} from './dense.ts'
import { expmPade } from './exponential.ts'
import { householderQR } from './householder.ts'
import { jacobiEigen, jacobiSVD, pseudoinverse } from './jacobi.ts'
import { cholesky, luDecompose, luSolve, solveLinearSystem } from './lu.ts'
import { realSchur } from './schur.ts'

const rows = (text: string) => text.split(';').map((row) => row.trim().split(' ').map(Number))

/**
 * The default scale makes the bound relative: entries up to 1e170 may be off by 1e158. An expected
 * matrix of zeros leaves a bound of 0 and must be met exactly.
 */
function expectClose(found: Dense, expected: Dense, scale = largestEntry(expected)) {
  expect(largestDifference(found, expected)).toBeLessThanOrEqual(1e-12 * scale)
}
const expectOrthonormal = (Q: Dense) => expectClose(product(transpose(Q), Q), identity(Q[0]!.length))

let seed = 1
/**
 * An integer from 0 to `below` − 1. The product stays under about 1.04e14, so doubles hold it
 * exactly and each run repeats the same sequence.
 */
function random(below: number) {
  seed = (seed * 48271) % 2147483647
  return seed % below
}
/** Sparse ones with tiny entries are often singular, defective or cyclic: what stalls an iteration. */
const randomMatrix = (m: number, n: number) =>
  random(2) ? tabulate(m, n, () => random(19) - 9) : tabulate(m, n, () => (random(4) ? 0 : random(3) - 1))

// Squares of entries near 1e170 overflow and those near 1e-170 vanish, so these scales fail a
// kernel that squares unscaled entries.
test.each([1, 1e-170, 1e170])('the factors multiply back to the matrix, at scale %d', (scale) => {
  for (let round = 0; round < 200; round++) {
    const n = 1 + random(10)
    const A = scaled(randomMatrix(n, n), scale)
    const { P, L, U } = luDecompose(A)
    expectClose(product(L, U), product(P, A))

    const { Q, T, values } = realSchur(A)
    expectClose(product(Q, T, transpose(Q)), A)
    expectOrthonormal(Q)
    // A positive `im` marks the first of a complex pair, the one place where T may keep an entry
    // under its diagonal.
    const inBlock = (i: number, j: number) => i === j + 1 && values[j]!.im > 0
    expect(T.every((row, i) => row.every((entry, j) => i <= j || inBlock(i, j) || entry === 0))).toBe(true)

    const symmetric = tabulate(n, n, (i, j) => A[i]![j]! + A[j]![i]!)
    const { values: spectrum, vectors } = jacobiEigen(symmetric)
    expectClose(product(vectors, diagonal(spectrum), transpose(vectors)), symmetric)

    // The row count is drawn apart from n, so wide and tall matrices both occur.
    const B = scaled(randomMatrix(1 + random(10), n), scale)
    const qr = householderQR(B)
    expectClose(product(qr.Q, qr.R), B)
    expectOrthonormal(qr.Q)
    expect(qr.R.every((row, i) => row.every((entry, j) => j > i || (j < i ? !entry : entry >= 0)))).toBe(true)

    const svd = jacobiSVD(B)
    expectClose(product(svd.U, diagonal(svd.S), transpose(svd.V)), B)
    expectOrthonormal(svd.U)
    expectOrthonormal(svd.V)
    expect(svd.S).toEqual(svd.S.toSorted((a, b) => b - a))
  }
})

test('values known in closed form', () => {
  expect(realSchur(rows('0 -1; 1 0')).values).toEqual([
    { re: 0, im: 1 },
    { re: 0, im: -1 },
  ])
  expect(realSchur(rows('0 0 0; 0 0 0; 0 0 0')).T).toEqual(rows('0 0 0; 0 0 0; 0 0 0'))
  expectClose([jacobiEigen(rows('2 1; 1 2')).values], [[3, 1]])
  expectClose(cholesky(rows('4 2; 2 3')), rows(`2 0; 1 ${Math.SQRT2}`))
  expectClose(pseudoinverse(rows('1 2; 2 4')), rows('0.04 0.08; 0.08 0.16'))
  // Row 1 − 2·row 2 + row 3 is 0, so the rank is 2, and the cutoff in `jacobiSVD` returns an exact
  // 0.
  expect(jacobiSVD(rows('1 2 3; 4 5 6; 7 8 9')).S[2]).toBe(0)
  expectClose(expmPade(rows('0 0; 0 0')), identity(2))
  const [cos, sin] = [Math.cos(20), Math.sin(20)]
  expectClose(expmPade(rows('0 -20; 20 0')), rows(`${cos} ${-sin}; ${sin} ${cos}`))
  expect(luDecompose(rows('0 1; 1 0'))).toMatchObject({ sign: -1, perm: [1, 0], singular: false })
  expectClose([luSolve(rows('2 1 -1; -3 -1 2; -2 1 2'), [8, -11, -3])], [[2, 3, -1]])
})

test('a system for an iteration: badly scaled is solved, singular or infinite is null', () => {
  // With the default tolerance the pivot 1 would count as 0, being under 1e-14 · 1e20 = 1e6.
  expect(solveLinearSystem(rows('1e20 0; 0 1'), [1e20, 2])).toEqual([1, 2])
  expect(solveLinearSystem(rows('1 2; 2 4'), [1, 2])).toBeNull()
  expect(solveLinearSystem(rows('1 NaN; 2 4'), [1, 2])).toBeNull()
})

test('refusals', () => {
  expect(() => luSolve(rows('1 2 3; 4 5 6; 7 8 9'), [1, 1, 1])).toThrow('singular')
  // The second pivot is 1 − 2·2 = −3.
  expect(() => cholesky(rows('1 2; 2 1'))).toThrow('pivote 2 = -3 ≤ 0')
  expect(() => cholesky(rows('2e-12 1e-12; 0 2e-12'))).toThrow('simétrica')
  // The input is finite, but e^1000 exceeds the largest double, so the check on the result refuses
  // it.
  expect(() => expmPade([[1000]])).toThrow('demasiado grandes')
  for (const kernel of [luDecompose, cholesky, realSchur, jacobiEigen, jacobiSVD, householderQR, expmPade]) {
    expect(() => kernel(rows('1e999 0; 0 1'))).toThrow('demasiado grandes')
  }
})
