import type { ThemeColors } from '../theme-colors.ts'
import type { Viewport } from '../viewport.ts'
import { strokePath } from './stroke.ts'
import { drawHaloText, type LabelRoom, plotFont } from './texts.ts'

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
  ctx.beginPath()
  for (const [x, y] of points) ctx.lineTo(vp.toScreenX(x), vp.toScreenY(y))
  if (close) ctx.closePath()
  if (fill) {
    ctx.fillStyle = fill
    ctx.fill()
  }
  if (stroke) strokePath(ctx, stroke, width, dash)
}

export function drawDot(
  ctx: CanvasRenderingContext2D,
  vp: Viewport,
  [x, y]: WorldPoint,
  color: string,
  radius = 4,
): void {
  ctx.beginPath()
  ctx.arc(vp.toScreenX(x), vp.toScreenY(y), radius, 0, 2 * Math.PI)
  ctx.fillStyle = color
  ctx.fill()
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

/**
 * A dot with its name beside it: at the first of four places where there is room for it. The name of a handle stands below
 * it if it can, and is always written.
 */
export function drawNamedDot(
  ctx: CanvasRenderingContext2D,
  vp: Viewport,
  colors: ThemeColors,
  [name, point]: readonly [name: string, point: WorldPoint],
  {
    color = colors.accent,
    radius = 4,
    ink = colors.ink,
    isHandle = false,
    room,
  }: { color?: string; radius?: number; ink?: string; isHandle?: boolean; room?: LabelRoom } = {},
): void {
  drawDot(ctx, vp, point, color, radius)
  if (!name) return
  ctx.save()
  ctx.font = plotFont(colors, 12, 600)
  const [x, y] = [vp.toScreenX(point[0]), vp.toScreenY(point[1])]
  const [gap, left] = [3 + radius, x - 3 - radius - ctx.measureText(name).width]
  const places = (isHandle ? [y + gap + 8, y - gap] : [y - gap, y + gap + 8]).flatMap((base) => [
    [x + gap, base] as const,
    [left, base] as const,
  ])
  const free = places.find((place) => !room || room.take(name, ...place))
  ctx.restore()
  const place = free ?? (isHandle && places[0])
  if (place) drawOutlinedText(ctx, name, ...place, colors, ink)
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
