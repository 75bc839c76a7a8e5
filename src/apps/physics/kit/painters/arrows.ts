/*
 * Draws arrows for vectors and arcs for angles over a plot. Anchors arrive in plot coordinates and
 * pass through `toScreen` first, so arrowheads, line widths, the arc's radius and label gaps are
 * in pixels and do not grow with the zoom.
 */
import { writeLabel } from '../../../../kit/plot/labels/labels.ts'
import { strokePath } from '../../../../kit/plot/painters/stroke.ts'
import { type ThemeColors, withAlpha } from '../../../../kit/plot/theme-colors.ts'
import type { Viewport } from '../../../../kit/plot/viewport.ts'
import { drawSegment, type Point, toScreen } from './lines.ts'

/** A vector that can be read over anything, with its components if `comps`. Nothing when it is under 2 px long. */
export function drawVectorArrow(
  ctx: CanvasRenderingContext2D,
  vp: Viewport,
  origin: Point,
  vector: Point,
  color: string,
  colors: ThemeColors,
  { width = 3, comps = false, label }: { width?: number; comps?: boolean; label?: string | false } = {},
): void {
  const [x0, y0] = toScreen(vp, origin)
  const [x1, y1] = toScreen(vp, [origin[0] + vector[0], origin[1] + vector[1]])
  const length = Math.hypot(x1 - x0, y1 - y0)
  // Written this way round, the test also turns away a NaN length, and the division below never
  // meets zero.
  if (!(length >= 2)) return
  const [dx, dy] = [(x1 - x0) / length, (y1 - y0) / length]
  const head = Math.min(14, Math.max(8, 0.3 * length))
  const behindTip = (back: number, across = 0): Point => [
    x1 - back * dx - across * dy,
    y1 - back * dy + across * dx,
  ]
  // The shaft stops inside the head, so that its round cap does not blunt the tip. At 5 px the
  // head is 8 and 0.8 · 8 = 6.4 would lie behind the origin, hence the minimum.
  const shaftEnd = behindTip(Math.min(length, 0.8 * head))

  ctx.save()
  if (comps) {
    drawSegment(ctx, [x0, y0], [x1, y0], withAlpha(color, 0.7), 1.4, [4, 4])
    drawSegment(ctx, [x1, y0], [x1, y1], withAlpha(color, 0.7), 1.4, [4, 4])
  }
  ctx.lineCap = 'round'
  // Both halos come before any colour, or that of the head would cut into the shaft.
  const halo = withAlpha(colors.bg, 0.9)
  drawSegment(ctx, [x0, y0], shaftEnd, halo, width + 4)
  ctx.beginPath()
  for (const corner of [behindTip(0), behindTip(head, head / 2), behindTip(head, -head / 2)]) {
    ctx.lineTo(...corner)
  }
  ctx.closePath()
  strokePath(ctx, halo, 4)
  ctx.fillStyle = color
  ctx.fill()
  drawSegment(ctx, [x0, y0], shaftEnd, color, width)
  ctx.restore()

  if (label) {
    const look = { color, size: 13, weight: 700, paper: colors.bg }
    writeLabel(ctx, { text: label, at: [x1, y1], side: [dx, dy], gap: 6, ...look })
  }
}

/** The angle from the downward vertical, positive towards +x. */
export function drawAngleArc(
  ctx: CanvasRenderingContext2D,
  vp: Viewport,
  pivot: Point,
  angle: number,
  colors: ThemeColors,
  label: string,
): void {
  if (Math.abs(angle) < 0.02) return
  const [x, y] = toScreen(vp, pivot)
  ctx.save()
  drawSegment(ctx, [x, y], [x, y + 44], withAlpha(colors.muted, 0.8), 1.2, [3, 4])
  ctx.beginPath()
  // Canvas angles grow clockwise from the right, so π/2 points down and a positive angle is
  // subtracted: π/2 ends at 0, on the right, drawn anticlockwise.
  ctx.arc(x, y, 30, Math.PI / 2, Math.PI / 2 - angle, angle > 0)
  strokePath(ctx, colors.accent, 2)
  ctx.restore()
  const side = [Math.sin(angle / 2), Math.cos(angle / 2)] as const
  writeLabel(ctx, { text: label, at: [x, y], side, gap: 33, color: colors.accent, weight: 700 })
}
