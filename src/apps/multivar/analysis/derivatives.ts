import { dot, tabulate } from '../../../domain/linear-algebra/dense.ts'
import type { Formula } from '../../../engines/numeric/formula.ts'
import { compileJetOfSeveral, type Jet } from '../../../engines/numeric/jets.ts'

export type Point = number[]

/** A function with its derivatives. They are NaN where they do not exist, as at a corner. */
export interface Differentiable {
  value(p: Point): number
  gradient(p: Point): number[]
  expand(p: Point): { gradient: number[]; H: number[][] }
  /** Whether the derivatives are exact to rounding. Otherwise they are finite differences. */
  isExact: boolean
}

export function differentiable({ tree, fn }: Formula, variables: string[]): Differentiable {
  const value = (p: Point) => fn(...p)
  const n = variables.length
  let along: (p: Point, direction: number[], order: 1 | 2) => Jet
  let isExact = true
  try {
    const jetOf = compileJetOfSeveral(tree, variables)
    along = (p, d, order) => jetOf(p.map((x, i) => (order === 1 ? [x, d[i]!] : [x, d[i]!, 0])))
  } catch {
    along = (p, d) => byDifferences(value, p, d)
    isExact = false
  }
  const toward = (i: number, j: number) => variables.map((_, k) => Number(k === i || k === j))
  const directions = variables.map((_, i) => variables.map((_, j) => toward(i, j)))
  return {
    value,
    isExact,
    gradient: (p) => p.map((_, i) => along(p, directions[i]![i]!, 1)[1]!),
    expand(p) {
      const axes = p.map((_, i) => along(p, directions[i]![i]!, 2))
      const H = tabulate(n, n, (i) => 2 * axes[i]![2]!)
      for (let i = 0; i < n; i++) {
        for (let j = 0; j < i; j++) {
          const [both, a, b] = [along(p, directions[i]![j]!, 2)[2]!, axes[i]![2]!, axes[j]![2]!]
          const isNoise = Math.abs(both - a - b) < 1e-14 * (Math.abs(a) + Math.abs(b))
          H[i]![j] = H[j]![i] = isNoise ? 0 : both - a - b
        }
      }
      return { gradient: axes.map((jet) => jet[1]!), H }
    },
  }
}

export const moved = (p: Point, direction: readonly number[], by: number) =>
  p.map((x, i) => x + by * direction[i]!)
export const distance = (p: Point, q: Point) => Math.hypot(...moved(p, q, -1))

/** What is said of f at a point. The `plane` z = ax + by + c and `du` are there only where f has a gradient. */
export function derivativeSummary(f: Differentiable, p: Point, direction?: number[] | null) {
  const value = f.value(p)
  const grad = f.gradient(p)
  const reliable = [value, ...grad].every(Number.isFinite)
  const u = direction?.map((entry) => entry / Math.hypot(...direction))
  const c = value - dot(grad, p)
  const isNoise = Math.abs(c) < 1e-14 * Math.abs(value)
  return {
    f: value,
    grad,
    norm: Math.hypot(...grad),
    reliable,
    u,
    du: u && reliable ? dot(grad, u) : undefined,
    plane: reliable && p.length === 2 ? { a: grad[0]!, b: grad[1]!, c: isNoise ? 0 : c } : undefined,
  }
}

/** Five-point differences. The slopes on the two sides must agree too, or there is a corner. */
function byDifferences(f: (p: Point) => number, p: Point, direction: number[]): Jet {
  const step = 2e-4 * (1 + Math.abs(dot(p.map(Math.abs), direction)))
  const [a, b, c, d, e] = [-2, -1, 0, 1, 2].map((k) => f(moved(p, direction, k * step))) as [
    number,
    number,
    number,
    number,
    number,
  ]
  const [left, right] = [a - 4 * b + 3 * c, -e + 4 * d - 3 * c]
  const allowed = 1e-3 * (Math.abs(e - c) + Math.abs(a - c)) + 1e-14 * Math.abs(c)
  if (!(Math.abs(left - right) <= allowed)) return [c, Number.NaN, Number.NaN]
  return [c, (a - e + 8 * (d - b)) / (12 * step), (16 * (b + d) - a - e - 30 * c) / (24 * step * step)]
}
