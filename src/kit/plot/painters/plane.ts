import { type Label, labelRoom, writeLabel } from '../labels/labels.ts'
import type { ThemeColors } from '../theme-colors.ts'
import type { Viewport } from '../viewport.ts'
import { strokePath } from './stroke.ts'
import { drawHaloText, plotFont } from './texts.ts'

type WorldPoint = readonly [x: number, y: number]

/** A line or an area through world points; each colour that is given draws its part. */
export function drawPath(
  ctx: CanvasRenderingContext2D,
  vp: Viewport,
  points: readonly WorldPoint[],
  {
    close = false,
    fill,
    stroke,
    width = 2,
    dash,
  }: { close?: boolean; fill?: string; stroke?: string; width?: number; dash?: number[] } = {},
): void {
  if (!points.length) return
  const seen = points.map(([x, y]) => [vp.toScreenX(x), vp.toScreenY(y)] as const)
  ctx.beginPath()
  for (const place of seen) ctx.lineTo(...place)
  if (close) ctx.closePath()
  if (fill) {
    ctx.fillStyle = fill
    ctx.fill()
  }
  if (!stroke) return
  strokePath(ctx, stroke, width, dash)
  labelRoom(ctx)?.path(close ? [...seen, seen[0]!] : seen)
}

export function drawDot(
  ctx: CanvasRenderingContext2D,
  vp: Viewport,
  [x, y]: WorldPoint,
  color: string,
  radius = 4,
): void {
  const place = [vp.toScreenX(x), vp.toScreenY(y)] as const
  ctx.beginPath()
  ctx.arc(...place, radius, 0, 2 * Math.PI)
  ctx.fillStyle = color
  ctx.fill()
  labelRoom(ctx)?.mark(place, radius)
}

/** A text at a place of the canvas, with a rim of the paper's colour; it stands as the context's alignment says. */
export function drawOutlinedText(
  ctx: CanvasRenderingContext2D,
  text: string,
  x: number,
  y: number,
  colors: ThemeColors,
  color = colors.ink,
  font = plotFont(colors, 12, 600),
): void {
  ctx.save()
  ctx.font = font
  ctx.lineWidth = 3.5
  ctx.fillStyle = color
  drawHaloText(ctx, text, x, y, colors.bg)
  ctx.restore()
}

/** A dot with its name beside it. That of a handle, or of what the drawing is about, is always written and goes first. */
export function drawNamedDot(
  ctx: CanvasRenderingContext2D,
  vp: Viewport,
  colors: ThemeColors,
  [text, point]: readonly [name: string, point: WorldPoint],
  {
    color = colors.accent,
    radius = 4,
    ink,
    isHandle = false,
    ...look
  }: Pick<Label, 'side' | 'short'> & {
    color?: string
    radius?: number
    ink?: string
    isHandle?: boolean
  } = {},
): void {
  drawDot(ctx, vp, point, color, radius)
  const at = [vp.toScreenX(point[0]), vp.toScreenY(point[1])] as const
  writeLabel(ctx, { text, at, gap: radius + 3, color: ink, minor: !isHandle, ...look })
}

/** The name of the world point nearest to a place of the canvas, within `radius` pixels. */
export function nearestNamedPoint<Name extends string>(
  vp: Viewport,
  points: Readonly<Record<Name, WorldPoint>>,
  px: number,
  py: number,
  radius = 14,
): Name | null {
  let nearest: Name | null = null
  let reach = radius
  for (const name in points) {
    const [x, y] = points[name]
    const distance = Math.hypot(vp.toScreenX(x) - px, vp.toScreenY(y) - py)
    if (distance < reach) [nearest, reach] = [name, distance]
  }
  return nearest
}
