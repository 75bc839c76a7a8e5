/** Critical points, free and under constraints. The searches are generators, to be run in slices. */
import {
  type Dense,
  dot,
  largestEntry,
  product,
  tabulate,
  transpose,
} from '../../../domain/linear-algebra/dense.ts'
import { jacobiEigen } from '../../../domain/linear-algebra/jacobi.ts'
import { luDecompose, solveLinearSystem } from '../../../domain/linear-algebra/lu.ts'
import { type Differentiable, distance, moved, type Point } from './derivatives.ts'
import {
  holds,
  liesOnCurve,
  newton,
  rounded,
  type System,
  scaledEquation,
  sizeOf,
  startsIn,
} from './newton.ts'
import type { Range } from './reading.ts'

/** At a `singular` point the gradients of the constraints are dependent, and there are no multipliers. */
export type PointType = 'mínimo' | 'máximo' | 'silla' | 'degenerado' | 'por decidir' | 'singular'

export interface StationaryPoint {
  p: Point
  f: number
  type: PointType
  /** It stands for a whole curve or surface of solutions with this value of f. */
  isCurve: boolean
}

/**
 * The points of the box, or of a region in it, where ∇f = 0, by x and then y, each with the determinant `D` of its
 * Hessian.
 */
export function* findCriticalPoints(f: Differentiable, box: Range[], isInRegion = (_: Point) => true) {
  const size = sizeOf(box)
  const system: System = (p) => {
    const { gradient, H } = f.expand(p)
    return gradient.map((slope, i) => scaledEquation(slope, H[i]!))
  }
  const isInBox = (p: Point) =>
    isInRegion(p) && box.every(([from, to], i) => p[i]! >= from - 1e-9 * size && p[i]! <= to + 1e-9 * size)
  // Far from a bell everything underflows to 0. That is no critical point, unless f is level all over.
  const isLevel = (p: Point) => {
    const { gradient, H } = f.expand(p)
    return largestEntry([gradient, ...H]) < 1e-280
  }
  const starts = startsIn(box)
  const isConstant = starts.every(isLevel)
  const found = yield* gather(f, system, starts, size, {
    solve(start) {
      const p = newton(system, start, size)
      return p && isInBox(p) && (isConstant || !isLevel(moved(p, [1, 0.7, 0.4], 0.01 * size))) ? p : null
    },
    classify: (p) => typeByCurvatures((q) => eigenvalues(f.expand(q).H), p, size) ?? 'degenerado',
  })
  const order = (a: Point, b: Point) => moved(a, b, -1).find((gap) => Math.abs(gap) > 1e-9 * size) ?? 0
  return found
    .map((point) => ({ ...point, D: point.type === 'degenerado' ? 0 : determinantOf(f.expand(point.p).H) }))
    .sort((a, b) => order(a.p, b.p))
}

/** The solutions of ∇f = Σλₖ∇gₖ, gₖ = 0 that are reached from the box, and the singular points, by increasing f. */
export function* solveLagrange(f: Differentiable, constraints: Differentiable[], box: Range[]) {
  const size = sizeOf(box)
  const onConstraints: System = (p) => constraints.map((g) => scaledEquation(g.value(p), g.gradient(p)))
  const system: System = (p) => {
    const { residual, H, normals, slope, bend } = lagrangian(f, constraints, p)
    const unit = bend + slope / size || 1
    return [
      ...residual.map((value, i) =>
        scaledEquation(value, [...H[i]!, ...normals.map((n) => -unit * n[i]!)], unit),
      ),
      ...onConstraints(p).map(({ value, slopes }) => ({
        value,
        slopes: [...slopes, ...normals.map(() => 0)],
      })),
    ]
  }
  const singular = yield* singularPoints(constraints, box)
  const isRegular = (p: Point) => singular.every((other) => distance(other.p, p) > 1e-3 * size)
  const found = yield* gather(f, system, startsIn(box), size, {
    solve(start) {
      const p = newton(system, newton(onConstraints, start, size, 20) ?? start, size, 20)
      return p && isRegular(p) ? p : null
    },
    classify: (p) => typeByCurvatures((q) => curvaturesAlong(f, constraints, q), p, size) ?? 'por decidir',
  })
  return [
    ...found.map((point) => ({ ...point, lambdas: lagrangian(f, constraints, point.p).lambdas })),
    ...singular.map(({ p, isCurve }) => ({
      p,
      isCurve,
      f: f.value(p),
      type: 'singular' as PointType,
      lambdas: constraints.map(() => Number.NaN),
    })),
  ].sort((a, b) => a.f - b.f)
}

/** What is found in the first box that holds any, and the box that was searched last. */
export function* searchBoxes<Found>(boxes: Range[][], find: (box: Range[]) => Generator<void, Found[]>) {
  let [found, searched]: [Found[], Range[]] = [[], []]
  for (searched of boxes) {
    found = yield* find(searched)
    if (found.length) break
  }
  return { found, searched }
}

function determinantOf(A: Dense): number {
  if (!Number.isFinite(largestEntry(A))) return Number.NaN
  const { U, sign } = luDecompose(A, 0)
  return U.reduce<number>((det, row, i) => det * row[i]!, sign)
}

/** Solves from every start, and says each solution, and each curve of them, once. */
function* gather(
  f: Differentiable,
  system: System,
  starts: Point[],
  size: number,
  { solve, classify }: { solve(start: Point): Point | null; classify(p: Point): PointType },
): Generator<void, StationaryPoint[]> {
  const found: StationaryPoint[] = []
  const isUndecided = (type: PointType) => type === 'degenerado' || type === 'por decidir'
  for (const start of starts) {
    yield
    const reached = solve(start)
    if (!reached) continue
    const isNear = ({ p, type }: StationaryPoint) =>
      distance(p, reached) < (isUndecided(type) ? 2e-3 : 1e-6) * size
    if (found.some(isNear)) continue
    const type = classify(reached)
    const p = isUndecided(type) ? rounded(system, reached, size) : reached
    const value = f.value(p)
    if (!Number.isFinite(value)) continue
    // The middle one, as there may be a pole beside the point.
    const nearby = [0.05, -0.05, 0.037, -0.037, 0.061]
      .map((share) => Math.abs(f.value(moved(p, [1, 0.3, 0.6], share * size))))
      .filter(Number.isFinite)
      .sort((a, b) => a - b)
    const noise = 1e-14 * (nearby[nearby.length >> 1] ?? 0)
    const isLevelWith = (other: StationaryPoint) => Math.abs(other.f - value) <= 100 * noise
    if (isUndecided(type) && found.some((other) => other.isCurve && isLevelWith(other))) continue
    const isCurve = isUndecided(type) && liesOnCurve(system, p, size)
    found.push({ p, f: Math.abs(value) < noise ? 0 : value, type, isCurve })
  }
  return found
}

/** A curvature counts only when it is larger than its change within the uncertainty of the point. */
function typeByCurvatures(curvatures: (p: Point) => number[], p: Point, size: number): PointType | null {
  const around = p.flatMap((x, i) => [1, -1].map((sign) => curvatures(p.with(i, x + sign * 3e-5 * size))))
  const signs = curvatures(p).map((value, k) =>
    around.every((other) => Math.abs(value) > 2 * Math.abs(other[k]! - value)) ? Math.sign(value) : 0,
  )
  if (signs.includes(1) && signs.includes(-1)) return 'silla'
  if (!signs.length || signs.includes(0)) return null
  return signs[0] === 1 ? 'mínimo' : 'máximo'
}

function eigenvalues(H: Dense, noise = 1e-13 * largestEntry(H)): number[] {
  if (!Number.isFinite(largestEntry(H))) return []
  return jacobiEigen(H).values.map((value) => (Math.abs(value) <= noise ? 0 : value))
}

/** The multipliers that fit best at p, with the gradient (`residual`) and the Hessian of f − Σλₖgₖ. */
function lagrangian(f: Differentiable, constraints: Differentiable[], p: Point) {
  const own = f.expand(p)
  const others = constraints.map((g) => g.expand(p))
  const lengths = others.map(({ gradient }) => Math.hypot(...gradient))
  const normals = others.map(({ gradient }, k) => gradient.map((entry) => entry / lengths[k]!))
  const slope = Math.hypot(...own.gradient)
  const shares = solveLinearSystem(
    product(normals, transpose(normals)),
    normals.map((n) => dot(n, own.gradient)),
  )
  const lambdas = lengths.map((length, k) => (shares?.[k] ?? Number.NaN) / length)
  const combined = (entry: (g: typeof own) => number) => entry(own) - dot(lambdas, others.map(entry))
  return {
    lambdas,
    normals,
    slope,
    bend:
      largestEntry(own.H) +
      dot(
        lambdas.map(Math.abs),
        others.map(({ H }) => largestEntry(H)),
      ),
    residual: p.map((_, i) => combined(({ gradient }) => gradient[i]!)),
    H: tabulate(p.length, p.length, (i, j) => combined(({ H }) => H[i]![j]!)),
  }
}

/** The eigenvalues of that Hessian on the tangent space: their signs are what the bordered Hessian tests. */
function curvaturesAlong(f: Differentiable, constraints: Differentiable[], p: Point): number[] {
  const { H, normals, bend } = lagrangian(f, constraints, p)
  if (!Number.isFinite(largestEntry(H))) return []
  const tangents = transpose(jacobiEigen(product(transpose(normals), normals)).vectors).slice(normals.length)
  return eigenvalues(product(tangents, H, transpose(tangents)), 1e-11 * bend)
}

/** Where the constraints hold and their gradients are dependent. */
function* singularPoints(
  constraints: Differentiable[],
  box: Range[],
): Generator<void, { p: Point; isCurve: boolean }[]> {
  const size = sizeOf(box)
  const [g, other] = constraints as [Differentiable, Differentiable?]
  if (!other) {
    const isZero = (p: Point) =>
      Math.abs(g.value(p)) <=
      1e-9 * Math.max(...p.map((x, i) => Math.abs(g.value(p.with(i, x + 0.01 * size)))))
    return (yield* findCriticalPoints(g, box)).filter(({ p }) => isZero(p))
  }
  const system: System = (p) => {
    const [a, b] = [g.expand(p), other.expand(p)]
    const minor = (i: number, j: number) => {
      const term = (i: number, j: number, k: number) =>
        a.H[i]![k]! * b.gradient[j]! + a.gradient[i]! * b.H[j]![k]!
      const value = a.gradient[i]! * b.gradient[j]! - a.gradient[j]! * b.gradient[i]!
      return scaledEquation(
        value,
        p.map((_, k) => term(i, j, k) - term(j, i, k)),
      )
    }
    return [
      scaledEquation(g.value(p), a.gradient),
      scaledEquation(other.value(p), b.gradient),
      minor(0, 1),
      minor(0, 2),
      minor(1, 2),
    ]
  }
  const found: Point[] = []
  for (const start of startsIn(box).filter((_, k) => k % 5 === 0)) {
    yield
    const reached = newton(system, start, size)
    if (!reached || found.some((p) => distance(p, reached) < 2e-3 * size)) continue
    const p = rounded(system, reached, size)
    if (liesOnCurve(system, p, size)) return [{ p, isCurve: true }]
    if (holds(system, p, size)) found.push(p)
  }
  return found.map((p) => ({ p, isCurve: false }))
}
