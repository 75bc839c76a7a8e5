// What these lessons show as the apps' answers.
import { determinantByReduction } from '../../../apps/matrices/algebra/determinants.ts'
import { FieldMatrix } from '../../../apps/matrices/algebra/field-matrix.ts'
import { exactEigen } from '../../../apps/matrices/eigen/spectrum.ts'
import { librarySchema } from '../../../apps/matrices/library/library.ts'
import { parseLinearSystem } from '../../../apps/matrices/systems/equations.ts'
import { solveLinearSystem } from '../../../apps/matrices/systems/solve.ts'

export const EQUATIONS = '2x + y - z = 8\n-3x - y + 2z = -11\n-2x + y + 2z = -3'

const { A, b } = parseLinearSystem(EQUATIONS)
export const SYSTEM = solveLinearSystem(A, b)

/** A matrix that the app begins with. */
const matrix = (letter: string) => FieldMatrix.from(librarySchema.defaults()[letter]!.cells)

export const TRIANGULATION = determinantByReduction(matrix('A')).steps

export const EIGENPAIRS = exactEigen(matrix('C')).eigen.map(({ text, vectors }) => ({
  value: Number(text),
  /** As a column. */
  vector: vectors![0]!.map((cell) => [String(cell)]),
}))

/** Newton's method for x³ − 3x. */
export const NEWTON = [1.5, 1.8, 1.73571428571, 1.73206237348]

/** The coefficient of sin nx in the square wave, for odd `n`. */
export const squareWaveAmplitude = (n: number): number => 4 / (n * Math.PI)

export const oddsUpTo = (n: number): number[] => Array.from({ length: Math.ceil(n / 2) }, (_, i) => 2 * i + 1)

/** The sum of its harmonics up to `N`. */
export function squareWaveSum(N: number): (x: number) => number {
  const orders = oddsUpTo(N)
  return (x) => orders.reduce((sum, n) => sum + squareWaveAmplitude(n) * Math.sin(n * x), 0)
}

/** The first peak of that sum, and by how much of the jump it overshoots. */
export function gibbsPeak(N: number) {
  const x = Math.PI / (N + 1)
  const y = squareWaveSum(N)(x)
  return { x, y, percent: (50 * (y - 1)).toFixed(2) }
}
