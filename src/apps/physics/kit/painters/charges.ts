import { strokePath } from '../../../../kit/plot/painters/stroke.ts'
import { type ThemeColors, withAlpha } from '../../../../kit/plot/theme-colors.ts'
import { shadeColor } from '../tones.ts'
import { fillLitDisc, withStops } from './bodies.ts'
import type { Point } from './lines.ts'

/** The colour of charges of that sign. */
export const signColor = ({ series }: ThemeColors, sign: number): string => series[sign < 0 ? 0 : 1]!

/** A glossy ball with its sign, at a place of the canvas. One of a few pixels is plain, so that the sign can be read. */
export function drawChargeBall(
  ctx: CanvasRenderingContext2D,
  [x, y]: Point,
  r: number,
  sign: number,
  colors: ThemeColors,
  color = signColor(colors, sign),
): void {
  if (!Number.isFinite(x + y)) return
  if (r < 6) {
    ctx.fillStyle = color
    ctx.beginPath()
    ctx.arc(x, y, r, 0, 2 * Math.PI)
    ctx.fill()
  } else {
    const glow = ctx.createRadialGradient(x, y, 0.6 * r, x, y, 2.6 * r)
    ctx.fillStyle = withStops(glow, [
      [0, withAlpha(color, 0.38)],
      [1, withAlpha(color, 0)],
    ])
    ctx.fillRect(x - 2.6 * r, y - 2.6 * r, 5.2 * r, 5.2 * r)
    fillLitDisc(ctx, [x, y], r, [
      [0, shadeColor(color, 0.85)],
      [0.3, color],
      [1, shadeColor(color, -0.45)],
    ])
    strokePath(ctx, shadeColor(color, -0.55, 0.9), 1.2)
  }
  const arm = 0.5 * r
  ctx.beginPath()
  ctx.moveTo(x - arm, y)
  ctx.lineTo(x + arm, y)
  if (sign > 0) {
    ctx.moveTo(x, y - arm)
    ctx.lineTo(x, y + arm)
  }
  ctx.lineCap = 'round'
  strokePath(ctx, '#fff', Math.max(1.2, 0.2 * r))
}
