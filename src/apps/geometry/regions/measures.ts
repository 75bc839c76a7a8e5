import { netSum } from '../../../domain/geometry/cancellation.ts'
import type { LineABC } from '../../../domain/geometry/lines.ts'
import type { Point } from '../../../domain/geometry/points.ts'
import { type Integral, integrate } from '../../../engines/numeric/analysis/integral.ts'
import type { Formula } from '../../../engines/numeric/formula.ts'
import { compileJet } from '../../../engines/numeric/jets.ts'
import { writeNumber } from '../../../engines/text/write-number.ts'
import { type Fn, type Region, spread, undefinedAt } from './region.ts'

/** Fine enough for a closed form to be recognised. */
export const TOLERANCE = 1e-13

export const integrateOver = ({ a, b, cuts }: Region, f: Fn): Integral =>
  integrate(f, a, b, { tol: TOLERANCE, breaks: cuts })

/** An integral that the rest stands on: when it has no value, this throws the reason. */
export function demandValue(integral: Integral) {
  if (integral.kind === 'value') return integral
  if (integral.kind === 'undefined') throw undefinedAt(integral.at)
  throw new Error(
    integral.kind === 'diverges'
      ? `La integral diverge: la función se hace infinita en ${writeNumber(integral.at, 4).text}.`
      : 'La integral no se pudo calcular con precisión: prueba con un intervalo más corto.',
  )
}

/** The stretches between changes of sign of F − G. */
export function signedPieces({ F, G, a, b, cuts }: Region) {
  const pieces: { a: number; b: number; sign: number }[] = []
  for (const [i, to] of [...cuts, b].entries()) {
    const from = cuts[i - 1] ?? a
    const sign = Math.sign(netSum(F((from + to) / 2), -G((from + to) / 2)))
    const last = pieces.at(-1)
    if (last && last.sign * sign >= 0) Object.assign(last, { b: to, sign: last.sign || sign })
    else pieces.push({ a: from, b: to, sign })
  }
  return pieces
}

/**
 * Area and centroid, and Pappus's volume about a line in the region's own coordinates. `V` is null where the theorem
 * does not hold, because the line `crosses` the region, or where there is no centroid.
 */
export function pappusVolume(region: Region, line: LineABC) {
  const { F, G } = region
  const height = (u: number) => Math.abs(F(u) - G(u))
  const area = demandValue(integrateOver(region, height))
  const [xc, yc] = [(u: number) => u, (u: number) => (F(u) + G(u)) / 2].map((arm) => {
    const moment = integrateOver(region, (u) => arm(u) * height(u))
    return moment.kind === 'value' ? moment.value / area.value : Number.NaN
  }) as [number, number]
  const { A, B, C } = line
  const d = Math.abs(netSum(A * xc, B * yc, C)) / Math.hypot(A, B)
  const crosses = liesOnBothSides(region, line)
  const centroid: Point | null = Number.isNaN(xc + yc) ? null : [xc, yc]
  const value = 2 * Math.PI * d * area.value
  const V: Integral | null =
    crosses || !centroid ? null : { kind: 'value', value, error: (value * area.error) / area.value }
  return { area, centroid, d, crosses, V }
}

/** The length of F, or with `radius` the area that it sweeps at that distance from an axis. */
export function alongCurve(region: Region, { tree }: Formula, radius?: Fn): Integral {
  let jet: ReturnType<typeof compileJet>
  try {
    jet = compileJet(tree, 'x')
  } catch {
    return { kind: 'unreliable', estimate: Number.NaN }
  }
  const speed = (x: number) => Math.hypot(1, jet(x, 1)[1]!)
  const f = radius ? (x: number) => 2 * Math.PI * radius(x) * speed(x) : speed
  return integrate(f, region.a, region.b, { tol: TOLERANCE, maxEvaluations: 30_000 })
}

function liesOnBothSides({ F, G, a, b, cuts }: Region, { A, B, C }: LineABC): boolean {
  const middles = [...cuts, b].map((to, i) => ((cuts[i - 1] ?? a) + to) / 2)
  const hair = (b - a) * 1e-7
  const sides = new Set<number>()
  for (const u of [...spread(a + hair, b - hair, 1200), ...middles]) {
    if (!netSum(F(u), -G(u))) continue
    for (const w of [F(u), G(u)]) sides.add(Math.sign(netSum(A * u, B * w, C)))
  }
  return sides.has(1) && sides.has(-1)
}
