/** A region that turns about an axis, placed in the world: its outline, its slices and its lines for the 3D graphs. */

import type { Point } from '../../../domain/geometry/points.ts'
import type { RevolutionCasInput } from './exact.ts'
import { type Region, regionSliceAt, spread } from './region.ts'

export interface Revolution extends RevolutionCasInput {
  /** Of the axis, in the world. */
  isHorizontal: boolean
}

export const toWorld = (variable: string, [u, w]: Point): Point => (variable === 'x' ? [u, w] : [w, u])

/** Along F and back along G, in (u, w). The points crowd at the ends, where a curve may stand upright. */
export function outlineOf({ F, G, a, b }: Region, steps: number): Point[] {
  const places = spread(0, Math.PI / 2, steps).map((angle) => a + (b - a) * Math.sin(angle) ** 2)
  const points = [...places.map((u): Point => [u, F(u)]), ...places.reverse().map((u): Point => [u, G(u)])]
  return points.filter(([, w]) => Number.isFinite(w))
}

/** The rectangles of the slice that lies `share` of the way through the region: across u, or else across w. */
export function sliceOf({ region, u }: Revolution, acrossU: boolean, share: number): Point[][] {
  const [lo, hi] = acrossU ? [region.a, region.b] : [region.wmin, region.wmax]
  const thickness = (hi - lo) / 30
  const from = lo + share * (hi - lo - thickness)
  const [middle, to] = [from + thickness / 2, from + thickness]
  const rectangle = (u0: number, u1: number, w0: number, w1: number) =>
    (
      [
        [u0, w0],
        [u1, w0],
        [u1, w1],
        [u0, w1],
      ] as const
    ).map((corner) => toWorld(u, corner))
  if (acrossU) return [rectangle(from, to, region.F(middle), region.G(middle))]
  return regionSliceAt(region, middle)
    .slice(0, 20)
    .map(({ p, q }) => rectangle(p, q, from, to))
}

/** The surface that each curve sweeps. A vertical axis becomes the z axis there. */
export function surfaceLines({
  region,
  F,
  G,
  a,
  b,
  k,
  u,
  axis,
  isHorizontal,
}: Revolution): { expr: string; opacity?: number }[] {
  const [from, to] = [a?.graphText ?? region.a, b?.graphText ?? region.b]
  if (u === 'x' && isHorizontal && axis.k === 0) {
    const line = (curve: typeof F) => `rev(${curve.graphText}, ${from}, ${to})`
    return [{ expr: line(F) }, ...(G.graphText === '0' ? [] : [{ expr: line(G), opacity: 0.45 }])]
  }
  return [F, G].map((curve, i) => {
    const height = `(${curve.graphTextWith({ [u]: 'u' })})`
    const [X, Y] = u === 'x' ? ['u', height] : [height, 'u']
    const radius = axis.k ? `(${isHorizontal ? Y : X} - (${k.graphText}))` : isHorizontal ? Y : X
    const across = `${axis.k ? `${k.graphText} + ` : ''}${radius}*cos(v)`
    const point = isHorizontal ? [X, `${radius}*sin(v)`, across] : [across, `${radius}*sin(v)`, Y]
    return {
      expr: `(${point.join(', ')}) ; u=${from}..${to} ; v=0..2pi`,
      opacity: i ? 0.45 : 0.85,
    }
  })
}
