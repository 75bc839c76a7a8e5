/*
 * Lays out a small plate from the measured width of its text, keeps it within the viewport, paints
 * it and then reserves its rectangle so that later labels avoid it.
 */
import { clamp } from '../../../../engines/numeric/clamp.ts'
import { labelRoom } from '../../../../kit/plot/labels/labels.ts'
import { strokePath } from '../../../../kit/plot/painters/stroke.ts'
import { plotFont } from '../../../../kit/plot/painters/texts.ts'
import { withAlpha } from '../../../../kit/plot/theme-colors.ts'
import { fillDisc } from './bodies.ts'
import type { Point, Sheet } from './lines.ts'

/** A text on a rounded plate whose top left corner is at `at`, moved and shrunk to stay on the canvas. Labels keep off it. */
export function drawPill(
  { ctx, vp, colors }: Sheet,
  text: string,
  at: Point,
  { color, border, dot, size = 11.5 }: { color: string; border?: string; dot?: string; size?: number },
): void {
  ctx.save()
  // Has to come before measureText, which measures in the current font.
  ctx.font = plotFont(colors, size, 700)
  const [padding, lead] = [0.7 * size, dot ? 12 : 0]
  const width = Math.min(vp.width - 8, ctx.measureText(text).width + 2 * padding + lead)
  const height = Math.round(size * 1.8)
  // As the width is at most `vp.width - 8`, the upper bound for x never drops below 4.
  const [x, y] = [clamp(at[0], 4, vp.width - 4 - width), clamp(at[1], 2, vp.height - 2 - height)]
  ctx.beginPath()
  ctx.roundRect(x, y, width, height, height / 2)
  ctx.fillStyle = withAlpha(colors.bg, 0.78)
  ctx.fill()
  if (border) strokePath(ctx, border, 1.1)
  if (dot) fillDisc(ctx, [x + padding + 3, y + height / 2], 3.5, dot)
  Object.assign(ctx, { fillStyle: color, textAlign: 'left', textBaseline: 'middle' })
  // The last argument makes the canvas squeeze a text that is wider than the room left between the
  // paddings.
  ctx.fillText(text, x + padding + lead, y + height / 2 + 0.5, width - 2 * padding - lead)
  ctx.restore()
  labelRoom(ctx)?.occupy({ left: x, top: y, right: x + width, bottom: y + height })
}
