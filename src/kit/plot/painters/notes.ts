/** What is laid over a plot to read it by: bands, guide lines, a legend and a caption. */
import type { ThemeColors } from '../theme-colors.ts'
import type { Viewport } from '../viewport.ts'
import { strokePath } from './stroke.ts'
import { drawHaloText, plotFont } from './texts.ts'

/** Fills the view between two values of x, which may be infinite. */
export function fillBand(
  ctx: CanvasRenderingContext2D,
  vp: Viewport,
  from: number,
  to: number,
  color: string,
): void {
  const [left, right] = [from, to].map((x) => Math.max(0, Math.min(vp.width, vp.toScreenX(x))))
  ctx.fillStyle = color
  ctx.fillRect(left!, 0, right! - left!, vp.height)
}

/** A line across the whole view, upright at `x` or level at `y`. */
export function drawGuide(
  ctx: CanvasRenderingContext2D,
  vp: Viewport,
  at: { x: number } | { y: number },
  color: string,
  dash: number[] = [],
  width = 1,
): void {
  ctx.beginPath()
  if ('x' in at) {
    ctx.moveTo(vp.toScreenX(at.x), 0)
    ctx.lineTo(vp.toScreenX(at.x), vp.height)
  } else {
    ctx.moveTo(0, vp.toScreenY(at.y))
    ctx.lineTo(vp.width, vp.toScreenY(at.y))
  }
  strokePath(ctx, color, width, dash)
}

/** Names the curves in the upper left corner. Entries that are false are left out. */
export function drawLegend(
  ctx: CanvasRenderingContext2D,
  colors: ThemeColors,
  entries: readonly (readonly [text: string, color: string] | false)[],
): void {
  const shown = entries.filter((entry) => entry !== false)
  const line = 15 * colors.textScale
  ctx.font = plotFont(colors, 11)
  ctx.textAlign = 'left'
  ctx.textBaseline = 'middle'
  ctx.globalAlpha = 0.85
  ctx.fillStyle = colors.bg
  ctx.fillRect(
    6,
    6,
    Math.max(...shown.map(([text]) => ctx.measureText(text).width)) + 26,
    shown.length * line + 6,
  )
  ctx.globalAlpha = 1
  ctx.fillStyle = colors.label
  for (const [i, [text, color]] of shown.entries()) {
    const y = 7.5 + (i + 0.5) * line
    ctx.beginPath()
    ctx.moveTo(10, y)
    ctx.lineTo(24, y)
    strokePath(ctx, color, 2.5)
    ctx.fillText(text, 28, y)
  }
}

/** Says in the upper right corner what the plot shows. */
export function drawCaption(
  ctx: CanvasRenderingContext2D,
  vp: Viewport,
  colors: ThemeColors,
  text: string,
): void {
  ctx.font = plotFont(colors, 11)
  ctx.textAlign = 'right'
  ctx.textBaseline = 'top'
  ctx.fillStyle = colors.label
  ctx.lineWidth = 3
  drawHaloText(ctx, text, vp.width - 6, 4, colors.bg)
}
