/** Sums that stand in for an integral, and how far from it they are. */
import { integrate } from '../../../../engines/numeric/analysis/integral.ts'
import type { Formula } from '../../../../engines/numeric/formula.ts'
import { compileJet } from '../../../../engines/numeric/jets.ts'
import {
  gaussLegendreRule,
  rombergIntegrate,
  simpson13,
  simpson38,
  trapezoidRule,
} from '../../../../engines/numeric/quadrature.ts'
import { runAtOnce } from '../../../../engines/slices.ts'

type Real = (x: number) => number

export type SumKind = 'left' | 'right' | 'mid' | 'trap' | 'simpson'

export interface RiemannSum {
  value: number
  /** The width of one subinterval. */
  dx: number
  /** How many subintervals were used: Simpson needs an even number. */
  n: number
  cells: Cell[]
}

/** `h` is f at `xs` for a rectangle. A trapezoid has f(x0) there and f(x1) in `h1`; a parabola also f(xs) in `hm`. */
export interface Cell {
  x0: number
  x1: number
  xs: number
  h: number
  hm?: number
  h1?: number
}

/** A hole changes no integral, but a sum may sample it: there sen x / x counts as 1. */
export function withHolesFilled({ fn, tree }: Formula): Real {
  try {
    const jetAt = compileJet(tree, 'x')
    return (x) => {
      const value = fn(x)
      return Number.isNaN(value) ? jetAt(x, 0)[0]! : value
    }
  } catch {
    return fn // it holds a function that has no series
  }
}

export function riemannSum(f: Real, a: number, b: number, count: number, kind: SumKind): RiemannSum {
  const size = kind === 'simpson' ? 2 : 1
  const length = Math.ceil(Math.max(1, Math.floor(count)) / size)
  // The last end is b itself: one step beyond it, √(1 − x²) has no value.
  const at = (i: number) => (i === length ? b : a + ((b - a) * i) / length)
  const cells = Array.from({ length }, (_, i): Cell => {
    const [x0, x1, middle] = [at(i), at(i + 1), at(i + 0.5)]
    if (kind === 'simpson') return { x0, x1, xs: middle, h: f(x0), hm: f(middle), h1: f(x1) }
    if (kind === 'trap') return { x0, x1, xs: x0, h: f(x0), h1: f(x1) }
    const xs = { left: x0, right: x1, mid: middle }[kind]
    return { x0, x1, xs, h: f(xs) }
  })
  const heights = cells.map(({ h, h1 = h, hm = (h + h1) / 2 }) => (h + 4 * hm + h1) / 6)
  const value = (heights.reduce((sum, height) => sum + height) * (b - a)) / length
  return { value, dx: (b - a) / (length * size), n: length * size, cells }
}

/** The integral that sums are measured against; null when it diverges or cannot be trusted. */
export function referenceIntegral(f: Real, a: number, b: number): number | null {
  const found = integrate(f, a, b, { tol: 1e-12 })
  if (found.kind !== 'value') return null
  return Math.abs(found.value) <= found.error ? 0 : found.value
}

/** Six methods at about the same `n`. Without a reference, `err` is NaN. */
export function compareQuadrature(f: Real, a: number, b: number, n: number) {
  const ref = referenceIntegral(f, a, b)
  const methods: [name: string, n: number | null, rule: (n: number) => { value: number }][] = [
    ['Rectángulos (punto medio)', n, (n) => riemannSum(f, a, b, n, 'mid')],
    ['Trapecio', n, (n) => runAtOnce(trapezoidRule(f, a, b, n))],
    ['Simpson 1/3', n + (n % 2), (n) => runAtOnce(simpson13(f, a, b, n))],
    ['Simpson 3/8', 3 * Math.ceil(n / 3), (n) => runAtOnce(simpson38(f, a, b, n))],
    ['Gauss-Legendre', Math.min(Math.max(n, 2), 20), (n) => gaussLegendreRule(f, a, b, n)],
    ['Romberg', null, () => rombergIntegrate(f, a, b)],
  ]
  const rows = methods.map(([name, n, rule]) => {
    const { value } = rule(n ?? 0)
    return { name, n, value, err: Math.abs(value - (ref ?? Number.NaN)) }
  })
  return { ref, rows }
}
