/** The solutions of a system in a box, by Newton's method from many starts. Every tolerance is a share of the box. */
import { dot, transpose } from '../../../domain/linear-algebra/dense.ts'
import { jacobiSVD } from '../../../domain/linear-algebra/jacobi.ts'
import { distance, moved, type Point } from './derivatives.ts'
import type { Range } from './reading.ts'

/**
 * One equation near a point: value + slopes·step = 0, scaled so that its value is about a distance. Slopes beyond the
 * point's coordinates belong to unknowns that are not kept.
 */
export type Equation = { value: number; slopes: number[] }
export type System = (p: Point) => Equation[]

export function scaledEquation(value: number, slopes: number[], unit = Math.hypot(...slopes)): Equation {
  if (unit === 0) return { value: value === 0 ? 0 : Number.NaN, slopes }
  return { value: value / unit, slopes: slopes.map((slope) => slope / unit) }
}

export const sizeOf = (box: Range[]) => Math.max(...box.map(([from, to]) => to - from)) / 2

/** A grid over the box and a finer one about its centre, both off the axes of symmetry. */
export function startsIn(box: Range[]): Point[] {
  const grid = (count: number, share: number) =>
    box.reduce<Point[]>(
      (points, [from, to], axis) => {
        const at = (k: number) =>
          (from + to) / 2 + share * (to - from) * ((k + 0.41 + 0.07 * axis) / count - 0.5)
        return points.flatMap((p) => Array.from({ length: count }, (_, k) => [...p, at(k)]))
      },
      [[]],
    )
  return box.length === 2
    ? [...grid(15, 1), ...grid(7, 0.2), ...grid(3, 0.02)]
    : [...grid(6, 1), ...grid(4, 0.2)]
}

export const holds = (system: System, p: Point, size: number) =>
  system(p).every(({ value }) => Math.abs(value) <= 1e-8 * size)

/**
 * Refines until the step is small: a small residual is no sign of a solution where a function dies away. Least squares
 * give the step, so that it also lands on a curve of solutions. A multiple solution is approached slowly, hence the count.
 */
export function newton(system: System, start: Point, size: number, reach = 3): Point | null {
  let p = start
  let previous = start
  let length = Number.POSITIVE_INFINITY
  for (let round = 0; round < 160 && length > 1e-13 * size; round++) {
    const equations = system(p)
    if (!equations.every(({ value, slopes }) => Number.isFinite(value + Math.hypot(...slopes)))) {
      if (p === start) return null
      p = moved(previous, moved(p, previous, -1), 0.5)
      continue
    }
    const step = leastSquaresStep(equations).slice(0, p.length)
    length = Math.hypot(...step)
    previous = p
    p = moved(p, step, Math.min(1, size / 2 / length))
    if (distance(p, start) > reach * size || (round > 40 && length > 0.05 * size)) return null
  }
  if (!(length <= 1e-6 * size && holds(system, p, size))) return null
  const snapped = p.map((x) => (Math.abs(x) < 1e-11 * size ? 0 : x))
  return holds(system, snapped, size) ? snapped : null
}

/** A multiple solution is known to few digits: the round point next to it, if that solves the system too. */
export function rounded(system: System, p: Point, size: number): Point {
  const unit = 10 ** (Math.floor(Math.log10(size)) - 2)
  const round = p.map((x) => Number((Math.round(x / unit) * unit).toPrecision(14)) + 0)
  return distance(round, p) < 1e-3 * size && holds(system, round, size) ? round : p
}

/** Whether there are other solutions all along some direction from this one. */
export function liesOnCurve(system: System, p: Point, size: number): boolean {
  // Where lines of solutions cross, as the axes do for x²y², Newton's method leads to the crossing from anywhere off them.
  const directions = [0.13, 0, 1, -1].flatMap((skew) =>
    p.flatMap((_, i) => [1, -1].map((sign) => p.map((_, k) => sign * (k === i ? 1 : skew)))),
  )
  const leadsToAnother = (direction: number[], away: number) => {
    const other = newton(system, moved(p, direction, away), size)
    return other !== null && distance(other, p) > away / 4 && distance(other, p) < 2 * away
  }
  return directions.some((direction) =>
    [0.005, 0.025].every((share) => leadsToAnother(direction, share * size)),
  )
}

function leastSquaresStep(equations: Equation[]): number[] {
  const { U, S, V } = jacobiSVD(equations.map(({ slopes }) => slopes))
  const values = equations.map(({ value }) => value)
  const weights = transpose(U).map((column, k) => (S[k]! > 1e-11 * S[0]! ? -dot(column, values) / S[k]! : 0))
  return V.map((row) => dot(row, weights))
}
