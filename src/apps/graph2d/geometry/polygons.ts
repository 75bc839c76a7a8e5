import type { Viewport } from '../../../kit/plot/viewport.ts'
import type { LogAxes } from './log-axes.ts'
import type { Polyline, Work } from './polylines.ts'

type OfX = (x: number) => number

/** A closed outline in the coordinates of the view, over (1) or under (−1) the second curve. */
export interface SignedPolygon {
  pts: Polyline
  sign: 1 | -1
}

/** What can be seen of the area between f and g from a to b, cut wherever they cross and into equal `strips`. */
export function* polygonsBetween(
  f: OfX,
  g: OfX,
  [a, b]: readonly [number, number],
  vp: Viewport,
  axes: LogAxes,
  strips = 1,
): Work<SignedPolygon[]> {
  const polys: SignedPolygon[] = []
  const [bottom, top] = [vp.toWorldY(2 * vp.height), vp.toWorldY(-vp.height)]
  const height = (y: number) => Math.min(top, Math.max(bottom, axes.ly && y <= 0 ? bottom : axes.fy(y)))
  const place = (x: number) => (axes.lx && x <= 0 ? Number.NEGATIVE_INFINITY : axes.fx(x))
  const [lo, hi] = [Math.min(a, b), Math.max(a, b)]
  const count = (place(hi) - place(lo)) * vp.sx > 3 * strips ? strips : 1

  for (let strip = 0; strip < count; strip++) {
    // Just inside: at the very border a step function already belongs to the next strip.
    const from = Math.max(vp.toWorldX(-4), place(lo + ((hi - lo) * (strip + 1e-9)) / count))
    const to = Math.min(vp.toWorldX(vp.width + 4), place(lo + ((hi - lo) * (strip + 1 - 1e-9)) / count))
    if (!(from < to)) continue
    let upper: number[] = []
    let lower: number[][] = []
    let last = { u: from, y: 0, gap: 0 }
    const close = () => {
      if (lower.length > 1)
        polys.push({ pts: [...upper, ...lower.reverse().flat()], sign: last.gap < 0 ? -1 : 1 })
      ;[upper, lower] = [[], []]
    }
    const add = (u: number, y: number, base: number) => {
      upper.push(u, y)
      lower.push([u, base])
    }
    const steps = Math.max(2, Math.ceil(((to - from) * vp.sx) / 1.5))
    for (let k = 0; k <= steps; k++) {
      if (k % 32 === 0) yield
      const u = from + ((to - from) * k) / steps
      const [y, base] = [f(axes.ix(u)), g(axes.ix(u))]
      const gap = y - base
      if (Number.isNaN(gap)) {
        close()
        continue
      }
      if (gap * last.gap < 0 && upper.length) {
        const part = last.gap / (last.gap - gap) || 0
        const [at, level] = [last.u + (u - last.u) * part, height(last.y + (base - last.y) * part)]
        add(at, level, level)
        close()
        add(at, level, level)
      }
      add(u, height(y), height(base))
      last = { u, y: base, gap: gap || last.gap * Number.EPSILON }
    }
    close()
  }
  return polys
}

/** The sector that r sweeps between two angles. */
export function* polarSector(
  r: OfX,
  [a, b]: readonly [number, number],
  axes: LogAxes,
): Work<SignedPolygon[]> {
  if (axes.active) return []
  const steps = Math.max(64, Math.min(4000, Math.ceil((Math.abs(b - a) / (2 * Math.PI)) * 720)))
  const pts = [0, 0]
  for (let k = 0; k <= steps; k++) {
    if (k % 32 === 0) yield
    const angle = a + ((b - a) * k) / steps
    const radius = r(angle)
    if (Number.isFinite(radius)) pts.push(radius * Math.cos(angle), radius * Math.sin(angle))
  }
  return [{ pts, sign: 1 }]
}
