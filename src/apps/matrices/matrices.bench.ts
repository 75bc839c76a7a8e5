/*
 * Supplies timed computations on one shared 10×10 Hilbert matrix. The last goes through a promise,
 * so that an error from the power ends in the `catch` and the refusal itself is what gets timed.
 */
import { jacobiSVD } from '../../domain/linear-algebra/jacobi.ts'
import { inverseByGaussJordan } from './algebra/row-reduction.ts'
import { hilbert } from './algebra/samples.ts'
import { exactEigen } from './eigen/spectrum.ts'

const H = hilbert(10)

/** The mathematics alone; with its typesetting, each must stay under 200 ms. */
export default {
  'Hilbert 10×10: inverse with its steps': () => inverseByGaussJordan(H),
  'Hilbert 10×10: eigenvalues': () => exactEigen(H),
  'Hilbert 10×10: SVD': () => jacobiSVD(H.toNumbers()),
  'Hilbert 10×10: refusing its 1000th power': () =>
    Promise.resolve(1000)
      .then((k) => H.pow(k))
      .catch(() => {}),
}
