/** Methods that come ever closer to the solution of a system, linear or not. All are for `runInSlices`. */
import { type Dense, dot } from '../../../domain/linear-algebra/dense.ts'
import { cholesky, solveLinearSystem } from '../../../domain/linear-algebra/lu.ts'
import { maxAbs } from '../../../engines/numeric/numerical-tools.ts'
import { writeNumber } from '../../../engines/text/write-number.ts'
import { isSmallBeside, slopeAt } from '../real-function.ts'
import { failure, toleranceFor, type Verdict } from '../roots/iteration.ts'
import { checkSize, gaussElimination } from './direct.ts'

export interface IterationLimits {
  tol: number
  maxIter: number
}

/**
 * `iterates[0]` is the starting point, so `errors[k - 1]` belongs to `iterates[k]` and `iterates`
 * is one longer. A failed run still carries what it had reached.
 */
export interface IterativeResult extends Verdict {
  /** From the starting point to the last iterate. */
  iterates: number[][]
  /** ‖xₖ − xₖ₋₁‖∞ of each iteration. */
  errors: number[]
}

/** Makes the map from one iterate to the next; throws when the method does not apply. */
export type LinearMethod = (A: Dense, b: number[]) => (x: number[]) => number[]

/**
 * Each component comes from the old x alone, so the order of the rows does not matter. With rows 4
 * −1 0, −1 4 −1, 0 −1 4, b = 2 4 10 and x = 0 it answers 0.5, 1, 2.5.
 */
export const jacobi: LinearMethod = (A, b) => {
  checkDiagonal(A)
  return (x) => x.map((_, i) => solveRow(A[i]!, b[i]!, x, i))
}

export const gaussSeidel: LinearMethod = (A, b) => {
  checkDiagonal(A)
  return (x) => {
    // Copied because x stays in the run's list of iterates. Row i then reads the new values of the
    // rows before it: the same system goes from 0 to 0.5, 1.125, 2.78125.
    const next = [...x]
    for (const [i, row] of A.entries()) next[i] = solveRow(row, b[i]!, next, i)
    return next
  }
}

export const conjugateGradient: LinearMethod = (A, b) => {
  // Only whether this throws matters; the factor is dropped.
  try {
    cholesky(A)
  } catch {
    throw new Error('El gradiente conjugado requiere una matriz simétrica y definida positiva.')
  }
  // Kept between calls, so one map serves one run and must be handed its own last answer each
  // time: after the first call the residual is updated, not computed again from x.
  let residual: number[] | undefined
  let direction: number[] = []
  return (x) => {
    if (!residual) direction = residual = A.map((row, i) => b[i]! - dot(row, x))
    const square = dot(residual, residual)
    // A zero residual leaves no direction to follow; going on would divide 0 by 0.
    if (!square) return x
    const image = A.map((row) => dot(row, direction))
    const length = square / dot(direction, image)
    const next = along(x, length, direction)
    residual = along(residual, -length, image)
    // Takes the new residual over the old `square`, so it must follow the update of the residual.
    direction = along(residual, dot(residual, residual) / square, direction)
    return next
  }
}

export function* iterativeSolve(
  A: Dense,
  b: number[],
  x0: number[],
  limits: IterationLimits,
  method: LinearMethod,
): Generator<void, IterativeResult> {
  checkSize(A, b)
  if (x0.length !== b.length) throw new Error(`x₀ debe tener ${b.length} elementos, y tiene ${x0.length}.`)
  return yield* repeat(x0, method(A, b), limits, (x, error) => {
    const tol = toleranceFor(maxAbs([...x, ...x0]) || 1, limits)
    if (!(error < tol)) return undefined
    const reason = `‖xₖ − xₖ₋₁‖∞ < ${tol}`
    let exact: number[]
    try {
      // A short step may only mean slow progress, so the verdict rests on the distance to the
      // solution found by elimination.
      exact = gaussElimination(A, b).x
    } catch {
      return failure('la matriz es singular, y el sistema no tiene solución única')
    }
    const distance = maxAbs(along(x, -1, exact))
    if (distance <= 10 * tol + 1e-12 * maxAbs(exact)) return { converged: true, reason }
    const gap = `la solución está a ${writeNumber(distance, 2).text} de este punto`
    // Beyond the first limit but within this one counts as slow. With a largest component of 1 the
    // distance may be 0.01 at most, however loose `tol` is.
    return distance <= Math.min(1000 * tol, maxAbs(exact) / 100)
      ? { converged: true, reason, note: `La convergencia es lenta: ${gap}.` }
      : failure(`el método se estancó: se cumple «${reason}», pero ${gap}`)
  })
}

/** Strictly, and by rows. */
export const isDiagonallyDominant = (A: Dense) =>
  A.every((row, i) => row.reduce((sum, entry, j) => sum + (j === i ? 1 : -1) * Math.abs(entry), 0) > 0)

export type Equation = (...variables: number[]) => number

/** Newton's method for F(x) = 0, or Broyden's, which corrects its first Jacobian instead of making new ones. */
export function* newtonSystem(
  F: Equation[],
  x0: number[],
  { tol, maxIter }: IterationLimits,
  method: 'newton' | 'broyden',
): Generator<void, IterativeResult> {
  if (F.length !== x0.length) {
    throw new Error(`Hay ${F.length} ecuaciones y ${x0.length} incógnitas: deben coincidir.`)
  }
  const valuesAt = (x: number[]) => F.map((f) => f(...x))
  const section = (f: Equation, x: number[], j: number) => (t: number) => f(...x.with(j, t))
  const jacobian = (x: number[]) => F.map((f) => x.map((at, j) => slopeAt(section(f, x, j), at)))
  const correction = (J: Dense, x: number[]) =>
    solveLinearSystem(
      J,
      valuesAt(x).map((value) => -value),
    )
  if (!valuesAt(x0).every(Number.isFinite))
    throw new Error('Las ecuaciones no están definidas en el punto inicial.')

  let B = jacobian(x0)
  function step(x: number[]) {
    // At an exact root the Jacobian may be singular, as for x² at 0. Answering x itself avoids
    // solving with it and leaves the decision to the judge.
    if (maxAbs(valuesAt(x)) === 0) return x
    const delta = correction(method === 'broyden' ? B : jacobian(x), x)
    if (!delta || maxAbs(delta) > 1e10 * Math.max(1, maxAbs(x)))
      return 'Jacobiano singular: elige otro punto inicial'
    const next = along(x, 1, delta)
    // As B·Δ = −F(x), Broyden's F(x + Δ) − F(x) − B·Δ is F(x + Δ).
    const values = valuesAt(next)
    // With Δ = (0.1, 0) and a new value of 0.2, the row gains 0.2 / 0.01 · 0.1 = 2 in its first
    // entry. If Δ is 0, the quotient 0/0 becomes 0 and the row stays.
    B = B.map((row, i) => along(row, values[i]! / dot(delta, delta) || 0, delta))
    return next
  }
  return yield* repeat(x0, step, { tol, maxIter }, (x, error) => {
    const size = maxAbs(valuesAt(x))
    if (!Number.isFinite(size)) return failure('las ecuaciones no están definidas en el último punto')
    if (!(error < tol || size < tol / 100)) return undefined
    const isShort = error < tol
    const reason = isShort ? `‖Δx‖∞ < ${tol}` : `‖F(x)‖∞ < ${Number((tol / 100).toPrecision(12))}`
    const reach = 10 * (tol + Number.EPSILON * maxAbs(x))
    // Every equation needs a variable along which its value is small for this reach and which
    // makes it non-zero 0.001 further on, so one that is flatly 0 around there does not pass.
    const isSmall = F.every((f) =>
      x.some((at, j) => isSmallBeside(section(f, x, j), at, reach) && f(...x.with(j, at + 0.001))),
    )
    // The Newton step still to go, from a fresh Jacobian even under Broyden. At a zero residual it
    // is 0 without solving, as the Jacobian may be singular there.
    const rest = size === 0 ? x.map(() => 0) : correction(jacobian(x), x)
    if (isSmall && rest && maxAbs(rest) <= reach) {
      // Of h = 1.6·10⁻⁷ a tolerance of 10⁻⁸ leaves no digit, unless it is on its way to 0.
      const endsAtZero = maxAbs(valuesAt(x.map((at) => (Math.abs(at) < reach ? 0 : at)))) === 0
      const isCloser = maxAbs(valuesAt(along(x, 1, rest))) <= size / 100
      const isSettled = x.every((at, j) => {
        const isZero = endsAtZero || (isCloser && Math.abs(at + rest[j]!) <= 0.001 * Math.abs(at))
        const allowed = isZero ? tol : toleranceFor(Math.abs(at), { tol })
        // Each component has its own allowance, so a large one cannot hide the error of a small
        // one. Stopping by the residual alone gets no factor of 10.
        return Math.abs(rest[j]!) <= (isShort ? 10 : 1) * (allowed + Number.EPSILON * Math.abs(at))
      })
      return isSettled ? { converged: true, reason } : undefined
    }
    return isShort
      ? failure(`el método se estancó: se cumple «${reason}», pero F no se anula ahí`)
      : undefined
  })
}

/** `step` answers the next iterate, or why there is none; `judge` answers a verdict when it is time to stop. */
function* repeat(
  x0: number[],
  step: (x: number[]) => number[] | string,
  { tol, maxIter }: IterationLimits,
  judge: (x: number[], error: number) => Verdict | undefined,
): Generator<void, IterativeResult> {
  const run = { iterates: [x0], errors: [] as number[] }
  while (run.errors.length < maxIter) {
    const x = run.iterates.at(-1)!
    const next = step(x)
    if (typeof next === 'string') return { ...run, ...failure(next) }
    const error = maxAbs(along(next, -1, x))
    run.iterates.push(next)
    run.errors.push(error)
    // NaN fails this comparison too, so it ends as divergence and never reaches `judge`.
    const verdict = error <= 1e100 ? judge(next, error) : failure('Diverge')
    if (verdict) return { ...run, ...verdict }
    yield
  }
  return { ...run, ...failure(`Máximo de iteraciones, con tolerancia ${tol}`) }
}

const along = (from: readonly number[], length: number, direction: readonly number[]) =>
  from.map((entry, i) => entry + length * direction[i]!)

const solveRow = (row: readonly number[], b: number, x: number[], i: number) =>
  row.reduce((rest, entry, j) => (j === i ? rest : rest - entry * x[j]!), b) / row[i]!

function checkDiagonal(A: Dense) {
  if (A.some((row, i) => row[i] === 0))
    throw new Error('Hay un cero en la diagonal: reordena las ecuaciones.')
}
