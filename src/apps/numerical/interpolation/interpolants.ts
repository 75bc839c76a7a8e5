/** Curves through given points. All throw when the points are too few, too many, or two share an abscissa. */
import { maxAbs } from '../../../engines/numeric/numerical-tools.ts'
import type { RealFunction } from '../real-function.ts'

/** Lagrange's form, written with barycentric weights: it stays accurate where Newton's form loses all its digits. */
export function lagrangeInterpolation(xs: number[], ys: number[]): RealFunction {
  checkNodes(xs, ys)
  // In this unit the products of distances neither overflow nor vanish.
  const unit = (Math.max(...xs) - Math.min(...xs)) / 4
  const distances = (x: number, but = -1) =>
    xs.reduce((all, xj, j) => (j === but ? all : (all * (x - xj)) / unit), 1)
  const weighted = xs.map((x, i) => ys[i]! / distances(x, i))
  return (x) =>
    ys[xs.indexOf(x)] ??
    distances(x) * weighted.reduce((sum, term, i) => sum + (term * unit) / (x - xs[i]!), 0)
}

/** `table[k][i]` is f[xᵢ, …, xᵢ₊ₖ], and `coeffs[k]` the coefficient of xᵏ; 0 when it is only rounding. */
export function newtonDividedDifferences(
  xs: number[],
  ys: number[],
): { table: number[][]; coeffs: number[] } {
  checkNodes(xs, ys)
  const table = [ys]
  let sizes = ys.map(Math.abs)
  for (let k = 1; k < xs.length; k++) {
    const level = table.at(-1)!
    const width = (i: number) => xs[i + k]! - xs[i]!
    sizes = sizes.slice(1).map((size, i) => (size + sizes[i]!) / Math.abs(width(i)))
    const differences = sizes.map((_, i) => (level[i + 1]! - level[i]!) / width(i))
    table.push(differences.map((value, i) => (Math.abs(value) <= 2 * Number.EPSILON * sizes[i]! ? 0 : value)))
  }
  let coeffs: number[] = []
  for (let k = xs.length - 1; k >= 0; k--) {
    const inner = coeffs
    coeffs = [table[k]![0]!, ...inner].map((lower, power) => lower - xs[k]! * (inner[power] ?? 0))
  }
  // A term is judged by its size over the nodes.
  const terms = coeffs.map((coefficient, power) => Math.abs(coefficient) * maxAbs(xs) ** power)
  const noise = Math.min(1e-12 * maxAbs(terms), 1e-9 * maxAbs(ys))
  return { table, coeffs: coeffs.map((coefficient, power) => (terms[power]! <= noise ? 0 : coefficient)) }
}

/** a + b(x − x0) + c(x − x0)² + d(x − x0)³ from x0 to x1. */
export type SplineSegment = Record<'x0' | 'x1' | 'a' | 'b' | 'c' | 'd', number>

/** The second derivative is 0 at both ends. Beyond them the outer cubics go on. */
export function naturalCubicSpline(
  givenXs: number[],
  givenYs: number[],
): { segments: SplineSegment[]; evaluate: RealFunction } {
  checkNodes(givenXs, givenYs)
  const points = givenXs.map((x, i) => ({ x, y: givenYs[i]! })).sort((p, q) => p.x - q.x)
  const chords = points.slice(1).map(({ x, y }, i) => {
    const { x: x0, y: a } = points[i]!
    return { x0, x1: x, a, h: x - x0, slope: (y - a) / (x - x0) }
  })
  const sweep = [{ mu: 0, z: 0 }]
  for (const [i, { h, slope }] of chords.slice(1).entries()) {
    const [before, { mu, z }] = [chords[i]!, sweep[i]!]
    const pivot = 2 * (before.h + h) - before.h * mu
    sweep.push({ mu: h / pivot, z: (3 * (slope - before.slope) - before.h * z) / pivot })
  }
  const segments: SplineSegment[] = []
  for (const [i, { x0, x1, a, h, slope }] of [...chords.entries()].reverse()) {
    const next = segments[0]?.c ?? 0
    const c = sweep[i]!.z - sweep[i]!.mu * next
    segments.unshift({ x0, x1, a, b: slope - (h * (next + 2 * c)) / 3, c, d: (next - c) / (3 * h) })
  }
  function evaluate(x: number) {
    const { x0, a, b, c, d } = segments.find(({ x1 }) => x <= x1) ?? segments.at(-1)!
    return a + (x - x0) * (b + (x - x0) * (c + (x - x0) * d))
  }
  return { segments, evaluate }
}

export const equispacedNodes = (n: number, a: number, b: number) =>
  Array.from({ length: n }, (_, i) => (a * (n - 1 - i) + b * i) / (n - 1))

/** The zeros of Tₙ, from left to right. Written with the sine, the middle one is exactly the centre. */
export const chebyshevNodes = (n: number, a: number, b: number) =>
  Array.from(
    { length: n },
    (_, i) => (a + b) / 2 + ((b - a) / 2) * Math.sin((Math.PI * (2 * i + 1 - n)) / (2 * n)),
  )

/** The largest |f − p| among 2001 points of [a, b], those without a value left out. */
export function maxInterpolationError(f: RealFunction, p: RealFunction, a: number, b: number): number {
  return maxAbs(equispacedNodes(2001, a, b).map((x) => f(x) - p(x) || 0))
}

const MOST_NODES = 100

function checkNodes(xs: number[], ys: number[]) {
  if (xs.length !== ys.length)
    throw new Error(`Hay ${xs.length} nodos y ${ys.length} valores: deben coincidir.`)
  if (xs.length < 2 || xs.length > MOST_NODES) throw new Error(`Hacen falta entre 2 y ${MOST_NODES} puntos.`)
  const repeated = xs.find((x, i) => xs.indexOf(x) < i)
  if (repeated !== undefined) throw new Error(`El nodo x = ${repeated} está repetido.`)
}
