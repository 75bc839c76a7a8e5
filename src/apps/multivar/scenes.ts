/** What is handed to the 3D graphing app. */

import type { Formula } from '../../engines/numeric/formula.ts'
import { withGreekSigns } from '../../engines/tree/names.ts'
import type { ExprPlot3dPayload as Item } from '../../shell/bus.ts'
import type { IntegralSetup } from './analysis/integrals.ts'
import type { Range } from './analysis/reading.ts'

export interface Scene {
  items: Item[]
  box?: { x: Range; y: Range; z: Range }
}

export const FLAT = { cmap: 'uniforme', color: 1 }

/** A number in a line of that app, which would read the e of 1e-7 as Euler's. */
export const plain = (x: number) => String(Number(x.toPrecision(10))).replace(/e\+?(.*)/, '*10^($1)')
export const plainPoint = (p: number[]) => `(${p.map(plain).join(', ')})`
export const around = (centre: number, reach: number): Range => [centre - reach, centre + reach]

/** A box for the surface z = f that is not much taller than wide; a taller one is cut about `centre`. */
export function surfaceBox(f: (x: number, y: number) => number, x: Range, y: Range, centre = Number.NaN) {
  const at = ([from, to]: Range, k: number) => from + ((to - from) * k) / 24
  const values = Array.from({ length: 625 }, (_, k) => f(at(x, k % 25), at(y, Math.floor(k / 25)))).filter(
    Number.isFinite,
  )
  let [lo, hi] = [Math.min(...values), Math.max(...values)]
  if (!(hi > lo)) [lo, hi] = around(values[0] ?? 0, 1)
  const side = Math.max(x[1] - x[0], y[1] - y[0])
  if (hi - lo > 2 * side) [lo, hi] = around(Number.isFinite(centre) ? centre : (lo + hi) / 2, side)
  // Three digits of the width: three of the ends would close a narrow range that is far from 0.
  const short = ([from, to]: Range) => {
    const unit = 10 ** (Math.floor(Math.log10(to - from)) - 2)
    return [from, to].map((end) => Number((Math.round(end / unit) * unit).toPrecision(14))) as Range
  }
  return { x: short(x), y: short(y), z: short([lo - 0.08 * (hi - lo), hi + 0.08 * (hi - lo)]) }
}

/** The least box that holds the points, with a tenth to spare. */
export function boxAround(points: number[][]): Scene['box'] {
  const [x, y, z] = [0, 1, 2].map((axis): Range => {
    const places = points.map((p) => p[axis]!).filter(Number.isFinite)
    const [lo, hi] = [Math.min(...places), Math.max(...places)]
    const spare = (hi - lo) / 10 || 1
    return [lo - spare, hi + spare]
  })
  return [x, y, z].flat().every(Number.isFinite) ? { x: x!, y: y!, z: z! } : undefined
}

export const cornersOf = ({ x, y, z }: NonNullable<Scene['box']>) =>
  [0, 1].map((end) => [x[end]!, y[end]!, z[end]!])

/** Points all over the solid; of a double integral, over its region and over the graph of its integrand. */
export function integralPoints({ bounds, argumentsAt, f }: IntegralSetup): number[][] {
  const spread = (points: number[][], { lo, hi }: (typeof bounds)[number]) =>
    points.flatMap((at) =>
      Array.from({ length: 13 }, (_, k) => [...at, lo(...at) + ((hi(...at) - lo(...at)) * k) / 12]),
    )
  const places = bounds.reduce(spread, [[]]).map(argumentsAt)
  if (bounds.length === 3) return places
  return places.flatMap((values) => [0, f.fn(...values)].map((z) => [values[0]!, values[1]!, z]))
}

/** The integrand over its region, or the faces of the solid. */
export function integral3dItems({ kind, f, limits, map }: IntegralSetup): Item[] {
  type Limit = (typeof limits)[number]
  const [first, second, third] = limits as [Limit, Limit, Limit]
  const range = ({ name, lo, hi }: Limit) => `${withGreekSigns(name)}=${lo.graphText}..${hi.graphText}`
  // The second variable runs between its limits as u goes from 0 to 1, and the first is v.
  const inV = (formula: Formula) => formula.graphTextWith({ [first.name]: 'v' })
  const [lo, hi] = [inV(second.lo), inV(second.hi)]
  const swept = lo === '0' ? `(${hi})*u` : `(${lo}) + ((${hi}) - (${lo}))*u`
  const sweep = { [first.name]: 'v', [second.name]: swept }
  const surface = (coordinates: string[]) =>
    `(${coordinates.join(', ')}) ; u=0..1 ; v=${first.lo.graphText}..${first.hi.graphText}`
  if (kind === 'cart2') {
    const ranges = `${range(first)} ; ${range(second)}`
    return [
      { expr: `z = ${f.graphText} ; ${ranges}`, opacity: 0.85 },
      { expr: `z = 0 ; ${ranges}`, opacity: 0.5, ...FLAT },
    ]
  }
  if (limits.length === 2) {
    const [x, y] = map.map((formula) => formula.graphTextWith(sweep)) as [string, string]
    const height = f.graphTextWith({ ...sweep, x, y })
    return [
      { expr: surface([x, y, height]), opacity: 0.85 },
      { expr: surface([x, y, '0']), opacity: 0.5, ...FLAT },
    ]
  }
  const ends =
    kind === 'sph' && !third.lo.uses.length && third.lo.fn() === 0 ? [third.hi] : [third.lo, third.hi]
  return ends.map((end, k) => ({
    expr: surface(
      map.map((formula) => formula.graphTextWith({ ...sweep, [third.name]: end.graphTextWith(sweep) })),
    ),
    opacity: k ? 0.55 : 0.7,
    color: k,
  }))
}
