import { integrateAdaptive } from './adaptive.ts'
import type { OdeField } from './runge-kutta.ts'

/**
 * Why `claimed` is not the first component of the solution, if that can be told. Only the first tenth of the interval
 * is looked at, and with two tolerances: an unstable problem drifts from its true solution, but each time differently.
 */
export function* doubtAboutSolution(
  claimed: (t: number) => number,
  field: OdeField,
  t0: number,
  y0: readonly number[],
  tEnd: number,
): Generator<void, string | undefined> {
  const useless = (why: string) => `La «exacta» ${why}: no sirve para medir el error.`
  if (!(Math.abs(claimed(t0) - y0[0]!) <= 1e-8 * (1 + Math.abs(y0[0]!)))) {
    return useless('no pasa por la condición inicial')
  }
  const end = t0 + (tEnd - t0) / 10
  const coarse = yield* integrateAdaptive(field, t0, y0, end, { tol: 1e-9 })
  const fine = yield* integrateAdaptive(field, t0, y0, end, { tol: 1e-11 })
  if (coarse.note || fine.note) return undefined
  const drift = Math.abs(coarse.y.at(-1)![0]! - fine.y.at(-1)![0]!)
  const strays = fine.y.some(
    ([y], n) => Math.abs(claimed(fine.t[n]!) - y!) > 1e-6 * (1 + Math.abs(y!)) + 100 * drift,
  )
  return strays ? useless('no es solución de esta ecuación') : undefined
}
