import { integrate } from '../../../engines/numeric/analysis/integral.ts'
import { findLandmarks } from '../../../engines/numeric/analysis/landmarks.ts'
import type { Tree } from '../../../engines/tree/tree.ts'
import { TOO_COSTLY, withinTime } from '../geometry/time-limit.ts'
import { writtenFormula } from '../language/equations.ts'
import { compileNumbers, type Values } from '../language/formula.ts'
import { collectNames } from '../language/line.ts'
import type { Inliner } from '../language/user-functions.ts'
import { INTEGRAL_FAILURES } from '../numbers.ts'
import { type CurveFigure, compileFigure, type FunctionFigure } from './figure.ts'

type OfX = (x: number) => number

/** What `area(…)` shades: between f and g, or with `polar` the sector that r = f(θ) sweeps. */
export interface RegionFigure {
  kind: 'region'
  polar: boolean
  f: OfX
  g: OfX
  /** From where to where, or why that cannot be said. */
  limits: [a: number, b: number] | string
  /** The one or two curves as the user wrote them. */
  texts: string[]
  /** Of a Riemann sum. */
  strips?: number
}

export type RegionAnalysis = { error: string } | { signed: number; abs: number; cuts: number[] }

export function compileRegion(args: Tree[], { curveOf, inlineCalls }: Inliner, strips?: number) {
  const curves = args.slice(0, args.length % 2 ? 1 : 2).map((arg) => ({ arg, ...curveOf(arg) }))
  const { kind } = curves[0]!.line
  if (kind !== 'polar' && kind !== 'function') {
    throw new Error('El área necesita funciones y = f(x) o una curva polar r = f(θ).')
  }
  if (kind === 'polar' && curves.length > 1) throw new Error('Área polar: area(r, θ1, θ2) o area(r).')
  const figures = curves.map(({ line }) => {
    if (line.kind !== kind) throw new Error('El área entre curvas necesita dos funciones y = f(x).')
    return compileFigure(line) as (values: Values) => FunctionFigure | CurveFigure
  })
  const names = new Set(curves.flatMap(({ line }) => line.params))
  const limits = args.slice(curves.length).map((arg) => inlineCalls(arg))
  for (const limit of limits) collectNames(limit, names)
  const bounds = compileNumbers(limits)
  const texts = curves.map(({ arg, name }) => (name ? `${name}(x)` : writtenFormula(arg)))

  function figure(values: Values): RegionFigure {
    const [first, second] = figures.map((make) => make(values)) as [
      FunctionFigure | CurveFigure,
      FunctionFigure?,
    ]
    const given = bounds(values)
    const f = first.kind === 'function' ? first.f : first.r!
    const g = second?.f ?? (() => 0)
    const found = given.length
      ? given
      : first.kind === 'function'
        ? enclosingCrossings(f, second?.f)
        : [first.tmin, first.tmax]
    const [a = 0, b = 0] = typeof found === 'string' ? [] : found
    const invalid = kind === 'polar' ? 'Límites de θ no válidos.' : 'Límites no válidos.'
    const limits =
      typeof found === 'string'
        ? found
        : Number.isFinite(b - a) && a !== b
          ? ([a, b] as [number, number])
          : invalid
    return { kind: 'region', polar: kind === 'polar', f, g, limits, texts, strips }
  }
  return { params: [...names].sort(), figure }
}

/** The integral from a to b, the area without signs, and where the curves cross, if they do so in between. */
export function analyzeRegion({ polar, f, g, limits }: RegionFigure): RegionAnalysis {
  if (typeof limits === 'string') return { error: limits }
  const [a, b] = limits
  const analysis = withinTime((timed): RegionAnalysis => {
    const height = timed(polar ? sweptBy(f) : (x) => f(x) - g(x))
    const whole = integrate(height, a, b)
    if (whole.kind !== 'value') return { error: INTEGRAL_FAILURES[whole.kind] }
    if (polar) return { signed: Math.abs(whole.value), abs: Math.abs(whole.value), cuts: [] }
    const margin = 1e-9 * Math.abs(b - a)
    const { roots } = findLandmarks(timed(f), a, b, { minus: g })
    const breaks = roots.filter((x) => x > Math.min(a, b) + margin && x < Math.max(a, b) - margin)
    const size = integrate((x) => Math.abs(height(x)), a, b, { breaks })
    if (size.kind !== 'value') return { error: INTEGRAL_FAILURES[size.kind] }
    const cuts = breaks.length ? roots : []
    return { signed: whole.value, abs: Math.abs(size.value), cuts: a < b ? cuts : cuts.reverse() }
  })
  return analysis ?? { error: TOO_COSTLY }
}

/** The area to each unit of angle. Where there is no radius, as between the loops of a lemniscate, nothing is swept. */
const sweptBy = (r: OfX) => (angle: number) => (r(angle) || 0) ** 2 / 2

/** The first and the last crossing; of curves that go on crossing, the two nearest to the origin. Whatever the view. */
function enclosingCrossings(f: OfX, g?: OfX): number[] | string {
  for (const reach of [100, 10_000]) {
    const roots = withinTime((timed) => findLandmarks(timed(f), -reach, reach, { minus: g }).roots, 60)
    if (!roots) return TOO_COSTLY
    if (roots.length < 2) continue
    if (roots.length <= 8) return [roots[0]!, roots.at(-1)!]
    const after = roots.findIndex((x) => x > 1e-9)
    return after < 0 ? roots.slice(-2) : roots.slice(Math.max(0, after - 1)).slice(0, 2)
  }
  return g
    ? 'Las curvas se cortan menos de dos veces: usa area(f, g, a, b).'
    : 'La curva no corta el eje x dos veces: usa area(f, a, b).'
}
