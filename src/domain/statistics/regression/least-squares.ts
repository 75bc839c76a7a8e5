/*
 * Solves linear least-squares problems for the regression code. The general solver turns scaled
 * columns into a triangle R by reflections, applies the same reflections to the response, and gets
 * both the coefficients and their unscaled covariance from the inverse of R. A plain line has a
 * shorter route through centred sums.
 */
import { listMean, listSum, type Numbers, sumOfSquares } from '../lists.ts'
import { StatsError } from '../stats-error.ts'

/** Linear least squares. */

export type Matrix = readonly Numbers[]

export interface LeastSquaresFit {
  beta: number[]
  /** (XᵀX)⁻¹: the covariance of the coefficients, up to the variance of the errors. */
  XtXinv: number[][]
}

/**
 * Fits `y` by the columns of a design matrix, with Householder reflections.
 * XᵀX is never formed, and the columns are scaled first: polynomials of degree 8 keep their digits.
 */
export function qrLeastSquares(columns: readonly ArrayLike<number>[], y: ArrayLike<number>): LeastSquaresFit {
  const n = y.length
  const p = columns.length
  if (n < p) {
    throw new StatsError(`Hacen falta al menos ${p} puntos para ajustar ${p} coeficientes; hay ${n}.`)
  }
  // Scaling and reflections overwrite these arrays, so they must be copies of the caller's data.
  const work = columns.map((column) => Float64Array.from(column))
  const response = Float64Array.from(y)
  const norms = work.map((column) => {
    const norm = lengthOf(column, 0)
    // Written as a negated range so that a NaN norm is refused too.
    if (!(norm > 0 && norm < Infinity)) {
      throw new StatsError('Una de las columnas del modelo es nula o no finita: revisa los datos.')
    }
    for (let i = 0; i < n; i++) column[i]! /= norm
    return norm
  })

  const R = work.map(() => new Array<number>(p).fill(0))
  for (const [k, v] of work.entries()) {
    // The columns have length 1, so this is the share of column k that the columns before it leave
    // unexplained.
    const size = lengthOf(v, k)
    if (size < 1e-11) {
      throw new StatsError(
        'Los datos no bastan para determinar todos los coeficientes (columnas dependientes: p. ej. todas las x iguales o pocos valores distintos de x).',
      )
    }
    // Sigma takes the sign opposite to v[k], so the subtraction below adds magnitudes and loses no
    // digits. For v = (0.6, 0.8), sigma is −1 and v becomes (1.6, 0.8).
    const sigma = v[k]! > 0 ? -size : size
    v[k]! -= sigma
    const square = lengthOf(v, k) ** 2
    for (const target of [...work.slice(k + 1), response]) {
      let dot = 0
      for (let i = k; i < n; i++) dot += v[i]! * target[i]!
      const factor = (2 * dot) / square
      for (let i = k; i < n; i++) target[i]! -= factor * v[i]!
    }
    R[k]![k] = sigma
    // Row k is final now, because later reflections start at k + 1.
    for (let j = k + 1; j < p; j++) R[k]![j] = work[j]![k]!
  }

  const inverse = upperTriangularInverse(R)
  const height = lengthOf(response, 0)
  // R⁻¹ times the head of the reflected response solves the scaled problem; dividing by the norm
  // returns to the caller's units.
  const beta = inverse.map((row, i) => {
    const scaled = listSum(row, (entry, j) => entry * response[j]!)
    // What rounding alone can make is no coefficient.
    return Math.abs(scaled) < 1e-13 * Math.hypot(...row) * height ? 0 : scaled / norms[i]!
  })
  const XtXinv = inverse.map((row, i) =>
    inverse.map((other, j) => listSum(row, (entry, e) => entry * other[e]!) / norms[i]! / norms[j]!),
  )
  return { beta, XtXinv }
}

/** The least-squares line; NaN when all x are equal. */
export function simpleRegression(xs: Numbers, ys: Numbers): [intercept: number, slope: number] {
  const [meanX, meanY] = [listMean(xs), listMean(ys)]
  const slope = listSum(xs, (x, i) => (x - meanX) * (ys[i]! - meanY)) / sumOfSquares(xs, meanX)
  return [meanY - slope * meanX, slope]
}

/** gᵀ·M·g. */
export function quadraticForm(M: Matrix, g: Numbers): number {
  return listSum(g, (gi, i) => gi * listSum(g, (gj, j) => gj * M[i]![j]!))
}

/**
 * Works column by column from the diagonal upwards, since each entry needs those below it. [[2,
 * 1], [0, 4]] gives [[0.5, −0.125], [0, 0.25]]. A zero on the diagonal would divide by zero.
 */
function upperTriangularInverse(R: Matrix): number[][] {
  const p = R.length
  const inverse = R.map(() => new Array<number>(p).fill(0))
  for (let j = 0; j < p; j++) {
    inverse[j]![j] = 1 / R[j]![j]!
    for (let i = j - 1; i >= 0; i--) {
      let sum = 0
      for (let k = i + 1; k <= j; k++) sum += R[i]![k]! * inverse[k]![j]!
      inverse[i]![j] = -sum / R[i]![i]!
    }
  }
  return inverse
}

function lengthOf(column: Float64Array, from: number): number {
  let sum = 0
  for (let i = from; i < column.length; i++) sum += column[i]! * column[i]!
  return Math.sqrt(sum)
}
