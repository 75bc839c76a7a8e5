import { labelRoom } from '../../../../kit/plot/labels/labels.ts'
/** What is drawn over the things of the scene, in pixels. Angles are the canvas's: they grow clockwise. */

import { strokePath } from '../../../../kit/plot/painters/stroke.ts'
import { withAlpha } from '../../../../kit/plot/theme-colors.ts'
import { fillDisc, withStops } from '../../kit/painters/bodies.ts'
import { drawSegment, type Point, type Sheet } from '../../kit/painters/lines.ts'
import { drawPill } from '../../kit/painters/pill.ts'
import { move } from './layout.ts'

/** Nothing when it is under 3 px long. */
export function drawScreenArrow(
  sheet: Sheet,
  from: Point,
  tip: Point,
  color: string,
  width = 2.6,
  dash?: number[],
): void {
  const length = Math.hypot(tip[0] - from[0], tip[1] - from[1])
  if (length < 3) return
  const direction: Point = [(tip[0] - from[0]) / length, (tip[1] - from[1]) / length]
  const head = Math.min(13, Math.max(7, 0.32 * length))
  const shaftEnd = move(tip, direction, -Math.min(length, 0.8 * head))
  drawSegment(sheet.ctx, from, shaftEnd, withAlpha(sheet.colors.bg, 0.85), width + 3.5)
  drawHead(sheet, tip, direction, head, color)
  drawSegment(sheet.ctx, from, shaftEnd, color, width, dash)
  if (dash) return
  // Without its head the arrow tells nothing: names rather stand elsewhere.
  const [x, y] = move(tip, direction, -head / 2)
  const half = head / 3
  labelRoom(sheet.ctx)?.keep({ left: x - half, right: x + half, top: y - half, bottom: y + half }, 18)
}

export function drawAngleSector(
  { ctx, colors }: Sheet,
  centre: Point,
  r: number,
  from: number,
  to: number,
  color: string,
  width = 2,
): void {
  if (to - from < 0.004) return
  ctx.beginPath()
  ctx.moveTo(...centre)
  ctx.arc(...centre, r, from, to)
  ctx.fillStyle = withStops(ctx.createRadialGradient(...centre, 0, ...centre, r), [
    [0, withAlpha(color, 0)],
    [0.6, withAlpha(color, 0.07)],
    [1, withAlpha(color, 0.24)],
  ])
  ctx.fill()
  ctx.beginPath()
  ctx.arc(...centre, r, from, to)
  strokePath(ctx, withAlpha(colors.bg, 0.7), width + 3)
  strokePath(ctx, color, width)
  for (const end of [from, to]) {
    drawSegment(ctx, move(centre, unit(end), r - 3.5), move(centre, unit(end), r + 3.5), color, width)
  }
}

/** A ring at the top C, on a curved arrow that shows how it turns about the foot A. */
export function drawTiltHandle(sheet: Sheet, A: Point, C: Point): void {
  const { ctx, colors } = sheet
  const radius = Math.hypot(C[0] - A[0], C[1] - A[1])
  if (radius < 20) return
  const middle = Math.atan2(C[1] - A[1], C[0] - A[0])
  const sweep = Math.min(0.5, 30 / radius)
  ctx.beginPath()
  ctx.arc(...A, radius, middle - sweep + 9 / radius, middle + sweep - 9 / radius)
  strokePath(ctx, colors.bg, 6)
  strokePath(ctx, colors.accent, 2.4)
  for (const side of [-1, 1]) {
    const end = middle + side * sweep
    drawHead(sheet, move(A, unit(end), radius), unit(end + (side * Math.PI) / 2), 11, colors.accent)
  }
  labelRoom(ctx)?.mark(C, 14)
  fillDisc(ctx, C, 8, colors.bg)
  strokePath(ctx, colors.accent, 2.4)
  fillDisc(ctx, C, 3, colors.accent)
}

export function drawStatusPill(sheet: Sheet, text: string, color: string): void {
  drawPill(sheet, text, [10, 10], {
    color: sheet.colors.ink,
    border: withAlpha(color, 0.7),
    dot: color,
    size: 12,
  })
}

export const unit = (angle: number): Point => [Math.cos(angle), Math.sin(angle)]

function drawHead({ ctx, colors }: Sheet, tip: Point, [dx, dy]: Point, length: number, color: string) {
  const base = move(tip, [dx, dy], -length)
  ctx.beginPath()
  ctx.moveTo(...tip)
  for (const side of [-1, 1]) ctx.lineTo(...move(base, [-dy, dx], side * 0.48 * length))
  ctx.closePath()
  strokePath(ctx, withAlpha(colors.bg, 0.85), 3.5)
  ctx.fillStyle = color
  ctx.fill()
}
