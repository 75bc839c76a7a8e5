/** A plane region, and what it sweeps when it turns about a line. */
import { revolveMesh } from '../../../../kit/viewer3d/revolve-mesh.ts'
import { spread } from '../../plane/scene.ts'
import { engineFunction } from '../../tools/reading.ts'

type Point = [x: number, y: number]

/** Between two curves, written as the engine writes them: in x, or with `yv` in y, from `a` to `b`. */
export interface Region {
  top: string
  bot: string
  yv: boolean
  a: number
  b: number
}

/** y = k, x = k, or the oblique y = m·x + k. */
export interface Axis {
  kind: 'h' | 'v' | 'o'
  k: number
  m: number
}

export interface Solid extends Region {
  axis: Axis
  /** Only the curve `top` turns. */
  surface: boolean
}

/** Along `top` and back along `bot`; for a surface, a thin band along `top`. */
export function regionOutline(region: Region & { surface?: boolean }, steps = 60): Point[] {
  const { yv, a, b, surface } = region
  const curve = (text: string) => engineFunction(text, [yv ? 'y' : 'x']) ?? (() => Number.NaN)
  const [top, bot] = [curve(region.top), curve(region.bot)]
  // Rounding may put the end of a circle just outside it.
  const places = spread([a + (b - a) * 1e-12, b - (b - a) * 1e-12], steps).filter((s) =>
    Number.isFinite(top(s) + bot(s)),
  )
  const along = (f: (s: number) => number) => places.map((s): Point => (yv ? [f(s), s] : [s, f(s)]))
  const back = surface ? along(top).map(([x, y]): Point => [x + 1e-6, y + 1e-6]) : along(bot)
  return [...along(top), ...back.reverse()]
}

/** The outline turned by `angle` radians. An oblique axis is first laid flat, and the mesh then tilted back. */
export function sweptMesh(
  outline: Point[],
  { kind, k, m }: Axis,
  angle: number,
): ReturnType<typeof revolveMesh> {
  if (kind !== 'o') return revolveMesh(outline, { h: kind === 'h', k }, angle)
  const [cos, sin] = [1 / Math.hypot(1, m), m / Math.hypot(1, m)]
  const flat = outline.map(([x, y]): Point => [x * cos + (y - k) * sin, (y - k) * cos - x * sin])
  const { v, f } = revolveMesh(flat, { h: true, k: 0 }, angle)
  return { v: v.map(([x, y, z]) => [x * cos - y * sin, k + x * sin + y * cos, z]), f }
}

/** The piece of the axis that lies beside the outline, and a quarter more at each end. */
export function axisSegment(outline: Point[], { kind, k, m }: Axis): [Point, Point] {
  const places = outline.map(([x, y]) => (kind === 'v' ? y : (x + m * (y - k)) / (1 + m * m)))
  const [lo, hi] = [Math.min(...places), Math.max(...places)]
  const at = (t: number): Point => (kind === 'v' ? [k, t] : [t, m * t + k])
  return [at(lo - (hi - lo) / 4), at(hi + (hi - lo) / 4)]
}
