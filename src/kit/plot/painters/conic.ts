import { type ConicShape, traceConic } from '../../../domain/geometry/conic-shape.ts'
import type { ConicAnalysis, ConicLineName, ConicPointName } from '../../../domain/geometry/conics.ts'
import type { Point } from '../../../domain/geometry/points.ts'
import type { ThemeColors } from '../theme-colors.ts'
import type { PlaneStyle } from '../tool-plane.ts'
import type { Viewport } from '../viewport.ts'
import { drawLineABC } from './line.ts'
import { drawNamedDot, drawPath } from './plane.ts'

/** What is drawn beside the curve. `foci` stands for all the named points. */
export type ConicShowFlags = Partial<Record<'foci' | 'directrix' | 'asym' | 'axes', boolean>>

export const DEFAULT_SHOW = { foci: true, directrix: true, asym: true, axes: false }

/** A conic with its lines and named points; nothing for a failed analysis. */
export function drawConicAnalysis(
  ctx: CanvasRenderingContext2D,
  vp: Viewport,
  analysis: ConicAnalysis | null,
  colors: ThemeColors,
  { width, labels }: Pick<PlaneStyle, 'width' | 'labels'>,
  { color = colors.series[0]!, show = DEFAULT_SHOW }: { color?: string; show?: ConicShowFlags } = {},
): void {
  if (!analysis?.ok) return
  const second = colors.series[1]!
  for (const line of analysis.lines) {
    const flag = GUIDES[line.label]
    if (!flag) drawLineABC(ctx, vp, line, color, { width })
    else if (show[flag]) {
      drawLineABC(ctx, vp, line, flag === 'directrix' ? second : colors.muted, { dash: [6, 5], width: 1.4 })
    }
  }
  if (analysis.shape) drawConicShape(ctx, vp, analysis.shape, color, width)
  if (!show.foci) return
  const { shape } = analysis
  const points = analysis.points.toSorted((a, b) => NAMES.indexOf(a.label) - NAMES.indexOf(b.label))
  for (const { p, label } of points) {
    const look =
      label === 'F' || label === 'Foco'
        ? { color: second, radius: 5, side: shape?.kind === 'ellipse' ? inwards(shape.origin, p) : undefined }
        : label === 'Centro'
          ? { color: colors.ink }
          : { color }
    // A focus is called F, and Foco where it is the only one.
    const short = label.length > 1 ? label[0] : undefined
    drawNamedDot(ctx, vp, colors, [labels ? label : '', p], { short, ...look })
  }
}

const inwards = (centre: Point, [x, y]: Point) => [centre[0] - x, y - centre[1]] as const

/** Where there is no room for all of them, the last ones go without. */
const NAMES: ConicPointName[] = ['F', 'V', 'B', 'Centro']

/** The curve alone. An open one runs to the edge of the view. */
export function drawConicShape(
  ctx: CanvasRenderingContext2D,
  vp: Viewport,
  shape: ConicShape,
  stroke: string,
  width: number,
): void {
  for (const branch of traceConic(shape, farthestInView(vp, shape.origin))) {
    drawPath(ctx, vp, branch, { stroke, width })
  }
}

/** The distance from a point to the farthest corner of the view. */
export const farthestInView = (vp: Viewport, [x, y]: Point): number =>
  Math.hypot(Math.max(x - vp.xmin, vp.xmax - x), Math.max(y - vp.ymin, vp.ymax - y))

/** The box of `conicLandmarks`. */
export const analysisBounds = (analysis: ConicAnalysis | null) => boundsAround(conicLandmarks(analysis))

/** What a view of the conic should hold: its named points, and the curve as far as it bends. */
export function conicLandmarks(analysis: ConicAnalysis | null): Point[] {
  if (!analysis?.ok) return []
  const { shape, points, lines } = analysis
  const named = points.map(({ p }) => p)
  if (shape) return [...named, ...traceBend(shape).flat()]
  if (named.length) return named
  const feet = lines.map(({ A, B, C }): Point => [(-A * C) / (A * A + B * B), (-B * C) / (A * A + B * B)])
  const [[x0, y0], [x1, y1]] = [feet[0] ?? [0, 0], feet.at(-1) ?? [0, 0]]
  // Of parallel lines, a piece as long as they are apart.
  return feet.flatMap(([x, y]) =>
    [0.5, -0.5].map((part): Point => [x + part * (y1 - y0), y - part * (x1 - x0)]),
  )
}

/** A closed curve whole; of an open one, the part around its foci. */
export const traceBend = (shape: ConicShape): Point[][] =>
  traceConic(shape, shape.kind === 'parabola' ? 3 * Math.abs(shape.a) : 1.5 * Math.hypot(shape.a, shape.b))

/** The box of the points, as x0, x1, y0, y1; with some room about a single one. */
export function boundsAround(points: readonly Point[]): [number, number, number, number] {
  let [x0, x1, y0, y1] = [Infinity, -Infinity, Infinity, -Infinity]
  for (const [x, y] of points) {
    if (Number.isFinite(x + y))
      [x0, x1, y0, y1] = [Math.min(x0, x), Math.max(x1, x), Math.min(y0, y), Math.max(y1, y)]
  }
  if (x0 > x1) return [-6, 6, -6, 6]
  const room = x1 - x0 || y1 - y0 ? 0 : 4
  return [x0 - room, x1 + room, y0 - room, y1 + room]
}

const GUIDES: Partial<Record<ConicLineName, keyof ConicShowFlags>> = {
  Directriz: 'directrix',
  Asíntota: 'asym',
  Eje: 'axes',
}
