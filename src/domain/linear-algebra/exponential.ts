import { type Dense, finiteCopy, identity, normInfinity, product, scaled, transpose } from './dense.ts'
import { luSolve } from './lu.ts'

const DEGREE = 6

/** e^A, by scaling and squaring with a diagonal Padé approximant (Golub and Van Loan, Algorithm 11.3.1). */
export function expmPade(A: Dense): number[][] {
  // Beyond 2^1023 the scale would be infinite, and so would the count of squarings.
  const squarings = Math.min(1023, Math.max(0, Math.ceil(Math.log2(normInfinity(A))) + 1))
  const X = scaled(finiteCopy(A), 2 ** -squarings)
  const [numerator, denominator] = [identity(A.length), identity(A.length)]
  let term = identity(A.length)
  for (let k = 1; k <= DEGREE; k++) {
    term = scaled(product(term, X), (DEGREE - k + 1) / (k * (2 * DEGREE - k + 1)))
    for (const [i, row] of term.entries()) {
      for (const [j, entry] of row.entries()) {
        numerator[i]![j]! += entry
        denominator[i]![j]! += k % 2 ? -entry : entry
      }
    }
  }
  let E = transpose(transpose(numerator).map((column) => luSolve(denominator, column)))
  for (let k = 0; k < squarings; k++) E = product(E, E)
  return finiteCopy(E)
}
