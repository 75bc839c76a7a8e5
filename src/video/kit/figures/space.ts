import { type Ctx, type Faded, layer, type Point } from '../canvas.ts'
import { VIDEO_COLORS as V, vtMixColor } from '../palette.ts'
import { vtClamp, vtLerp } from '../timing.ts'

/** A point in space, z upwards; or one in the frame, with its depth. */
export type Point3 = readonly [x: number, y: number, z: number]
export type Projection = (x: number, y: number, z: number) => Point3

export interface ViewOptions {
  /** Radians: the turn about the vertical, and how far from above it is seen. */
  giro?: number
  elev?: number
  /** Where the origin is, and the length of a unit. */
  cx?: number
  cy?: number
  escala?: number
  /** Stretches heights. */
  zEsc?: number
}

/** A view in gentle perspective. What it gives is farther the greater its third number. */
export function vtProjection({
  giro = 0.6,
  elev = 0.55,
  cx = 640,
  cy = 360,
  escala = 90,
  zEsc = 1,
}: ViewOptions = {}): Projection {
  const [cos, sin, cosUp, sinUp] = [Math.cos(giro), Math.sin(giro), Math.cos(elev), Math.sin(elev)]
  return (x, y, z) => {
    const away = x * sin + y * cos
    const depth = away * cosUp - z * zEsc * sinUp
    const scale = escala / (1 + 0.06 * depth)
    return [cx + (x * cos - y * sin) * scale, cy - (away * sinUp + z * zEsc * cosUp) * scale, depth]
  }
}

/** Where a point of space is seen. */
export function projected(proy: Projection, point: Point3): Point {
  const [x, y] = proy(...point)
  return [x, y]
}

/** A polygon whose corners have been projected. */
export interface Face {
  corners: readonly Point3[]
  fill: string
}

export interface FacesOptions extends Faded {
  /** The colour of the faces' edges. */
  borde?: string
}

/** Paints the farthest first, so that near faces hide them. One with a corner that is not finite is left out. */
export function drawFaces(
  ctx: Ctx,
  faces: readonly Face[],
  { a = 1, borde = 'rgba(12,16,18,.25)' }: FacesOptions = {},
): void {
  layer(ctx, a, () => {
    const sorted = faces
      .map((face) => ({
        face,
        depth: face.corners.reduce((sum, corner) => sum + corner[2], 0) / face.corners.length,
      }))
      .filter(({ depth }) => Number.isFinite(depth))
      .sort((one, other) => other.depth - one.depth)
    ctx.strokeStyle = borde
    ctx.lineWidth = 0.6
    for (const { face } of sorted) {
      ctx.beginPath()
      for (const [x, y] of face.corners) ctx.lineTo(x, y)
      ctx.closePath()
      ctx.fillStyle = face.fill
      ctx.fill()
      ctx.stroke()
    }
  })
}

/** From low to high, as the apps colour a surface on the light screen. */
export const HEIGHT_COLORS = ['#2a5fe8', '#24aee0', '#1fc9a0', '#e3c035', '#e0561f']

export interface MeshOptions extends ViewOptions, FacesOptions {
  /** Faces along each side: 26. The cost of a frame grows with its square. */
  n?: number
  /** From the lowest faces to the highest. */
  colores?: readonly string[]
}

/** A parametric surface, for `u` and `v` from 0 to 1, coloured by height. Returns its view, to draw more in it. */
export function vtMesh(
  ctx: Ctx,
  at: (u: number, v: number) => Point3,
  options: MeshOptions = {},
): { proy: Projection } {
  const { a = 1, n = 26, colores = [V.p1, V.p6, V.p3, V.p5, V.p2] } = options
  const proy = vtProjection(options)
  if (a <= 0) return { proy }
  const points = Array.from({ length: (n + 1) ** 2 }, (_, i) =>
    at((i % (n + 1)) / n, Math.floor(i / (n + 1)) / n),
  )
  const projected = points.map((point) => proy(...point))
  const heights = points.map(([, , z]) => z).filter(Number.isFinite)
  const low = Math.min(...heights)
  const range = Math.max(...heights) - low || 1
  const shades = Array.from({ length: 65 }, (_, i) => colorAlong(colores, i / 64))
  const faces = Array.from({ length: n * n }, (_, cell): Face => {
    const first = cell + Math.floor(cell / n)
    const corners = [first, first + 1, first + n + 2, first + n + 1]
    const height = corners.reduce((sum, i) => sum + points[i]![2], 0) / 4
    return {
      corners: corners.map((i) => projected[i]!),
      fill: shades[Math.round((64 * (height - low)) / range)]!,
    }
  })
  drawFaces(ctx, faces, options)
  return { proy }
}

type Range = readonly [from: number, to: number]

/** The surface z = f(x, y), over the square from −2 to 2 unless told otherwise. */
export function vtSurface(
  ctx: Ctx,
  f: (x: number, y: number) => number,
  { xr = [-2, 2], yr = [-2, 2], ...options }: MeshOptions & { xr?: Range; yr?: Range } = {},
): { proy: Projection } {
  const at = (u: number, v: number): Point3 => {
    const [x, y] = [vtLerp(...xr, u), vtLerp(...yr, v)]
    return [x, y, f(x, y)]
  }
  return vtMesh(ctx, at, options)
}

/** The colour a fraction `t` along a scale of two or more. */
export function colorAlong(colors: readonly string[], t: number): string {
  const place = vtClamp(t) * (colors.length - 1)
  const i = Math.min(colors.length - 2, Math.floor(place))
  return vtMixColor(colors[i]!, colors[i + 1]!, place - i)
}
