import { labelRoom, writeLabel } from '../../../../kit/plot/labels/labels.ts'
import { strokePath } from '../../../../kit/plot/painters/stroke.ts'
import { type ThemeColors, withAlpha } from '../../../../kit/plot/theme-colors.ts'
import type { Viewport } from '../../../../kit/plot/viewport.ts'

/** Painters that take a viewport take points of the world; the others, pixels. Sizes are always pixels. */
export type Point = readonly [x: number, y: number]

/** What the painters of a scene hand on to each other. */
export interface Sheet {
  ctx: CanvasRenderingContext2D
  vp: Viewport
  colors: ThemeColors
  /** Whether names are written. */
  labels: boolean
}

export const toScreen = (vp: Viewport, [x, y]: Point): Point => [vp.toScreenX(x), vp.toScreenY(y)]

/**
 * The part of a segment that is on the canvas or near it, as distances from its start; `to` is below `from` when there
 * is none. After a long zoom a segment is millions of pixels long: marks along it are counted in this part alone.
 */
export function visiblePart({ canvas }: CanvasRenderingContext2D, start: Point, end: Point) {
  const length = Math.hypot(end[0] - start[0], end[1] - start[1])
  let [from, to] = [0, length]
  for (const axis of [0, 1] as const) {
    const [low, high] = [-NEAR_PX, (axis ? canvas.clientHeight : canvas.clientWidth) + NEAR_PX]
    const slope = (end[axis] - start[axis]) / length
    if (slope) {
      const [a, b] = [(low - start[axis]) / slope, (high - start[axis]) / slope]
      from = Math.max(from, Math.min(a, b))
      to = Math.min(to, Math.max(a, b))
    } else if (start[axis] < low || start[axis] > high) to = -Infinity
  }
  const at = (distance: number): Point => [
    start[0] + ((end[0] - start[0]) * distance) / length,
    start[1] + ((end[1] - start[1]) * distance) / length,
  ]
  return { from, to, length, at }
}

/** A straight line between two places of the canvas, however far outside they lie, which texts keep off. */
export function drawSegment(ctx: CanvasRenderingContext2D, start: Point, end: Point, ...look: Stroke): void {
  drawTexture(ctx, start, end, ...look)
  labelRoom(ctx)?.line(start, end)
}

type Stroke = [color: string, width: number, dash?: number[]]

/** The same for a line on which texts may lie, such as the grain of wood. */
export function drawTexture(
  ctx: CanvasRenderingContext2D,
  start: Point,
  end: Point,
  ...[color, width, dash]: Stroke
): void {
  const { from, to, at } = visiblePart(ctx, start, end)
  if (!(to > from)) return
  ctx.beginPath()
  ctx.moveTo(...at(from))
  ctx.lineTo(...at(to))
  strokePath(ctx, color, width, dash)
}

export interface LabelLook {
  color?: string
  size?: number
  weight?: number
  align?: CanvasTextAlign
  /** How far it may go for a free place. */
  reach?: number
  /** For the name of a point: on which side it stands, and how far away. */
  side?: Point
  gap?: number
  /** What is written where there is no room nearby for the whole text. */
  short?: string
  /** Leaves the room to others. */
  minor?: boolean
  /** Stands in its very place, as the lines of a legend do. */
  isFixed?: boolean
}

/** A text whose line begins at a place of the canvas, or near it where that is taken. */
export function drawLabel(
  ctx: CanvasRenderingContext2D,
  text: string,
  place: Point | readonly Point[],
  colors: ThemeColors,
  { size = 12, align = 'left', reach = 34, ...look }: LabelLook = {},
): void {
  const side = { left: 1, start: 1, center: 0, right: -1, end: -1 }[align]
  const places = typeof place[0] === 'number' ? [place as Point] : (place as readonly Point[])
  const rise = look.gap ? 0 : 0.35 * size * colors.textScale
  const at = places.map(([x, y]) => [x, y - rise] as const)
  writeLabel(ctx, { text, at, side: [side, 0], gap: 0, size, reach, paper: colors.bg, ...look })
}

/** A path that fades and thins towards its oldest point, the first. */
export function drawTrail(
  ctx: CanvasRenderingContext2D,
  vp: Viewport,
  points: readonly Point[],
  color: string,
  { width = 1.8, maxAlpha = 0.85 } = {},
): void {
  const chunk = Math.max(1, Math.ceil(points.length / 24))
  ctx.save()
  ctx.lineCap = 'round'
  for (let first = 0; first < points.length - 1; first += chunk) {
    const age = Math.min(1, (first + chunk) / points.length)
    ctx.beginPath()
    for (const point of points.slice(first, first + chunk + 1)) ctx.lineTo(...toScreen(vp, point))
    strokePath(ctx, withAlpha(color, maxAlpha * age ** 2), width * (0.4 + 0.6 * age))
  }
  ctx.restore()
}

const NEAR_PX = 30
