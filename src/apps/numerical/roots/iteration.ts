/** What the root-finding methods share: the loop, the stopping tests, and the check that what was found is a root. */
import { convergenceOrder, stopCriterionText } from '../../../engines/numeric/numerical-tools.ts'
import { isSmallBeside, type RealFunction } from '../real-function.ts'

export interface RootOptions {
  tol: number
  maxIter: number
  criterion: 'abs' | 'rel' | 'f'
}

export interface Verdict {
  /** A stopping test was met, and at a root. */
  converged: boolean
  reason: string
  note?: string
}

export interface RootResult<Mark> extends Verdict {
  columns: string[]
  rows: (number | string)[][]
  errors: number[]
  /** What is drawn of each iteration. */
  trace: Mark[]
  /** The last approximation, and the function's value there. */
  root: number
  fx: number
  order: number | null
}

/** One turn of a method. Its row lacks the number at the start and the error at the end. */
export interface Iteration<Mark> {
  row: (number | string)[]
  mark?: Mark
  x: number
  fx: number
  error: number
  /** For a method with a stopping test of its own: why it may stop, or ''. */
  stop?: string
}

export interface Method<Mark> {
  f: RealFunction
  /** The starting points; the last one is the first approximation. */
  starts: number[]
  columns: string[]
  firstIndex?: number
  /** Goes on for ever, or ends with the reason why it cannot. */
  iterations: Iterator<Iteration<Mark>, string>
  /** What an iterate at which f vanishes is called. */
  exact?: string
  /** Judges the point at which a stopping test was met. By default `judgeRoot`. */
  judge?(x: number, reason: string): Verdict
}

/** For `runInSlices`, as are all the methods. */
export function* iterate<Mark>(
  method: Method<Mark>,
  options: RootOptions,
): Generator<void, RootResult<Mark>> {
  const { f, starts, firstIndex = 1, exact = 'f(xₙ) = 0 exacto' } = method
  const judge = method.judge ?? ((x, reason) => judgeRoot(f, x, reason, options, starts))
  const rows: RootResult<Mark>['rows'] = []
  const errors: number[] = []
  const trace: Mark[] = []
  let root = starts.find((x) => f(x) === 0) ?? starts.at(-1)!
  let fx = f(root)

  function* run(): Generator<void, Verdict> {
    if (fx === 0) return judge(root, `f(${root}) = 0 exacto`)
    const outside = starts.find((x) => !Number.isFinite(f(x)))
    if (outside !== undefined) return failure(undefinedAt(outside))
    while (rows.length < options.maxIter) {
      const { done, value } = method.iterations.next()
      if (done) return fx === 0 ? judge(root, exact) : failure(value)
      rows.push([rows.length + firstIndex, ...value.row, value.error])
      errors.push(value.error)
      if (value.mark) trace.push(value.mark)
      ;({ x: root, fx } = value)
      if (!(Math.abs(root) <= 1e15 * Math.max(1, ...starts.map(Math.abs)))) return failure(DIVERGES)
      if (!Number.isFinite(fx)) return failure(undefinedAt(root))
      const reason = value.stop ?? stopCriterionText(options.criterion, root, fx, options.tol, value.error)
      if (reason) return judge(root, reason)
      yield
    }
    return fx === 0 ? judge(root, exact) : failure(`Máximo de iteraciones, con tolerancia ${options.tol}`)
  }
  const verdict = yield* run()
  const columns = ['n', ...method.columns, 'error']
  return { ...verdict, columns, rows, errors, trace, root, fx, order: convergenceOrder(errors) }
}

/** A short step, or a small value, is no proof: f must be small at x against its values a little further on. */
export function judgeRoot(
  f: RealFunction,
  x: number,
  reason: string,
  options: RootOptions,
  starts: number[],
): Verdict {
  const reach = reachOf(x, options, starts)
  const crosses = (distance: number) => Math.sign(f(x - distance)) * Math.sign(f(x + distance)) < 0
  if ([0, -0.001, 0.001].every((by) => f(x + by * Math.max(1, Math.abs(x))) === 0)) {
    return failure(`f vale 0 en todo un entorno de x = ${x}, o es demasiado pequeña para la máquina`)
  }
  if (f(x) === 0 || isSmallBeside(f, x, reach)) {
    const touches = !crosses(reach) && Number.isFinite(f(x - reach) + f(x + reach))
    return { converged: true, reason, note: touches ? NO_CROSSING : undefined }
  }
  const hasFallen = starts.every((start) => Math.abs(f(x)) < Math.abs(f(start)) / 100)
  if (hasFallen && crosses(100 * reach) && isSmallBeside(f, x, 100 * reach)) {
    return { converged: true, reason, note: SLOW }
  }
  return failure(`el método se estancó: se cumple «${reason}», pero no hay una raíz junto a este punto`)
}

/** How far from x a root may lie when the stopping test is met there. */
export function reachOf(x: number, { tol, criterion }: RootOptions, starts: number[]): number {
  const size = Math.max(...[x, ...starts].map(Math.abs))
  const asked = { abs: tol, rel: tol * Math.abs(x), f: Math.max(tol, 0.001 * size) }[criterion]
  return 10 * (asked + Number.EPSILON * Math.abs(x))
}

export const DIVERGES = 'Diverge'

export const failure = (reason: string): Verdict => ({ converged: false, reason })

export const undefinedAt = (x: number) =>
  `la función no está definida en x = ${x} (fuera del dominio, o un polo)`

const NO_CROSSING =
  'f no cambia de signo junto a este punto: es una raíz múltiple, con menos cifras correctas de lo que indica el error, o f solo se acerca mucho a 0.'
const SLOW = 'La convergencia es lenta: la distancia a la raíz es bastante mayor que el último error.'
