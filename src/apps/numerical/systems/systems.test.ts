/*
 * Checks the direct and iterative solvers on systems whose solutions are known, and on ones they
 * must refuse or mistrust. The same systems come back multiplied by very small and very large
 * factors, because the thresholds for "zero" and "converged" have to follow the size of the
 * numbers. The iterative solvers are generators, so `runAtOnce` drives them to their result.
 */
import { expect, test } from 'vitest'
import { product, scaled, tabulate } from '../../../domain/linear-algebra/dense.ts'
import { parseMatrixText as matrix } from '../../../engines/numeric/numerical-tools.ts'
import { runAtOnce } from '../../../engines/slices.ts'
import { choleskySolve, gaussElimination, luDecomposition, reliableDigits, thomasSolve } from './direct.ts'
import {
  conjugateGradient,
  type Equation,
  gaussSeidel,
  iterativeSolve,
  jacobi,
  newtonSystem,
} from './iterative.ts'

/**
 * Compares to decimal places, not significant digits, so tiny values must be scaled up before they
 * get here.
 */
const near = (values: readonly number[], digits = 7) => values.map((value) => expect.closeTo(value, digits))
const limits = { tol: 1e-9, maxIter: 500 }

test.each([1, 1e-20, 1e20])('every linear method solves one system, times %d', (scale) => {
  const [A, b] = [scaled(matrix('4 -1 0; -1 4 -1; 0 -1 4'), scale), [2 * scale, 4 * scale, 10 * scale]]
  for (const solve of [gaussElimination, luDecomposition, choleskySolve, thomasSolve]) {
    expect(solve(A, b).x).toEqual(near([1, 2, 3], 12))
  }
  for (const method of [jacobi, gaussSeidel, conjugateGradient]) {
    const { converged, iterates } = runAtOnce(iterativeSolve(A, b, [0, 0, 0], limits, method))
    expect([converged, iterates.at(-1)]).toEqual([true, near([1, 2, 3])])
  }
})

test('pivoting keeps the determinant and the factors true', () => {
  const [A, b] = [matrix('2 1 -1; -3 -1 2; -2 1 2'), [8, -11, -3]]
  const { x, det, steps } = gaussElimination(A, b)
  expect([...x, det]).toEqual(near([2, 3, -1, -1], 12))
  // `steps[0]` is the untouched augmented matrix. In the first column |−3| beats 2, hence the
  // exchange of rows 1 and 2.
  expect(steps[1]!.title).toBe('Pivoteo parcial: se intercambian F1 y F2 (|pivote| máximo = 3.00000).')
  const { L, U, perm } = luDecomposition(A, b)
  expect(product(L, U)).toEqual(perm.map((row) => near(A[row]!, 12)))
})

test.each([1, 0.1, 1e5, 1e-9])('a singular matrix times %d is refused', (scale) => {
  expect(() => gaussElimination(scaled(matrix('1 2 3; 4 5 6; 7 8 9'), scale), [1, 2, 4])).toThrow('singular')
  expect(() => choleskySolve(scaled(matrix('0.1 0.3; 0.3 0.9'), scale), [1, 2])).toThrow('definida positiva')
})

test('digits are not promised where they are lost', () => {
  const hilbert = tabulate(10, 10, (i, j) => 1 / (i + j + 1))
  // b holds the row sums, so the exact solution is all ones and whatever else comes out is lost
  // digits.
  const b = hilbert.map((row) => row.reduce((sum, entry) => sum + entry))
  expect(reliableDigits(hilbert, b, gaussElimination(hilbert, b).x)).toBeLessThan(4)
  const tiny = matrix('1e-20 1; 1 1')
  // Without row exchanges the pivot 1e-20 swamps the second row: Thomas ends at x = (0, 1), while
  // the solution is close to (1, 1), and misses that row by 1.
  expect(reliableDigits(tiny, [1, 2], thomasSolve(tiny, [1, 2]).x)).toBe(0)
  expect(reliableDigits(tiny, [1, 2], gaussElimination(tiny, [1, 2]).x)).toBeGreaterThan(13)
})

test('an iteration claims no solution that it has not reached', () => {
  const run = (A: string, b: number[], method = gaussSeidel) =>
    runAtOnce(iterativeSolve(matrix(A), b, [0, 0], { tol: 1e-4, maxIter: 500 }, method))
  expect(() => run('1 1; 1 1', [1, 2], conjugateGradient)).toThrow('definida positiva')
  // The solution is (1, 1), but Gauss-Seidel starts near (2, 0) and moves by about 1e-6 a step,
  // far below the tolerance.
  expect(run('1 1; 1 1.000001', [2, 2.000001]).reason).toContain('estancó')
  expect(run('1 1; 1 1', [1, 1]).reason).toContain('singular')
  // The off-diagonal factors are 3 and 4, so two steps multiply the error by 12.
  expect(run('1 3; 4 1', [1, 1], jacobi).reason).toBe('Diverge')
})

test.each(['newton', 'broyden'] as const)('%s', (method) => {
  const solve = (F: Equation[], start: number[]) => runAtOnce(newtonSystem(F, start, limits, method))
  const circle = (scale: number): Equation[] => [
    (x, y) => scale * (x * x + y * y - 4),
    (x, y) => scale * (x * y - 1),
  ]
  for (const scale of [1, 1e-15, 1e15]) {
    const { converged, iterates } = solve(circle(scale), [2, 0.5])
    expect([converged, iterates.at(-1)]).toEqual([true, near([1.931852, 0.517638], 6)])
  }
  // Water and a little acid: h = (1 + √5)/2 · 10⁻⁷. A residual of 10⁻¹⁴ is as large as the terms that should cancel.
  const ions = solve([(h, w) => h * w - 1e-14, (h, w) => h - w - 1e-7], [1, 1])
  expect([ions.converged, ions.iterates.at(-1)!.map((x) => x * 1e7)]).toEqual([
    true,
    near([1.618034, 0.618034], 5),
  ])
  // x² + 1e-20 has no real root, however small it gets; x² alone, in the next case, has one at 0
  // and must be accepted.
  expect(solve([(x) => x * x + 1e-20, (x, y) => x - y], [2, 1]).converged).toBe(false)
  expect(solve([(x) => x * x, (x, y) => x - y], [2, 1])).toMatchObject({ converged: true })
  // At (1, 1) the Jacobian has rows (2, 2) and (1, 1).
  expect(solve(circle(1), [1, 1]).reason).toContain('Jacobiano singular')
  // eˣ shrinks towards 0 without reaching it, so a small residual must not pass for a root.
  expect(solve([(x) => Math.exp(x), (_, y) => y], [0, 1]).converged).toBe(false)
  expect(solve([(x, y) => x * x + y * y + 1, (x, y) => x - y], [2, 1]).converged).toBe(false)
})
