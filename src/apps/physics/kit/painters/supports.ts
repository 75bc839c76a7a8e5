/*
 * Paints what holds a moving body: walls, pivots and rods. Walls are drawn in pixels, in a frame
 * turned along their visible part; the other painters take points of the world and convert them
 * with toScreen first. Walls and rods also tell the label room where they lie, so that texts keep
 * off them.
 */
import { labelRoom } from '../../../../kit/plot/labels/labels.ts'
import { strokePath } from '../../../../kit/plot/painters/stroke.ts'
import { mixColors, type ThemeColors, withAlpha } from '../../../../kit/plot/theme-colors.ts'
import type { Viewport } from '../../../../kit/plot/viewport.ts'
import { isDarkTheme, shadeColor } from '../tones.ts'
import { fillLitDisc, withStops } from './bodies.ts'
import { drawSegment, type Point, toScreen, visiblePart } from './lines.ts'

/** A wall between two places of the canvas. With `lado` 1, one that runs to the right is hatched above. */
export function drawWall(
  ctx: CanvasRenderingContext2D,
  x0: number,
  y0: number,
  x1: number,
  y1: number,
  { tinta, lado = 1, oscuro = false }: { tinta: string; lado?: 1 | -1; oscuro?: boolean },
): void {
  const { from, to, length, at } = visiblePart(ctx, [x0, y0], [x1, y1])
  // A very short wall has no usable direction, and one wholly off the canvas has no visible part.
  if (length < 2 || !(to > from)) return
  ctx.save()
  // From here on x runs along what is seen of the wall, and y into it.
  const [dx, dy] = [(x1 - x0) / length, (y1 - y0) / length]
  // For a wall to the right, dx is 1 and dy is 0, so with `lado` 1 the new y axis is (0, -1), up
  // the canvas; with -1 it points down.
  ctx.transform(dx, dy, lado * dy, -lado * dx, ...at(from))
  ctx.fillStyle = withStops(ctx.createLinearGradient(0, 0, 0, 10), [
    [0, withAlpha(tinta, oscuro ? 0.3 : 0.18)],
    [1, withAlpha(tinta, 0)],
  ])
  ctx.fillRect(0, 0, to - from, 10)

  const gap = length / Math.max(3, Math.round(length / 7))
  ctx.beginPath()
  // Strokes are counted from the true start of the wall, so they stay put on it while the visible
  // part changes. With a length of 70 the gap is 7; if `from` is 10, the first stroke is at 0.5,
  // which is 10.5 along the wall, or 3.5 + 7.
  for (let x = gap / 2 - (from % gap); x < to - from; x += gap) {
    ctx.moveTo(x, 0)
    ctx.lineTo(x + 8 * Math.SQRT1_2, 8 * Math.SQRT1_2)
  }
  strokePath(ctx, withAlpha(tinta, 0.6), 1.1)
  ctx.fillStyle = tinta
  ctx.fillRect(0, -1.5, to - from, 3)
  ctx.restore()
  // Comes after the restore and takes the ends in canvas pixels, not in the turned frame.
  labelRoom(ctx)?.line([x0, y0], [x1, y1])
}

/** The ceiling that a pendulum hangs from. */
export function drawHatchedGround(
  ctx: CanvasRenderingContext2D,
  vp: Viewport,
  x0: number,
  x1: number,
  y: number,
  colors: ThemeColors,
): void {
  const options = { tinta: colors.ink, oscuro: isDarkTheme(colors) }
  drawWall(ctx, ...toScreen(vp, [x0, y]), ...toScreen(vp, [x1, y]), options)
}

export function drawPivot(ctx: CanvasRenderingContext2D, vp: Viewport, at: Point, colors: ThemeColors): void {
  ctx.save()
  fillLitDisc(ctx, toScreen(vp, at), 5.5, [
    [0, '#fff'],
    [0.45, shadeColor(colors.muted, 0.35)],
    [1, mixColors(colors.ink, colors.muted, 0.4)],
  ])
  // Strokes the outline that fillLitDisc has left as the current path.
  strokePath(ctx, withAlpha(colors.ink, 0.6), 1)
  ctx.restore()
}

/** A rod or a string, with its shadow. */
export function drawRod(
  ctx: CanvasRenderingContext2D,
  vp: Viewport,
  start: Point,
  end: Point,
  colors: ThemeColors,
  { width = 2, color = colors.ink, dash }: { width?: number; color?: string; dash?: number[] } = {},
): void {
  const [[x0, y0], [x1, y1]] = [toScreen(vp, start), toScreen(vp, end)]
  ctx.save()
  ctx.lineCap = 'round'
  // The shadow goes first, so that the rod covers it where they overlap.
  drawSegment(ctx, [x0 + 1, y0 + 1.6], [x1 + 1, y1 + 1.6], 'rgba(15,23,42,0.16)', width + 1.5, dash)
  drawSegment(ctx, [x0, y0], [x1, y1], color, width, dash)
  ctx.restore()
}
