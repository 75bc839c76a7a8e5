/** What the root-finding methods share: the loop, the stopping tests, and the check that what was found is a root. */
import { convergenceOrder, stopCriterionText } from '../../../engines/numeric/numerical-tools.ts'
import { writeNumber } from '../../../engines/text/write-number.ts'
import type { RealFunction } from '../real-function.ts'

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
  /** How far around the root f cannot be told from 0; 0 where it can. */
  blur: number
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
  /** What the iterate at which f may vanish is called. */
  zero?: string
  /** Judges the point at which a stopping test was met. By default `judgeRoot`. */
  judge?(x: number, reason: string): Verdict
}

/** For `runInSlices`, as are all the methods. */
export function* iterate<Mark>(
  method: Method<Mark>,
  options: RootOptions,
): Generator<void, RootResult<Mark>> {
  const { f, starts, firstIndex = 1, zero = 'xₙ' } = method
  const judge = method.judge ?? ((x, reason) => judgeRoot(f, x, reason, options, starts))
  const rows: RootResult<Mark>['rows'] = []
  const errors: number[] = []
  const trace: Mark[] = []
  let root = starts.find((x) => f(x) === 0) ?? starts.at(-1)!
  let fx = f(root)
  const atZero = (name: string | number) =>
    judge(root, `f(${name}) = 0${blurAround(f, root, starts) ? '' : ' exacto'}`)

  function* run(): Generator<void, Verdict> {
    if (fx === 0) return atZero(root)
    const outside = starts.find((x) => !Number.isFinite(f(x)))
    if (outside !== undefined) return failure(undefinedAt(outside))
    const highest = Math.max(...starts.map((x) => Math.abs(f(x))))
    while (rows.length < options.maxIter) {
      const { done, value } = method.iterations.next()
      if (done) return fx === 0 ? atZero(zero) : failure(value)
      rows.push([rows.length + firstIndex, ...value.row, value.error])
      errors.push(value.error)
      if (value.mark) trace.push(value.mark)
      const before = root
      ;({ x: root, fx } = value)
      if (!(Math.abs(root) <= 1e15 * Math.max(1, ...starts.map(Math.abs)))) return failure(DIVERGES)
      if (!Number.isFinite(fx)) return failure(undefinedAt(root))
      const size = { abs: sizeOf(root, starts), rel: 1, f: highest }[options.criterion]
      const tol = toleranceFor(size, options)
      const reason = value.stop ?? stopCriterionText(options.criterion, root, fx, tol, value.error)
      if (reason) return judge(root, reason)
      const isAtLastDigit = Math.abs(root - before) <= 2 * Number.EPSILON * Math.abs(root)
      if (value.stop === undefined && isAtLastDigit && fx !== 0) return judge(root, LAST_DIGIT)
      yield
    }
    return fx === 0 ? atZero(zero) : failure(`Máximo de iteraciones, con tolerancia ${options.tol}`)
  }
  const verdict = yield* run()
  const blur = verdict.converged ? blurAround(f, root, starts) : 0
  const note = [verdict.note, blur > 0 && blurred(blur)].filter(Boolean).join(' ') || undefined
  const columns = ['n', ...method.columns, 'error']
  return { ...verdict, note, blur, columns, rows, errors, trace, root, fx, order: convergenceOrder(errors) }
}

/** A short step, or a small value, is no proof: f must be small at x against its values a little further on. */
export function judgeRoot(
  f: RealFunction,
  x: number,
  reason: string,
  options: RootOptions,
  starts: number[],
): Verdict {
  const blur = blurAround(f, x, starts)
  const reach = Math.max(reachOf(x, options, starts), 2 * blur)
  const crosses = (distance: number) => Math.sign(f(x - distance)) * Math.sign(f(x + distance)) < 0
  if ([0, -0.001, 0.001].every((by) => f(x + by * sizeOf(x, starts)) === 0)) {
    return failure(`f vale 0 en todo un entorno de x = ${x}, o es demasiado pequeña para la máquina`)
  }
  const touches = !crosses(reach) && !crosses(2 * reach) && Number.isFinite(f(x - reach) + f(x + reach))
  if (f(x) === 0 || dipsAround(f, x, reach)) {
    return { converged: true, reason, note: touches ? NO_CROSSING : undefined }
  }
  const root = rootWithin(f, x, farthestOf(x, options, starts))
  if (root !== undefined) return foundAt(root, x, reason, options)
  const hasFallen = starts.every((start) => Math.abs(f(x)) < Math.abs(f(start)) / 100)
  if (hasFallen && dipsAround(f, x, 0.01 * sizeOf(x, starts))) return { converged: true, reason, note: SLOW }
  return failure(`el método se estancó: se cumple «${reason}», pero no se ve una raíz junto a este punto`)
}

/** Whether |f| is least within that distance of x, and rises beyond it: not so beside a pole or a jump, nor far out on e^(−x). */
function dipsAround(f: RealFunction, x: number, distance: number): boolean {
  const sizeAt = (by: number) => Math.abs(f(x + by * distance))
  const inside = Array.from({ length: 17 }, (_, k) => sizeAt(k / 8 - 1)).filter(Number.isFinite)
  const ends = [-2, 2].map(sizeAt).filter((size) => !Number.isNaN(size))
  const least = Math.max(sizeAt(0), 2 * Math.min(...inside))
  return ends.length > 0 && ends.every((end) => end >= least)
}

/** The verdict where a stopping test is met at x, and f is known to vanish at `root`. */
export function foundAt(root: number, x: number, reason: string, { criterion, tol }: RootOptions): Verdict {
  const asked = { abs: tol, rel: tol * Math.abs(x), f: Number.POSITIVE_INFINITY }[criterion]
  return { converged: true, reason, note: Math.abs(root - x) > 2 * asked ? SLOW : undefined }
}

/** Where |f| comes down to 0 within that distance of x, and rises again: a coarse tolerance stops as far from a root. */
function rootWithin(f: RealFunction, x: number, distance: number): number | undefined {
  const sizeAt = (at: number) => Math.abs(f(at))
  const places = Array.from({ length: 65 }, (_, k) => x + (k / 32 - 1) * distance)
  const lowest = places.filter((at, k) => {
    const [before, after] = [places[k - 1], places[k + 1]]
    return (
      before !== undefined && after !== undefined && !(sizeAt(at) > Math.min(sizeAt(before), sizeAt(after)))
    )
  })
  for (let at of lowest) {
    for (let step = distance / 32; step > 1e-12 * distance; step /= 2)
      at = [at - step, at, at + step].reduce((best, next) => (sizeAt(next) < sizeAt(best) ? next : best))
    if (sizeAt(at) <= 1e-6 * sizeAt(x)) return at
  }
  return undefined
}

/** How far from x a root may lie when the stopping test is met there: for a fine tolerance, and for any. */
export function reachOf(x: number, options: RootOptions, starts: number[]): number {
  return (
    Math.min(farthestOf(x, options, starts), 0.01 * sizeOf(x, starts)) + 10 * Number.EPSILON * Math.abs(x)
  )
}
export function farthestOf(x: number, options: RootOptions, starts: number[]): number {
  const size = sizeOf(x, starts)
  const asked = { abs: toleranceFor(size, options), rel: options.tol * Math.abs(x), f: size }[
    options.criterion
  ]
  return Math.min(10 * asked, size / 2)
}

/** How large the numbers are among which a root is looked for. */
const sizeOf = (x: number, starts: number[]) => Math.max(...[x, ...starts].map(Math.abs)) || 1

/** As typed. Only among tiny values, where it would stop anything, it counts for each unit of them. */
export const toleranceFor = (size: number, { tol }: Pick<RootOptions, 'tol'>) =>
  size >= 0.001 || tol < 0.001 * size ? tol : Number((tol * size).toPrecision(2))

/**
 * How far around a root f cannot be told from 0, because its terms cancel: there its values change sign, or vanish, by
 * chance. 0 where it can.
 */
function blurAround(f: RealFunction, x: number, starts: number[]): number {
  let blur = 0
  const least = 16 * Number.EPSILON * Math.max(Math.abs(x), 1e-100 * sizeOf(x, starts))
  for (let distance = least; distance < 0.01 * sizeOf(x, starts); distance *= 2) {
    const isMixed = [-1, 1].some((side) => {
      const signs = PLACES.map((part) => Math.sign(f(x + side * part * distance)))
      return new Set(signs).size > 1 || signs[0] === 0
    })
    if (isMixed) blur = 2 * distance
    else if (distance > 4 * blur) break
  }
  // Every function has a last digit: twelve of them are enough.
  return blur > 1e-12 * sizeOf(x, starts) ? blur : 0
}
const PLACES = [1, 1.13, 1.29, 1.41, 1.57, 1.68, 1.83, 1.97]

export const DIVERGES = 'Diverge'

export const failure = (reason: string): Verdict => ({ converged: false, reason })

export const undefinedAt = (x: number) =>
  `la función no está definida en x = ${x} (fuera del dominio, o un polo)`

const NO_CROSSING =
  'f no cambia de signo junto a este punto: es una raíz múltiple, con menos cifras correctas de lo que indica el error, o f solo se acerca mucho a 0.'
const blurred = (distance: number) =>
  `A menos de ${writeNumber(distance, 1).text} de este punto, f no se distingue de 0: sus términos se anulan y solo queda el redondeo.`
const LAST_DIGIT = 'xₙ ya no cambia'
const SLOW = 'La convergencia es lenta: la distancia a la raíz es bastante mayor que el último error.'
